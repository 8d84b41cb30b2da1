/*
 * Fills a dial with two images by turns for as long as it lives. Each round ends by calling
 * fillOver with the images swapped, and _round holds the current one so that destroyed can stop
 * it.
 */
#include "ui/effects/SharedAnimatedClock.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedAnimatedClock, Component) {
    field("_blue", &SharedAnimatedClock::_blue).required();
    field("_purple", &SharedAnimatedClock::_purple).required();
}

Ref<SharedAnimatedClock> SharedAnimatedClock::Make() {
    return Helpers::create<SharedAnimatedClock>("shared/sharedAnimatedClock");
}

// The back stays full, so the sweep of the front covers a whole dial of the other colour.
void SharedAnimatedClock::fillOver(const Ref<Image> &front, const Ref<Image> &back) {
    front->object().toFront();
    front->setFillAmount(0);
    back->setFillAmount(1);
    _round = fill(front, 1, 1).ease(Ease::Linear).onComplete(this, [this, front, back] { fillOver(back, front); });
}
