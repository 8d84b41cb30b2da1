/*
 * Holds the lookups and the movement for showing an event: its theme row, whether it is announced
 * yet, its title material and the slide between two objects. The functions keep no state and read
 * the live context, the tables and the server's time at each call.
 */
#include "events/banners/EventLook.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/time/ServerTime.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Material.h"

using namespace engine;

EventSync::Events EventLook::KnownEvents() {
    const auto eventSync = Game::Context<EventSync>();
    return eventSync ? eventSync->events() : EventSync::Events();
}

std::shared_ptr<TypeRow> EventLook::ThemeOf(const EventSync::Event &event) {
    if (!event.type() || !event.versionCheck())
        return nullptr;
    // An event's theme of 0 with a "default_theme" of 7 gives row 7.
    const int theme = event.theme() > 0 ? event.theme() : event.type()->getInt("default_theme");
    return theme > 0 ? TypeSelect::Select("event_themes", theme) : nullptr;
}

bool EventLook::IsPromoted(const EventSync::Event &event) {
    const int untilStart = event.startTime() - ServerTime::Now();
    // Both ends are excluded: with a "promo_time" of 3600, an event 3599 seconds away counts, but
    // one 3600 away or just starting does not.
    return event.scheduled() && event.type() && untilStart > 0 && untilStart < event.type()->getInt("promo_time");
}

Ref<Material> EventLook::TitleFont(std::string_view family, const std::shared_ptr<TypeRow> &theme) {
    const std::string style = theme ? theme->getString("font_style") : "";
    for (const char *kind : {" SDF - ", " SDF Material - "})
        if (const auto font = Helpers::ResourceLoad<Material>("fonts/" + std::string(family) + kind + style))
            return font;
    return nullptr;
}

Tween EventLook::Slide(SceneObject &in, SceneObject &out, float side) {
    constexpr float seconds = 0.5f;
    // With side 1, `in` starts at x from 1 to 2 and ends at 0 to 1, while `out` ends at -1 to 0.
    // It is placed before it is activated, so it never shows at its old spot.
    in.transform().setAnchors({side, 0}, {side + 1, 1});
    in.setActive(true);
    moveAnchors(out, {-side, 0}, {1 - side, 1}, seconds);
    return moveAnchors(in, {0, 0}, {1, 1}, seconds);
}
