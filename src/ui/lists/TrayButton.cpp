#include "ui/lists/TrayButton.h"

#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

REGISTER(TrayButton, Button) {}

void TrayButton::beginDrag(PointerEvent &event) {
    if (_scrollRect) // by another finger
        return;
    _scrollRect = ScrollView::around(object());
    _drag = event;
    if (_scrollRect)
        _scrollRect->beginDrag(event);
}

void TrayButton::drag(PointerEvent &event) {
    if (_scrollRect && event.pointer == _drag.pointer)
        _scrollRect->drag(event);
}

void TrayButton::endDrag(PointerEvent &event) {
    if (_scrollRect && event.pointer == _drag.pointer)
        std::exchange(_scrollRect, nullptr)->endDrag(event);
}

void TrayButton::pointerClick(PointerEvent &event) {
    if (!_scrollRect)
        Button::pointerClick(event);
}

void TrayButton::submit() {
    if (!_scrollRect)
        Button::submit();
}

// A cell that goes under the finger must not leave its list held.
void TrayButton::disabled() {
    endDrag(_drag);
    Button::disabled();
}
