/*
 * Serves HTTP and web sockets on the loopback address with blocking Asio and Beast calls, so a
 * test can run a server beside its own frames. One thread accepts clients and gives each a
 * Connection and a thread. That thread does the handshake if needed, then serve() passes requests
 * to the handler, or chat() takes over after an upgrade. Handlers therefore run outside the test's
 * thread, perhaps several at once. Destruction wakes whatever is blocked on a socket and joins all
 * the threads.
 */
#include "tests/engine/net/WebServer.h"
#include "tests/support/Certificate.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <atomic>
#include <future>
#include <list>
#include <mutex>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using boost::system::error_code;
using tcp = asio::ip::tcp;

namespace {

const Certificate &certificate() {
    // Made once for the process, so that what authority() returns fits every server here.
    static const Certificate made;
    return made;
}

// One client's connection, encrypted or not: a single type, since the library compiles its operations for each.
class Connection {
public:
    using executor_type = tcp::socket::executor_type;

    explicit Connection(tcp::socket socket) : _socket(std::move(socket)) {}

    executor_type get_executor() { return _socket.get_executor(); }

    void encrypt(asio::ssl::context &security, error_code &error) {
        // The stream refers to _socket, so a Connection must stay where it is from here on.
        _secure = std::make_unique<asio::ssl::stream<tcp::socket &>>(_socket, security);
        _secure->handshake(asio::ssl::stream_base::server, error);
    }
    void shutDown() {
        // Shutting down rather than closing wakes a read blocked in another thread. It may happen
        // twice, by the client's own thread and by the destructor, so the error doesn't matter.
        error_code ignored;
        _socket.shutdown(tcp::socket::shutdown_both, ignored);
    }

    template <class Buffers> std::size_t read_some(const Buffers &buffers, error_code &error) {
        // Fills only the first buffer of the sequence. That is allowed, as read_some may always
        // return less than was asked for.
        const asio::mutable_buffer buffer = *asio::buffer_sequence_begin(buffers);
        return _secure ? _secure->read_some(buffer, error) : _socket.read_some(buffer, error);
    }
    template <class Buffers> std::size_t write_some(const Buffers &buffers, error_code &error) {
        // Copied into one type, so that the streams below aren't compiled anew for every kind of
        // sequence.
        const std::vector<asio::const_buffer> all(asio::buffer_sequence_begin(buffers),
                                                  asio::buffer_sequence_end(buffers));
        return _secure ? _secure->write_some(all, error) : _socket.write_some(all, error);
    }
    // The library asks for these too, though it never calls them.
    template <class Buffers> std::size_t read_some(const Buffers &buffers);
    template <class Buffers> std::size_t write_some(const Buffers &buffers);
    // Beast finds these two by the type of their argument when it ends a web socket on a stream
    // that isn't its own.
    friend void teardown(beast::role_type, Connection &connection, error_code &) { connection.shutDown(); }
    friend void beast_close_socket(Connection &connection) { connection.shutDown(); }

private:
    tcp::socket _socket;
    // Null while the connection is plain, which is how reading and writing choose their way.
    std::unique_ptr<asio::ssl::stream<tcp::socket &>> _secure;
};

} // namespace

class WebServer::Inside {
public:
    Inside(Handler handler, Security security, const asio::ip::address &address);
    ~Inside();

    int port() const { return _acceptor.local_endpoint().port(); }

    std::atomic<int> connections = 0;
    std::promise<void> goodbye;

private:
    using Message = http::request<http::string_body>;

    void accept();
    void serve(Connection &connection);
    void chat(Connection &connection, const Message &request);

    Handler _handler;
    asio::io_context _context;
    asio::ssl::context _security{asio::ssl::context::tls_server};
    bool _isSecure;
    tcp::acceptor _acceptor;
    // Guards _clients and _threads, which the accepting thread fills.
    std::mutex _mutex;
    // A list, because the threads keep references to its elements while more are added.
    std::list<Connection> _clients;
    std::list<std::thread> _threads;
    std::thread _accepting;
};

WebServer::Inside::Inside(Handler handler, Security security, const asio::ip::address &address)
    : _handler(std::move(handler)),
      _isSecure(security == Security::Certified),
      _acceptor(_context, tcp::endpoint(address, 0)) {
    if (_isSecure) {
        _security.use_certificate(asio::buffer(certificate().text), asio::ssl::context::pem);
        _security.use_private_key(asio::buffer(certificate().key), asio::ssl::context::pem);
    }
    // Started last, when all that accept() uses is ready.
    _accepting = std::thread([this] { accept(); });
}

