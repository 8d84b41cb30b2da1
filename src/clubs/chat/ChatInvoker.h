#pragma once

// The handle at the screen's edge that opens the chat.
// Stand-in: there is no chat to show.
class ChatInvoker {
public:
    static void showChat() {}
    static void hideChat() {}
};
