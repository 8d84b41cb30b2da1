#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Button;
}

// The claim button of one page of the puzzle book. It works once, when every puzzle of the page has been completed.
class PuzzleGroupClaimMachine : public MonoStateMachine {
    REGISTERED;

public:
    void init(int groupId);
    void tapClaim();

private:
    struct StateClaimable : MonoState {};
    struct StateClaiming : MonoState {};
    struct StateClaimed : MonoState {};

    void afterClaimed(int groupId);

    engine::Ref<engine::Button> _claimButton;
    int _groupId = 0;
};
