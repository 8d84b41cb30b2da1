/*
 * Measures the children of a group and then places them, with the axis rules left to the derived
 * class. Wishes asked from above and arrange() share one cached list of cells: measure() fills it,
 * shareWidth() adds to it for one particular width, and shareHeight() completes it. Forgetting the
 * measures makes the next question rebuild the list from the children.
 */
#include "engine/layout/LayoutGroup.h"

#include "engine/object/Register.h"

namespace engine {

// "left right top bottom"
template <> struct FieldType<Padding> : PlainFieldType<Padding> {
    static constexpr const char *name = "Padding";
    // Fractions are cut off, so 2.7 is read as 2. When the numbers can't be read, the old padding
    // stays.
    static bool read(const Value &value, FieldContext &, Padding &out) {
        std::array<float, 4> sides;
        if (!readNumbers(value, sides))
            return false;
        out = {int(sides[0]), int(sides[1]), int(sides[2]), int(sides[3])};
        return true;
    }
    static Value write(const Padding &value) {
        return writeNumbers(std::array{float(value.left), float(value.right), float(value.top), float(value.bottom)});
    }
};

REGISTER(LayoutGroup, LayoutController) {
    field("padding", &LayoutGroup::_padding);
    field("align", &LayoutGroup::_alignment);
}

namespace {

bool standsOutside(const SceneObject &object) {
    for (Component *component : object.rawComponents())
        if (component->isEnabled())
            if (const auto *element = castComponent<ILayoutElement>(*component); element && element->ignoresLayout())
                return true;
    return false;
}

} // namespace

// Visibility isn't asked about, unlike in measure(): a hidden child still counts as placed by its
// group, though it gets no cell.
LayoutGroup *LayoutGroup::around(const SceneObject &object) {
    const SceneObject *parent = object.rawParent();
    if (!parent || !object.transform().isRect() || standsOutside(object))
        return nullptr;
    return parent->activeComponent<LayoutGroup>();
}

// What was hidden and comes back starts from its proper places.
void LayoutGroup::enabled() {
    // Makes the next arrange() write the places even if the cells are the same as before.
    _placed = false;
    changed();
}

// --- What the group wishes ---

glm::vec2 LayoutGroup::minimumSize() const {
    // The height belongs to the width last measured for, so preferredHeight() has to be asked
    // first, as LayoutWish::height() does.
    measure();
    return {_width.minimum, _height.minimum};
}

float LayoutGroup::preferredWidth() const {
    measure();
    return _width.preferred;
}

float LayoutGroup::preferredHeight(float width) const {
    measureHeight(width);
    return _height.preferred;
}

glm::vec2 LayoutGroup::flexibleSize() const {
    measure();
    return {_width.flexible, _height.flexible};
}

void LayoutGroup::measure() const {
    if (_measured && isActive()) // a hidden group isn't told of changes
        return;
    _cells.clear();
    for (SceneObject *child : object().rawChildren())
        if (child->isShown() && child->transform().isRect() && !standsOutside(*child))
            _cells.push_back({child, {}, {}, {}, {}});
    _width = widthWish(_cells);
    // The new cells have no sizes yet, so the height must be worked out again even for the same
    // width as before.
    _heightFor = -1;
    _measured = true;
}

void LayoutGroup::measureHeight(float width) const {
    measure();
    // A repeated width leaves the cells as shareWidth() filled them; another width overwrites
    // their widths and places.
    if (width == _heightFor)
        return;
    _height = shareWidth(_cells, width);
    _heightFor = width;
}

// --- Placing the children ---

void LayoutGroup::arrange() {
    const glm::vec2 room = object().transform().rect().size();
    // The parent may have asked about other widths in between, so the cells are brought back to
    // the real one before the heights are shared.
    measureHeight(room.x);
    shareHeight(_cells, room);
    if (_placed && allInPlace(room))
        return;
    _placed = true;
    _room = room;
    _given.clear();
    for (const Cell &cell : _cells) {
        Transform &transform = cell.child->transform();
        const glm::vec2 pivot = transform.pivot();
        // Both anchors sit in the upper left corner, where y points up, hence the minus signs. A
        // cell at (10, 20) of size (100, 40) with its pivot at (0.5, 0.5) gets the position (60,
        // -40).
        transform.layOut({0, 1}, {0, 1},
                         {cell.place.x + cell.size.x * pivot.x, -cell.place.y - cell.size.y * (1 - pivot.y)},
                         cell.size);
        _given.push_back({cell.child->handle(), cell.place, cell.size});
    }
}

bool LayoutGroup::allInPlace(glm::vec2 room) const {
    // Lists of different length are unequal too, so a child that came or went is noticed here.
    return room == _room && std::equal(_cells.begin(), _cells.end(), _given.begin(), _given.end(),
                                       [this](const Cell &cell, const Given &given) { return isInPlace(cell, given); });
}

// Somebody else may have changed the child's size or anchors since.
bool LayoutGroup::isInPlace(const Cell &cell, const Given &given) const {
    const Transform &transform = cell.child->transform();
    // The position is left out on purpose of the rule that children may be moved: only size and
    // anchors are compared with what was given.
    return given == Given{cell.child->handle(), cell.place, cell.size} && transform.sizeDelta() == cell.size &&
           transform.anchorMin() == glm::vec2(0, 1) && transform.anchorMax() == glm::vec2(0, 1);
}

} // namespace engine
