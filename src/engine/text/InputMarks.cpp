#include "engine/text/InputMarks.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(InputMarks, Graphic) {}

void InputMarks::show(const Rect &caret, std::vector<Rect> selection) {
    _caret = caret;
    _selection = std::move(selection);
    rebuild();
}

void InputMarks::showCaret(bool shown) {
    if (shown == _showsCaret)
        return;
    _showsCaret = shown;
    rebuild();
}

void InputMarks::fill(Mesh &mesh, const Rect &area) {
    constexpr std::uint32_t selectionColour = 0x59B78F3A; // the palette's blue, a third opaque
    constexpr std::uint32_t caretColour = 0xFF16243B;     // ink
    constexpr float caretWidth = 3;
    constexpr Rect whole{0, 0, 1, 1};
    mesh.begin(nullptr);
    for (const Rect &line : _selection) {
        const float left = std::max(line.x, area.x), right = std::min(line.right(), area.right());
        const float bottom = std::max(line.y, area.y), top = std::min(line.top(), area.top());
        if (left < right && bottom < top)
            mesh.quad({left, bottom, right - left, top - bottom}, whole, selectionColour);
    }
    if (_showsCaret)
        mesh.quad({_caret.x - caretWidth / 2, _caret.y, caretWidth, _caret.height}, whole, caretColour);
}

} // namespace engine
