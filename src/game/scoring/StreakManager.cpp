/*
 * Keeps the length of the running streak and derives bar progress, rewards and the minimum goal
 * from it. A play only raises the count; when its ember lands, `onStreakAnimationComplete` moves
 * the bar, checks the rewards and raises the counter event. A draw settles the streak, stores a
 * copy in `_streakHistory` and begins an empty one. Undoing the draw takes the copy back with its
 * flags, so a reward or log entry already used stays used. `init` sets the lengths and begins the
 * first streak; after `logStreak`, plays, draws and undos are ignored.
 */
#include "game/scoring/StreakManager.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/player/Progress.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "game/cards/DrawPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/MinigamesManager.h"
#include "server/commands/catalogue/GameCommands.h"

using namespace engine;

namespace {

constexpr int shortestLogged = 10;

// A negative or zero count gives 0, and so does a phase without length, which avoids a division by
// zero. The result isn't capped: 7 of 5 gives 1.4.
float part(int done, int whole) {
    return done > 0 && whole > 0 ? float(done) / float(whole) : 0;
}

} // namespace

REGISTER(StreakManager, Component) {}

void StreakManager::started() {
    const auto feature = TypeSelect::Select("feature_unlocks", Feature::StreakRewards);
    const MarrowenML::ML unlock = feature ? feature->getMML("req_ml") : nullptr;
    if (!unlock || unlock->canAfford())
        return;
    _givingMiniGames = false;
    // Set before the events are activated, because the handler ignores progress while
    // `_minigameMl` is null.
    _minigameMl = unlock;
    listen(unlock->onProgress, [this](const MarrowenML::ML &) {
        if (_minigameMl && _minigameMl->canAfford()) {
            stopWatchingUnlock();
            _givingMiniGames = true;
        }
    });
    unlock->activateEvents(0);
}

void StreakManager::destroyed() {
    stopWatchingUnlock();
}

void StreakManager::stopWatchingUnlock() {
    // Emptied before the disposal, so that a second call, such as the one from `destroyed`, finds
    // nothing left to dispose of.
    if (const auto unlock = std::exchange(_minigameMl, nullptr))
        unlock->dispose();
}

void StreakManager::init(int minStreak, int phaseOneLength, int phaseTwoLength) {
    _minStreak = minStreak;
    _phaseOneLength = phaseOneLength;
    _phaseTwoLength = phaseTwoLength;
    _minigameManager = object().component<MinigamesManager>();
    if (const auto views = object().component<SharedObjectManager>())
        _sharedTopGameBar = views->sharedTopGameBar();
    // The bar needs the minimum before `beginStreak` raises the first count, or it would judge
    // that count by the old one.
    if (_sharedTopGameBar)
        _sharedTopGameBar->setMinStreak(minStreak);
    beginStreak();
}

void StreakManager::addListeners() {
    const auto game = object().component<PlayState>();
    const auto powerups = object().component<PowerupManager>();
    // Takes any arguments, so that one handler fits the table, pocket and wild card events alike.
    const auto played = [this](const auto &...) { cardPlayed(); };
    _listeners.push_back(game->drawPile()->onDrawCard.add(this, [this](const auto &) { streakEnd(); }));
    _listeners.push_back(game->playArea()->onCardPlayed.add(this, played));
    _listeners.push_back(game->moveHistory()->onStreakUpdate.add(this, [this] { setStreak(); }));
    _listeners.push_back(game->moveHistory()->onDrawUndo.add(this, [this] { undoStreakEnd(); }));
    _listeners.push_back(powerups->onPocketUsed.add(this, played));
    _listeners.push_back(powerups->onWildUsed.add(this, played));
}

// --- Counting ---

void StreakManager::beginStreak() {
    _streak = Streak{._phaseOneAvailable = _minigameManager && _minigameManager->phaseOneAvailable(),
                     ._phaseTwoAvailable = _minigameManager && _minigameManager->phaseTwoAvailable()};
    // These belong to the new streak, even if the bar is still draining the old one.
    _shownOne = _shownTwo = 0;
    updateStreakCount();
}

void StreakManager::cardPlayed() {
    if (_streak)
        _streak->addCardToStreak();
}

void StreakManager::setStreak() {
    if (!_streak)
        return;
    // The reward flags stay as they are, so playing the card again doesn't bring the same reward
    // twice.
    _streak->undoCardFromStreak();
    showStreakAtOnce();
}

void StreakManager::streakEnd() {
    if (!_streak)
        return;
    // The order matters: logging, goal and rewards all leave marks in the streak, which must be
    // there before the copy goes into the history. The drain reads the old length, so it has to
    // start before `beginStreak` sets it to 0.
    _longestStreak = std::max(_longestStreak, streak());
    _streak->logStreak();
    _streak->_completedMinStreak = checkMinStreak();
    // The ember of its last card may still fly.
    if (const auto game = object().component<PlayState>(); !game || !game->tutorialActive())
        checkRewards();
    animateStreakBar();
    _streakHistory.push_back(*_streak);
    beginStreak();
}

