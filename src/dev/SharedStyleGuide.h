#pragma once

#include "engine/object/Component.h"

// The page dev/sharedStyleGuide: the game's colours, text styles and buttons, each with the name that templates use.
class SharedStyleGuide : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedStyleGuide> Make();
    engine::Ref<SharedStyleGuide> make() { return this; }

    void started() override;

    void tapClose();
};
