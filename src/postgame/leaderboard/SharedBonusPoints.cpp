/*
 * Shows the earned points on a dimmed screen, then asks for the tournament's leaderboard. With a
 * board, the panel joins two of its hooks: one lets the points fly into the lifted row, the other
 * clears the dimming at the end. Without a board, the label and the points shrink instead. Both
 * ways end in fadeOut(), which destroys the panel.
 */
#include "postgame/leaderboard/SharedBonusPoints.h"

#include "contract/EventType.h"
#include "core/creation/Creation.h"
#include "core/values/Formatting.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "postgame/leaderboard/ChickletAnimatedLeaderboard.h"
#include "postgame/leaderboard/SharedAnimatedLeaderboard.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedBonusPoints, Component) {
    field("_dimBox", &SharedBonusPoints::_dimBox).required();
    field("_bonusLabel", &SharedBonusPoints::_bonusLabel).required();
    field("_points", &SharedBonusPoints::_points).required();
}

Ref<SharedBonusPoints> SharedBonusPoints::Make(int points) {
    const auto panel =
        Helpers::create("shared/sharedBonusPoints", {}, CanvasManager::GetLayer(CanvasManager::Layer::Modal))
            ->component<SharedBonusPoints>();
    panel->_pointsEarned = points;
    panel->_points->setText(Helpers::Grouped(points));
    return panel;
}

void SharedBonusPoints::started() {
    fade(_dimBox, 1, 1);
    scale(_bonusLabel, 1, 1).ease(Ease::OutBack);
    // The request goes out only when the points have grown, so the board can't slide in during
    // that animation.
    scale(_points, 1, 1).ease(Ease::OutBack).onComplete(this, [this] {
        SharedAnimatedLeaderboard::MakeForCurrentEvent(
            EventType::SoloTournament, float(_pointsEarned), this, [this](const auto &board) { join(board); },
            [this] {
                scale(_bonusLabel, 0, 1).ease(Ease::InBack);
                scale(_points, 0, 1).ease(Ease::InBack);
                fadeOut(nullptr);
            });
    });
}

void SharedBonusPoints::join(const Ref<SharedAnimatedLeaderboard> &leaderboard) {
    _leaderboard = leaderboard;
    // The dim box already darkens the screen, and a second shade would darken it twice.
    _leaderboard->removeShade();
    _leaderboard->hookBeforeScrollToNewScore.add(this, [this](const Hook::Ref &run) { flyPoints(run); });
    _leaderboard->hookEnd.add(this, [this](const Hook::Ref &run) { fadeOut(run); });
    moveAnchoredX(_bonusLabel->parent(), -700, 0.6f); // out of the board's way
}

void SharedBonusPoints::flyPoints(const Hook::Ref &run) {
    scale(_bonusLabel, 0, 1).ease(Ease::Flash);
    // On the lifted row the points are in front of it, and go when it goes.
    const auto mine = _leaderboard->myChicklet();
    _points->object().setParent(&mine->object());
    // The board halts until the points have gone into the score; resuming lets it count up and
    // climb.
    mine->receive(_points).call(this, [run] { run->resume(); });
}

void SharedBonusPoints::fadeOut(const Hook::Ref &run) {
    // The board's last hook is held until the dimming has gone, and only then can the board
    // destroy itself.
    fade(_dimBox, 0, 1).onComplete(this, [this, run] {
        object().destroy();
        if (run)
            run->resume();
    });
}
