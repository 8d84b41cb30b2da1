/*
 * Turns both elements into screen rectangles, with y growing upward, and compares their edges or
 * counts corners. The tests with a capital check that the element is active before they do so.
 * Scrolling works differently: it sets the content's anchored position from the distance between
 * content and child.
 */
#include "ui/canvas/RendererExtensions.h"

#include "engine/layout/Layout.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

using namespace engine;

namespace RendererExtensions {

// Corner 0 is the lower left, 1 the upper left and 3 the lower right; the result matches the
// element as long as it isn't rotated.
static Rect onScreen(Element element) {
    const auto corners = element.transform().worldCorners();
    return {corners[0].x, corners[0].y, corners[3].x - corners[0].x, corners[1].y - corners[0].y};
}

int CountCornersVisibleFrom(Element element, Element viewport) {
    const Rect window = onScreen(viewport);
    // Only corners count, so an element that surrounds the window on all sides gives 0.
    return int(std::ranges::count_if(element.transform().worldCorners(),
                                     [&](glm::vec3 corner) { return window.contains(corner); }));
}

bool IsFullyVisibleFrom(Element element, Element viewport) {
    return element.isActive() && CountCornersVisibleFrom(element, viewport) == 4;
}
bool IsVisibleFrom(Element element, Element viewport) {
    return element.isActive() && CountCornersVisibleFrom(element, viewport) > 0;
}

// The camera serves only as a switch. For a window from 0 to 100 and an element from 80 to 120,
// the test holds without one (120 > 100) and fails with one (80 > 100).
bool isAboveOf(Element element, Element viewport, const Camera *camera) {
    return (camera ? onScreen(element).y : onScreen(element).top()) > onScreen(viewport).top();
}
bool isBelowOf(Element element, Element viewport, const Camera *camera) {
    return (camera ? onScreen(element).top() : onScreen(element).y) < onScreen(viewport).y;
}
bool isLeftOf(Element element, Element viewport) {
    return onScreen(element).x < onScreen(viewport).x;
}
bool isRightOf(Element element, Element viewport) {
    return onScreen(element).x > onScreen(viewport).right();
}

bool IsAboveOf(Element element, Element viewport, const Camera *camera) {
    return element.isActive() && isAboveOf(element, viewport, camera);
}
bool IsBelowOf(Element element, Element viewport, const Camera *camera) {
    return element.isActive() && isBelowOf(element, viewport, camera);
}
bool IsLeftOf(Element element, Element viewport) {
    return element.isActive() && isLeftOf(element, viewport);
}
bool IsRightOf(Element element, Element viewport) {
    return element.isActive() && isRightOf(element, viewport);
}

void SnapTo(ScrollView &view, Element child) {
    // Comes first, because the positions read below depend on the layout.
    Layout::settle();
    const Transform &frame = view.object().transform();
    Transform &content = view.content()->transform();
    // Content and child scroll together, so their distance doesn't depend on the present scroll:
    // content at y 0 and child at −200 give 200. An axis that doesn't scroll keeps its position.
    const glm::vec2 way = frame.toLocal(content.worldPosition()) - frame.toLocal(child.transform().worldPosition());
    const glm::vec2 now = content.anchoredPosition();
    content.setAnchoredPosition({view.horizontal() ? way.x : now.x, view.vertical() ? way.y : now.y});
}

} // namespace RendererExtensions
