#pragma once

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include <functional>
#include <future>
#include <list>
#include <mutex>
#include <string>
#include <thread>

// A real web server on this machine's own address, for the length of a test. It answers requests through a function,
// and echoes what comes over a web socket. "HANG" as an answer never comes, "BREAK" cuts the connection halfway.
class WebServer {
public:
    using Request = boost::beast::http::request<boost::beast::http::string_body>;
    using Response = boost::beast::http::response<boost::beast::http::string_body>;
    using Handler = std::function<Response(const Request &)>;

    enum class Security { None, Certified };

    explicit WebServer(Handler handler = {}, Security security = Security::None);
    ~WebServer();

    std::string address(const std::string &path, const std::string &scheme = "http") const;
    int connections() const { return _connections; }
    // Waits until a web socket was closed in good form, for ten seconds at most.
    bool heardGoodbye() {
        return _goodbye.get_future().wait_for(std::chrono::seconds(10)) == std::future_status::ready;
    }
    // What signed the server's certificate for "localhost", in PEM form.
    static const std::string &authority();

private:
    using Socket = boost::asio::ip::tcp::socket;

    void accept();
    template <class Stream> void serve(Stream &stream);
    template <class Stream> void chat(Stream &stream, const Request &request);

    Handler _handler;
    std::atomic<int> _connections = 0;
    std::promise<void> _goodbye;
    boost::asio::io_context _context;
    boost::asio::ssl::context _security{boost::asio::ssl::context::tls_server};
    bool _isSecure;
    boost::asio::ip::tcp::acceptor _acceptor;
    std::mutex _mutex;
    std::list<Socket> _sockets;
    std::list<std::thread> _threads;
    std::thread _accepting;
};
