#pragma once

#include <memory>

namespace engine {

class HttpExchange;

// All transfers that are under way. For the frame loop; the game uses HttpRequest.
class Transfers {
public:
    // Moves the transfers on, and calls back those that have ended since the frame before.
    static void finish();

    static void begin(const std::shared_ptr<HttpExchange> &exchange);
    // Somebody asked for the end of an exchange that has ended already.
    static void tellLater(const std::shared_ptr<HttpExchange> &exchange);
};

} // namespace engine
