#pragma once

namespace Helpers {

// Shows the game's own page in the store that it came from.
void OpenAppStore();

} // namespace Helpers
