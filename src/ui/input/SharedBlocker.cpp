#include "ui/input/SharedBlocker.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedBlocker, Component) {
    method("close", &SharedBlocker::close);
}

Ref<SharedBlocker> SharedBlocker::Make() {
    return Helpers::create<SharedBlocker>("shared/sharedBlocker")->make();
}

void SharedBlocker::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
}

void SharedBlocker::close() {
    object().destroy();
}
