/*
 * Builds a lifeless copy of an object tree and fades it out. `Make` puts the copy beside the
 * original, and `copy` goes down the tree, taking over placement, canvas groups, masks and the
 * finished mesh of each graphic. None of the original's other components come along, so the copy
 * has no behaviour of its own.
 */
#include "ui/modals/Afterimage.h"

#include "engine/device/Screen.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Mask.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"

using namespace engine;

namespace {

bool liesOffScreen(const Transform &place) {
    const auto corners = place.worldCorners();
    // Rotation or a negative scale can swap the two opposite corners, hence the minimum and
    // maximum. A rectangle that just touches the screen's edge counts as on it.
    const glm::vec2 min = glm::min(corners[0], corners[2]), max = glm::max(corners[0], corners[2]);
    return max.x < 0 || max.y < 0 || min.x > float(Screen::size().x) || min.y > float(Screen::size().y);
}

void placeLike(const Transform &original, Transform &copy) {
    copy.makeRect();
    copy.setPivot(original.pivot());
    copy.setSizeDelta(original.rect().size());
    copy.setLocalPosition(original.localPosition());
    copy.setLocalAngles(original.localAngles());
    copy.setLocalScale(original.localScale());
}

template <class T> void copyComponent(const SceneObject &from, SceneObject &to) {
    if (const T *original = from.activeComponent<T>())
        ClassInfo::of<T>().copyFields(*original, *to.add<T>(), Copying());
}

} // namespace

REGISTER(Afterimage, Graphic) {}

Ref<SceneObject> Afterimage::Make(SceneObject &original, float seconds) {
    if (!original.isActive() || !original.parent())
        return nullptr;
    const Ref<SceneObject> picture = copy(original, original.parent(), false);
    picture->setName("afterimage");
    // The original's place among its siblings keeps the picture from jumping in front of what
    // covered the original.
    picture->setSiblingIndex(original.siblingIndex());
    // `copy` may have brought a group along already; that one is then faded instead of adding a
    // second.
    const auto group =
        picture->component<CanvasGroup>() ? picture->component<CanvasGroup>() : picture->add<CanvasGroup>();
    fade(group, 0, seconds).ease(Ease::InQuad).onComplete(picture.get(), [picture] { picture->destroy(); });
    return picture;
}

Ref<SceneObject> Afterimage::copy(SceneObject &original, const Ref<SceneObject> &parent, bool masked) {
    const auto made = SceneObject::make("", parent);
    placeLike(original.transform(), made->transform());
    copyComponent<CanvasGroup>(original, *made);
    if (const Mask *mask = original.activeComponent<Mask>())
        made->add<Mask>()->clipLike(*mask);
    if (Graphic *graphic = original.activeComponent<Graphic>()) {
        const auto still = made->add<Afterimage>();
        // The mesh is stored as it is now, so later changes to the original don't show in the
        // picture.
        still->_picture = graphic->mesh();
        still->setColour(graphic->tintedColour());
        still->setMaterial(graphic->material());
        still->setTakesTaps(false);
    }
    // The flag passes down to all descendants. Below a mask, a child off the screen is left out
    // together with its whole subtree; without a mask it is still copied.
    masked = masked || made->component<Mask>();
    for (SceneObject *child : original.rawChildren())
        if (child->isActive() && !(masked && liesOffScreen(child->transform()))) // most of a long list
            copy(*child, made, masked);
    return made;
}
