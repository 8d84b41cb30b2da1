/*
 * Creates a page from its template, puts it on the UI canvas layer once started, and on closing
 * destroys the whole scene object, not just this component.
 */
#include "dev/SharedStyleGuide.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedStyleGuide, Component) {
    method("tapClose", &SharedStyleGuide::tapClose);
}

Ref<SharedStyleGuide> SharedStyleGuide::Make() {
    return Helpers::create<SharedStyleGuide>("dev/sharedStyleGuide")->make();
}

void SharedStyleGuide::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
}

void SharedStyleGuide::tapClose() {
    object().destroy();
}
