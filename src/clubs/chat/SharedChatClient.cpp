/*
 * Slides the chat panel in and out and passes requests on to its rooms. Sending, switching rooms
 * and opening at a room go through connected(), so they lapse in any other state. What has to wait
 * for a dialog is kept in _opensAgain and _awaitedRoom, and onFrame() carries it out once no shade
 * is up. make() must follow creation directly, because it fills the singleton through which other
 * code finds the panel.
 */
#include "clubs/chat/SharedChatClient.h"

#include "clubs/chat/ChatInvoker.h"
#include "clubs/chat/SharedChatClientRooms.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/base/Static.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/InputField.h"
#include "server/chat/ChatRoom.h"
#include "social/friends/P2PListener.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/input/ModalBlocker.h"
#include "ui/lists/MonoTray.h"
#include "ui/text/Localization.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float slideSeconds = 0.25f, offSeconds = 0.5f;
Static<Ref<SharedChatClient>> singleton;

} // namespace

// The tab's states live on the button's object, so they reach the panel by looking upwards.
struct SharedChatClient::ParentStateButtonTab : MonoState {
    Ref<SharedChatClient> panel() const { return object().componentAbove<SharedChatClient>(); }
};

struct SharedChatClient::StateVisible : ParentStateButtonTab {
    void enter(const ValueMap &) override {
        const auto chat = panel();
        chat->slide(true, slideSeconds);
        chat->_allianceIndicator->setActive(false);
        chat->_globalIndicator->setActive(false);
        if (const auto rooms = chat->connected())
            rooms->markAsSeen();
        // In this state tapTab() means closing, so a modal that opens sends the panel away.
        MonoModal::OnModalOpen().listen(this, [chat](const auto &) { chat->tapTab(); });
        // A message box announces itself to nobody.
        ModalBlocker::OnShadeUp().listen(this, [chat] { chat->tapTab(); });
        P2PListener::PauseToasts(); // they would come and go behind the panel
    }
    // Undoes the pause made in enter(); the two must stay paired.
    void exit() override { P2PListener::UnpauseToasts(); }
};

struct SharedChatClient::StateHidden : ParentStateButtonTab {
    void enter(const ValueMap &) override { panel()->slide(false, slideSeconds); }
};

struct SharedChatClient::StateOff : ParentState<SharedChatClient> {
    void enter(const ValueMap &) override {
        motion::kill(_m->_container);
        // For a panel that slides to the right, pivot 0 leaves the handle in view; -1 is one more
        // width, which takes the handle away too. The tab becomes hidden only after that, and the
        // slide this asks for is refused by slide() because the panel is off.
        movePivotX(_m->_container, -1, offSeconds).onComplete(_m.get(), [chat = _m] {
            chat->_buttonTab->toState<StateHidden>();
            chat->_container->setActive(false);
        });
    }
    void exit() override {
        if (!_m) // the game ends
            return;
        // The container is switched on before it moves, and it moves to the slid-out place, so the
        // handle comes back and not the whole panel. slide() stops any quicker movement that
        // StateHidden has begun, so the half second applies.
        _m->_buttonTab->toState<StateHidden>();
        _m->_container->setActive(true);
        _m->slide(false, offSeconds);
    }
};

// It stands on the board, which is switched off while the panel is slid out.
class SharedChatClient::BackKey : public Component, public IBackReceiver {
    REGISTERED;

public:
    void processBackInput() override {
        // tapTab() toggles, so without this test the back key could also open the panel.
        if (Singleton()->isOpen())
            Singleton()->tapTab();
    }
};

REGISTER(SharedChatClient::BackKey, Component) {}

REGISTER(SharedChatClient, MonoStateMachine) {
    field("_container", &SharedChatClient::_container).required();
    field("_board", &SharedChatClient::_board).required();
    field("_buttonTab", &SharedChatClient::_buttonTab).required();
    field("_channels", &SharedChatClient::_channels).required();
    field("_body", &SharedChatClient::_body).required();
    field("_textInput", &SharedChatClient::_textInput).required();
    field("_placeholder", &SharedChatClient::_placeholder).required();
    field("_allianceIndicator", &SharedChatClient::_allianceIndicator).required();
    field("_globalIndicator", &SharedChatClient::_globalIndicator).required();
    field("_slide", &SharedChatClient::_slide);
    method("tapTab", &SharedChatClient::tapTab);
    method("tapSend", &SharedChatClient::tapSend);
    method("openToTab", &SharedChatClient::openToTab);
    state<StateOff>("StateOff");
    state<StateNotConnected>("StateNotConnected");
    state<StateConnecting>("StateConnecting");
    state<StateConnected>("StateConnected");
    state<StateVisible>("StateVisible");
    state<StateHidden>("StateHidden");
}

Ref<SharedChatClient> SharedChatClient::Make() {
    const auto chat = Helpers::create("shared/sharedChatClient")->component<SharedChatClient>();
    chat->make();
    return chat;
}

Ref<SharedChatClient> SharedChatClient::Singleton() {
    return *singleton;
}

bool SharedChatClient::InjectMessage(MessageType messageType, int roomTypeId, std::string_view body, bool openToTab) {
    const auto isMeant = [=](const Room &room) { return room->type() && room->type()->id() == roomTypeId; };
    // Only the player's own words need a joined room. Other messages are passed on even if no room
    // matches, and the result is true. A room may have no type yet, which counts as no match.
    if (messageType == MessageType::User && std::ranges::none_of(SocketManager::ChatRooms(), isMeant)) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.CHAT_OFFLINE"));
        return false;
    }
    SocketManager::InjectChatMessage(messageType, roomTypeId, body);
    if (openToTab && Singleton())
        Singleton()->openToTab(roomTypeId);
    return true;
}

