/*
 * Changes pivots and converts anchored positions by way of the screen.
 */
#include "ui/canvas/ElementRectExtensions.h"

using namespace engine;

void ElementRectExtensions::SetPivot(const Ref<SceneObject> &element, glm::vec2 pivot) {
    if (!element)
        return;
    Transform &place = element->transform();
    // Taken before the pivot changes: going from pivot 0.5 to 0 on a width of 200 gives a local x
    // of −100, the left edge.
    const glm::vec3 pivotOnScreen = place.toWorld(glm::vec3(place.rect().size() * (pivot - place.pivot()), 0));
    place.setPivot(pivot);
    place.setWorldPosition(pivotOnScreen);
}

glm::vec2 ElementRectExtensions::TransformAnchoredPosition(const Transform &from, const Transform &to,
                                                           glm::vec2 anchoredPosition) {
    return anchoredPosition + to.screenToLocal(from.worldPosition());
}
