#pragma once

#include "engine/draw/Graphic.h"

namespace engine {

// The caret and the selection of an input field, drawn over its text while the player writes. Belongs to the field.
class InputMarks : public Graphic {
    REGISTERED;

public:
    // In the text's own units; of the caret only its left edge and its height count.
    void show(const Rect &caret, std::vector<Rect> selection);
    void showCaret(bool shown);

protected:
    void fill(Mesh &mesh, const Rect &area) override;

private:
    Rect _caret;
    std::vector<Rect> _selection;
    bool _showsCaret = true;
};

} // namespace engine
