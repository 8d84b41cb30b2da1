#pragma once

#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class PolishingTextTween;
namespace engine {
class Image;
}

// One row of a `SharedAnimatedLeaderboard`, with the player's face. Its receivers show "rank", "name" and "delta", the
// score.
class ChickletAnimatedLeaderboard : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource row) override;

    Object scoreObj() const;
    // Points fly onto the score and go into it. It gives way to them, or the two would read as one number, until it
    // counts on.
    engine::Sequence receive(const engine::Movable &points);
    void animateScore(double value);
    void animateRank(double value);

private:
    engine::Ref<PolishingTextTween> _rank;
    engine::Ref<PolishingTextTween> _score;
    engine::Ref<engine::Image> _face;
};
