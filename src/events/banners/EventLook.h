#pragma once

#include "events/schedule/EventSync.h"

namespace engine {
class Material;
}

// The rules by which an event presents itself, which the lobby's banner and the dialog share.
namespace EventLook {

// The families of the banners' title fonts.
inline constexpr std::string_view DialogFont = "Rancho";
inline constexpr std::string_view LobbyFont = "grobold";

// Its own row of "event_themes", or else its type's. Null without one, and when this build is too old for the event.
std::shared_ptr<TypeRow> ThemeOf(const EventSync::Event &event);
// It is scheduled, and will start within its type's "promo_time".
bool IsPromoted(const EventSync::Event &event);
// The material of that family for the theme's "font_style"; null when there is none.
engine::Ref<engine::Material> TitleFont(std::string_view family, const std::shared_ptr<TypeRow> &theme);

} // namespace EventLook
