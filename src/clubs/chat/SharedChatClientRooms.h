#pragma once

#include "clubs/chat/SharedChatClient.h"

#include <set>

class ChickletChatClientRoom;

// The chat panel while it is connected: keeps tabs and lines in step with the socket's rooms, and sends what is typed.
struct SharedChatClient::StateConnected : ParentState<SharedChatClient> {
    void enter(const engine::ValueMap &parameters) override;
    void exit() override;

    void show(const Room &room);
    void showRoomOfType(int roomTypeId);
    void markAsSeen() const; // the room on show
    void send();

private:
    struct Tab {
        Room room;
        engine::Ref<ChickletChatClientRoom> cell;
        engine::Subscription lines;
    };

    void add(const Room &room);
    void remove(const Room &room);
    void forgetDraft();
    void forgetFormerClub();
    void showAnotherRoom();
    void sortTabs();
    void hear(const Room &room, const SocketManager::Quote &line);
    void alert(const Room &room) const;
    Object indicatorOf(const Room &room) const; // on the panel's handle
    void renderRoom() const;
    void scrollToNewest() const;
    engine::Ref<engine::SceneObject> render(const SocketManager::Quote &line) const;
    void loadPieces();
    void onNextFrame(bool &isPending, void (StateConnected::*work)());

    std::vector<Tab> _tabs;
    Room _currentRoom;
    std::size_t _chatMax = 0;
    std::set<int> _pieces; // of the running puzzle that the player can spare, by index
    bool _puzzleUpdating = false;
    bool _sorting = false;
};
