#pragma once

#include "engine/motion/Tween.h"
#include "events/schedule/EventSync.h"

namespace engine {
class Material;
}

// The rules by which an event presents itself, which the lobby's banner and the dialog share.
namespace EventLook {

// The families of the banners' title fonts.
inline constexpr std::string_view DialogFont = "Rancho";
inline constexpr std::string_view LobbyFont = "grobold";

// Those of the live context, in any phase.
EventSync::Events KnownEvents();
// Its own row of "event_themes", or else its type's. Null without one, and when this build is too old for the event.
std::shared_ptr<TypeRow> ThemeOf(const EventSync::Event &event);
// It is scheduled, and will start within its type's "promo_time".
bool IsPromoted(const EventSync::Event &event);
// The material of that family for the theme's "font_style"; null when there is none.
engine::Ref<engine::Material> TitleFont(std::string_view family, const std::shared_ptr<TypeRow> &theme);
// Shows one object and has it push the other out of their parent: from the right with 1, from the left with -1.
engine::Tween Slide(engine::SceneObject &in, engine::SceneObject &out, float side);

} // namespace EventLook
