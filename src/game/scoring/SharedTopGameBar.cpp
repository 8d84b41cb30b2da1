/*
 * Shows the state of the running game over the table and raises `onQuit` when the menu is tapped.
 * Score, streak count, current round and the end of the chest animation arrive through the
 * subscriptions taken in `addListeners`. The streak fills come by a direct call instead, with two
 * progress values that first move the two images and then set the mood of the bull. `make` has to
 * run before `addListeners` and before a round update, since it fetches the `StreakManager` and
 * builds the round nodes they use. A new minimum from `setMinStreak` shows with the next count
 * update.
 */
#include "game/scoring/SharedTopGameBar.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/FeatureUnlocker.h"
#include "engine/draw/Image.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "game/round/PlayState.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "postgame/experience/ChickletProgressTarget.h"
#include "postgame/report/ChestManager.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/effects/GlintSparkleAnimation.h"
#include "ui/lists/MonoTray.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

namespace {

constexpr Colour belowMinimum = Colour::rgb(0xB02E40);

// A whole bar takes a second.
Tween moveFill(const Ref<Image> &bar, float progress) {
    // Progress runs past 1 once a phase is exceeded, but a fill ends at 1. From a fill of 0.25, a
    // progress of 1.4 becomes 1 and the tween takes 0.75 seconds.
    const float amount = std::clamp(progress, 0.0f, 1.0f);
    // A tween left over from an earlier call would keep pulling the same fill towards its old
    // goal, so it has to go before the new one starts.
    motion::kill(bar);
    return fill(bar, amount, std::abs(bar->fillAmount() - amount));
}

} // namespace

REGISTER(SharedTopGameBar, MonoStateMachine) {
    field("_debugArea", &SharedTopGameBar::_debugArea).required();
    field("_levelIdText", &SharedTopGameBar::_levelIdText).required();
    // The one field here that isn't required: it may be null, and `setLeaveButtonInteractable`
    // tests for that.
    field("_menuButton", &SharedTopGameBar::_menuButton);
    field("_streakUnlocker", &SharedTopGameBar::_streakUnlocker).required();
    field("_streakProgressBar1", &SharedTopGameBar::_streakProgressBar1).required();
    field("_streakProgressBar2", &SharedTopGameBar::_streakProgressBar2).required();
    field("_explosionAnimator", &SharedTopGameBar::_explosionAnimator).required();
    field("_streakBullAnimator", &SharedTopGameBar::_streakBullAnimator).required();
    field("_minStreakText", &SharedTopGameBar::_minStreakText).required();
    field("_burstObject", &SharedTopGameBar::_burstObject).required();
    field("_scoreText", &SharedTopGameBar::_scoreText).required();
    field("_scorePolishingText", &SharedTopGameBar::_scorePolishingText).required();
    field("_roundNodeTray", &SharedTopGameBar::_roundNodeTray).required();
    field("_chestState", &SharedTopGameBar::_chestState).required();
    field("_coinDisplayParent", &SharedTopGameBar::_coinDisplayParent).required();
    field("_gemsDisplay", &SharedTopGameBar::_gemsDisplay).required();
    field("_doubleXpArea", &SharedTopGameBar::_doubleXpArea).required();
    method("tapMenu", &SharedTopGameBar::tapMenu);
    method("tapDebugArea", &SharedTopGameBar::tapDebugArea);
    state<StateNoFlame>("StateNoFlame");
    state<StateSmallFlame>("StateSmallFlame");
    state<StateMediumFlame>("StateMediumFlame");
    state<StateLargeFlame>("StateLargeFlame");
    // The chest states are entered on the machine in `_chestState`, not through the bar's own
    // `toState`.
    state<StateChestNone>("StateChestNone");
    state<StateChestActive>("StateChestActive");
    state<StateChestFound>("StateChestFound");
}

Ref<SharedTopGameBar> SharedTopGameBar::Make() {
    const auto bar = Helpers::create<SharedTopGameBar>(Helpers::settingString("shared_top_gamebar"));
    bar->make();
    return bar;
}

void SharedTopGameBar::make() {
    _debugArea->setActive(false);
    _scoreArea = &_scoreText->object();
    // Has to be set before `updateStreakCount` below, which asks it whether the minimum was
    // already reached.
    _streakManager = Game::Context<StreakManager>();
    _rounds = Game::Context<PlayState>()->rounds();
    // Nodes are added in round order, so a round's number, counted from 0, is also its index in
    // `_roundNodes`. The first starts as present, so round 0 needs no update of its own.
    for (int round = 0; round < _rounds; ++round) {
        const Object node = _roundNodeTray->addDefaultChicklet(ValueMap{{"state", round == 0 ? "present" : "future"}});
        _roundNodes.push_back(node->component<ChickletProgressTarget>());
    }
    _chestState->toState<StateChestNone>();
    _streakProgressBar1->setFillAmount(0);
    _streakProgressBar2->setFillAmount(0);
    _scorePolishingText->setValue(0);
    updateStreakCount(0);
}

void SharedTopGameBar::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    for (const Object &display : {_gemsDisplay, _coinDisplayParent})
        for (const auto &glint : display->componentsBelow<GlintSparkleAnimation>())
            glint->object().setActive(false);
}

