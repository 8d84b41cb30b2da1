/*
 * Shows a picture once requests have been running for a second without a break. The count of
 * active requests moves the machine from idle to the delay, the delay moves it on to visible by
 * itself, and a count of 0 leads back to idle from either.
 */
#include "ui/dialogs/SharedRequestSpinner.h"

#include "core/creation/Creation.h"
#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "server/requests/ServerRequest.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

struct SharedRequestSpinner::StateIdle : ParentState<SharedRequestSpinner> {
    void enter(const ValueMap &) override { _m->_art->setActive(false); }
};

struct SharedRequestSpinner::StateVisible : ParentState<SharedRequestSpinner> {
    void enter(const ValueMap &) override { _m->_art->setActive(true); }
};

struct SharedRequestSpinner::StateDelay : ParentState<SharedRequestSpinner> {
    void onFrame() override {
        _count += Time::frame();
        if (_count >= 1)
            toState<StateVisible>();
    }

    float _count = 0; // seconds waited
};

REGISTER(SharedRequestSpinner, MonoStateMachine) {
    field("_art", &SharedRequestSpinner::_art).required();
    state<StateIdle>("StateIdle");
    state<StateDelay>("StateDelay");
    state<StateVisible>("StateVisible");
}

Ref<SharedRequestSpinner> SharedRequestSpinner::Make() {
    return Helpers::create<SharedRequestSpinner>("shared/sharedRequestSpinner")->make();
}

// Hides the picture already here, as the idle state that also hides it is entered only in started.
void SharedRequestSpinner::onCreation() {
    MonoStateMachine::onCreation();
    _art->setActive(false);
}

void SharedRequestSpinner::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::DoNotDestroy);
    listen(ServerRequest::OnActiveRequestCountChanged(), [this](int count) { onActiveRequestCountChanged(count); });
    toState<StateIdle>();
}

// A further request during the delay or while the picture shows changes nothing: with one begun at
// 0 and another at 0.5 seconds, the picture still comes at 1.
void SharedRequestSpinner::onActiveRequestCountChanged(int count) {
    if (count == 0)
        toState<StateIdle>();
    else if (isIn<StateIdle>())
        toState<StateDelay>();
}
