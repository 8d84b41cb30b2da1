#pragma once

namespace engine {
class Image;
class Text;
} // namespace engine

// Tells whether a player is online, by the server time of the last sign of life. The template "ui/onlineMarker" has the
// parts for `show`: "words" and "lamp".
namespace OnlineMarker {

// How a player counts who was last seen exactly `PWConstants::OfflineTimeout` ago.
enum class AtLimit { Offline, Online };

bool isOnline(int lastSeen, AtLimit atLimit = AtLimit::Offline);
// Writes "Online now" or "Last seen 2h 5m ago", colours the lamp, and returns whether the player is online.
bool show(engine::Text &words, engine::Image &lamp, int lastSeen, AtLimit atLimit = AtLimit::Offline);

} // namespace OnlineMarker
