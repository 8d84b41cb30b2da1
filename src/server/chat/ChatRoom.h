#pragma once

#include "server/chat/SocketManager.h"

#include <deque>

class TypeRow;

// One line in a chat room.
class SocketManager::Quote {
public:
    using MessageType = SocketManager::MessageType;

    Quote(const std::shared_ptr<ChatRoom> &chatRoom, engine::ValueMap info);

    std::shared_ptr<ChatRoom> chatRoom() const { return _chatRoom.lock(); }
    const engine::ValueMap &info() const { return _info; }
    std::string room() const;
    std::string from() const; // the sender's name
    std::string message() const;
    std::string userId() const;
    int time() const;
    MessageType messageType() const;

private:
    std::weak_ptr<ChatRoom> _chatRoom;
    engine::ValueMap _info;
};

// A room that the server has put the player into, with its newest lines.
class SocketManager::ChatRoom : public std::enable_shared_from_this<ChatRoom> {
public:
    void setInfo(std::string name, engine::ValueMap info);
    void addToBuffer(const std::shared_ptr<Quote> &q, bool sendEvent);
    // Blank texts aren't sent, nor a second one within a tenth of a second.
    void send(std::string_view text, engine::ValueMap msg = {});

    const std::string &name() const { return _name; }
    const engine::ValueMap &info() const { return _info; }
    const std::deque<std::shared_ptr<Quote>> &buffer() const { return _buffer; } // the oldest first
    const std::shared_ptr<TypeRow> &type() const { return _type; }

    engine::Event<std::shared_ptr<Quote>> onQuote;

private:
    std::string _name;
    engine::ValueMap _info;
    std::deque<std::shared_ptr<Quote>> _buffer;
    std::shared_ptr<TypeRow> _type;
    double _lastSend = -1;
};
