/*
 * Makes the authored wishes readable and writable by name. The sizes go through their setters,
 * which report a change only when the value differs.
 */
#include "engine/layout/LayoutElement.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(LayoutElement, Component) {
    property("minimumWidth", &LayoutElement::minimumWidth, &LayoutElement::setMinimumWidth);
    property("minimumHeight", &LayoutElement::minimumHeight, &LayoutElement::setMinimumHeight);
    property("preferredWidth", &LayoutElement::preferredWidth, &LayoutElement::setPreferredWidth);
    // The name is overloaded, and a property needs the getter that takes no width.
    property<LayoutElement>("preferredHeight", &LayoutElement::preferredHeight, &LayoutElement::setPreferredHeight);
    property("flexibleWidth", &LayoutElement::flexibleWidth, &LayoutElement::setFlexibleWidth);
    property("flexibleHeight", &LayoutElement::flexibleHeight, &LayoutElement::setFlexibleHeight);
    // Bound to the member itself, so a write here bypasses setIgnoresLayout() and its notice.
    field("ignoreLayout", &LayoutElement::_ignoreLayout);
}

void LayoutElement::changed() {
    object().layoutChanged();
}

} // namespace engine
