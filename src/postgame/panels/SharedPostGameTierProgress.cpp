/*
 * Turns the server's answer to a win into a short show of tier progress. `Make` reads the
 * standings before and after the game, and `showGoal` sets the text, the start of the bar and its
 * goal `_progressPercent` before anything moves. A changed tier first has its emblem shown; then
 * both paths meet in `showNextTier`, which fills the bar and leads through `animateOut` to `done`.
 */
#include "postgame/panels/SharedPostGameTierProgress.h"

#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/Image.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "game/scoring/ScoreManager.h"
#include "progression/tournaments/TierStanding.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;
using Self = SharedPostGameTierProgress;

namespace {

// Part of this happens at once: the area is active and tiny from the call on, not from the tween's
// turn. In a sequence it therefore fits only as the first step.
Tween popUp(const Ref<SceneObject> &area) {
    area->setActive(true);
    area->transform().setScale(0.01f);
    return scale(area, 1, 0.25f);
}

} // namespace

REGISTER(SharedPostGameTierProgress, Component) {
    field("_newTierName", &Self::_newTierName).required();
    field("_newTierEmblem", &Self::_newTierEmblem).required();
    field("_newTierArea", &Self::_newTierArea).required();
    field("_progress", &Self::_progress).required();
    field("_tierEmblem", &Self::_tierEmblem).required();
    field("_helperText", &Self::_helperText).required();
    field("_background", &Self::_background).required();
}

Ref<Self> SharedPostGameTierProgress::Make(const ServerRequest::Ref &req, std::function<void()> callback) {
    const TierStanding standing(req->parsed()["tierInfo"], TierStanding::Pick::ByCategory);
    const TierStanding before(req->parsed()["oldTierInfo"], TierStanding::Pick::ByCategory);
    if (!standing.current()) {
        callback();
        return nullptr;
    }
    const auto panel = Helpers::create<Self>("shared/sharedPostGameTierProgress");
    panel->_callback = std::move(callback);
    TransformExtensions::SetCanvasLayer(panel->object(), CanvasManager::Layer::UI);
    panel->showGoal(standing);
    panel->_background->setActive(false);
    panel->_newTierArea->setActive(false);
    // A player who had no tier before the game counts as having reached a new one.
    if (before.current() && before.current()->id == standing.current()->id)
        panel->showNextTier();
    else
        panel->showNewTier(standing);
    return panel;
}

void SharedPostGameTierProgress::showGoal(const TierStanding &standing) {
    const auto next = standing.nextGoal();
    Helpers::SetContent(_tierEmblem, (next ? next : standing.current())->sprite());
    // At the top tier `_progressPercent` keeps its initial 1, so the bar later fills up whole.
    if (!next) {
        _helperText->setText(LocalizationLoader::GetLocalized("Source.MAX_TIER_REACHED"));
        return;
    }
    const std::string needed = Helpers::Grouped(next->enterScore - standing.score());
    _helperText->setText(LocalizationLoader::GetLocalized("Source.POINTS_TO_TIER", {needed, next->name()}));
    // At least 1, because the score of the game is divided by it below.
    const auto span = float(std::max<std::int64_t>(1, next->enterScore - standing.current()->enterScore));
    _progressPercent = standing.progressTowards(*next);
    // The standing is taken to include this game, so the game's share comes off for the start; its
    // `ScoreManager` must still exist here. With tiers at 1000 and 2000 and a progress of 0.6, a
    // game of 200 points starts the bar at 0.4. A game of 700 would give -0.1 and starts it at 0,
    // since part of it was earned below this tier.
    _progress->setFillAmount(std::max(0.f, _progressPercent - float(Game::Context<ScoreManager>()->score()) / span));
}

void SharedPostGameTierProgress::showNewTier(const TierStanding &standing) {
    Helpers::SetContent(_newTierEmblem, standing.current()->sprite());
    _newTierName->setText(standing.current()->name());
    SoundPlayer::PlaySound("Meta/levelup");
    Sequence::make()
        .append(popUp(_newTierArea))
        .wait(1)
        .append(scale(_newTierArea, 0.01f, 0.25f).ease(Ease::InQuad))
        .call(this, [this] {
            _newTierArea->setActive(false);
            showNextTier();
        });
}

void SharedPostGameTierProgress::showNextTier() {
    popUp(_background).onComplete(this, [this] { fillProgressBar(); });
}

void SharedPostGameTierProgress::fillProgressBar() {
    Sequence::make().append(fill(_progress, _progressPercent, 1)).wait(0.4f).call(this, [this] { animateOut(); });
}

void SharedPostGameTierProgress::animateOut() {
    scale(this, 0.1f, 0.5f).ease(Ease::InBack).onComplete(this, [this] { done(); });
}

void SharedPostGameTierProgress::done() {
    object().destroy();
    _callback();
}
