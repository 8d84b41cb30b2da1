#pragma once

#include "core/states/Hook.h"
#include "engine/object/SceneObject.h"

class SharedAnimatedLeaderboard;
namespace engine {
class Image;
class Text;
} // namespace engine

// The points that a watched video has added to a won game: they grow on a dimmed screen and fly into the player's row
// of the tournament's leaderboard. It runs by itself and destroys itself.
class SharedBonusPoints : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedBonusPoints> Make(int points);

    void started() override;

private:
    void join(const engine::Ref<SharedAnimatedLeaderboard> &leaderboard);
    void flyPoints(const Hook::Ref &run);
    void fadeOut(const Hook::Ref &run); // null without a leaderboard

    engine::Ref<engine::Image> _dimBox;
    engine::Ref<engine::SceneObject> _bonusLabel;
    engine::Ref<engine::Text> _points;

    int _pointsEarned = 0;
    engine::Ref<SharedAnimatedLeaderboard> _leaderboard;
};
