/*
 * Walks the canvases from the last to the first, and each object tree with children before their
 * parent, and gathers the objects whose graphic covers the point. The static functions make a
 * short-lived HitTest that holds the point and the finds; searchAll picks the canvases and search
 * goes down each tree. With _onlyTopmost the first find ends the whole walk, otherwise it goes on,
 * and so _found runs from front to back.
 */
#include "engine/input/HitTest.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/HitArea.h"
#include "engine/draw/Mask.h"
#include "engine/draw/rendering/LongList.h"
#include "engine/layout/Layout.h"
#include "engine/object/SceneObject.h"

#include <glm/trigonometric.hpp>

namespace engine {

namespace {

// Only turning shows the back; a negative scale mirrors the front.
bool showsFront(const Transform &transform) {
    // Two half turns cancel out: 180 degrees about x alone gives -1, the back, but 180 about both
    // x and y gives 1, the front.
    const glm::vec3 angles = glm::radians(transform.worldAngles());
    return std::cos(angles.x) * std::cos(angles.y) > 0;
}

bool covers(Graphic &graphic, glm::vec2 point) {
    const Transform &transform = graphic.object().transform();
    if (const auto *area = castComponent<HitArea>(graphic); area && area->reach() != 1) {
        // Shrinking the distance to the pivot widens the area: with a reach of 2, a point 100
        // pixels away is tested as if it were 50 away.
        const glm::vec2 pivot = transform.worldPosition();
        point = pivot + (point - pivot) / area->reach();
    }
    return transform.containsScreenPoint(point);
}

} // namespace

Ref<SceneObject> HitTest::topmost(glm::vec2 point) {
    HitTest test(point, true);
    test.searchAll(nullptr);
    return test._found.empty() ? nullptr : test._found.front();
}

std::vector<Ref<SceneObject>> HitTest::all(glm::vec2 point, const Canvas *canvas) {
    HitTest test(point, false);
    test.searchAll(canvas);
    return std::move(test._found);
}

bool HitTest::letsTapsThrough(const SceneObject &object) {
    for (const SceneObject *above = &object; above; above = above->rawParent())
        for (Component *component : above->rawComponents())
            if (const auto *group = castComponent<CanvasGroup>(*component);
                group && group->isActive() && !group->blocksTaps())
                return true;
    return false;
}

void HitTest::searchAll(const Canvas *onlyThis) {
    Layout::settle(); // so that nothing moves during the walk
    const auto &canvases = Canvas::all();
    for (auto place = canvases.rbegin(); place != canvases.rend(); ++place) {
        const Canvas *const canvas = place->get();
        // search only meets groups from the canvas downwards, so those above it are looked for
        // here.
        if (!canvas || (onlyThis && canvas != onlyThis) || letsTapsThrough(canvas->object()))
            continue;
        if (search(canvas->object(), true))
            return;
    }
}

bool HitTest::search(SceneObject &object, bool isCanvas) {
    if (!object.isActive())
        return false;
    // A mask clips the children alone; the object's own graphic can still be hit outside it.
    bool covered = false, clipped = false;
    for (Component *component : object.rawComponents()) {
        if (!component->isActive())
            continue;
        if (auto *graphic = castComponent<Graphic>(*component))
            covered |= graphic->takesTaps() && covers(*graphic, _point);
        else if (const auto *mask = castComponent<Mask>(*component))
            clipped |= !mask->contains(_point);
        else if (const auto *group = castComponent<CanvasGroup>(*component); group && !group->blocksTaps())
            return false;
        else if (!isCanvas && castComponent<Canvas>(*component))
            return false; // a layer of its own, with its own turn
    }
    if (!clipped) {
        const auto &children = object.rawChildren();
        const bool isLongList = LongList::is(object);
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (!(isLongList && LongList::isFarAway(**child)) && search(**child))
                return true;
    }
    // Only the object's own hit depends on its side: the children had their turn before, each
    // judged by its own angles.
    if (!covered || !showsFront(object.transform()))
        return false;
    _found.emplace_back(&object);
    return _onlyTopmost;
}

} // namespace engine
