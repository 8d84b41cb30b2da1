#pragma once

#include "core/states/MonoStateMachine.h"
#include "server/chat/SocketManager.h"

class MonoTray;
namespace engine {
class InputField;
class Text;
} // namespace engine

// The chat panel: a tab for each joined room, the lines of one of them, and a line to write in. There is one for the
// whole run, made by the first `ChatInvoker`; it lies in front of every screen and slides out when a dialog opens.
// Its own state follows the socket, and that of `_buttonTab` says whether it is slid in.
//
//     SharedChatClient::InjectMessage(MessageType::System, ChatRoomId::Club, note, true);
class SharedChatClient : public MonoStateMachine {
    REGISTERED;

public:
    using MessageType = SocketManager::MessageType;
    using Room = std::shared_ptr<SocketManager::ChatRoom>;
    enum class ChatSlide { OutRight, OutBottom };
    class BackKey; // slides it out

    static engine::Ref<SharedChatClient> Make();
    static engine::Ref<SharedChatClient> Singleton(); // null before the first screen with a chat
    // Posts a note in the joined room of that type, and opens the panel there if asked to. While the room is away, the
    // player is told that own words (`User`) can't be said, and false comes back.
    static bool InjectMessage(MessageType messageType, int roomTypeId, std::string_view body, bool openToTab);

    // Off, even its handle is gone, until the lobby opens or the socket's state changes. It is off by itself on a
    // context without a `ChatInvoker`.
    void setChatActive(bool active);
    bool isOpen() const;
    void open();      // slides it in, unless it is open or off
    void openAgain(); // once no dialog is in front any more, like the next one
    void openToTab(int roomTypeId);
    void toChatRoom(const Room &room);

    void tapTab();
    void tapSend();

private:
    struct StateOff;
    struct StateNotConnected : MonoState {};
    struct StateConnecting : MonoState {};
    struct StateConnected;
    struct ParentStateButtonTab;
    struct StateVisible;
    struct StateHidden;

    static bool isInvited(); // the live context has the chat
    void make();
    void onFrame() override;
    void onConnectionStateChanged(SocketManager::ConnectionStateType state);
    void updateChatContext(const Object &newContext);
    void setPlaceholderText();
    std::shared_ptr<StateConnected> connected() const; // null in any other state
    void slide(bool in, float seconds);

    Object _container; // its pivot slides it
    Object _board;     // all but the handle; switched off while it is out of sight, so that lines cost nothing
    engine::Ref<MonoStateMachine> _buttonTab;
    engine::Ref<MonoTray> _channels;
    engine::Ref<MonoTray> _body;
    engine::Ref<engine::InputField> _textInput;
    engine::Ref<engine::Text> _placeholder;
    Object _allianceIndicator;
    Object _globalIndicator;
    ChatSlide _slide = ChatSlide::OutRight;
    bool _opensAgain = false;
    int _awaitedRoom = 0; // the type of the room to open at as soon as the dialogs have gone
    int _formerRoom = 0;  // the type of the room that was on show, until it is joined again
};
