/*
 * Redraws a widget whenever its reward track changes, through the derived class's
 * `handleProgress`. Pauses are counted: `pause` drops the subscriptions, and the release that
 * brings the count to zero takes them up again, which also redraws.
 */
#include "progression/milestones/RewardMilestoneView.h"

#include "engine/object/Register.h"
#include "progression/milestones/RewardMilestones.h"

using namespace engine;

REGISTER(RewardMilestoneView, Component) {}

void RewardMilestoneView::follow(std::shared_ptr<RewardMilestones> track, bool listenForChanges) {
    removeListener();
    _rm = std::move(track);
    _listenForChanges = listenForChanges;
    if (_listenForChanges && _pauses == 0)
        addListener();
}

std::function<void()> RewardMilestoneView::pause() {
    ++_pauses;
    removeListener();
    return [view = Ref<RewardMilestoneView>(this)] {
        if (view)
            view->releasePause();
    };
}

void RewardMilestoneView::releasePause() {
    // A release at zero is ignored. A track that `follow` set during a pause is first listened to
    // here.
    if (_pauses > 0 && --_pauses == 0 && _listenForChanges)
        addListener();
}

void RewardMilestoneView::addListener() {
    removeListener();
    if (!_rm)
        return;
    for (Event<> *change : {&_rm->onProgressUpdated, &_rm->onLastClaimUpdated})
        _subscriptions.push_back(change->add(this, [this] { handleProgress(); }));
    handleProgress();
}
