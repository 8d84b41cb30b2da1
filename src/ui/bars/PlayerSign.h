#pragma once

#include "engine/text/Text.h"

// Tells who is signed in: the name, the level and the coins, as the player's rows have them at any moment.
class PlayerSign : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    void refresh();

    engine::Ref<engine::Text> _name;
    engine::Ref<engine::Text> _number;
    engine::Ref<engine::Text> _level;
    engine::Ref<engine::Text> _coins;
};
