#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}

// The tenth level on the level arc, with the gift. The table "level_groups" divides a tournament's daily levels into
// runs; once the player has passed the end of the next unpaid one, a tap claims its payout.
class SharedLevelArcNodeFinal : public MonoStateMachine {
    REGISTERED;

public:
    void tapCollect();

    void started() override;

private:
    struct StateLoading : MonoState {};
    struct StateNoGift : MonoState {};
    struct StateGift : MonoState {};
    struct StateCurrent : MonoState {}; // the player stands on the group's last level
    struct StateCollecting : MonoState {};

    void load();
    void show(int dailyLevel);

    engine::Ref<engine::Text> _levelText;
    Object _promise; // the gift that isn't earned yet; shown only when there is one to come
};
