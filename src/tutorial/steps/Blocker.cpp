#include "tutorial/steps/Blocker.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"

using namespace engine;

namespace Vostrand::Tutorial {

static Static<Ref<SceneObject>> retained;

REGISTER(Blocker, TutorialStep) {
    field("layer", &Blocker::_layer);
    field("blockAction", &Blocker::_blockAction);
}

// Stand-in: for `SharedTutorialBlock::Make`.
Ref<SceneObject> Blocker::MakeBlock(CanvasManager::Layer layer) {
    const std::unique_ptr<Template> block(
        Template::parse("<object name='sharedTutorialBlock' at='fill' size='600 600'><HitArea/></object>", "block")
            .get());
    return block->make(CanvasManager::GetLayer(layer));
}

void Blocker::Suspend() {
    if (*retained)
        (*retained)->setActive(false);
}

void Blocker::Unsuspend() {
    if (*retained)
        (*retained)->setActive(true);
}

void Blocker::play(Callback callback, int step) {
    TutorialStep::play(std::move(callback), step);
    if (*retained)
        (*retained)->destroy();
    if (_blockAction == BlockAction::SetBlock)
        *retained = _block = MakeBlock(_layer);
    playCallback();
}

void Blocker::tutorialEnded() {
    if (_block)
        _block->destroy();
}

} // namespace Vostrand::Tutorial
