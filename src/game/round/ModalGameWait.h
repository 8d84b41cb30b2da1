#pragma once

#include "ui/modals/MonoModal.h"

// Keeps the player company while the game server is slow to begin a game, and lets him go back to town. Nothing is lost
// by that, since no card was dealt. Whoever made it closes it.
class ModalGameWait : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalGameWait> Make(std::function<void()> leave);

    void tapLeave();
    void processInput() override { tapLeave(); }

private:
    std::function<void()> _leave;
};
