#pragma once

#include "engine/object/Ref.h"

#include <string_view>

class MusicPlayListDefinition;

// Music for dialogs that bring their own.
// Stand-in: nothing is heard.
namespace Helpers {

// Does nothing without a play list, or while the player has switched the music off.
inline void MusicStartNew(const engine::Ref<MusicPlayListDefinition> & /*definition*/) {}
inline void MusicStartNew(std::string_view /*path*/) {}
// Back to the context's music, unless that is what plays.
inline void MusicRestartMain() {}

} // namespace Helpers
