#include "events/schedule/EventSync.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(EventSync, Component) {}

std::shared_ptr<EventSync::Event> EventSync::findCurrentEvent(int type) const {
    const auto found =
        std::ranges::find_if(_events, [type](const auto &event) { return event->type == type && event->running; });
    return found == _events.end() ? nullptr : *found;
}
