/*
 * Hands drags on the button to the scroll view around it, and passes clicks and submits on to
 * `Button` only while that view isn't being dragged.
 */
#include "ui/lists/TrayButton.h"

#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

REGISTER(TrayButton, Button) {}

void TrayButton::beginDrag(PointerEvent &event) {
    // Looked up anew for each drag; `drag` and `endDrag` then reach the same view.
    _scrollRect = ScrollView::around(object());
    if (_scrollRect)
        _scrollRect->beginDrag(event);
}

void TrayButton::drag(PointerEvent &event) {
    if (_scrollRect)
        _scrollRect->drag(event);
}

void TrayButton::endDrag(PointerEvent &event) {
    if (_scrollRect)
        _scrollRect->endDrag(event);
}

void TrayButton::pointerClick(PointerEvent &event) {
    if (!ScrollView::isDraggedAround(object()))
        Button::pointerClick(event);
}

void TrayButton::submit() {
    if (!ScrollView::isDraggedAround(object()))
        Button::submit();
}