void SharedChatClient::make() {
    *singleton = this;
    _allianceIndicator->setActive(false);
    _globalIndicator->setActive(false);
    _board->setActive(false);
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::DoNotDestroy);
    listen(SocketManager::OnConnectionStateChanged(), [this](auto state) { onConnectionStateChanged(state); });
    // The event reports changes only, so the state that holds now is applied once by hand.
    onConnectionStateChanged(SocketManager::ConnectionState());
    _buttonTab->toState<StateHidden>();
    listen(Game::OnContextChange(), [this](const Object &, const Object &opened) { updateChatContext(opened); });
    setPlaceholderText();
}

bool SharedChatClient::isInvited() {
    return bool(Game::Context<ChatInvoker>());
}

void SharedChatClient::onConnectionStateChanged(SocketManager::ConnectionStateType state) {
    using enum SocketManager::ConnectionStateType;
    // Without this, a change of the socket could bring back a panel that is off because the
    // context has no chat.
    if (!isInvited())
        return;
    if (state == Connected)
        toState<StateConnected>();
    else if (state == Connecting)
        toState<StateConnecting>();
    else
        toState<StateNotConnected>();
}

void SharedChatClient::updateChatContext(const Object &newContext) {
    // A context without a ChatInvoker turns the panel off. One with it turns the panel on again
    // only if it is "contextMain" and the panel is off; otherwise the state stays as it was.
    if (!isInvited())
        setChatActive(false);
    else if (newContext->name() == "contextMain" && isIn<StateOff>())
        toState<StateConnected>();
    setPlaceholderText();
}

void SharedChatClient::setPlaceholderText() {
    _placeholder->setText(LocalizationLoader::GetLocalized(Localization::ENTER_SOMETHING));
}

void SharedChatClient::setChatActive(bool active) {
    // Switching off twice must not enter StateOff again, as that would restart its movement.
    if (active)
        toState<StateConnected>();
    else if (!isIn<StateOff>())
        toState<StateOff>();
}

std::shared_ptr<SharedChatClient::StateConnected> SharedChatClient::connected() const {
    return std::dynamic_pointer_cast<StateConnected>(state());
}

bool SharedChatClient::isOpen() const {
    return _buttonTab->isIn<StateVisible>();
}

// A panel that is on its way off goes on with that.
void SharedChatClient::slide(bool in, float seconds) {
    // The test of exited() lets StateOff::exit() start a slide of its own while the off state is
    // being left.
    if (isIn<StateOff>() && !state()->exited())
        return;
    // To the right, x goes from 0 when out to 1 when in, and y is kept. To the bottom, x is 0 and
    // y goes from 1 when out to 0 when in.
    const glm::vec2 pivot = _slide == ChatSlide::OutRight ? glm::vec2(in ? 1 : 0, _container->transform().pivot().y)
                                                          : glm::vec2(0, in ? 0 : 1);
    // The board has to be on while it slides in. On the way out it stays on until the movement is
    // complete.
    if (in)
        _board->setActive(true);
    // Two tweens on one pivot would pull against each other, so the old one is stopped first.
    motion::kill(_container);
    movePivot(_container, pivot, seconds).onComplete(this, [this, in] { _board->setActive(in); });
}

void SharedChatClient::open() {
    if (!isOpen() && !isIn<StateOff>())
        _buttonTab->toState<StateVisible>();
}

void SharedChatClient::openAgain() {
    _opensAgain = true;
}

void SharedChatClient::openToTab(int roomTypeId) {
    if (!connected())
        return;
    // A closed panel doesn't open under a shade. The wish is kept instead, and a later one
    // replaces it, since there is room for one type.
    if (!isOpen() && ModalBlocker::IsAnyShadeUp()) {
        _awaitedRoom = roomTypeId;
        return;
    }
    // The connection is looked up when this runs, not when it is made, because it may be lost
    // during the delay below.
    const auto showRoom = [this, roomTypeId] {
        if (const auto rooms = connected())
            rooms->showRoomOfType(roomTypeId);
    };
    if (isOpen())
        return showRoom();
    open();
    after(0.1f, this, showRoom);
}

void SharedChatClient::onFrame() {
    MonoStateMachine::onFrame();
    if (ModalBlocker::IsAnyShadeUp())
        return;
    // The flag is cleared as it is read, so the panel opens once and not on every frame.
    if (std::exchange(_opensAgain, false))
        open();
    // Zero means that no room is awaited. The field is emptied before the call, and if the panel
    // isn't connected by then, openToTab() drops the wish.
    if (_awaitedRoom != 0)
        openToTab(std::exchange(_awaitedRoom, 0));
}

void SharedChatClient::toChatRoom(const Room &room) {
    if (const auto rooms = connected())
        rooms->show(room);
}

// open() refuses while the panel is off, so a tap can't bring it back from there.
void SharedChatClient::tapTab() {
    if (isOpen())
        _buttonTab->toState<StateHidden>();
    else
        open();
}

void SharedChatClient::tapSend() {
    if (const auto rooms = connected())
        rooms->send();
}
