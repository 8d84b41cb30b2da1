#include "ui/input/DimLayer.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(DimLayer, Component) {
    field("_display", &DimLayer::_display);
    method("dimLayerSet", &DimLayer::dimLayerSet);
}

void DimLayer::dimLayerSet(bool set) {
    for (const Ref<SceneObject> &part : _display)
        if (part)
            part->setActive(set);
}
