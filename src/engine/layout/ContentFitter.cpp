/*
 * Sets an object to the preferred size of its content, in the directions that are switched on and
 * that no group above controls.
 */
#include "engine/layout/ContentFitter.h"

#include "engine/layout/LayoutGroup.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(ContentFitter, LayoutController) {
    field("fitWidth", &ContentFitter::_fitWidth);
    field("fitHeight", &ContentFitter::_fitHeight);
}

void ContentFitter::arrange() {
    Transform &transform = object().transform();
    const LayoutGroup *above = LayoutGroup::around(object());
    const glm::vec2 before = transform.rect().size();
    glm::vec2 size = before;
    if (_fitWidth && !(above && above->controlsWidth()))
        size.x = LayoutWish::width(object()).preferred;
    // Asked for at the new width, so the width has to be settled first.
    if (_fitHeight && !(above && above->controlsHeight()))
        size.y = LayoutWish::height(object(), size.x).preferred;
    // The difference between size and sizeDelta is kept: with 300 and 100 it is 200, so a wish for
    // 350 gives a sizeDelta of 150.
    if (size != before)
        transform.layOut(transform.anchorMin(), transform.anchorMax(), transform.anchoredPosition(),
                         size - (before - transform.sizeDelta()));
}

} // namespace engine
