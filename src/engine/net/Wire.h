#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/role.hpp>

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

// One connection over TCP, encrypted or not, as the web socket's library wants it. That library compiles its operations
// anew for every type of connection and of handler; with this class there is one of each, which saves a minute. The
// game server's connections derive from it.
class Wire {
public:
    using executor_type = boost::asio::io_context::executor_type;
    using Socket = boost::asio::basic_stream_socket<boost::asio::ip::tcp, executor_type>;
    using Error = boost::system::error_code;
    using Done = std::function<void(Error, std::size_t count)>;

    // Encrypted when there is a security.
    Wire(Socket socket, boost::asio::ssl::context *security);
    Wire(Wire &&) = default;
    virtual ~Wire() = default;

    executor_type get_executor() { return socket().get_executor(); }
    Socket &socket() { return _secure ? _secure->next_layer() : _socket; }

    // What comes before the first byte: at once when the connection isn't encrypted. A server must be who it says.
    void greetServer(const std::string &host, const Done &done);
    void greetClient(const Done &done);

    virtual void receive(const boost::asio::mutable_buffer &buffer, const Done &done);
    virtual void send(const std::vector<boost::asio::const_buffer> &buffers, const Done &done);
    void close(); // what is under way ends with an error

    // What the library calls.
    template <class Buffers, class Handler> void async_read_some(const Buffers &buffers, Handler &&handler) {
        receive(firstFilled(buffers), share(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler> void async_write_some(const Buffers &buffers, Handler &&handler) {
        send({boost::asio::buffer_sequence_begin(buffers), boost::asio::buffer_sequence_end(buffers)},
             share(std::forward<Handler>(handler)));
    }
    template <class Handler> friend void async_teardown(boost::beast::role_type, Wire &wire, Handler &&handler) {
        wire.close();
        boost::asio::post(wire.get_executor(),
                          [handler = std::forward<Handler>(handler)]() mutable { handler(Error()); });
    }
    friend void beast_close_socket(Wire &wire) { wire.close(); }

private:
    template <class Buffers> static boost::asio::mutable_buffer firstFilled(const Buffers &buffers) {
        auto buffer = boost::asio::buffer_sequence_begin(buffers);
        const auto end = boost::asio::buffer_sequence_end(buffers);
        while (buffer != end && boost::asio::mutable_buffer(*buffer).size() == 0)
            ++buffer;
        return buffer == end ? boost::asio::mutable_buffer() : boost::asio::mutable_buffer(*buffer);
    }
    // The library's handlers can't be copied.
    template <class Handler> static Done share(Handler &&handler) {
        return [shared = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   Error error, std::size_t count) { (*shared)(error, count); };
    }

    Socket _socket;
    std::unique_ptr<boost::asio::ssl::stream<Socket>> _secure;
};

} // namespace engine
