/*
 * Places the mark on the topmost layer and takes it through one sequence: it swells into view,
 * waits, fades while it rises, and is destroyed at the end.
 */
#include "ui/popups/SharedNotAllowedPopup.h"

#include "core/creation/Creation.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/popups/PopupEnd.h"

using namespace engine;

REGISTER(SharedNotAllowedPopup, Component) {
    field("_canvasGroup", &SharedNotAllowedPopup::_canvasGroup).required();
}

Ref<SharedNotAllowedPopup> SharedNotAllowedPopup::Make(glm::vec3 position, float duration,
                                                       std::function<void()> callback) {
    const auto layer = CanvasManager::GetLayer(CanvasManager::Layer::TopMost);
    const auto mark =
        Helpers::create("shared/sharedNotAllowedPopup", position, layer)->component<SharedNotAllowedPopup>();
    Sequence steps = Sequence::make();
    // The first step shrinks the mark so that the next can swell it. With a duration of 1.5 the
    // steps take 0.1, 0.5, 1.0 and 0.2 seconds, 1.8 in all: the duration and 0.3 more.
    steps.append(scale(mark, 0.1f, 0.1f))
        .append(fade(mark->_canvasGroup, 1, duration / 3))
        .join(scale(mark, 1, duration / 3).ease(Ease::OutBack))
        .wait(duration * 2 / 3)
        .append(fade(mark->_canvasGroup, 0, 0.2f))
        .join(moveWorldY(mark, 100, 0.2f).relative());
    removeAtEnd(steps, mark->object(), std::move(callback));
    return mark;
}
