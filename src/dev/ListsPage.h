#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/object/Waiting.h"

class ListLoader;
class MonoTray;
class PlusMinusControl;
class ToggleStateButton;
class ToggleStateGroup;

// The page dev/lists: a grid that follows the player's currencies, a lazy list of a thousand rows, and a list whose
// made-up server does what the controls beside it say.
class ListsPage : public MonoStateMachine {
    REGISTERED;

public:
    void started() override;

    void tapDig();
    void tapFindMe();
    void tapFetch();

private:
    struct StateSaddlebag : MonoState {};
    struct StateRollCall : MonoState {};
    struct StatePost : MonoState {};
    struct StateSights : MonoState {};

    void deliver();

    engine::Ref<MonoTray> _riders;
    engine::Ref<ListLoader> _letters;
    engine::Ref<ToggleStateGroup> _answer;
    engine::Ref<ToggleStateButton> _slow;
    engine::Ref<ToggleStateButton> _headed;
    engine::Ref<PlusMinusControl> _howMany;
    engine::Delay _coach;
};
