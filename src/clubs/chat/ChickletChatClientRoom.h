#pragma once

#include "server/chat/SocketManager.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// The tab of one room in the chat panel. Its data is the room's row of "chat_rooms", with the room as "chat_room".
class ChickletChatClientRoom : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource room) override;
    void setActive(bool active);
    void turnOnAlert(); // until the tab is active; an active one has none

    std::shared_ptr<SocketManager::ChatRoom> chatRoom() const;
    const std::shared_ptr<TypeRow> &chatTypeRow() const { return _chatTypeRow; }

    void tapActive();
    void tapInactive() { tapActive(); }

private:
    struct StateActive : MonoState {};
    struct StateInactive : MonoState {};

    Object _counter; // the town's badge
    Object _clubCounter;
    Object _activeCounter;
    std::shared_ptr<TypeRow> _chatTypeRow;
};
