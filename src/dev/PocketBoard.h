#pragma once

#include "engine/text/Text.h"

// Opens the dialogs about pocket cards and power-ups for the page dev/pocket, and counts how often one has called back.
class PocketBoard : public engine::Component {
    REGISTERED;

public:
    void tapRefill();
    void tapPanel();
    void tapWon();
    void tapLow();
    void tapPack(int currency);

private:
    std::function<void()> counting();

    engine::Ref<engine::Text> _said;
    int _calls = 0;
};
