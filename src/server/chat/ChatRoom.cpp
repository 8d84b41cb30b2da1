/*
 * Keeps a room's newest lines and passes the player's own to the server. A sent line isn't put
 * into the buffer here; lines get there through addToBuffer(). A quote keeps the server's fields
 * as they came and converts them when asked.
 */
#include "server/chat/ChatRoom.h"

#include "contract/ChatRooms.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"

using namespace engine;

static constexpr double shortestPause = 0.1; // between two lines of the player

void SocketManager::ChatRoom::setInfo(std::string name, ValueMap info) {
    _name = std::move(name);
    _info = std::move(info);
    _type = TypeSelect::Select("chat_rooms", _info["id"]);
}

void SocketManager::ChatRoom::addToBuffer(const std::shared_ptr<Quote> &q, bool sendEvent) {
    _buffer.push_back(q);
    while (_buffer.size() > ChatLines::kept)
        _buffer.pop_front();
    // The lines that a room brings along when it is joined are added without the event.
    if (sendEvent)
        onQuote.raise(q);
}

void SocketManager::ChatRoom::send(std::string_view text, ValueMap msg) {
    const double now = Time::sinceStart();
    // `_lastSend` begins at -1, so even a line at time 0 passes: 0 isn't below -0.9. Refused lines
    // don't move the time.
    if (text.find_first_not_of(" \t\r\n") == std::string_view::npos || now < _lastSend + shortestPause)
        return;
    _lastSend = now;
    // Set last, so they replace a "room" or "body" in the caller's map.
    msg.set("room", _name);
    msg.set("body", text);
    SocketManager::send("speak", msg);
}

// The room owns its quotes through the buffer, so a quote holds it weakly; otherwise neither would
// ever be freed.
SocketManager::Quote::Quote(const std::shared_ptr<ChatRoom> &chatRoom, ValueMap info)
    : _chatRoom(chatRoom), _info(std::move(info)) {}

std::string SocketManager::Quote::room() const {
    return convert::toText(_info["room"]);
}
std::string SocketManager::Quote::from() const {
    return convert::toText(_info["from"]);
}
std::string SocketManager::Quote::message() const {
    return convert::toText(_info["message"]);
}
std::string SocketManager::Quote::userId() const {
    return convert::toText(_info["user_id"]);
}
int SocketManager::Quote::time() const {
    return convert::toInt32(_info["time"]);
}
SocketManager::MessageType SocketManager::Quote::messageType() const {
    // A missing or unknown type counts as a player's line.
    return parseEnum<MessageType>(convert::toText(_info["send_type"])).value_or(MessageType::User);
}
