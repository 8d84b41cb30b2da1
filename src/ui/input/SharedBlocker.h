#pragma once

#include "engine/object/Component.h"

// Swallows all taps on the layer `UI` and behind it, unseen, until it is closed. Dialogs still work.
class SharedBlocker : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedBlocker> Make();
    engine::Ref<SharedBlocker> make() { return this; }
    void close();

    void started() override;
};
