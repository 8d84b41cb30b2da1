/*
 * Creates the selection rectangle on the topmost layer and stretches it between two points.
 */
#include "editor/selection/SharedSelectionBox.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

#include <glm/common.hpp>

using namespace engine;

REGISTER(SharedSelectionBox, Component) {}

Ref<SharedSelectionBox> SharedSelectionBox::Make() {
    const auto box = Helpers::create<SharedSelectionBox>("shared/sharedSelectionBox");
    TransformExtensions::SetCanvasLayer(box->object(), CanvasManager::Layer::TopMost);
    return box;
}

void SharedSelectionBox::updateSelectionBox(glm::vec2 startPos, glm::vec2 currentPos) {
    Transform &rectangle = object().transform();
    // The corners may come in either order: (300, 100) and (100, 200) give 200 by 100 pixels
    // around (200, 150).
    rectangle.setSize(glm::abs(currentPos - startPos) / CanvasManager::PixelsPerUnit());
    rectangle.setWorldPosition({(startPos + currentPos) / 2.0f, 0});
}
