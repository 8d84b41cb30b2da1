/*
 * Carries a web socket over the network as a chain of asynchronous steps: name look-up,
 * connection, TLS if asked for, web socket greeting, then a read that starts itself again. The
 * public calls only post work to the socket thread, so the flags and the queue need no lock.
 * Outgoing messages wait in the queue and are written one at a time. A failed step, or the
 * server's answer to a goodbye, leads to end, which reports the close and shuts the socket.
 */
#include "engine/net/SocketLine.h"

#include "engine/net/Network.h"
#include "engine/net/SocketReports.h"
#include "engine/net/SocketThread.h"
#include "engine/net/WebAddress.h"
#include "engine/net/Wire.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <deque>

namespace engine {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using boost::system::error_code;
using tcp = asio::ip::tcp;

constexpr std::chrono::seconds timeToConnect{15};
constexpr std::chrono::seconds silence{30}; // after half of it the line asks whether the server is still there
// 4 << 20 is 4194304 bytes; a longer incoming message makes the read fail, and that ends the line.
constexpr std::size_t longestMessage = 4 << 20;

// One connection. Everything but `send` and `close` happens on the socket thread; while something is under way, its
// handler keeps the line alive.
class NetworkLine final : public SocketLine, public std::enable_shared_from_this<NetworkLine> {
public:
    NetworkLine(const WebAddress &address, std::shared_ptr<SocketReports> reports, asio::ssl::context *security)
        : _address(address),
          _reports(std::move(reports)),
          _resolver(SocketThread::get().context()),
          _patience(SocketThread::get().context()),
          _stream(Wire(Wire::Socket(SocketThread::get().context()), security)) {}

    // Separate from the constructor because shared_from_this works only once a shared pointer owns
    // the line.
    void start() {
        asio::post(_stream.get_executor(), [self = shared_from_this()] {
            // The goodbye holds a bare pointer on purpose: a shared one would keep the line alive
            // in the thread's list. The weak pointer beside it is locked before the goodbye is
            // called.
            SocketThread::get().atEnd(self, [line = self.get()] { line->closeSoon(); });
            self->resolve();
        });
    }

    void send(std::string bytes) override {
        asio::post(_stream.get_executor(), [self = shared_from_this(), bytes = std::move(bytes)]() mutable {
            // Messages are dropped, not kept, before the greeting is done and after a close was
            // asked for.
            if (!self->_isOpen || self->_isClosing)
                return;
            self->_outgoing.push_back(std::move(bytes));
            // A size of one means that no write is running. With more, written() will get to this
            // message; the stream allows just one write at a time.
            if (self->_outgoing.size() == 1)
                self->write();
        });
    }

    void close() override {
        asio::post(_stream.get_executor(), [self = shared_from_this()] { self->closeSoon(); });
    }

private:
    using Step = void (NetworkLine::*)();

    // Goes on with a step when the one before went well.
    Wire::Done then(Step next) {
        return [self = shared_from_this(), next](error_code error, std::size_t) { self->goOn(error, next); };
    }

    void goOn(error_code error, Step next) {
        // A step may succeed although a close was asked for meanwhile. Before the line is open
        // that ends it here; an open line goes on, so that queued messages and the goodbye still
        // get out.
        if (error || (_isClosing && !_isOpen))
            end(error);
        else
            (this->*next)();
    }

    void resolve() {
        const auto answered = [self = shared_from_this()](error_code error, tcp::resolver::results_type found) {
            if (error || self->_isClosing)
                self->end(error);
            else
                self->connect(found);
        };
        _resolver.async_resolve(_address.machine(), _address.port, answered);
    }

    void connect(const tcp::resolver::results_type &found) {
        // One limit of 15 seconds covers the TCP connection and the TLS greeting together; the
        // look-up before it isn't counted.
        _patience.expires_after(timeToConnect);
        // Cancelling the timer also calls this handler, but with an error, so only a real expiry
        // ends the line.
        _patience.async_wait([self = shared_from_this()](error_code error) {
            if (!error)
                self->end(beast::error::timeout);
        });
        const auto connected = [self = shared_from_this()](error_code error, const tcp::endpoint &) {
            self->goOn(error, &NetworkLine::secure);
        };
        asio::async_connect(_stream.next_layer().socket(), found, connected);
    }

    void secure() { _stream.next_layer().greetServer(_address.machine(), then(&NetworkLine::greet)); }

