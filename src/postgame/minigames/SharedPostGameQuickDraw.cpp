/*
 * Runs a shooting round in which targets cross a lane and a tap is judged by how far a target is
 * from the sight. A hit adds to `progress`, which is counted in prizes, so its whole part is the
 * number earned. `Make` fills the trays and decides on the tutorial, and after the opening
 * animation `createTargets` sends out the targets. Shooting starts at once, or when the tutorial
 * has ended. The last target or a timer, whichever is first, calls `targetsDone`, and from there
 * `awardPrizes`, `leave` and `done` follow in turn.
 */
#include "postgame/minigames/SharedPostGameQuickDraw.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/stampede/ChickletQuickDrawTarget.h"
#include "postgame/experience/SharedXp.h"
#include "postgame/minigames/ChickletQuickDrawNotch.h"
#include "postgame/minigames/ChickletQuickDrawPrize.h"
#include "postgame/minigames/SharedQuickDrawMovingTarget.h"
#include "server/commands/catalogue/GameCommands.h"
#include "tutorial/playback/Tutorials.h"
#include "ui/input/ModalBlocker.h"
#include "ui/lists/MonoTray.h"
#include "ui/popups/SharedTextPlaceable.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/Localization.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

// Distances from the middle of the sight.
constexpr float bullseyeReach = 20;
constexpr float hitReach = 127;
constexpr float worthlessAt = 129; // a little further, so that every hit earns something
constexpr float tutorialHoldsAt = 10;

constexpr Localization::FixedText bullseyePoints{"BULLSEYE_POINTS"};

// The part of a prize that a bullseye is worth: with 0.5, two of them earn one prize.
float gainOfBullseye() {
    return Helpers::settingFloat("quick_draw_bullseye_reward_percentage");
}

float secondsBetweenTargets() {
    return Helpers::settingFloat("moving_target_delay");
}

MonoTray::TypeRows activePrizes() {
    const auto table = TypeSelect::Select("quick_draw_prizes");
    return table ? table->where("active", "=", 1)->sort("sort_order") : MonoTray::TypeRows();
}

} // namespace

REGISTER(SharedPostGameQuickDraw, Component) {
    field("_prizeProgress", &SharedPostGameQuickDraw::_prizeProgress).required();
    field("_targetArea", &SharedPostGameQuickDraw::_targetArea).required();
    field("_lane", &SharedPostGameQuickDraw::_lane).required();
    field("_smokeEffect", &SharedPostGameQuickDraw::_smokeEffect).required();
    field("_recoil", &SharedPostGameQuickDraw::_recoil).required();
    field("_prizeTray", &SharedPostGameQuickDraw::_prizeTray).required();
    field("_prizeNotchTray", &SharedPostGameQuickDraw::_prizeNotchTray).required();
    field("_readyText", &SharedPostGameQuickDraw::_readyText).required();
    method("tapFire", &SharedPostGameQuickDraw::tapFire);
}

// --- Opening ---

Ref<SharedPostGameQuickDraw> SharedPostGameQuickDraw::Make(int targetCount, Callback callback) {
    // Without active prizes there is no round: the callback runs before this returns, and the
    // caller gets null.
    const MonoTray::TypeRows prizes = activePrizes();
    if (prizes.empty()) {
        if (callback)
            callback();
        return nullptr;
    }
    const auto panel = Helpers::create<SharedPostGameQuickDraw>("shared/sharedPostGameQuickDraw");
    panel->_callback = std::move(callback);
    panel->_targetCount = targetCount;
    panel->prizeCount = int(prizes.size());
    for (const Object &cell : panel->_prizeTray->fillWith(prizes, true))
        panel->_quickDrawPrizes.push_back(cell->component<ChickletQuickDrawPrize>());
    panel->_prizeNotchTray->fillWith(prizes, true).back()->component<ChickletQuickDrawNotch>()->hideNotch();
    panel->startTutorial();
    panel->open();
    return panel;
}

void SharedPostGameQuickDraw::startTutorial() {
    constexpr std::string_view key = "tutorial_quick_draw";
    _tutorial = Helpers::TutorialAvailable(key, "") && Game::Me()->personal()->getInt("seen_quickdraw") == 0;
    // One that is refused or broken off must not keep the target for ever.
    if (_tutorial)
        PWUtils::PlayTutorial(key, [self = Ref(this)](bool) {
            if (self)
                self->tutorialOver();
        });
}

