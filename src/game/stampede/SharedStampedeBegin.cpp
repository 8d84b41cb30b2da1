/*
 * Plays the opening of the stampede as two chained sequences. The first brings the title in and
 * out, and midway starts the second, which drives the bulls and their dust across the screen and
 * destroys the object when it ends. That destruction is also what lets the table go on, through
 * the continuation that `make` ties to the object.
 */
#include "game/stampede/SharedStampedeBegin.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/states/Continuation.h"
#include "core/values/Chance.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedPlayArea.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/scenery/SharedBackground.h"
#include "ui/sound/Music.h"
#include "ui/sound/MusicPlayListDefinition.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SharedStampedeBegin, Component) {
    field("_title", &SharedStampedeBegin::_title).required();
    field("_burst", &SharedStampedeBegin::_burst).required();
    // Both lists may be empty: the second sequence is then only the shake of the play area, and
    // still ends the object.
    field("_bulls", &SharedStampedeBegin::_bulls);
    field("_dustContainers", &SharedStampedeBegin::_dustContainers);
    field("_stampedeMusic", &SharedStampedeBegin::_stampedeMusic);
}

Ref<SharedStampedeBegin> SharedStampedeBegin::Make() {
    const auto opening = Helpers::create<SharedStampedeBegin>("shared/sharedStampedeBegin");
    opening->make();
    return opening;
}

void SharedStampedeBegin::make() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    const auto game = Game::Context<PlayState>();
    Continuation::Make(object(), game.get(), [game] { game->playArea()->stampedeAnimationOver(); });
    // Both start at nothing, since the first tweens grow them to 1.
    _title->transform().setScale(0);
    _burst->transform().setScale(0);
    SoundPlayer::PlaySound("Core/streak/bulls_running");
    Helpers::MusicStartNew(_stampedeMusic);
    animateTitle();
}

void SharedStampedeBegin::animateTitle() {
    const ShakeLook wobble{.vibrato = 15, .randomness = 15, .fadeOut = false};
    // Appended steps wait for the one before, joined ones run beside it. So the bulls set off when
    // the title has stopped shaking, and the fire sweeps over the cards 1.5 seconds later, when
    // the title has left. The cards own the timers of that sweep, so it goes on even if this
    // object has gone.
    Sequence::make()
        .append(scale(_title, 1, 0.5f).ease(Ease::OutBack))
        .join(scale(_burst, 1, 0.5f))
        .append(shakeRotation(_title, 2, 10, wobble).delay(0.2f))
        .join(shakePosition(_title, 1.5f, 25, {.vibrato = 25, .randomness = 25}))
        .call(this, [this] { animateBulls(); })
        .append(moveAnchoredY(_title, -2000, 1.5f).ease(Ease::InQuad))
        .join(scale(_burst, 0, 0.5f))
        .join(rotate(_title, {0, 0, 25}, 0.5f))
        .call(this, [] { Game::Context<PlayState>()->playArea()->animateBullCards(2); });
}

void SharedStampedeBegin::animateBulls() {
    const auto views = Game::Context<SharedObjectManager>();
    views->sharedBackground()->stampedeBegin();

    // So that they aren't all brown, nor all in step.
    constexpr std::array gaits{"", "red", "run1", "red1"};
    // All tweens join the shake, so the herd lasts as long as its slowest bull, 2.5 to 3.5
    // seconds.
    Sequence herd = Sequence::make();
    herd.append(shakePosition(views->sharedPlayArea(), 2.5f, 14, {.vibrato = 24}));
    for (std::size_t i = 0; i < _bulls.size(); ++i) {
        const float seconds = 2.5f + Helpers::RandomFloat(0, 1);
        _bulls[i]->setActive(true);
        // The triggers go round: with six bulls, the last (i = 5) takes `gaits[1]`, as the second
        // does.
        _bulls[i]->component<AnimationController>()->setTrigger(gaits[i % gaits.size()]);
        herd.join(moveAnchoredX(_bulls[i], 5000, seconds).relative().ease(Ease::Linear));
        if (i < _dustContainers.size()) {
            // Sharing the bull's time but covering 4500 instead of 5000, the dust falls behind it
            // steadily.
            herd.join(moveAnchoredX(_dustContainers[i], 4500, seconds).relative().ease(Ease::Linear));
            // At most 2 seconds, so it rises before the herd can be through.
            after(Helpers::RandomFloat(0, 2), this, [this] { raiseDust(); });
        }
    }
    herd.call(this, [this] { object().destroy(); });
}

void SharedStampedeBegin::raiseDust() {
    // The timers fire in a random order but the containers rise in that of the list. One timer is
    // set for each container used, which keeps `index` in range as long as the herd runs once.
    _dustContainers[index++]->child(0)->component<AnimationController>()->setTrigger("dust");
}
