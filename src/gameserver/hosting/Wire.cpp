#include "gameserver/hosting/Wire.h"

#include "engine/base/Time.h"
#include "gameserver/Limits.h"

#include <boost/asio/ip/network_v6.hpp>

namespace gameserver {

namespace asio = boost::asio;

namespace {

asio::ip::address firstBits(const asio::ip::address &address, int count) {
    if (address.is_v4())
        return address;
    const asio::ip::address_v6 whole = address.to_v6();
    if (whole.is_v4_mapped())
        return asio::ip::make_address_v4(asio::ip::v4_mapped, whole);
    return asio::ip::network_v6(whole, std::uint16_t(count)).network();
}

} // namespace

asio::ip::address householdOf(const asio::ip::address &address) {
    return firstBits(address, limits::bitsOfHousehold);
}

asio::ip::address districtOf(const asio::ip::address &address) {
    return firstBits(address, limits::bitsOfDistrict);
}

Wire::Wire(Socket plain, asio::ssl::context *security)
    : engine::Wire(std::move(plain), security), _lastHeard(engine::Time::sinceStart()) {
    Error ignored; // the first reading tells
    socket().set_option(asio::ip::tcp::no_delay(true), ignored);
    const asio::ip::address address = socket().remote_endpoint(ignored).address();
    _household = householdOf(address);
    _district = districtOf(address);
}

void Wire::receive(const asio::mutable_buffer &buffer, const Done &done) {
    engine::Wire::receive(buffer, [self = shared_from_this(), done](Error error, std::size_t count) {
        if (count > self->_allowance) {
            self->close();
            return done(asio::error::message_size, 0);
        }
        self->_allowance -= count;
        self->noteMoved(count);
        done(error, count);
    });
}

void Wire::send(const std::vector<asio::const_buffer> &buffers, const Done &done) {
    engine::Wire::send(buffers, [self = shared_from_this(), done](Error error, std::size_t count) {
        self->noteMoved(count); // whoever takes an answer over a slow line isn't silent
        done(error, count);
    });
}

void Wire::noteMoved(std::size_t bytes) {
    _lastHeard = engine::Time::sinceStart();
    if (_deadline)
        *_deadline += double(bytes) / limits::slowestLine;
}

void Wire::beginWaiting() {
    _deadline = engine::Time::sinceStart() + limits::patience;
}

bool Wire::isOverdue() const {
    return _deadline && engine::Time::sinceStart() > *_deadline;
}

} // namespace gameserver
