#pragma once

#include <functional>
#include <memory>

class MarrowenMLNode;

// For commands that cost something. The player pays on the server; the game only spares them a refusal.
namespace PriceCheck {

// Sends at once unless the price is to be checked and too high; then the player is helped to afford it first.
void run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
         std::function<void()> fail = nullptr);

} // namespace PriceCheck
