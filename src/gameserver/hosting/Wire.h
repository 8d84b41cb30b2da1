#pragma once

#include "engine/net/Wire.h"

#include <limits>
#include <optional>

namespace gameserver {

// Whom an address counts for, as Limits.h tells. What begins alike has one household, and one district.
boost::asio::ip::address householdOf(const boost::asio::ip::address &address);
boost::asio::ip::address districtOf(const boost::asio::ip::address &address);

// A connection to one client. Whoever waits for the client says so, and the Listener closes the wire when that takes
// too long. Whatever is under way keeps the wire: the library's own pings may outlast whoever holds it.
class Wire final : public engine::Wire, public std::enable_shared_from_this<Wire> {
public:
    // Null for no TLS.
    Wire(Socket socket, boost::asio::ssl::context *security);

    // The client's.
    const boost::asio::ip::address &household() const { return _household; }
    const boost::asio::ip::address &district() const { return _district; }

    // A signed-in player has used it.
    void notePlayer() { _hasPlayer = true; }
    bool hasPlayer() const { return _hasPlayer; }
    double lastHeard() const { return _lastHeard; }

    // So many bytes of a request or for the client are in memory, in place of any earlier number.
    void hold(std::size_t bytes) { _held = bytes; }
    std::size_t held() const { return _held; }

    void receive(const boost::asio::mutable_buffer &buffer, const Done &done) override;
    void send(const std::vector<boost::asio::const_buffer> &buffers, const Done &done) override;

    // From now on, in place of any earlier wait. What comes or goes meanwhile makes it longer.
    void beginWaiting();
    void endWaiting() { _deadline.reset(); }
    bool isWaiting() const { return _deadline.has_value(); }
    bool isOverdue() const;

    // The client may send so many bytes from now on, in place of any earlier allowance. More close the wire.
    void allow(std::size_t bytes) { _allowance = bytes; }

private:
    void noteMoved(std::size_t bytes);

    boost::asio::ip::address _household;
    boost::asio::ip::address _district;
    bool _hasPlayer = false;
    double _lastHeard;
    std::size_t _held = 0;
    std::optional<double> _deadline;
    std::size_t _allowance = std::numeric_limits<std::size_t>::max();
};

} // namespace gameserver
