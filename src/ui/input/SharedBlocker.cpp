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

// Its maker may already have given it a place among the layer's objects.
void SharedBlocker::started() {
    if (object().parent() != CanvasManager::GetLayer(CanvasManager::Layer::UI))
        TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
}

void SharedBlocker::close() {
    object().destroy();
}
