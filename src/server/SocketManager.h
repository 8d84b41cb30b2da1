#pragma once

#include "engine/base/Event.h"
#include "engine/object/Component.h"
#include "engine/value/ValueMap.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class TypeRow;
class User;

// The game's one connection to the chat server, for chat rooms and for messages from player to player. The first
// component of this class starts it; it then stays for the whole process and comes back by itself after every close.
class SocketManager : public engine::Component {
    REGISTERED;

public:
    enum class ConnectionStateType { NotConnected, Connected, Connecting };
    enum class MessageType { User, System }; // who wrote a line of chat
    class ChatRoom;
    class Quote;
    class P2PMessage;
    class P2PResponse;
    using SendCallback = std::function<void(const P2PResponse &)>;

    void created() override;
    static void StartSingleton();

    static ConnectionStateType ConnectionState();
    static void Connect();
    static void Close(); // a second later it connects again

    static std::vector<std::shared_ptr<ChatRoom>> ChatRooms(); // in the order of joining
    static void ChatRoomJoin(int typeId, std::string_view channelNameOverride = {});
    static void ChatRoomDepart(int typeId, std::string_view channelNameOverride = {});
    // Says something in the joined room of that kind.
    static void InjectChatMessage(MessageType messageType, int chatRoomType, std::string_view body);

    static std::vector<std::shared_ptr<P2PMessage>> P2PHistory(); // the newest first
    // The details are the player's name and picture. Nothing waits for a connection: without one the message is lost.
    static void P2PSendMessage(std::string_view recipientId, std::string_view cmd, engine::ValueMap msg,
                               bool includeSenderDetails, SendCallback sendCallback = nullptr);
    static void P2PSendMessage(const std::vector<std::string> &recipientIds, std::string_view cmd, engine::ValueMap msg,
                               bool includeSenderDetails, SendCallback sendCallback = nullptr);

    static engine::Event<ConnectionStateType> &OnConnectionStateChanged();
    static engine::Event<std::shared_ptr<ChatRoom>> &OnChatRoomJoined();
    static engine::Event<std::shared_ptr<ChatRoom>> &OnChatRoomDeparted(); // before it goes
    static engine::Event<std::shared_ptr<P2PMessage>> &OnP2PMessage();
};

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

// What another player's game told this one.
class SocketManager::P2PMessage {
public:
    explicit P2PMessage(engine::ValueMap msg);

    const std::string &cmd() const { return _cmd; }
    const engine::ValueMap &msg() const { return _msg; } // what came with it
    const std::string &fromId() const { return _from; }
    const std::string &fromDomain() const { return _fromDomain; }
    std::shared_ptr<User> from() const;
    double time() const { return _time; }
    double age() const;

private:
    engine::ValueMap _msg;
    std::string _cmd;
    std::string _from;
    std::string _fromDomain;
    double _time;
};

// Whether the chat server could deliver a message.
class SocketManager::P2PResponse {
public:
    explicit P2PResponse(engine::ValueMap report) : _obj(std::move(report)) {}
    int sent() const;

private:
    engine::ValueMap _obj;
};
