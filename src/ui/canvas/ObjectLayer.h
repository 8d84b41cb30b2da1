#pragma once

#include "engine/object/SceneObject.h"

// Puts an object into one of 32 groups, of which a ray cast's mask chooses some. Without it an object is in group 0.
// It has no bearing on what is drawn; for that see `CanvasManager::Layer`.
class ObjectLayer : public engine::Component {
    REGISTERED;

public:
    static bool IsIn(const engine::SceneObject &object, int layerMask);

    int layer = 0;
};

// Both set the layer of the object and of all below it.
namespace TransformExtensions {
void SetLayer(engine::SceneObject &object, int layer);
}
namespace Helpers {
inline constexpr auto SetLayerRecursively = TransformExtensions::SetLayer;
}

namespace SpriteSortingExtensions {

// Draws the object and all below it in that order among the canvases, wherever it hangs. The layers of `CanvasManager`
// have the orders 0 to 5.
void SetSortingRecursive(engine::SceneObject &object, int sortingOrder);

} // namespace SpriteSortingExtensions
