#pragma once

#include "engine/base/Owner.h"

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class HttpExchange;

// One exchange with a web server. Once sent it goes on by itself, whether or not somebody holds it; copies are the same
// exchange:
//
//     HttpRequest::post(address).field("c", "GetMe").send().then(this, [this](const HttpRequest &request) {
//         if (request.error().empty())
//             read(request.answer());
//     });
class HttpRequest {
public:
    static HttpRequest get(std::string address);
    static HttpRequest post(std::string address);

    // Before sending. The fields are the form of a POST, or the query of a GET, in this order.
    HttpRequest &field(std::string_view name, std::string_view text);
    HttpRequest &file(std::string_view name, std::string_view bytes); // a POST then travels as a multipart form
    HttpRequest &header(std::string_view name, std::string_view text);
    HttpRequest &limit(std::size_t bytes);     // a longer answer is an error
    HttpRequest &timeLimit(double seconds);    // so is one that isn't whole by then, however steadily it comes
    HttpRequest &silenceLimit(double seconds); // so is so long a time without a byte, whatever the whole takes

    HttpRequest &send();

    // Called when the transfer has ended, good or bad, always in a later frame; also when it had ended already.
    HttpRequest &then(Owner owner, std::function<void(const HttpRequest &)> callback);
    // Gives the transfer up. Nobody is called back.
    void abort();

    bool isDone() const;
    float progress() const;            // of the answer, 0 to 1
    const std::string &error() const;  // empty when all went well; any status but 2xx is an error
    int status() const;                // 0 when no server answered
    bool isTrusted() const;            // false when the server's certificate is none that counts
    const std::string &answer() const; // text or bytes, as they came

private:
    friend class HttpExchange;

    explicit HttpRequest(std::shared_ptr<HttpExchange> exchange) : _exchange(std::move(exchange)) {}

    std::shared_ptr<HttpExchange> _exchange;
};

} // namespace engine