WebServer::Inside::~Inside() {
    ::shutdown(_acceptor.native_handle(), SHUT_RDWR); // wakes the accept
    // The order matters: once accepting is over no client can be added, so shutting down the known
    // ones reaches them all. Only then can their threads be joined. A handler that still waits for
    // something else holds this up.
    _accepting.join();
    {
        const std::lock_guard lock(_mutex);
        for (Connection &client : _clients)
            client.shutDown();
    }
    for (std::thread &thread : _threads)
        thread.join();
}

void WebServer::Inside::accept() {
    for (;;) {
        error_code error;
        tcp::socket socket = _acceptor.accept(error);
        if (error)
            return;
        ++connections;
        const std::lock_guard lock(_mutex);
        Connection &client = _clients.emplace_back(std::move(socket));
        _threads.emplace_back([this, &client] {
            error_code refused;
            // The handshake is done in the client's own thread, so a slow one doesn't keep others
            // from being accepted.
            if (_isSecure)
                client.encrypt(_security, refused);
            if (!refused)
                serve(client);
            client.shutDown();
        });
    }
}

void WebServer::Inside::serve(Connection &connection) {
    // Kept across requests, since a read may already take in the beginning of the next one.
    beast::flat_buffer buffer;
    for (;;) {
        Message request;
        error_code error;
        http::read(connection, buffer, request, error);
        if (error)
            return;
        if (websocket::is_upgrade(request))
            return chat(connection, request);
        const Response response = _handler({std::string(request.method_string()), std::string(request.target()),
                                            std::string(request["X-Request-Id"]), request.body()});
        if (response.body == "HANG") {
            // Nothing was answered, so this normally blocks until the client closes or the server
            // shuts the connection down.
            http::read(connection, buffer, request, error); // until the client gives up
            return;
        }
        // Announces 1000 bytes, sends five and leaves; the thread then shuts the connection down
        // in the middle of the body.
        const bool breaks = response.body == "BREAK";
        std::string answer = "HTTP/1.1 " + std::to_string(response.status) +
                             " So\r\nContent-Length: " + std::to_string(breaks ? 1000 : response.body.size()) + "\r\n";
        if (!response.location.empty())
            answer += "Location: " + response.location + "\r\n";
        answer += "\r\n" + response.body;
        // The second half is rounded down: a body of 17 leaves 8 for later and sends 9 with the
        // head. With an empty body the first write holds everything.
        const std::size_t middle = answer.size() - response.body.size() / 2;
        asio::write(connection, asio::buffer(answer, middle), error);
        if (response.pause)
            response.pause();
        asio::write(connection, asio::buffer(answer) + middle, error);
        if (breaks || error)
            return;
    }
}

void WebServer::Inside::chat(Connection &connection, const Message &request) {
    // Works on a reference, as the connection belongs to the list. The false leaves out
    // compression.
    websocket::stream<Connection &, false> socket(connection);
    error_code error;
    socket.accept(request, error);
    while (!error) {
        beast::flat_buffer buffer;
        socket.read(buffer, error);
        // This error means that the closing handshake was completed; a line that merely broke
        // gives another one and fulfils nothing.
        if (error == websocket::error::closed)
            goodbye.set_value();
        if (error)
            return;
        const std::string text = beast::buffers_to_string(buffer.data());
        // Leaves without a closing handshake, so the client sees the connection end abruptly.
        if (text == "DROP")
            return;
        // The answer is always a text message, so the prefix tells which kind came in.
        const std::string answer = (socket.got_binary() ? "binary " : "text ") + text;
        socket.text(true);
        socket.write(asio::const_buffer(answer.data(), answer.size()), error);
    }
}

WebServer::WebServer(Handler handler, Security security, std::string host)
    : _host(std::move(host)),
      _inside(std::make_unique<Inside>(std::move(handler), security,
                                       asio::ip::make_address(_host == "localhost" ? "127.0.0.1" : "::1"))) {}

// Defined here because unique_ptr needs the complete Inside to delete it.
WebServer::~WebServer() = default;

std::string WebServer::address(const std::string &path, const std::string &scheme) const {
    return scheme + "://" + _host + ":" + std::to_string(_inside->port()) + path;
}

int WebServer::connections() const {
    return _inside->connections;
}

bool WebServer::heardGoodbye() {
    // A promise gives out its future only once, so this can be asked once per server.
    return _inside->goodbye.get_future().wait_for(std::chrono::seconds(10)) == std::future_status::ready;
}

const std::string &WebServer::authority() {
    return certificate().text;
}
