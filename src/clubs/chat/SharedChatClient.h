#pragma once

#include "server/chat/SocketManager.h"

// The chat panel.
// Stand-in: notes are posted, but there is no panel to open.
class SharedChatClient {
public:
    using MessageType = SocketManager::MessageType;
    static constexpr int townRoom = 1, clubRoom = 2; // rows of the table "chat_rooms"

    // Posts a note in the joined room of that type, and opens the panel there if asked to.
    static void InjectMessage(MessageType messageType, int roomTypeId, std::string_view body, bool /*openToTab*/) {
        SocketManager::InjectChatMessage(messageType, roomTypeId, body);
    }
};
