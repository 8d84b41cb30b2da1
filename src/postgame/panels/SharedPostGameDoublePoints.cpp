/*
 * Plays one chain of tweens from `Make` to the caller's callback: an intro of 1.1 seconds, a pause
 * of 1.5 that begins with the caller's `update`, and an outro of 1.1. Each part starts the next,
 * so the whole takes about 3.7 seconds. Both functions are called without a test, so neither may
 * be empty.
 */
#include "postgame/panels/SharedPostGameDoublePoints.h"

#include "core/creation/Creation.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;
using Self = SharedPostGameDoublePoints;

REGISTER(SharedPostGameDoublePoints, Component) {
    field("_eventTitle", &Self::_eventTitle).required();
    field("_doublePointsLabel", &Self::_doublePointsLabel).required();
    field("_burst", &Self::_burst).required();
}

Ref<Self> SharedPostGameDoublePoints::Make(std::function<void()> update, std::function<void()> callback) {
    const auto panel = Helpers::create<Self>("shared/sharedPostGameDoublePoints");
    panel->_update = std::move(update);
    panel->_callback = std::move(callback);
    const auto event = EventSync::Current(EventType::DoublePoints);
    // Without a running event, or without a theme for it, the title keeps the text of the prefab.
    if (const auto theme = event ? TypeSelect::Select("event_themes", event->theme()) : nullptr)
        panel->_eventTitle->setText(theme->getString("event_title"));
    TransformExtensions::SetCanvasLayer(panel->object(), CanvasManager::Layer::BottomMost);
    panel->introAnim();
    return panel;
}

void SharedPostGameDoublePoints::introAnim() {
    // Linear, so that the endless turns of six seconds join without slowing at the seam.
    spin(_burst, 360, 6).ease(Ease::Linear).loops(-1);
    Sequence::make()
        .append(scale(_burst, 1, 0.8f))
        .join(scale(_eventTitle, 1.3f, 0.8f))
        .join(scale(_doublePointsLabel, 1.3f, 0.8f))
        .append(scale(_eventTitle, 1, 0.3f))
        .join(scale(_doublePointsLabel, 1, 0.3f))
        .call(this, [this] { pointsAnim(); });
}

void SharedPostGameDoublePoints::pointsAnim() {
    // The way out is booked before the caller's code runs, and that code doesn't have to report
    // back.
    after(1.5f, this, [this] { outroAnim(); });
    _update();
}

void SharedPostGameDoublePoints::outroAnim() {
    Sequence::make()
        .append(scale(_eventTitle, 1.3f, 0.3f))
        .join(scale(_doublePointsLabel, 1.3f, 0.3f))
        .append(scale(_eventTitle, 0, 0.8f))
        .join(scale(_doublePointsLabel, 0, 0.8f))
        .join(scale(_burst, 0, 0.6f))
        .call(this, [this] {
            object().destroy();
            _callback();
        });
}
