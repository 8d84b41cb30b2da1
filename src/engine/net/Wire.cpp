/*
 * Gives the web socket layer one byte stream, plain or with TLS; whether _secure exists decides
 * which of the two each operation uses.
 */
#include "engine/net/Wire.h"

#include <boost/asio/ssl/host_name_verification.hpp>

namespace engine {

namespace asio = boost::asio;

Wire::Wire(Socket socket, asio::ssl::context *security) : _socket(std::move(socket)) {
    // The socket moves into the TLS stream, so from then on _socket is no longer the connection.
    if (security)
        _secure = std::make_unique<asio::ssl::stream<Socket>>(std::move(_socket), *security);
}

void Wire::greetServer(const std::string &host, const Done &done) {
    // Without TLS the callback runs inside this call, before it returns.
    if (!_secure)
        return done({}, 0);
    // Tells the server which host is wanted, so that it can choose its certificate. The checks
    // below must be set before the handshake, which is when they run.
    SSL_set_tlsext_host_name(_secure->native_handle(), host.c_str());
    _secure->set_verify_mode(asio::ssl::verify_peer);
    _secure->set_verify_callback(asio::ssl::host_name_verification(host));
    _secure->async_handshake(asio::ssl::stream_base::client, [done](Error error) { done(error, 0); });
}

void Wire::greetClient(const Done &done) {
    if (!_secure)
        return done({}, 0);
    _secure->async_handshake(asio::ssl::stream_base::server, [done](Error error) { done(error, 0); });
}

void Wire::receive(const asio::mutable_buffer &buffer, const Done &done) {
    // May deliver fewer bytes than the buffer holds.
    _secure ? _secure->async_read_some(buffer, done) : _socket.async_read_some(buffer, done);
}

void Wire::send(const std::vector<asio::const_buffer> &buffers, const Done &done) {
    _secure ? _secure->async_write_some(buffers, done) : _socket.async_write_some(buffers, done);
}

void Wire::close() {
    // Taking the error here keeps close from throwing, for example when the socket is closed
    // already.
    Error ignored;
    socket().close(ignored);
}

} // namespace engine
