/*
 * Runs the tab of one chat room. process() has to come first, since it chooses the badge that
 * setActive() and turnOnAlert() work on. A tap doesn't change the tab itself but asks the panel
 * above it to show the room.
 */
#include "clubs/chat/ChickletChatClientRoom.h"

#include "clubs/chat/SharedChatClient.h"
#include "contract/ChatRooms.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"

REGISTER(ChickletChatClientRoom, MonoChicklet) {
    field("_counter", &ChickletChatClientRoom::_counter).required();
    field("_clubCounter", &ChickletChatClientRoom::_clubCounter).required();
    method("tapActive", &ChickletChatClientRoom::tapActive);
    method("tapInactive", &ChickletChatClientRoom::tapInactive);
    state<StateActive>("StateActive");
    state<StateInactive>("StateInactive");
}

TieInDataSource ChickletChatClientRoom::process(TieInDataSource room) {
    _chatTypeRow = room.type();
    const bool isTown = _chatTypeRow->id() == ChatRoomId::Town;
    _activeCounter = isTown ? _counter : _clubCounter;
    _activeCounter->setActive(false);
    // The badge of the other kind is destroyed, not hidden, so a tab stays with the kind of room,
    // town or club, that it was first given.
    if (const Object other = isTown ? _clubCounter : _counter)
        other->destroy();
    setActive(false);
    // Both values are added to the row's data before it is returned for binding.
    room.set("display_name", _chatTypeRow->getString("name"));
    room.set("icon", isTown ? "icons/home" : "icons/shield");
    return room;
}

void ChickletChatClientRoom::setActive(bool active) {
    if (active) {
        toState<StateActive>();
        _activeCounter->setActive(false);
    } else {
        toState<StateInactive>();
    }
}

void ChickletChatClientRoom::turnOnAlert() {
    // On an active tab this switches the badge off.
    _activeCounter->setActive(isIn<StateInactive>());
}

std::shared_ptr<SocketManager::ChatRoom> ChickletChatClientRoom::chatRoom() const {
    return lastDataSource()->get<SharedChatClient::Room>("chat_room");
}

// Both tap methods end here, and the panel ignores the request unless it is connected.
void ChickletChatClientRoom::tapActive() {
    object().componentAbove<SharedChatClient>()->toChatRoom(chatRoom());
}