void StreakManager::undoStreakEnd() {
    if (!_streak || _streakHistory.empty())
        return;
    // This drops the streak begun since the draw. If the restored one had completed the goal, the
    // goal is open again and the next draw checks it anew; `_longestStreak` isn't lowered.
    _streak = _streakHistory.back();
    _streakHistory.pop_back();
    if (std::exchange(_streak->_completedMinStreak, false))
        _minStreakCompleted = false;
    showStreakAtOnce();
}

bool StreakManager::checkMinStreak() {
    // True at most once until an undo reopens the goal.
    if (_minStreakCompleted || streak() < _minStreak)
        return false;
    return _minStreakCompleted = true;
}

void StreakManager::logStreak() {
    if (!_streak)
        return;
    _longestStreak = std::max(_longestStreak, streak());
    _streak->logStreak();
    // Has to come before the reset, after which `streak()` is 0. For the same reason,
    // `checkMinStreak` can't count this streak once it is gone.
    updateStreakCount(); // the ember of the last card comes too late for it
    _streak.reset();
}

void StreakManager::Streak::logStreak() {
    // A streak of 9 isn't logged, one of 10 is. The flag travels with the copy in the history, so
    // a streak that is drawn, undone and ended again is logged once.
    if (_streak >= shortestLogged && !std::exchange(_logged, true))
        Server::GameStreakLog(_streak, nullptr);
}

float StreakManager::streakOneProgress() const {
    return part(streak(), _phaseOneLength);
}

float StreakManager::streakTwoProgress() const {
    // With lengths 5 and 10, a streak of 3 gives 0, and 7 gives 2 of 5, or 0.4.
    return part(streak() - _phaseOneLength, _phaseTwoLength - _phaseOneLength);
}

// --- Rewards ---

void StreakManager::onStreakAnimationComplete(float streakOne, float streakTwo) {
    // Without a streak there is nothing to compare with, so the ember's values are shown as they
    // come. Otherwise a late ember can't pull the bar back: if 0.6 is shown, one bringing 0.4
    // leaves it at 0.6. After a draw, the new streak's 0 is the limit.
    if (!_streak)
        return updateStreakBar(streakOne, streakTwo);
    // While the ember flew, a draw or an undo may have shortened the streak, or brought back a longer one.
    updateStreakBar(std::min(std::max(streakOne, _shownOne), streakOneProgress()),
                    std::min(std::max(streakTwo, _shownTwo), streakTwoProgress()));
    checkRewards();
    updateStreakCount();
}

void StreakManager::checkRewards() {
    const auto game = object().component<PlayState>();
    if (game && game->isDecided()) // given up while the ember flew
        return;
    // The flag is used up even while the rewards are still locked, so an unlock later in the same
    // streak doesn't make up for it.
    if (streak() >= _phaseOneLength && std::exchange(_streak->_phaseOneAvailable, false))
        givePhaseOneReward();
    // A streak that an undo has brought back may be older than the stampede.
    if (!_streak->_phaseTwoAvailable || !_minigameManager->phaseTwoAvailable())
        return;
    // The tutorial branch doesn't look at the length. That is why a draw must not come here during
    // the tutorial: it would start streak mode however short the streak was.
    if (game && game->tutorialActive()) {
        game->startStreakMode();
    } else if (streak() >= _phaseTwoLength) {
        _streak->_phaseTwoAvailable = false;
        givePhaseTwoReward();
    }
}

void StreakManager::givePhaseOneReward() {
    if (!_givingMiniGames)
        return;
    _minigameManager->makePhaseOneReward();
    _streakOneCount = 1;
}

void StreakManager::givePhaseTwoReward() {
    if (!_givingMiniGames)
        return;
    _minigameManager->makePhaseTwoReward();
    _streakTwoReached = true;
}

// --- The bar ---

void StreakManager::updateStreakBar(float streakOne, float streakTwo) {
    _shownOne = streakOne;
    _shownTwo = streakTwo;
    onStreakUpdated.raise(streak());
    if (_sharedTopGameBar)
        _sharedTopGameBar->updateStreakBar(streakOne, streakTwo);
}

void StreakManager::showStreakAtOnce() {
    updateStreakBar(streakOneProgress(), streakTwoProgress());
    updateStreakCount();
}

// Drains it, the second phase before the first.
void StreakManager::animateStreakBar() {
    if (!_sharedTopGameBar || streak() == 0)
        return;
    // A streak of 7 with a first phase of 5 drains in two steps: to 1 and 0, then to 0 and 0.
    // These calls go straight to the bar, so `_shownOne` and `_shownTwo` stay untouched and
    // `onStreakUpdated` isn't raised. An update during the first step overtakes it, and the second
    // then doesn't follow.
    if (streak() <= _phaseOneLength)
        animatePhaseOneBar();
    else
        animatePhaseTwoBar([this] { animatePhaseOneBar(); });
}

void StreakManager::animatePhaseOneBar() {
    _sharedTopGameBar->updateStreakBar(0, 0);
}

void StreakManager::animatePhaseTwoBar(Callback callback) {
    _sharedTopGameBar->updateStreakBar(1, 0, std::move(callback));
}
