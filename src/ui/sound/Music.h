#pragma once

#include "engine/object/Ref.h"

#include <string_view>

class MusicPlayListDefinition;

// Music for dialogs that bring their own.
namespace Helpers {

// Does nothing without a play list, or while the player has switched the music off.
void MusicStartNew(const engine::Ref<MusicPlayListDefinition> &definition);
void MusicStartNew(std::string_view path); // below assets/playlists
// Back to the context's music, unless that is what plays.
void MusicRestartMain();

} // namespace Helpers
