#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}

// Keeps the player company while the game server is slow to begin a game or to count it, or to draw a club card, and
// lets him go back to town. That costs nothing: no card was dealt yet, or the result finds its way alone.
class ModalGameWait : public MonoModal {
    REGISTERED;

public:
    // Opens it unless the wait is over within a moment, and never over a page that the player reads; `pages` are open
    // where he waits. `words` is the key of what it says. The result ends the wait.
    static std::function<void()> Begin(engine::Owner owner, std::string words, std::function<void()> leave,
                                       int pages = 0);

    void tapLeave();
    void processInput() override { tapLeave(); }

private:
    struct Wait;
    static void show(const std::shared_ptr<Wait> &wait);

    engine::Ref<engine::Text> _words;
    std::function<void()> _leave;
};
