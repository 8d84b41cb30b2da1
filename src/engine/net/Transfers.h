#pragma once

namespace engine {

// All transfers that are under way. For the frame loop; the game uses HttpRequest.
class Transfers {
public:
    // Moves the transfers on, and calls back those that have ended since the frame before.
    static void finish();
};

} // namespace engine
