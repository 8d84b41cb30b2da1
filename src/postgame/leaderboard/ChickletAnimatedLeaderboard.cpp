#include "postgame/leaderboard/ChickletAnimatedLeaderboard.h"

#include "engine/object/Register.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

REGISTER(ChickletAnimatedLeaderboard, MonoChicklet) {
    field("_rank", &ChickletAnimatedLeaderboard::_rank).required();
    field("_score", &ChickletAnimatedLeaderboard::_score).required();
}

Ref<SceneObject> ChickletAnimatedLeaderboard::scoreObj() const {
    return &_score->object();
}

void ChickletAnimatedLeaderboard::animateScore(double value) {
    _score->setValue(value);
}

void ChickletAnimatedLeaderboard::animateRank(double value) {
    _rank->setValue(value);
}
