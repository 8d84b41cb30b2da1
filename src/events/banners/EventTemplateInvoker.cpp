/*
 * Walks once through the joined events at its start and creates the prefab that each theme names;
 * an event with theme 0, no theme row or an empty path adds nothing.
 */
#include "events/banners/EventTemplateInvoker.h"

#include "core/creation/Creation.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "events/schedule/EventSync.h"

using namespace engine;

REGISTER(EventTemplateInvoker, Component) {}

void EventTemplateInvoker::started() {
    for (const auto &event : object().component<EventSync>()->getJoinedEvents()) {
        const auto theme = event->theme() != 0 ? TypeSelect::Select("event_themes", event->theme()) : nullptr;
        if (const std::string path = theme ? theme->getString("lobby_icon_prefab") : ""; !path.empty())
            Helpers::create(path);
    }
}
