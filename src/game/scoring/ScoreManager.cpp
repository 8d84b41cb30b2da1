/*
 * Counts the points of one game and shows those of each play. A played card brings the base of the
 * player's level and the bonus of the streak; `scoreUpdate` adds them up, and all changes pass
 * through `setScore`, which raises `onScoreUpdated`. `created` must have found the streak manager
 * before the first card is played.
 */
#include "game/scoring/ScoreManager.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "game/cards/PlayCard.h"
#include "game/round/PlayState.h"
#include "game/scoring/SharedPointsOneUp.h"
#include "game/scoring/StreakManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/canvas/CanvasManager.h"

#include <cmath>

using namespace engine;

namespace {

int bonusOfStreak(int length) {
    float bonus = 0;
    if (const auto bonuses = TypeSelect::Select("streak_bonus"))
        for (const auto &row : *bonuses)
            if (row->getInt("streak_length") <= length)
                bonus = std::max(bonus, row->getFloat("xp_bonus"));
    return int(std::nearbyint(bonus));
}

// Above the card that it uncovers, whose rank the player reads next, and below the top bar.
void placeAbove(const SceneObject &card, SharedPointsOneUp &number) {
    constexpr float highest = 300; // below the upper edge, where it begins to rise
    TransformExtensions::SetCanvasLayer(number.object(), CanvasManager::Layer::TopMost);
    Transform &place = number.object().transform();
    // Set in world space and read back as an anchored position, which turns the card's place into
    // the coordinates of the number's parent.
    place.setWorldPosition(card.transform().worldPosition());
    // In a parent 2000 high this is 700, so a number that would stand at 750 is held at 700.
    const float top = number.object().parent()->transform().rect().height / 2 - highest;
    const glm::vec2 position = place.anchoredPosition();
    place.setAnchoredPosition({position.x, std::min(position.y + 100, top)});
}

} // namespace

REGISTER(ScoreManager, Component) {}

void ScoreManager::created() {
    _streakManager = object().component<StreakManager>();
}

void ScoreManager::addListeners() {
    const auto level = Game::Me() ? TypeSelect::Select("player_levels", Game::Me()->level()) : nullptr;
    // Without a player or a row for the level, a play brings only the bonus of its streak.
    _scoreIncrementAmount = level ? level->getInt("xp_per_card") : 0;

    const auto game = object().component<PlayState>();
    _listeners.push_back(game->playArea()->onCardPlayed.add(this, [this](const auto &card) { scoreUpdate(*card); }));
    // The history reports points to take away, hence the minus: a report of 30 lowers the score by
    // 30.
    _listeners.push_back(game->moveHistory()->onScoreUpdate.add(this, [this](int points) { givePoints(-points); }));
}

void ScoreManager::scoreUpdate(PlayCard &card) {
    _pointsOfLastPlay = _scoreIncrementAmount + bonusOfStreak(_streakManager->streak());
    givePoints(_pointsOfLastPlay);
    // The points count even if the card has no view to show them at.
    if (const auto view = card.cardSceneObject())
        showPoints(*view);
}

std::function<void()> ScoreManager::Landing(int points) {
    // The score is looked up now, not on landing, so that late points cannot go to another game.
    const auto count = [points, score = Game::Context<ScoreManager>()] {
        if (score)
            score->givePoints(points);
    };
    return LocalCoinManager::Awaited(count, {.points = points});
}

// One number at a time: those of a quick player would lie on each other.
void ScoreManager::showPoints(const SceneObject &card) {
    if (_shownPoints)
        _shownPoints->giveWay();
    _shownPoints = SharedPointsOneUp::Make(_pointsOfLastPlay, _streakManager->streak(), true);
    placeAbove(card, *_shownPoints);
    if (_streakManager->streakTwoProgress() >= 1)
        _shownPoints->stampedeMode();
}

void ScoreManager::setScore(int score) {
    _score = score;
    onScoreUpdated.raise(score);
}

int ScoreManager::scoreOfLoss() const {
    if (_isSaved)
        return _score;
    const int divisor = Helpers::settingInt(SettingId::LossKeepsPointsBy);
    // A divisor of 0 means that nothing is kept, and is tested before dividing. The division drops
    // the remainder: 1250 by 4 leaves 312.
    return divisor == 0 || Helpers::settingInt(SettingId::NoPointsFlow) == 1 ? 0 : _score / divisor;
}
