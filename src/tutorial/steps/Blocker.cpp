/*
 * Keeps one block for all tutorials in `retained`, which play replaces and the static methods
 * hide, show and ask about. Each step also remembers the block that it made, so the end of its
 * tutorial doesn't take away another's.
 */
#include "tutorial/steps/Blocker.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "tutorial/guides/SharedTutorialBlock.h"

using namespace engine;

namespace Vostrand::Tutorial {

static Static<Ref<SceneObject>> retained;

REGISTER(Blocker, TutorialStep) {
    field("layer", &Blocker::_layer);
    field("blockAction", &Blocker::_blockAction);
}

void Blocker::Suspend() {
    if (*retained)
        (*retained)->setActive(false);
}

void Blocker::Unsuspend() {
    if (*retained)
        (*retained)->setActive(true);
}

bool Blocker::IsBlocking() {
    return *retained && (*retained)->isActive();
}

void Blocker::play(Callback callback, int step) {
    TutorialStep::play(std::move(callback), step);
    // The old block goes with either action, so setting twice doesn't stack two.
    if (*retained)
        (*retained)->destroy();
    if (_blockAction == BlockAction::SetBlock)
        *retained = _block = &SharedTutorialBlock::Make(_layer)->object();
    playCallback();
}

void Blocker::tutorialEnded() {
    if (_block)
        _block->destroy();
}

} // namespace Vostrand::Tutorial
