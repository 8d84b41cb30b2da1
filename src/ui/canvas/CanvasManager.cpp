#include "ui/canvas/CanvasManager.h"

#include "engine/base/Static.h"
#include "engine/draw/Canvas.h"
#include "engine/value/Enum.h"

#include <map>

using namespace engine;

static Static<std::map<CanvasManager::Layer, Ref<SceneObject>>> layers;

Ref<SceneObject> CanvasManager::GetLayer(Layer layer) {
    Ref<SceneObject> &object = (*layers)[layer];
    if (!object) {
        object = SceneObject::make(enumName(layer));
        object->add<Canvas>()->setOrder(int(layer));
        if (layer == Layer::DoNotDestroy)
            object->setPersistent();
    }
    return object;
}

void TransformExtensions::SetCanvasLayer(SceneObject &object, CanvasManager::Layer layer, bool keepWorldPlace) {
    object.setParent(CanvasManager::GetLayer(layer), keepWorldPlace);
}
