#pragma once

#include "engine/layout/Alignment.h"
#include "engine/layout/ILayoutElement.h"
#include "engine/layout/LayoutController.h"
#include "engine/layout/LayoutWish.h"
#include "engine/layout/Padding.h"

namespace engine {

// The base of the groups that place the children of their object. Widths are settled before heights. The scale and the
// angles of the children stay as they are, and hidden children take no room. The children are placed anew only when
// one of them, the group or the room has changed; until then they may be moved about freely.
class LayoutGroup : public LayoutController, public ILayoutElement {
    REGISTERED;

public:
    const Padding &padding() const { return _padding; }
    void setPadding(const Padding &padding) { change(_padding, padding); }
    Alignment alignment() const { return _alignment; }
    void setAlignment(Alignment alignment) { change(_alignment, alignment); }

    // Whether the children get their width or height from the group, or keep their own.
    virtual bool controlsWidth() const = 0;
    virtual bool controlsHeight() const = 0;

    // The active group that places this object; none when the object ignores it.
    static LayoutGroup *around(const SceneObject &object);

    glm::vec2 minimumSize() const override;
    float preferredWidth() const override;
    float preferredHeight(float width) const override;
    glm::vec2 flexibleSize() const override;

    void enabled() override;

protected:
    // A child in the group. The place is measured from the upper left corner, x to the right and y down.
    struct Cell {
        SceneObject *child;
        LayoutWish width;
        LayoutWish height;
        glm::vec2 place;
        glm::vec2 size;
    };

    // These are called in turn, and each finds in the cells what the one before it wrote. Measures the children, and
    // says what width the group needs.
    virtual LayoutWish widthWish(std::vector<Cell> &cells) const = 0;
    // Gives every cell its width, and says what height the group needs then.
    virtual LayoutWish shareWidth(std::vector<Cell> &cells, float width) const = 0;
    // Gives every cell its height.
    virtual void shareHeight(std::vector<Cell> &cells, glm::vec2 room) const = 0;

private:
    friend class Layout;

    // What a child was given.
    struct Given {
        Handle child;
        glm::vec2 place;
        glm::vec2 size;
        friend bool operator==(const Given &, const Given &) = default;
    };

    void arrange() override;
    void forgetMeasures() override { _measured = false; }
    void measure() const;
    void measureHeight(float width) const;
    bool isInPlace(const Cell &cell, const Given &given) const;
    bool allInPlace(glm::vec2 room) const;

    Padding _padding;
    Alignment _alignment = Alignment::TopLeft;

    // The children as measured; only valid while nothing below has changed.
    mutable bool _measured = false;
    mutable std::vector<Cell> _cells;
    mutable LayoutWish _width;
    mutable LayoutWish _height;
    mutable float _heightFor = -1; // the width that the height is for

    bool _placed = false;
    glm::vec2 _room{0};
    std::vector<Given> _given;
};

} // namespace engine
