#include "gameserver/hosting/Wire.h"

#include "engine/base/Time.h"
#include "gameserver/Limits.h"

namespace gameserver {

namespace asio = boost::asio;
using boost::system::error_code;

Wire::Wire(Socket socket, asio::ssl::context *security) : _socket(std::move(socket)) {
    error_code ignored; // the first reading tells
    _socket.set_option(asio::ip::tcp::no_delay(true), ignored);
    _address = _socket.remote_endpoint(ignored).address();
    if (security)
        _secure = std::make_unique<asio::ssl::stream<Socket>>(std::move(_socket), *security);
}

void Wire::shakeHands(const Done &done) {
    if (_secure)
        _secure->async_handshake(asio::ssl::stream_base::server, [done](error_code error) { done(error, 0); });
    else
        done({}, 0);
}

void Wire::receive(const asio::mutable_buffer &buffer, const Done &done) {
    _secure ? _secure->async_read_some(buffer, done) : _socket.async_read_some(buffer, done);
}

void Wire::receiveAllowed(const boost::asio::mutable_buffer &buffer, const Done &done) {
    receive(buffer, [self = shared_from_this(), done](boost::system::error_code error, std::size_t count) {
        if (count > self->_allowance) {
            self->close();
            return done(boost::asio::error::message_size, 0);
        }
        self->_allowance -= count;
        done(error, count);
    });
}

void Wire::send(const std::vector<asio::const_buffer> &buffers, const Done &done) {
    _secure ? _secure->async_write_some(buffers, done) : _socket.async_write_some(buffers, done);
}

void Wire::close() {
    error_code ignored;
    socket().close(ignored);
}

void Wire::beginWaiting() {
    _deadline = engine::Time::sinceStart() + limits::patience;
}

bool Wire::isOverdue() const {
    return _deadline && engine::Time::sinceStart() > *_deadline;
}

} // namespace gameserver
