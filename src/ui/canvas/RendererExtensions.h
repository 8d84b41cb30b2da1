#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class ScrollView;
}
class Camera;

// Where an element lies on the screen in relation to a viewport, such as a cell to its list's window. The tests that
// begin with a capital are false for a hidden element.
namespace RendererExtensions {

using Element = const engine::SceneObject &;

int CountCornersVisibleFrom(Element element, Element viewport);
bool IsFullyVisibleFrom(Element element, Element viewport);
bool IsVisibleFrom(Element element, Element viewport); // with one corner at least

// Above and below: it sticks out there; through a camera, all of it lies there. Left and right: its left edge lies
// there.
bool isAboveOf(Element element, Element viewport, const Camera *camera = nullptr);
bool isBelowOf(Element element, Element viewport, const Camera *camera = nullptr);
bool isLeftOf(Element element, Element viewport);
bool isRightOf(Element element, Element viewport);
bool IsAboveOf(Element element, Element viewport, const Camera *camera = nullptr);
bool IsBelowOf(Element element, Element viewport, const Camera *camera = nullptr);
bool IsLeftOf(Element element, Element viewport);
bool IsRightOf(Element element, Element viewport);

// Scrolls at once, so that the child lies where the content begins.
void SnapTo(engine::ScrollView &view, Element child);

} // namespace RendererExtensions
