/*
 * Fits an element to its layer's margins, at start and on each refit, then raises an event. With
 * `_setWithDimensions` it is centred and takes the size of the object that holds the margins;
 * otherwise the offsets of stretched axes are replaced. Without margins nothing happens, and the
 * event isn't raised either.
 */
#include "ui/canvas/IgnoreSafeArea.h"

#include "engine/layout/HorizontalGroup.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasLayer.h"

using namespace engine;

REGISTER(IgnoreSafeArea, Component) {
    field("_setWithDimensions", &IgnoreSafeArea::_setWithDimensions);
    field("_anchored", &IgnoreSafeArea::_anchored);
    method("fixPadding", &IgnoreSafeArea::fixPadding);
}

static void stretchOver(Transform &place, const Padding &margin) {
    glm::vec2 min = place.offsetMin();
    glm::vec2 max = place.offsetMax();
    const glm::vec2 before(margin.left, margin.bottom), behind(margin.right, margin.top);
    for (const int axis : {0, 1})
        if (place.anchorMin()[axis] == 0 && place.anchorMax()[axis] == 1) {
            // Reached only for an axis anchored from 0 to 1; the other keeps its authored offsets.
            min[axis] = -before[axis];
            max[axis] = behind[axis];
        }
    place.setOffsets(min, max);
}

void IgnoreSafeArea::started() {
    fixPadding();
    listen(CanvasManager::OnRefit(), [this] { fixPadding(); });
}

void IgnoreSafeArea::fixPadding() {
    const auto margins = CanvasManager::CanvasLayer::MarginsAround(object());
    if (!margins)
        return;
    const Padding &margin = margins->padding();
    Transform &place = object().transform();
    if (_setWithDimensions) {
        place.setAnchors(glm::vec2(0.5f), glm::vec2(0.5f));
        place.setPivot(glm::vec2(0.5f));
        place.setSizeDelta(margins->object().transform().rect().size());
        const glm::vec2 shift = glm::vec2(margin.right - margin.left, margin.top - margin.bottom) / 2.0f;
        // Margins of 100 left and 40 right give a shift of (40 − 100) / 2 = −30. The last shift is
        // taken off first, so that refits don't add up.
        place.setAnchoredPosition(place.anchoredPosition() + shift - _shift);
        _shift = shift;
    } else {
        stretchOver(place, margin);
    }
    const float edge = place.anchorMin().y;
    // Both anchors must lie on the same edge. The y is set outright, so a repeat gives the same
    // place.
    if (_anchored && edge == place.anchorMax().y && (edge == 0 || edge == 1))
        place.setAnchoredPosition({place.anchoredPosition().x, -float(edge == 1 ? margin.top : margin.bottom)});
    _fixedSettings = true;
    afterFix.raise();
}
