#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/draw/Image.h"

// The smallest state machine, dev/sharedStatesTest: a star that turns red, blue and green for ever.
class SharedStatesTest : public MonoStateMachine {
    REGISTERED;

public:
    struct StateRed;
    struct StateBlue;
    struct StateGreen;

    static engine::Ref<SharedStatesTest> Make();
    engine::Ref<SharedStatesTest> make();

    void started() override;

private:
    struct StateTinting;

    engine::Ref<engine::Image> _star;
};
