/*
 * Moves an element right by its layer's left margin, at start and on each refit, and remembers the
 * amount so that repeated runs don't add up.
 */
#include "ui/canvas/ConformParentSafeArea.h"

#include "engine/layout/HorizontalGroup.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasLayer.h"

using namespace engine;

REGISTER(ConformParentSafeArea, Component) {
    field("_fixHorizontal", &ConformParentSafeArea::_fixHorizontal);
}

void ConformParentSafeArea::started() {
    conformToSafeArea();
    listen(CanvasManager::OnRefit(), [this] { conformToSafeArea(); });
}

void ConformParentSafeArea::conformToSafeArea() {
    const auto margins = CanvasManager::CanvasLayer::MarginsAround(object());
    if (!_fixHorizontal || !margins)
        return;
    const int left = margins->padding().left;
    Transform &place = object().transform();
    // Only the difference is added: a margin of 40 and later one of 60 move it by 40, then by 20.
    place.setLocalPosition(place.localPosition() + glm::vec3(left - _shift, 0, 0));
    _shift = left;
}
