#include "engine/net/SocketLine.h"

#include "engine/net/Network.h"
#include "engine/net/SocketReports.h"
#include "engine/net/SocketThread.h"
#include "engine/net/WebAddress.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <deque>

namespace engine {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using boost::system::error_code;
using tcp = asio::ip::tcp;

using Plain = websocket::stream<beast::tcp_stream>;
using Secure = websocket::stream<beast::ssl_stream<beast::tcp_stream>>;

constexpr std::chrono::seconds timeToConnect{15};
constexpr std::chrono::seconds silence{30}; // after half of it the line asks whether the server is still there
constexpr std::size_t longestMessage = 4 << 20;

// One connection. Everything but `send` and `close` happens on the socket thread; while something is under way, its
// handler keeps the line alive.
template <class Stream> class Line final : public SocketLine, public std::enable_shared_from_this<Line<Stream>> {
public:
    template <class... Arguments>
    Line(const WebAddress &address, std::shared_ptr<SocketReports> reports, Arguments &...arguments)
        : _address(address),
          _reports(std::move(reports)),
          _resolver(SocketThread::get().context()),
          _stream(SocketThread::get().context(), arguments...) {}

    void start() {
        asio::post(_stream.get_executor(), [self = this->shared_from_this()] {
            SocketThread::get().atEnd(self, [line = self.get()] { line->closeSoon(); });
            self->resolve();
        });
    }

    void send(std::string bytes) override {
        asio::post(_stream.get_executor(), [self = this->shared_from_this(), bytes = std::move(bytes)]() mutable {
            if (!self->_isOpen || self->_isClosing)
                return;
            self->_outgoing.push_back(std::move(bytes));
            if (self->_outgoing.size() == 1)
                self->write();
        });
    }

    void close() override {
        asio::post(_stream.get_executor(), [self = this->shared_from_this()] { self->closeSoon(); });
    }

private:
    // Goes on with a step when the one before went well.
    template <class Next> auto step(Next next) {
        return [self = this->shared_from_this(), next](error_code error, auto &&...) {
            if (error || (self->_isClosing && !self->_isOpen))
                self->end(error);
            else
                ((*self).*next)();
        };
    }

    void resolve() {
        _resolver.async_resolve(_address.host, _address.port,
                                [self = this->shared_from_this()](error_code error, tcp::resolver::results_type found) {
                                    if (error || self->_isClosing)
                                        return self->end(error);
                                    self->transport().expires_after(timeToConnect);
                                    self->transport().async_connect(found, self->step(&Line::secure));
                                });
    }

    void secure() {
        if constexpr (std::is_same_v<Stream, Secure>) {
            auto &stream = _stream.next_layer();
            SSL_set_tlsext_host_name(stream.native_handle(), _address.host.c_str());
            stream.set_verify_mode(asio::ssl::verify_peer);
            stream.set_verify_callback(asio::ssl::host_name_verification(_address.host));
            stream.async_handshake(asio::ssl::stream_base::client, step(&Line::greet));
        } else {
            greet();
        }
    }

    void greet() {
        transport().expires_never(); // from here on the web socket has its own limits
        _stream.set_option(websocket::stream_base::timeout{timeToConnect, silence, true});
        _stream.read_message_max(longestMessage);
        _stream.binary(true);
        _stream.async_handshake(_address.hostName(),
                                _address.path + (_address.query.empty() ? "" : "?" + _address.query),
                                step(&Line::open));
    }

    void open() {
        _isOpen = true;
        _reports->opened();
        read();
    }

    void read() { _stream.async_read(_incoming, step(&Line::receive)); }

    void receive() {
        _reports->received(beast::buffers_to_string(_incoming.data()));
        _incoming.clear();
        read();
    }

    void write() { _stream.async_write(asio::buffer(_outgoing.front()), step(&Line::written)); }

    void written() {
        _outgoing.pop_front();
        if (!_outgoing.empty())
            write();
        else if (_isClosing)
            sayGoodbye();
    }

    void closeSoon() {
        if (std::exchange(_isClosing, true))
            return;
        if (!_isOpen) {
            _resolver.cancel();
            transport().cancel();
        } else if (_outgoing.empty()) {
            sayGoodbye();
        }
    }

    // The server's answer ends the reading, and with it the line.
    void sayGoodbye() {
        _stream.async_close(websocket::close_code::normal, [self = this->shared_from_this()](error_code) {});
    }

    void end(error_code error) {
        if (std::exchange(_hasEnded, true))
            return;
        _isOpen = false;
        if (error && error != websocket::error::closed && !_isClosing)
            _reports->failed(error.message());
        _reports->closed();
        transport().close();
    }

    beast::tcp_stream &transport() { return beast::get_lowest_layer(_stream); }

    const WebAddress _address;
    const std::shared_ptr<SocketReports> _reports;
    tcp::resolver _resolver;
    Stream _stream;
    beast::flat_buffer _incoming;
    std::deque<std::string> _outgoing; // the first is being written
    bool _isOpen = false;
    bool _isClosing = false;
    bool _hasEnded = false;
};

} // namespace

std::shared_ptr<SocketLine> SocketLine::connect(const WebAddress &address, std::shared_ptr<SocketReports> reports) {
    if (address.scheme == "wss") {
        asio::ssl::context security(asio::ssl::context::tls_client);
        SSL_CTX_set1_cert_store(security.native_handle(), Network::authorities().get());
        const auto line = std::make_shared<Line<Secure>>(address, std::move(reports), security);
        line->start();
        return line;
    }
    const auto line = std::make_shared<Line<Plain>>(address, std::move(reports));
    line->start();
    return line;
}

} // namespace engine
