/*
 * Taps with two pictures by showing one, hiding the other and calling itself with the roles
 * swapped a second later.
 */
#include "tutorial/guides/SharedTutorialArrow.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedTutorialArrow, Component) {
    field("_hand1", &SharedTutorialArrow::_hand1).required();
    field("_hand2", &SharedTutorialArrow::_hand2).required();
}

Ref<SharedTutorialArrow> SharedTutorialArrow::Make() {
    return Helpers::create<SharedTutorialArrow>("shared/sharedTutorialArrow")->make();
}

void SharedTutorialArrow::Alternate(const Object &shown, const Object &hidden) {
    shown->setActive(true);
    hidden->setActive(false);
    // The delay is given the picture now shown, and each run schedules just one more, so a single
    // call keeps the pair going.
    after(1, shown.get(), [shown, hidden] { Alternate(hidden, shown); });
}

void SharedTutorialArrow::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    object().toFront();
}
