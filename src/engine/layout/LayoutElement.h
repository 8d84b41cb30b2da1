/*
 * Answers the questions of ILayoutElement with stored numbers, two for each kind of wish.
 * LayoutWish collects them together with the answers of the object's other components, and a
 * setter that alters one tells the object that its layout has changed.
 */
#pragma once

#include "engine/layout/ILayoutElement.h"
#include "engine/object/Component.h"

namespace engine {

// Authored wishes for the size of an object in a layout; they count before those of its texts and images. A wish below
// zero leaves the matter to these.
class LayoutElement : public Component, public ILayoutElement {
    REGISTERED;

public:
    glm::vec2 minimumSize() const override { return _minimum; }
    float preferredWidth() const override { return _preferred.x; }
    // An authored height is the same for every width.
    float preferredHeight(float) const override { return _preferred.y; }
    float preferredHeight() const { return _preferred.y; }
    glm::vec2 flexibleSize() const override { return _flexible; }
    // Above the default of 0, so a wish set here wins even when it is smaller than that of a
    // component with the default.
    int layoutPriority() const override { return 1; }
    bool ignoresLayout() const override { return _ignoreLayout; }
    void fieldsWritten() override { changed(); }

    float minimumWidth() const { return _minimum.x; }
    float minimumHeight() const { return _minimum.y; }
    float flexibleWidth() const { return _flexible.x; }
    float flexibleHeight() const { return _flexible.y; }

    void setMinimumWidth(float width) { change(_minimum.x, width); }
    void setMinimumHeight(float height) { change(_minimum.y, height); }
    void setPreferredWidth(float width) { change(_preferred.x, width); }
    void setPreferredHeight(float height) { change(_preferred.y, height); }
    void setFlexibleWidth(float width) { change(_flexible.x, width); }
    void setFlexibleHeight(float height) { change(_flexible.y, height); }
    void setIgnoresLayout(bool ignore) { change(_ignoreLayout, ignore); }

private:
    // Setting the value that is already there causes no new layout, so setters may be called
    // repeatedly at little cost.
    template <class T> void change(T &wish, T value) {
        if (wish == value)
            return;
        wish = value;
        changed();
    }
    void changed();

    // Each number stands alone: a minimum of {200, -1} fixes the least width and leaves the height
    // to the other components.
    glm::vec2 _minimum{-1};
    glm::vec2 _preferred{-1};
    glm::vec2 _flexible{-1};
    bool _ignoreLayout = false;
};

} // namespace engine
