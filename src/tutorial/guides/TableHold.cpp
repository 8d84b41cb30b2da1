/*
 * Covers the layer `UI` with a block that has no target, and destroys it once the tutorial plays a
 * step or is gone, or after eight seconds.
 */
#include "tutorial/guides/TableHold.h"

#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/playback/Tutorial.h"

using namespace engine;

namespace Vostrand::Tutorial {

REGISTER(TableHold, Component) {}

void TableHold::UntilStartOf(const Ref<::Tutorial> &tutorial) {
    if (tutorial)
        SharedTutorialBlock::Make(CanvasManager::Layer::UI)->object().add<TableHold>()->_tutorial = tutorial;
}

void TableHold::update() {
    _secondsLeft -= Time::frame();
    // Step 0 already counts as playing; a negative value means that none has begun.
    if (!_tutorial || _tutorial->playingStep >= 0 || _secondsLeft <= 0)
        return object().destroy();
    // Cards in flight join this layer.
    if (object().siblingIndex() + 1 < object().parent()->childCount())
        object().toFront();
}

} // namespace Vostrand::Tutorial
