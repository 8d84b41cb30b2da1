#pragma once

#include "engine/net/HttpMessage.h"
#include "engine/net/HttpRequest.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace engine {

// A way in which a request travels. Its end gives up what is still under way.
class Transfer {
public:
    virtual ~Transfer() = default;
    virtual void step() {}
};

// The state of one HttpRequest, shared by all its copies and the transfer that carries it.
class HttpExchange : public std::enable_shared_from_this<HttpExchange> {
public:
    std::string address;
    HttpMessage message;
    std::size_t limit = 64 << 20;
    std::optional<double> deadline; // in unscaled seconds of play
    std::optional<double> longestSilence;
    double lastHeard = 0; // when something of the request or of its answer has last moved

    std::string error;
    std::string answer;
    int status = 0;
    float progress = 0;
    bool isDone = false;
    bool isTrusted = true;

    std::shared_ptr<Transfer> transfer;
    std::uint64_t askedIn = 0; // the frame in which somebody last asked for something

    void end(int status, std::string error);
    void giveUp(std::string reason); // unless it has ended
    void then(Owner owner, std::function<void(const HttpRequest &)> callback);
    void forgetCallbacks() { _callbacks.clear(); }
    void callBack();

private:
    struct Callback {
        Owner owner;
        std::function<void(const HttpRequest &)> function;
    };

    std::vector<Callback> _callbacks;
};

} // namespace engine
