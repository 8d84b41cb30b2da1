#pragma once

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

    Object scoreObj() const; // where points fly to
    void animateScore(double value);
    void animateRank(double value);

private:
    engine::Ref<PolishingTextTween> _rank;
    engine::Ref<PolishingTextTween> _score;
    engine::Ref<engine::Image> _face;
};
