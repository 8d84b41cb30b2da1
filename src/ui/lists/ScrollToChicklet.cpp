/*
 * Moves a scroll view's content until one cell stands at the window's centre or top. `setChicklet`
 * stores the request, and `scroll` carries it out a frame later: it measures with `centreWithin`
 * and tweens the content. The tween's end, or a timer once the player takes the list, runs the
 * same closure, which removes the component and then calls back.
 */
#include "ui/lists/ScrollToChicklet.h"

#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

REGISTER(MonoTray::ScrollToChicklet, Component) {}

glm::vec2 centreWithin(const SceneObject &cell, const SceneObject &above) {
    glm::vec2 place = cell.transform().rect().centre();
    // Each step scales, then shifts: a centre of (10, 0) in a cell at (100, 0) with scale 0.5
    // becomes (105, 0) in its parent. Nothing is divided by a scale, so zero does no harm.
    for (const SceneObject *object = &cell; object && object != &above; object = object->rawParent())
        place = glm::vec2(object->transform().localPosition()) + place * glm::vec2(object->transform().localScale());
    return place;
}

void MonoTray::ScrollToChicklet::setChicklet(PlacementType placementType, Callback callback, bool allowOverShoot,
                                             float duration) {
    _placementType = placementType;
    _callback = std::move(callback);
    _allowOverShoot = allowOverShoot;
    _duration = duration;
    nextFrame([scrolling = Ref(this)] {
        if (scrolling)
            scrolling->scroll();
    });
}

void MonoTray::ScrollToChicklet::scroll() {
    // The cell may go on the way; the callback still comes.
    const auto arrive = [self = Ref<Component>(this), callback = _callback] {
        if (self)
            SceneObject::remove(self);
        if (callback)
            callback();
    };
    const auto view = object().componentAbove<ScrollView>();
    if (!view || !view->content())
        return arrive();

    const Item content = view->content();
    const Rect window = content->parent()->transform().rect();
    glm::vec2 to = window.centre() - centreWithin(object(), *content);
    // A cell 100 high in a window 600 high goes 250 above the middle, so that their top edges
    // meet.
    if (_placementType == PlacementType::Top)
        to.y += (window.height - object().transform().rect().height) / 2;
    Tween way = view->vertical() == view->horizontal() ? moveLocal(content, to, _duration)
                : view->vertical()                     ? moveLocalY(content, to.y, _duration)
                                                       : moveLocalX(content, to.x, _duration);
    way.onComplete(content.get(), arrive);
    // From then on the player decides where the list goes; the callback keeps its time.
    listen(view->taken, [=, seconds = _duration]() mutable {
        // After the tween's end, or a first grab, there is nothing left to replace; the callback
        // would otherwise come twice.
        if (!way.isActive())
            return;
        // A grab at a quarter of a 2-second move leaves 1.5 seconds.
        const float left = (1 - way.elapsed()) * seconds;
        way.kill();
        after(left, content.get(), arrive);
    });
}
