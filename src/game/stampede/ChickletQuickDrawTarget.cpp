/*
 * Switches a quick-draw cell between idle and active by its data, and drops its holder when the
 * game is lost.
 */
#include "game/stampede/ChickletQuickDrawTarget.h"

#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(ChickletQuickDrawTarget, MonoChicklet) {
    field("_targetHolder", &ChickletQuickDrawTarget::_targetHolder).required();
    state<StateIdle>("StateIdle");
    state<StateActive>("StateActive");
}

TieInDataSource ChickletQuickDrawTarget::process(TieInDataSource data) {
    // The mere presence of the key decides; its value isn't read.
    if (data.hasColumn("idle"))
        toState<StateIdle>();
    else
        toState<StateActive>();
    return data;
}

void ChickletQuickDrawTarget::animateLoss(float delay, std::function<void()> callback) {
    toState<StateIdle>();
    SoundPlayer::PlaySound("Core/cards/falling_whistle");
    // The size is taken before the change of layer and set again after it, so that the holder
    // keeps it.
    const glm::vec2 size = _targetHolder->transform().rect().size();
    TransformExtensions::SetCanvasLayer(*_targetHolder, CanvasManager::Layer::TopMost, true);
    _targetHolder->transform().setSize(size);
    // Falls 500 units from wherever it stands, within a second after the delay. The sound and the
    // idle state don't wait for the delay.
    Tween fall = moveAnchoredY(_targetHolder, -500, 1).relative().ease(Ease::InCubic).delay(delay);
    if (callback)
        fall.onComplete(this, std::move(callback));
}
