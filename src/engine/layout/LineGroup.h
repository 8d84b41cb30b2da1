#pragma once

#include "engine/layout/LayoutGroup.h"

namespace engine {

// What rows and columns have in common: the children stand in a line, each as long as it would like to be. When the
// room is too short all shrink towards their minimum; when there is room to spare the flexible ones take it.
class LineGroup : public LayoutGroup {
    REGISTERED;

public:
    float spacing() const { return _spacing; }
    void setSpacing(float spacing) { change(_spacing, spacing); }
    bool controlsWidth() const override { return _controlWidth; }
    bool controlsHeight() const override { return _controlHeight; }
    void setControls(bool width, bool height);
    // Whether every child takes its part of spare room, also when it doesn't ask for it.
    void setExpands(bool width, bool height);

protected:
    enum class Axis { Horizontal, Vertical };
    explicit LineGroup(Axis along) : _along(along) {}

private:
    LayoutWish widthWish(std::vector<Cell> &cells) const override;
    LayoutWish shareWidth(std::vector<Cell> &cells, float width) const override;
    void shareHeight(std::vector<Cell> &cells, glm::vec2 room) const override;

    // One of the two axes, as the cells and the settings have it.
    struct Side;
    static const Side horizontal, vertical;

    LayoutWish total(const std::vector<Cell> &cells, const Side &side) const;
    void share(std::vector<Cell> &cells, const Side &side, float room) const;
    void shareAlong(std::vector<Cell> &cells, const Side &side, float room) const;
    void shareAcross(std::vector<Cell> &cells, const Side &side, float room) const;
    void put(Cell &cell, const Side &side, float start, float length) const;
    LayoutWish wishOf(const Cell &cell, const Side &side) const;

    const Axis _along;
    float _spacing = 0;
    bool _controlWidth = false;
    bool _controlHeight = false;
    bool _expandWidth = false;
    bool _expandHeight = false;
};

} // namespace engine
