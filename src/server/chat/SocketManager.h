#pragma once

#include "engine/base/Event.h"
#include "engine/object/Component.h"
#include "engine/value/ValueMap.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The game's one connection to the chat server, for chat rooms and for messages from player to player. The first
// component of this class starts it; it then stays for the whole process and comes back by itself after every close.
class SocketManager : public engine::Component {
    REGISTERED;

public:
    enum class ConnectionStateType { NotConnected, Connected, Connecting };
    enum class MessageType { User, System }; // who wrote a line of chat
    class ChatRoom;                          // see ChatRoom.h
    class Quote;                             // there too
    class P2PMessage;                        // see P2PMessage.h
    class P2PResponse;                       // there too
    class SocketDisconnector;                // closes the connection when the game ends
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

    static std::vector<std::shared_ptr<P2PMessage>> P2PHistory(); // the newest hundred, the last one first
    // The details are the player's name and picture. Nothing waits for a connection: without one the message is lost.
    static void P2PSendMessage(std::string_view recipientId, std::string_view cmd, engine::ValueMap msg,
                               bool includeSenderDetails, SendCallback sendCallback = nullptr);
    static void P2PSendMessage(const std::vector<std::string> &recipientIds, std::string_view cmd, engine::ValueMap msg,
                               bool includeSenderDetails, SendCallback sendCallback = nullptr);

    static engine::Event<ConnectionStateType> &OnConnectionStateChanged();
    static engine::Event<std::shared_ptr<ChatRoom>> &OnChatRoomJoined();
    static engine::Event<std::shared_ptr<ChatRoom>> &OnChatRoomDeparted(); // before it goes
    static engine::Event<std::shared_ptr<P2PMessage>> &OnP2PMessage();

private:
    static void send(std::string_view type, const engine::ValueMap &frame);
};
