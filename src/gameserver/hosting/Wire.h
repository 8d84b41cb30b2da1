#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/bind_handler.hpp>
#include <boost/beast/core/role.hpp>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace gameserver {

// A connection to one client, with TLS or without. Whoever waits for the client says so, and the Listener closes the
// wire when that takes too long.
class Wire : public std::enable_shared_from_this<Wire> {
public:
    // The libraries compile their operations anew for every type of handler and of connection: there is one of each.
    using Done = std::function<void(boost::system::error_code, std::size_t)>;
    using executor_type = boost::asio::io_context::executor_type;
    using Socket = boost::asio::basic_stream_socket<boost::asio::ip::tcp, executor_type>;

    // Null for no TLS.
    Wire(Socket socket, boost::asio::ssl::context *security);

    const boost::asio::ip::address &address() const { return _address; } // of the client

    void shakeHands(const Done &done);
    void receive(const boost::asio::mutable_buffer &buffer, const Done &done);
    void send(const std::vector<boost::asio::const_buffer> &buffers, const Done &done);
    // What is under way ends with an error.
    void close();

    // From now on, in place of any earlier wait.
    void beginWaiting();
    void endWaiting() { _deadline.reset(); }
    bool isOverdue() const;

    // The web socket may read so many bytes from now on, in place of any earlier allowance. More close the wire.
    void allow(std::size_t bytes) { _allowance = bytes; }

    // For the web socket's own operations.
    executor_type get_executor() { return socket().get_executor(); }
    template <class Buffers, class Handler> void async_read_some(const Buffers &buffers, Handler &&handler) {
        receiveAllowed(*boost::asio::buffer_sequence_begin(buffers), share(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler> void async_write_some(const Buffers &buffers, Handler &&handler) {
        send({boost::asio::buffer_sequence_begin(buffers), boost::asio::buffer_sequence_end(buffers)},
             share(std::forward<Handler>(handler)));
    }

private:
    Socket &socket() { return _secure ? _secure->next_layer() : _socket; }
    void receiveAllowed(const boost::asio::mutable_buffer &buffer, const Done &done);

    // Those handlers can't be copied. The library's own pings may outlast whoever holds the wire.
    template <class Handler> Done share(Handler &&handler) {
        return [alive = shared_from_this(),
                shared = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   boost::system::error_code error, std::size_t count) { (*shared)(error, count); };
    }

    Socket _socket;
    std::unique_ptr<boost::asio::ssl::stream<Socket>> _secure;
    boost::asio::ip::address _address;
    std::optional<double> _deadline;
    std::size_t _allowance = 0;
};

// How the library ends a web socket.
inline void beast_close_socket(Wire &wire) {
    wire.close();
}
template <class Handler> void async_teardown(boost::beast::role_type, Wire &wire, Handler &&handler) {
    wire.close();
    boost::asio::post(wire.get_executor(),
                      boost::beast::bind_front_handler(std::forward<Handler>(handler), boost::system::error_code()));
}

} // namespace gameserver
