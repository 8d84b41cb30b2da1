/*
 * Lines children up along one axis and fits them into the room across it. A Side describes an axis
 * through member pointers, so the same code serves rows and columns. Widths come first:
 * widthWish() notes what each child wants, shareWidth() settles it and asks for heights at those
 * widths, and shareHeight() settles the heights. Both sharing steps end in put(), which writes the
 * place and size of a cell.
 */
#include "engine/layout/LineGroup.h"

#include "engine/layout/ContentFitter.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(LineGroup, LayoutGroup) {
    field("spacing", &LineGroup::_spacing);
    field("controlWidth", &LineGroup::_controlWidth);
    field("controlHeight", &LineGroup::_controlHeight);
    field("expandWidth", &LineGroup::_expandWidth);
    field("expandHeight", &LineGroup::_expandHeight);
}

namespace {

// With minimum and preferred equal, such a child never shrinks.
LayoutWish exactly(float length) {
    return {length, length, 0};
}

// A child that keeps its own size may yet get it from its content, in this same layout.
LayoutWish ownWidth(const SceneObject &child) {
    const auto *fitter = child.activeComponent<ContentFitter>();
    return exactly(fitter && fitter->fitsWidth() ? LayoutWish::width(child).preferred : child.transform().rect().width);
}

// The width is the one the child has just been given in its cell, since the height of its content
// may depend on it.
LayoutWish ownHeight(const SceneObject &child, float width) {
    const auto *fitter = child.activeComponent<ContentFitter>();
    return exactly(fitter && fitter->fitsHeight() ? LayoutWish::height(child, width).preferred
                                                  : child.transform().rect().height);
}

} // namespace

// The index is 0 for x and 1 for y. As places are measured downwards, the padding before the line
// is the left or the top one.
struct LineGroup::Side {
    Axis axis;
    int index; // in a vector
    LayoutWish Cell::*wish;
    int Padding::*before;
    int Padding::*after;
    bool LineGroup::*controls;
    bool LineGroup::*expands;

    float padding(const Padding &padding) const { return float(padding.*before + padding.*after); }
};

const LineGroup::Side LineGroup::horizontal = {
    Axis::Horizontal,        0, &Cell::width, &Padding::left, &Padding::right, &LineGroup::_controlWidth,
    &LineGroup::_expandWidth};
const LineGroup::Side LineGroup::vertical = {
    Axis::Vertical,           1, &Cell::height, &Padding::top, &Padding::bottom, &LineGroup::_controlHeight,
    &LineGroup::_expandHeight};

void LineGroup::setControls(bool width, bool height) {
    change(_controlWidth, width);
    change(_controlHeight, height);
}

void LineGroup::setExpands(bool width, bool height) {
    change(_expandWidth, width);
    change(_expandHeight, height);
}

LayoutWish LineGroup::widthWish(std::vector<Cell> &cells) const {
    for (Cell &cell : cells)
        cell.width = _controlWidth ? LayoutWish::width(*cell.child) : ownWidth(*cell.child);
    return total(cells, horizontal);
}

LayoutWish LineGroup::shareWidth(std::vector<Cell> &cells, float width) const {
    share(cells, horizontal, width);
    // The share above must have written size.x by now; a child that keeps its own width is asked
    // about that one.
    for (Cell &cell : cells)
        cell.height =
            _controlHeight ? LayoutWish::height(*cell.child, cell.size.x) : ownHeight(*cell.child, cell.size.x);
    return total(cells, vertical);
}

void LineGroup::shareHeight(std::vector<Cell> &cells, glm::vec2 room) const {
    share(cells, vertical, room.y);
}

LayoutWish LineGroup::wishOf(const Cell &cell, const Side &side) const {
    LayoutWish wish = cell.*side.wish;
    // Only the copy is raised, the cell keeps the real wish. A child asking for 3 parts keeps them
    // beside one that asked for none and now has 1, so they split the spare room 3 to 1.
    if (this->*side.expands)
        wish.flexible = std::max(wish.flexible, 1.0f);
    return wish;
}

