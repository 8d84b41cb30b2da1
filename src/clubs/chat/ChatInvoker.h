#pragma once

#include "engine/object/Component.h"

// Stands on each context that has the chat, and makes the panel if there is none yet. Screens and tutorials reach the
// panel through it; without a panel they do nothing.
class ChatInvoker : public engine::Component {
    REGISTERED;

public:
    static void showChat();
    static void hideChat();
    // In between, the panel lies on the layer of the tutorials, which can then point at it.
    static void beginTutorial();
    static void endTutorial();
    static void seenChat();

    void started() override;
};