void SharedTopGameBar::addListeners() {
    SceneObject &game = *Game::Context();
    // The subscriptions last as long as they stay in `_listeners`. Run this again without
    // `removeListeners` in between and each event would be handled twice.
    _listeners.push_back(
        game.component<ScoreManager>()->onScoreUpdated.add(this, [this](int score) { updateScore(score); }));
    _listeners.push_back(
        _streakManager->onStreakCountUpdated.add(this, [this](int count) { updateStreakCount(count); }));
    _listeners.push_back(
        game.component<PlayState>()->onCurrentRoundUpdated.add(this, [this](int round) { updateCurrentRound(round); }));
    _listeners.push_back(game.component<ChestManager>()->onChestAnimationComplete.add(this, [this] { chestFound(); }));
}

void SharedTopGameBar::removeListeners() {
    _listeners.clear();
}

void SharedTopGameBar::updateScore(int score) {
    _scorePolishingText->setValue(score);
}

void SharedTopGameBar::updateCurrentRound(int currentRound) {
    // Rounds count from 0, and a value equal to `_rounds` means that the last one is over. With 3
    // rounds, 1 makes node 1 present and node 0 past, while 3 only turns node 2 past. The two
    // range checks keep both indices inside `_roundNodes`.
    if (currentRound < _rounds)
        _roundNodes[std::size_t(currentRound)]->toState<ChickletProgressTarget::StatePresent>();
    if (currentRound > 0 && currentRound <= _rounds) {
        _roundNodes[std::size_t(currentRound - 1)]->toState<ChickletProgressTarget::StatePast>();
        SoundPlayer::PlaySound("Core/gun_shot");
    }
}

void SharedTopGameBar::addChest() {
    _chestState->toState<StateChestActive>();
}

void SharedTopGameBar::chestFound() {
    _chestState->toState<StateChestFound>();
}

void SharedTopGameBar::setDebugArea(int levelId) {
    _debugArea->setActive(true);
    _levelIdText->setText("Level ID: " + std::to_string(levelId));
}

void SharedTopGameBar::setLeaveButtonInteractable(bool interactable) {
    if (_menuButton)
        _menuButton->setInteractable(interactable);
}

// --- The streak ---

void SharedTopGameBar::updateStreakCount(int streakCount) {
    // The manager keeps a minimum once completed, so later streaks count as reached from their
    // first card. With a minimum of 5, a count of 3 reads "3/5" in the warning colour and 5 reads
    // "5" in white; after a draw the next streak starts as a white "0".
    const bool reached = streakCount >= _minStreak || _streakManager->minStreakCompleted();
    _minStreakText->setText(std::to_string(streakCount) + (reached ? "" : "/" + std::to_string(_minStreak)));
    _minStreakText->setColour(reached ? white : belowMinimum);
    _burstObject->setActive(reached);
}

void SharedTopGameBar::updateStreakBar(float streakOneProgress, float streakTwoProgress, Callback callback) {
    if (!_streakUnlocker->featureUnlocked())
        return;
    // The bull is given the goal values, not the moving fills, so it reacts when the movement
    // starts and not when it ends.
    moveFills(streakOneProgress, streakTwoProgress, std::move(callback));
    stirBull(streakOneProgress, streakTwoProgress);
}

void SharedTopGameBar::moveFills(float one, float two, Callback callback) {
    // Compared before the tweens start, while the fills still show the old state. At one second
    // for a whole bar, the fill that drops further finishes last and so carries the callback.
    // Going from 1 and 0.4 to 1 and 0, the second drops by 0.4 against 0 and gets it.
    const bool oneDrainsMore = _streakProgressBar1->fillAmount() - one > _streakProgressBar2->fillAmount() - two;
    Tween first = moveFill(_streakProgressBar1, one);
    Tween second = moveFill(_streakProgressBar2, two);
    if (callback)
        (oneDrainsMore ? first : second).onComplete(this, std::move(callback));
}

void SharedTopGameBar::stirBull(float one, float two) {
    // Only a rising sum sets off the flame; a drain, an undo or an unchanged value stays quiet.
    // Since the values aren't clamped here, the sum still grows with cards beyond a full phase. An
    // angry bull no longer takes the "hit", so its anger isn't interrupted.
    if (std::exchange(_progress, one + two) < one + two) {
        _explosionAnimator->setTrigger("flame");
        if (!_stampedeModeStarted && !_angryStarted)
            _streakBullAnimator->setTrigger("hit");
    }
    // Once the bull has left, its animator is no longer touched, even when the bar drains. The
    // flame above still answers to each rise.
    if (_stampedeModeStarted)
        return;
    if (two >= 1) {
        if (isIn<StateLargeFlame>())
            return;
        _stampedeModeStarted = true;
        // The angry phase may have sped the animator up, so the leave animation is set back to
        // normal speed.
        _streakBullAnimator->setSpeed(1);
        _streakBullAnimator->setTrigger("leave");
    } else if (one >= 1) {
        // The exchange lets the trigger and the sound through once, though this branch runs again
        // with each update while phase one is full.
        if (!std::exchange(_angryStarted, true)) {
            _streakBullAnimator->setTrigger("angry");
            SoundPlayer::PlaySound("Core/streak/bull_annoyed");
        }
        // The bull grows faster as phase two fills: speed 1 at 0, about 1.33 at 0.5, and just
        // under 1.67 before the phase is full.
        _streakBullAnimator->setSpeed(two / 1.5f + 1);
    } else if (std::exchange(_angryStarted, false)) {
        // Reached when phase one is no longer full, by an undo or by the last step of a drain.
        // While phase two alone drains, `one` is still 1 and the bull stays angry.
        _streakBullAnimator->setTrigger("idle");
        _streakBullAnimator->setSpeed(1);
    }
}
