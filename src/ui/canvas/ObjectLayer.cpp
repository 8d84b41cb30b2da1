/*
 * Stores a group number per object, tests it against a bit mask, and hands group numbers and
 * canvas orders down a subtree.
 */
#include "ui/canvas/ObjectLayer.h"

#include "engine/draw/Canvas.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ObjectLayer, Component) {
    field("layer", &ObjectLayer::layer);
}

bool ObjectLayer::IsIn(const SceneObject &object, int layerMask) {
    const auto own = object.component<ObjectLayer>();
    const int layer = own ? own->layer : 0;
    // The range is checked first, as shifting by 32 or more is undefined. Mask 5 holds groups 0
    // and 2.
    return layer >= 0 && layer < 32 && (layerMask >> layer & 1) != 0;
}

void TransformExtensions::SetLayer(SceneObject &object, int layer) {
    const auto own = object.component<ObjectLayer>();
    (own ? own : object.add<ObjectLayer>())->layer = layer;
    for (SceneObject *child : object.rawChildren())
        SetLayer(*child, layer);
}

void SpriteSortingExtensions::SetSortingRecursive(SceneObject &object, int sortingOrder) {
    // Orders are set on canvases only, so an object without one gets its own.
    if (!object.component<Canvas>())
        object.add<Canvas>();
    for (const Ref<Canvas> &canvas : object.componentsBelow<Canvas>(true))
        canvas->setOrder(sortingOrder);
}
