#include "gameserver/hosting/Wire.h"

#include "engine/base/Time.h"
#include "gameserver/Limits.h"

namespace gameserver {

namespace asio = boost::asio;

Wire::Wire(Socket plain, asio::ssl::context *security) : engine::Wire(std::move(plain), security) {
    Error ignored; // the first reading tells
    socket().set_option(asio::ip::tcp::no_delay(true), ignored);
    _address = socket().remote_endpoint(ignored).address();
}

void Wire::receive(const asio::mutable_buffer &buffer, const Done &done) {
    engine::Wire::receive(buffer, [self = shared_from_this(), done](Error error, std::size_t count) {
        if (count > self->_allowance) {
            self->close();
            return done(asio::error::message_size, 0);
        }
        self->_allowance -= count;
        done(error, count);
    });
}

void Wire::send(const std::vector<asio::const_buffer> &buffers, const Done &done) {
    engine::Wire::send(buffers,
                       [self = shared_from_this(), done](Error error, std::size_t count) { done(error, count); });
}

void Wire::beginWaiting() {
    _deadline = engine::Time::sinceStart() + limits::patience;
}

bool Wire::isOverdue() const {
    return _deadline && engine::Time::sinceStart() > *_deadline;
}

} // namespace gameserver
