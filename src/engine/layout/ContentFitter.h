#pragma once

#include "engine/layout/LayoutController.h"

namespace engine {

// Makes its object as large as its content would like it: the content of every scrolling list has one. Where a group
// above decides on the width or height, the group is obeyed.
class ContentFitter : public LayoutController {
    REGISTERED;

public:
    bool fitsWidth() const { return _fitWidth; }
    bool fitsHeight() const { return _fitHeight; }
    void setFitsWidth(bool fit) { change(_fitWidth, fit); }
    void setFitsHeight(bool fit) { change(_fitHeight, fit); }

private:
    void arrange() override;

    bool _fitWidth = false;
    bool _fitHeight = false;
};

} // namespace engine