    void greet() {
        _patience.cancel(); // from here on the web socket has its own limits
        // The last value turns on pings. Without them a healthy line on which nobody talks would
        // be dropped after 30 seconds.
        _stream.set_option(websocket::stream_base::timeout{timeToConnect, silence, true});
        _stream.read_message_max(longestMessage);
        _stream.binary(true);
        // The path "/chat" with the query "room=7" gives "/chat?room=7"; without a query there is
        // no question mark.
        const std::string target = _address.path + (_address.query.empty() ? "" : "?" + _address.query);
        const std::function<void(error_code)> greeted = [self = shared_from_this()](error_code error) {
            self->goOn(error, &NetworkLine::open);
        };
        _stream.async_handshake(_address.hostName(), target, greeted);
    }

    void open() {
        // Must be set before anything is sent, as send() drops messages until then.
        _isOpen = true;
        _reports->opened();
        read();
    }

    void read() { _stream.async_read(_incoming, then(&NetworkLine::receive)); }

    void receive() {
        _reports->received(beast::buffers_to_string(_incoming.data()));
        // The next read appends to this buffer, so without clearing it each message would begin
        // with the ones before.
        _incoming.clear();
        read();
    }

    void write() {
        // The write uses these bytes in place. They stay put because appending to a deque doesn't
        // move its elements, and the first is removed only in written().
        const std::string &bytes = _outgoing.front();
        _stream.async_write(asio::const_buffer(bytes.data(), bytes.size()), then(&NetworkLine::written));
    }

    void written() {
        _outgoing.pop_front();
        // A close that was asked for during a write waits here: with three messages queued, all
        // three go out before the goodbye.
        if (!_outgoing.empty())
            write();
        else if (_isClosing)
            sayGoodbye();
    }

    void closeSoon() {
        // Later calls do nothing, so a second goodbye is never sent.
        if (std::exchange(_isClosing, true))
            return;
        // Nobody to say goodbye to yet. Cancelling makes the step under way finish with an error,
        // which leads to end(); as _isClosing is set by now, no failure is reported.
        if (!_isOpen) {
            _resolver.cancel();
            _stream.next_layer().close();
        } else if (_outgoing.empty()) {
            sayGoodbye();
        }
    }

    // The server's answer ends the reading, and with it the line.
    void sayGoodbye() {
        // The result isn't needed, since the pending read finishes too and calls end(). The
        // handler is there to keep the line alive until the goodbye is done.
        _stream.async_close(websocket::close_code::normal,
                            std::function<void(error_code)>([self = shared_from_this()](error_code) {}));
    }

    void end(error_code error) {
        // A read and a write can both fail when a connection breaks; the first to arrive does the
        // reporting.
        if (std::exchange(_hasEnded, true))
            return;
        _isOpen = false;
        // A close by either side isn't a failure. The error has to go before closed(), because
        // SocketReports drops whatever comes after it.
        if (error && error != websocket::error::closed && !_isClosing)
            _reports->failed(error.message());
        _reports->closed();
        // Ends what is still waiting, so that those handlers let go of the line and it can be
        // destroyed.
        _patience.cancel();
        _stream.next_layer().close();
    }

    const WebAddress _address;
    const std::shared_ptr<SocketReports> _reports;
    tcp::resolver _resolver;
    asio::steady_timer _patience; // for the connection, until the web socket greets
    // The false leaves out support for compressed messages.
    websocket::stream<Wire, false> _stream;
    beast::flat_buffer _incoming;
    std::deque<std::string> _outgoing; // the first is being written
    bool _isOpen = false;
    bool _isClosing = false;
    bool _hasEnded = false;
};

} // namespace

std::shared_ptr<SocketLine> SocketLine::connect(const WebAddress &address, std::shared_ptr<SocketReports> reports) {
    // May go at the end of this function: the TLS stream made from it holds its own reference to
    // OpenSSL's context.
    asio::ssl::context security(asio::ssl::context::tls_client);
    const bool isSecure = address.scheme == "wss";
    // "set1" takes another reference to the store, so all secure connections share the one that
    // Network keeps.
    if (isSecure)
        SSL_CTX_set1_cert_store(security.native_handle(), Network::authorities().get());
    const auto line = std::make_shared<NetworkLine>(address, std::move(reports), isSecure ? &security : nullptr);
    line->start();
    return line;
}

} // namespace engine
