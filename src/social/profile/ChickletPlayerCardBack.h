#pragma once

#include "ui/lists/MonoChicklet.h"

// A card back on the player card, from a row of the shown player's "card_backs". A tap tells what earns it.
class ChickletPlayerCardBack : public MonoChicklet {
    REGISTERED;

public:
    void tapMe();
};