void SharedPostGameQuickDraw::open() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    _prizeProgress->setFillAmount(0);
    _readyText->transform().setScale(0);
    object().transform().setScale(0);
    Sequence::make()
        .append(scale(this, 1, 0.5f).ease(Ease::OutElastic))
        .call(this, [] { SoundPlayer::PlaySound("PostGame/QuickDraw/yeehaw"); })
        .append(scale(_readyText, 1, 0.2f).ease(Ease::OutElastic))
        .append(shakeRotation(_readyText, 1.5f, 20, {.vibrato = 20, .randomness = 20, .fadeOut = false}))
        .append(scale(_readyText, 0, 0.75f).ease(Ease::InBack))
        .call(this, [this] { createTargets(); });
}

void SharedPostGameQuickDraw::createTargets() {
    SoundPlayer::PlaySound("Core/gun_cock1");
    const auto bar = Scene::first<SharedPowerupUI>();
    const auto cells = bar ? bar->targetChicklets() : std::vector<SharedPowerupUI::Target>();
    // With three cells and five targets, the last three targets all start from the third cell.
    for (int i = 0; i < _targetCount; ++i) {
        // One that has no cell comes from the last.
        const Object origin =
            cells.empty() ? nullptr : cells[std::min(std::size_t(i), cells.size() - 1)]->targetHolder();
        Callback flown;
        // Only the last target reports the end of its flight. A sole target that serves the
        // tutorial doesn't; the timer of `startShooting` ends that round.
        if (i + 1 == _targetCount && !(_tutorial && i == 0))
            flown = [this] { targetsDone(); }; // targets go with the panel
        _targets.push_back(
            SharedQuickDrawMovingTarget::Make(secondsBetweenTargets() * float(i), _targetArea, origin, flown, _lane));
    }
    if (bar)
        bar->hideQuickDrawTargets();
    // During the tutorial shots stay off until `tutorialOver`. An empty list starts the timer
    // right here, since `tutorialOver` returns early on it and the round would not end.
    if (_tutorial && !_targets.empty())
        _targets.front()->object().setName("tutorialTarget");
    else
        startShooting();
}

void SharedPostGameQuickDraw::startShooting() {
    _listenForShots = true;
    // With a delay of 1.5 s and five targets the timer runs 5 * 1.5 + 2 = 9.5 s. It ends the round
    // even when the last target doesn't report.
    after(secondsBetweenTargets() * float(_targetCount) + 2, this, [this] { targetsDone(); });
}

// --- The tutorial ---

void SharedPostGameQuickDraw::update() {
    // The offset is compared with its sign: a target still to the right of the sight has a
    // positive one, and the first frame at 10 or less holds them all.
    if (!_tutorial || tutorialShotReady || _targets.empty() || offsetOf(_targets.front()) > tutorialHoldsAt)
        return;
    for (const Target &target : _targets)
        target->pause();
    // A frame may carry the target past the sight, so it is put right on it; the shot that
    // `tutorialOver` fires then has distance 0 and is a bullseye.
    _targets.front()->object().transform().setWorldPosition(_targetArea->transform().worldPosition());
    tutorialShotReady = true;
}

void SharedPostGameQuickDraw::tutorialOver() {
    // Clearing the flag makes a second call do nothing. If the tutorial ends before there are
    // targets, `createTargets` finds the flag cleared and starts the shooting itself.
    if (!std::exchange(_tutorial, false) || _targets.empty())
        return;
    // Comes before `tapFire`, which ignores taps until `_listenForShots` is set.
    startShooting();
    if (tutorialShotReady) // not when it was broken off before
        tapFire();
    for (const Target &target : _targets)
        target->resume();
}

// --- Shooting ---

float SharedPostGameQuickDraw::offsetOf(const Target &target) const {
    // Both positions count in the lane's coordinates; the result is positive right of the sight
    // and negative left of it.
    return target->object().transform().localPosition().x -
           _lane->transform().toLocal(_targetArea->transform().worldPosition()).x;
}

void SharedPostGameQuickDraw::tapFire() {
    if (!_listenForShots)
        return;
    // After `targetsDone` a tap can still hit until `awardPrizes` runs, but without the shot sound
    // and recoil.
    if (!_targetsDone) {
        SoundPlayer::PlaySound("Core/gun_shot_quick");
        _recoil->setTrigger("fire");
    }
    // Takes the first match in launch order, not the nearest: with offsets of -100 and 30 the
    // older target, at -100, is hit.
    const auto struck =
        std::ranges::find_if(_targets, [this](const Target &target) { return std::abs(offsetOf(target)) < hitReach; });
    if (struck == _targets.end())
        return;
    const Target target = *struck;
    _targets.erase(struck);
    const float distance = std::abs(offsetOf(target));
    addProgress(distance < bullseyeReach ? hitBullseye(target) : hitOffCentre(target, distance));
    _smokeEffect->setTrigger("smoke");
}

