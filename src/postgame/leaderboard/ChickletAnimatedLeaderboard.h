#pragma once

#include "ui/lists/MonoChicklet.h"

class PolishingTextTween;

// One row of a `SharedAnimatedLeaderboard`. Its receivers show "rank", "name" and "delta", the score.
class ChickletAnimatedLeaderboard : public MonoChicklet {
    REGISTERED;

public:
    Object scoreObj() const; // where points fly to
    void animateScore(double value);
    void animateRank(double value);

private:
    engine::Ref<PolishingTextTween> _rank;
    engine::Ref<PolishingTextTween> _score;
};
