/*
 * Carries text between a web socket and the chat. After the handshake the connection enters the
 * chat as a guest, then reads one message at a time, hands it over and reads again. In the other
 * direction the chat calls send(), which queues texts that write() and wrote() pass on one after
 * another. Each pending operation holds a shared pointer to the connection, so it ends once no
 * operation is left.
 */
#include "gameserver/hosting/ChatConnection.h"

#include "engine/base/Log.h"
#include "gameserver/Limits.h"
#include "gameserver/hosting/Wire.h"
#include "gameserver/protocol/Chat.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <deque>

namespace gameserver {

namespace beast = boost::beast;
using boost::system::error_code;
using Request = beast::http::request<beast::http::string_body>;

namespace {

// Lives for as long as one of its operations is under way.
class ChatConnection : public std::enable_shared_from_this<ChatConnection> {
public:
    ChatConnection(std::shared_ptr<Wire> wire, Chat &chat) : _wire(std::move(wire)), _stream(*_wire), _chat(chat) {}

    void start(const Request &request) {
        // The library pings a quiet client, and closes when no answer comes.
        _stream.set_option(beast::websocket::stream_base::timeout::suggested(beast::role_type::server));
        _stream.read_message_max(limits::chatMessageSize);
        const std::function<void(error_code)> accepted = [self = shared_from_this()](error_code error) {
            if (!error)
                self->enter();
        };
        _stream.async_accept(request, accepted);
    }

private:
    // The guest is this connection's own, and ends with it.
    void enter() {
        // Both functions hold a plain "this". A shared pointer would let the connection own itself
        // through _guest, and it would never end.
        _guest = _chat.enter([this](const std::string &text) { send(text); }, [this] { _wire->close(); });
        read();
    }

    void read() {
        _wire->allow(limits::chatFramesSize);
        const Wire::Done done = [self = shared_from_this()](error_code error, std::size_t) {
            error ? self->_wire->close() : self->hear();
        };
        _stream.async_read(_heard, done);
    }

    void hear() {
        const auto text = _heard.data();
        engine::guarded([&] { _chat.hear(*_guest, {static_cast<char *>(text.data()), text.size()}); });
        // The next read appends to the buffer, so without this the chat would hear the old message
        // again in front of the new one.
        _heard.clear();
        if (_guest->player) {
            _wire->notePlayer();
            _wire->endWaiting();
        }
        read();
    }

    void send(const std::string &text) {
        // A client that takes its messages too slowly is cut off, instead of letting the queue
        // grow without end.
        if (_unsentSize + text.size() > limits::unsentChatSize)
            return _wire->close();
        _unsentSize += text.size();
        _wire->hold(_unsentSize);
        _unsent.push_back(text);
        // The stream allows one write at a time. If the queue held something already, a write is
        // under way, and wrote() will come to this text.
        if (_unsent.size() == 1)
            write();
    }

    void write() {
        const Wire::Done done = [self = shared_from_this()](error_code error, std::size_t) {
            error ? self->_wire->close() : self->wrote();
        };
        // The buffer only points to the text, which must stay in place until wrote() removes it.
        // Adding to the end of a deque doesn't move the elements it has.
        _stream.async_write(boost::asio::const_buffer(_unsent.front().data(), _unsent.front().size()), done);
    }

    void wrote() {
        _unsentSize -= _unsent.front().size();
        _wire->hold(_unsentSize);
        _unsent.pop_front();
        if (!_unsent.empty())
            write();
    }

    // Declared before _stream, which refers to it: so it is there first and goes last.
    std::shared_ptr<Wire> _wire;
    beast::websocket::stream<engine::Wire &, false> _stream;
    Chat &_chat;
    std::shared_ptr<Chat::Guest> _guest;
    beast::flat_buffer _heard;
    std::deque<std::string> _unsent;
    std::size_t _unsentSize = 0;
};

} // namespace

void connectToChat(std::shared_ptr<Wire> wire, const Request &request, Chat &chat) {
    std::make_shared<ChatConnection>(std::move(wire), chat)->start(request);
}

} // namespace gameserver
