#pragma once

#include "engine/net/Wire.h"

#include <limits>
#include <optional>

namespace gameserver {

// A connection to one client. Whoever waits for the client says so, and the Listener closes the wire when that takes
// too long. Whatever is under way keeps the wire: the library's own pings may outlast whoever holds it.
class Wire final : public engine::Wire, public std::enable_shared_from_this<Wire> {
public:
    // Null for no TLS.
    Wire(Socket socket, boost::asio::ssl::context *security);

    const boost::asio::ip::address &address() const { return _address; } // of the client

    void receive(const boost::asio::mutable_buffer &buffer, const Done &done) override;
    void send(const std::vector<boost::asio::const_buffer> &buffers, const Done &done) override;

    // From now on, in place of any earlier wait.
    void beginWaiting();
    void endWaiting() { _deadline.reset(); }
    bool isOverdue() const;

    // The client may send so many bytes from now on, in place of any earlier allowance. More close the wire.
    void allow(std::size_t bytes) { _allowance = bytes; }

private:
    boost::asio::ip::address _address;
    std::optional<double> _deadline;
    std::size_t _allowance = std::numeric_limits<std::size_t>::max();
};

} // namespace gameserver
