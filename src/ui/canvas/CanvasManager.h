#pragma once

#include "engine/object/SceneObject.h"

// The canvases in front of the context, one for each layer. They are made when they are first needed.
class CanvasManager {
public:
    // From back to front. The last one survives scene loads.
    enum class Layer { ContextOverlay, BottomMost, UI, Modal, TopMost, DoNotDestroy };

    static engine::Ref<engine::SceneObject> GetLayer(Layer layer);
};

namespace TransformExtensions {

void SetCanvasLayer(engine::SceneObject &object, CanvasManager::Layer layer, bool keepWorldPlace = false);

} // namespace TransformExtensions
