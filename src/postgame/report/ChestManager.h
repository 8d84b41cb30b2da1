#pragma once

#include "engine/object/Component.h"

// Counts the chests found on the cards of one game. A component of the play context.
class ChestManager : public engine::Component {
    REGISTERED;

public:
    void giveChest();
    int chest() const { return _chest; }

    engine::Event<> onChestFound;
    engine::Event<> onChestAnimationComplete; // raised by the card, when its chest has reached the top bar

private:
    int _chest = 0;
};
