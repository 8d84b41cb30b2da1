/*
 * Collects the groups asked for until the next frame and then raises the event once for each.
 */
#include "ui/animation/AnimationMediator.h"

#include "engine/base/Static.h"
#include "engine/object/Waiting.h"

#include <utility>

using namespace engine;

static Static<Event<std::string>> syncronize;
static Static<std::vector<std::string>> _PendingSyncs;

Event<std::string> &AnimationMediator::OnSyncronizeAnimations() {
    return *syncronize;
}

void AnimationMediator::DispatchSyncronizeAnimations(const std::string &group) {
    if (std::ranges::count(*_PendingSyncs, group) > 0)
        return;
    if (_PendingSyncs->empty())
        nextFrame([] {
            // The list is emptied first, so a group that a listener asks for meanwhile waits for
            // another frame.
            for (const std::string &pending : std::exchange(*_PendingSyncs, {}))
                syncronize->raise(pending);
        });
    _PendingSyncs->push_back(group);
}