float SharedPostGameQuickDraw::hitBullseye(const Target &target) {
    const int points = Helpers::settingInt(SettingId::PointsOfBullseye);
    announce(LocalizationLoader::GetLocalized(bullseyePoints, {Helpers::Grouped(points)}), 25,
             "PostGame/QuickDraw/metalPingLoud");
    target->hit(true);
    if (const auto bar = Scene::first<SharedTopGameBar>(); bar && bar->scoreArea()) {
        SharedXp::Make(target->object().transform().worldPosition(), bar->scoreArea(), false, 0,
                       ScoreManager::Landing(points), PostXPAnimation::Destroy, CanvasManager::Layer::TopMost, 169);
    }
    Server::StatsLog("quick_draw_bullseyes", 1, nullptr);
    return gainOfBullseye();
}

float SharedPostGameQuickDraw::hitOffCentre(const Target &target, float distance) {
    // The root makes the gain drop fast next to the bullseye and more slowly further out. At
    // distance 47.25 it is sqrt(27.25 / 109) = 0.5, which leaves half the gain. `tapFire` passes
    // distances from 20 to just under 127, so the value under the root can't be negative.
    const float gain = gainOfBullseye() * (1 - std::sqrt((distance - bullseyeReach) / (worthlessAt - bullseyeReach)));
    // Cut to whole percent for display, so a hit at the rim can read 0 and still add to
    // `progress`.
    const int percent = int(100 * gain);
    announce(Helpers::Percent(percent), float(percent / 4), "PostGame/QuickDraw/metalPingSoft");
    target->hit(false);
    return gain;
}

void SharedPostGameQuickDraw::announce(const std::string &text, float intensity, const char *sound) {
    after(0.1f, this, [sound] { SoundPlayer::PlaySound(sound); });
    const glm::vec3 raise(0, 24 * CanvasManager::PixelsPerUnit(), 0);
    SharedTextPlaceable::Make(text, _targetArea->transform().worldPosition() + raise, intensity);
}

void SharedPostGameQuickDraw::addProgress(float gain) {
    progress += gain;
    const std::size_t earned = prizesEarned();
    if (const auto powerups = Game::Context<PowerupManager>())
        powerups->setQuickDrawRewardCount(int(earned));
    // With four prizes and a progress of 1.5 the bar goes to 0.375 and one prize is unlocked.
    fill(_prizeProgress, std::min(progress / float(prizeCount), 1.0f), 0.2f);
    for (std::size_t i = 0; i < earned; ++i)
        _quickDrawPrizes[i]->unlockedAnimation();
}

std::size_t SharedPostGameQuickDraw::prizesEarned() const {
    // Rounds down and clamps: 2.9 gives 2, and 7.3 with five prizes gives 5. The lower bound comes
    // before the conversion, since a float of -1 or less has no defined value as an unsigned
    // number.
    return std::min(std::size_t(std::max(progress, 0.0f)), _quickDrawPrizes.size());
}

// --- The end ---

void SharedPostGameQuickDraw::targetsDone() {
    // Reached from the last flight and from the timer; the first call counts and the other does
    // nothing.
    if (!std::exchange(_targetsDone, true))
        after(1.5f, this, [this] { awardPrizes(); });
}

void SharedPostGameQuickDraw::awardPrizes() {
    _listenForShots = false; // a later hit would light a prize that isn't paid
    const std::size_t count = prizesEarned();
    if (count == _quickDrawPrizes.size())
        Server::StatsLog("quick_draw_perfect", 1, nullptr);
    // No prize means no landing that would call `leave`.
    if (count == 0)
        return leave();
    // Set in full before the first flight starts, so that the count can't reach zero while prizes
    // are still to be sent.
    _flyingPrizes = count;
    for (std::size_t i = 0; i < count; ++i)
        _quickDrawPrizes[i]->atoB(0.6f * float(i + 1), [self = Ref(this)] {
            if (self && --self->_flyingPrizes == 0)
                self->leave();
        });
}

void SharedPostGameQuickDraw::leave() {
    scale(this, 0.1f, 0.5f).ease(Ease::InBack).onComplete(this, [this] { done(); });
}

void SharedPostGameQuickDraw::done() {
    // Taken out before the panel that holds it is destroyed, and run when the dialog has reported
    // itself closed.
    const Callback callback = std::exchange(_callback, nullptr);
    object().component<ModalBlocker>()->modalClosed();
    object().destroy();
    if (callback)
        callback();
}
