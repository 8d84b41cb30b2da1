/*
 * Follows the goal of one achievement and brings its claim or toast into a queue shared by the
 * whole process. Progress of the goal arrives in `onProgress`, which keeps the claimer's count and
 * queues a turn as the mode asks; changes of the player's row arrive in `onUpdate`, which ends the
 * watch after a claim. A turn may span a request, a wait and a toast. It holds the queue until
 * `afterClaimAnimation`, so each path through it has to end there.
 */
#include "progression/achievements/AchievementPender.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/base/Static.h"
#include "engine/object/Waiting.h"
#include "progression/achievements/IAchevementClaimed.h"
#include "server/commands/catalogue/EventCommands.h"
#include "social/lobby/MainState.h"

#include <queue>

using namespace engine;

namespace {

// Claims and toasts take turns, across all claimers and scenes.
Static<std::queue<std::function<void()>>> _ClaimQueue;
Static<bool> _ClaimBusy;

// Takes the turn out of the queue before running it, because a turn can end at once and come back
// here from within the call. Left at the front, it would run again.
void runNextTurn() {
    *_ClaimBusy = !_ClaimQueue->empty();
    if (!*_ClaimBusy)
        return;
    const auto turn = std::move(_ClaimQueue->front());
    _ClaimQueue->pop();
    turn();
}

} // namespace

AchievementClaimer::AchievementPender::AchievementPender(AchievementClaimer &claimer, const TypeRow &achievement,
                                                         OnClaimed onClaimed)
    : _claimer(&claimer),
      _onClaimed(std::move(onClaimed)),
      _row((*Game::Me())["achievements"]->getOrCreate({achievement.id()})),
      _ml(achievement.getMML("requires")) {}

int AchievementClaimer::AchievementPender::id() const {
    return _row->getInt("type");
}

// --- Watching ---

void AchievementClaimer::AchievementPender::start() {
    _rowUpdates = _row->onUpdate.add(this, [this](const auto &) { onUpdate(); });
    // A first look by hand, so that a goal met before the watch began counts without waiting for a
    // change.
    onProgress();
    _ml->activateEvents(_claimer->_scanFrequency);
    _ml->onProgress.listen(this, [this](const auto &) { onProgress(); });
}

void AchievementClaimer::AchievementPender::dispose() {
    _ml->onProgress.clear();
    _ml->dispose();
    _rowUpdates.end();
}

void AchievementClaimer::AchievementPender::onProgress() {
    // Only a change counts: met, still met, lost and met again gives +1, -1 and +1.
    if (_ml->canAfford() == _affordable)
        return;
    _affordable = !_affordable;
    if (!_affordable)
        return _claimer->onBecomeUnaffordable();
    if (_claimer->_claimMode == ClaimMode::Automatic)
        claim();
    else if (_claimer->_claimMode == ClaimMode::Hybrid && !_row->getBool("toasted"))
        queue(&AchievementPender::announce);
    _claimer->onBecameAffordable();
}

void AchievementClaimer::AchievementPender::onUpdate() {
    // A claim made outside the queue, as in the dialog, shows up here as well.
    if (_row->getInt("claimed") != 1)
        return;
    _onClaimed(*this);
    // Lowers the count only if this goal was in it, and only once.
    if (std::exchange(_affordable, false))
        _claimer->onBecomeUnaffordable();
}

// --- Taking turns; each ends with `afterClaimAnimation` ---

void AchievementClaimer::AchievementPender::queue(Turn turn) {
    // One turn at a time for each pender. The bound pointer keeps it alive in the queue, even
    // after its claimer has dropped it.
    if (std::exchange(_claiming, true))
        return;
    _ClaimQueue->push(std::bind_front(turn, shared_from_this()));
    if (!*_ClaimBusy)
        runNextTurn();
}

// The claimer of an earlier scene may have queued the same claim.
void AchievementClaimer::AchievementPender::doClaim() {
    _row->getBool("claimed") ? afterClaimAnimation() : sendRequest();
}

void AchievementClaimer::AchievementPender::sendRequest() {
    ServerBase::AchievementClaim(id(), [self = shared_from_this()](const auto &answer) { self->afterClaim(*answer); });
}

void AchievementClaimer::AchievementPender::afterClaim(const ServerRequest &request) {
    // A failed claim gives its turn back without a toast. As the goal still counts as met,
    // `onProgress` acts again only after it was lost and met anew.
    request.succeeded() ? toast() : afterClaimAnimation();
}

// It waits until nothing lies over the lobby. One whose screen has gone meanwhile is left to the next claimer.
void AchievementClaimer::AchievementPender::announce() {
    if (!_claimer || _row->getBool("claimed"))
        return afterClaimAnimation();
    if (const auto lobby = _claimer->object().component<MainState>(); lobby && !lobby->isLobbyInFront()) {
        constexpr float glance = 0.2f;
        // The wait belongs to `nobody`, so it outlasts the scene. Tied to the claimer, it could
        // end with it, and the turn would block the queue for good.
        after(glance, nobody, [self = shared_from_this()] { self->announce(); });
        return;
    }
    ServerBase::AchievementToasted(id(), nullptr);
    toast();
}

void AchievementClaimer::AchievementPender::toast() {
    // The toast must call back when it is over, as no other turn starts before that.
    if (!_claimer || !_claimer->_onClaimTemplate)
        return afterClaimAnimation();
    _claimer->_onClaimTemplate->make()->component<IAchevementClaimed>()->make(
        id(), [self = shared_from_this()] { self->afterClaimAnimation(); });
}

void AchievementClaimer::AchievementPender::afterClaimAnimation() {
    _claiming = false;
    runNextTurn();
}
