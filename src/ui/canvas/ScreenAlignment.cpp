/*
 * Places an element by the screen's margins, at start and on each refit. The offset is turned into
 * the parent's units and set outright, so repeats don't add up.
 */
#include "ui/canvas/ScreenAlignment.h"

#include "engine/draw/Canvas.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/canvas/ElementRectExtensions.h"

using namespace engine;

REGISTER(ScreenAlignment, Component) {
    field("_alignTo", &ScreenAlignment::_alignTo);
}

void ScreenAlignment::started() {
    pin();
    listen(CanvasManager::OnRefit(), [this] { pin(); });
}

void ScreenAlignment::pin() {
    const auto canvas = object().componentAbove<Canvas>();
    if (!canvas || !object().parent())
        return;
    // Bound by position, so this order has to follow the members of `Padding`.
    const auto [left, right, top, bottom] = CanvasManager::Padding();
    // Margins of 40 left and 20 top give (−40, 20) for `TopLeft`.
    const glm::vec2 offsets[] = {{-left, top}, {0, top},         {right, top}, {-left, 0},
                                 {right, 0},   {-left, -bottom}, {0, -bottom}, {right, -bottom}}; // as in AlignTo
    object().transform().setAnchoredPosition(ElementRectExtensions::TransformAnchoredPosition(
        canvas->object().transform(), object().parent()->transform(), offsets[int(_alignTo)]));
}
