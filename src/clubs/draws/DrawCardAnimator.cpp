/*
 * Plays or pauses the card's tween by whether any draws are held, once on creation and then at
 * each update of the row that `ClubDraws` counts from.
 */
#include "clubs/draws/DrawCardAnimator.h"

#include "clubs/draws/ClubDraws.h"
#include "data/rows/MarrowenRow.h"
#include "engine/motion/AuthoredTween.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(DrawCardAnimator, Component) {
    field("_animation", &DrawCardAnimator::_animation).required();
}

void DrawCardAnimator::created() {
    updatePlaying();
    listen(ClubDraws::row()->onUpdate, [this](const auto &) { updatePlaying(); });
}

void DrawCardAnimator::updatePlaying() {
    if (ClubDraws::held() != 0)
        _animation->play();
    else
        _animation->pause();
}