// Along the line the wishes add up, across it the largest counts.
LayoutWish LineGroup::total(const std::vector<Cell> &cells, const Side &side) const {
    LayoutWish total;
    for (const Cell &cell : cells) {
        const LayoutWish wish = wishOf(cell, side);
        if (side.axis == _along)
            total = {total.minimum + wish.minimum, total.preferred + wish.preferred, total.flexible + wish.flexible};
        else
            total = {std::max(total.minimum, wish.minimum), std::max(total.preferred, wish.preferred),
                     std::max(total.flexible, wish.flexible)};
    }
    float fixed = side.padding(padding());
    // The size is unsigned, so without the check an empty group would count a huge number of gaps.
    if (side.axis == _along && !cells.empty())
        fixed += _spacing * float(cells.size() - 1);
    total.minimum += fixed;
    total.preferred = std::max(total.minimum, total.preferred + fixed);
    return total;
}

void LineGroup::share(std::vector<Cell> &cells, const Side &side, float room) const {
    if (side.axis == _along)
        shareAlong(cells, side, room);
    else
        shareAcross(cells, side, room);
}

void LineGroup::shareAlong(std::vector<Cell> &cells, const Side &side, float room) const {
    // Padding and gaps are included, so the total can be compared with the whole room.
    const LayoutWish all = total(cells, side);
    const float spare = room - all.preferred;
    // Length for each flexible part. Two children that prefer 100 each, with 1 and 3 parts in a
    // room of 400, have 200 to spare: 50 a part makes them 150 and 250 long.
    const float stretch = spare > 0 && all.flexible > 0 ? spare / all.flexible : 0;
    // How far each child goes from its preferred length to its minimum, from 0 to 1. Two that
    // prefer 100 and need 50 have to go half the way in a room of 150, and end at 75. In less than
    // 100 they stay at 50 and run over the end.
    const float shrink =
        spare < 0 && all.preferred > all.minimum ? std::min(-spare / (all.preferred - all.minimum), 1.0f) : 0;

    float start = float(padding().*side.before);
    // Alignment matters along the line only when nobody takes the spare room.
    if (spare > 0 && stretch == 0)
        start += spare * roomBefore(alignment())[side.index];
    for (Cell &cell : cells) {
        const LayoutWish wish = wishOf(cell, side);
        // Shrink and stretch are never both above 0, so at most one of the corrections applies.
        const float length = wish.preferred - shrink * (wish.preferred - wish.minimum) + stretch * wish.flexible;
        put(cell, side, start, length);
        // Moves on by the part that fell to the child, which may be longer than the child itself.
        start += length + _spacing;
    }
}

void LineGroup::shareAcross(std::vector<Cell> &cells, const Side &side, float room) const {
    const float inner = room - side.padding(padding());
    for (Cell &cell : cells) {
        const LayoutWish wish = wishOf(cell, side);
        // A flexible child may fill the room, another stops at its preferred length: with 80
        // inside, a minimum of 20 and a preferred 50, they get 80 and 50. The upper bound must not
        // drop below the minimum, or the clamp would be undefined.
        const float most = wish.flexible > 0 ? std::max(inner, wish.minimum) : wish.preferred;
        const float length = std::clamp(inner, wish.minimum, most);
        // Negative when the minimum exceeds the room; the alignment then decides on which side the
        // child sticks out.
        const float spare = (inner - length) * roomBefore(alignment())[side.index];
        put(cell, side, float(padding().*side.before) + spare, length);
    }
}

// A child that keeps its own size is aligned within the part of the room that fell to it.
void LineGroup::put(Cell &cell, const Side &side, float start, float length) const {
    // Reads the wish in the cell, which for such a child is its own size. If 150 fell to a child
    // of 100 and roomBefore() gives 0.5, it begins 25 after the start.
    const float own = this->*side.controls ? length : (cell.*side.wish).preferred;
    cell.place[side.index] = start + (length - own) * roomBefore(alignment())[side.index];
    cell.size[side.index] = own;
}

} // namespace engine
