#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}

// One of the first nine levels on the level arc, which shows the player's place within the present ten daily levels of
// the tournament. The place of its parent among its siblings says which; the tenth is a `SharedLevelArcNodeFinal`.
class SharedLevelArcNode : public MonoStateMachine {
    REGISTERED;

public:
    static constexpr int levelsOfArc = 10;

    // Of the arc on which that daily level lies: 1, 11, 21…
    static int FirstLevelOfArc(int dailyLevel) { return (dailyLevel - 1) / levelsOfArc * levelsOfArc + 1; }
    // Calls back whenever the server has moved the player on to the daily levels of another tournament.
    static void WhenLevelsBeginAnew(engine::Owner owner, std::function<void()> callback);

    void started() override;

private:
    struct StateLoading : MonoState {};
    struct StatePast : MonoState {};
    struct StatePresent : MonoState {};
    struct StateFuture : MonoState {};

    void load();
    void show(int dailyLevel);

    engine::Ref<engine::Text> _levelText;
    Object _pastShot; // stamped on a passed level
};
