/*
 * Works through the steps that started puts in the queue. doNext takes the front one and asks its
 * hook, if it has one; runStep waits for the lobby and calls the action. The callback given to the
 * action leads back to doNext, so a step that never calls it would stop the queue.
 */
#include "social/lobby/MainQueue.h"

#include "engine/object/Register.h"
#include "social/lobby/MainState.h"

using namespace engine;

REGISTER(MainQueue, Component) {}

void MainQueue::started() {
    _queue.push({Step::BonusCodeClaim, &MainQueue::claimBonusCode});
    _queue.push({Step::MobileBonus, &MainQueue::claimMobileBonus});
    _queue.push({Step::DailyLoginBonus, &MainQueue::offerLoginRewards});
    _queue.push({Step::FacebookGits, &MainQueue::offerGifts});
    _queue.push({Step::Ratings, &MainQueue::askForRating});
    _queue.push({Step::CollectionScrap, &MainQueue::scrapCollection});
    _queue.push({Step::PreviousResults, &MainQueue::showPreviousResults});
    _queue.push({Step::PlayerLevelUp, &MainQueue::levelUp});
    _queue.push({Step::RestoreSalePackage, &MainQueue::restoreSalePackage});
    _queue.push({Step::DailySale, &MainQueue::showDailySale});
    _queue.push({Step::SpecialEvent, &MainQueue::promoteSpecialEvent});
    onQueueStart.raise();
    doNext();
}

void MainQueue::whenCompleted(Owner owner, std::function<void()> callback) {
    if (_completed)
        callback();
    else
        onQueueComplete.listen(owner, std::move(callback));
}

void MainQueue::doNext() {
    if (_queue.empty()) {
        // Set before the event, so that a listener which calls whenCompleted is served at once.
        _completed = true;
        return onQueueComplete.raise();
    }
    _next = _queue.front();
    _queue.pop();
    // Looked up with find, as getHook would create a hook for each step.
    if (const auto hook = _hooks.find(_next.step); hook != _hooks.end())
        hook->second.run([self = Ref(this)](bool resumed) {
            if (self)
                resumed ? self->runStep() : self->doNext();
        });
    else
        runStep();
}

void MainQueue::runStep() {
    whenLobbyIsInFront([this] {
        (this->*_next.action)([self = Ref(this), step = _next.step] {
            if (self)
                self->onQueueAfterStep.raise(step);
            // Tested again, because a listener of the event may have ended the queue.
            if (self)
                self->doNext();
        });
    });
}

void MainQueue::whenLobbyIsInFront(GoOn show) {
    if (const auto lobby = object().component<MainState>())
        lobby->whenLobbyIsInFront(this, std::move(show));
    else
        show();
}
