#pragma once

#include "core/states/Continuation.h"

// Locks anything that has `lockUI` and `unlockUI` until the result is called, or until the holder is destroyed: a
// screen that goes half-way through its animation leaves nothing locked. The target may be null, or go first.
//
//     _unlockBar = lockFor(object(), Scene::first<SharedTopBar>());
template <class Lockable>
std::function<void()> lockFor(engine::SceneObject &holder, const engine::Ref<Lockable> &target) {
    if (target)
        target->lockUI();
    return Continuation::Make(holder, target.handle(), [target] { target->unlockUI(); });
}
