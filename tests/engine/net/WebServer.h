#pragma once

#include <functional>
#include <memory>
#include <string>

// A real web server on this machine's own address, for the length of a test. It answers requests through a function,
// and echoes what comes over a web socket.
class WebServer {
public:
    struct Request {
        std::string method;
        std::string target;
        std::string id; // the header X-Request-Id
        std::string body;
    };
    struct Response {
        int status = 200;
        std::string body; // "HANG" never comes, "BREAK" cuts the connection halfway
        std::string location;
        std::function<void()> pause = {}; // in the middle of the answer
    };
    using Handler = std::function<Response(const Request &)>;

    enum class Security { None, Certified };

    // The host is "localhost" or "[::1]".
    explicit WebServer(Handler handler = {}, Security security = Security::None, std::string host = "localhost");
    ~WebServer();

    std::string address(const std::string &path, const std::string &scheme = "http") const;
    int connections() const;
    // Waits until a web socket was closed in good form, for ten seconds at most.
    bool heardGoodbye();
    // What signed the server's certificate, in PEM form.
    static const std::string &authority();

private:
    class Inside;

    std::string _host;
    std::unique_ptr<Inside> _inside;
};
