#pragma once

#include <functional>
#include <memory>
#include <string_view>

class MarrowenML;
class MarrowenMLNode;

// For commands that cost something. The player pays on the server; the game only spares them a refusal.
namespace PriceCheck {

// What a row of a game table costs; none when there is no such row.
std::shared_ptr<MarrowenMLNode> priceOf(std::string_view table, int id);

// Whether the player can pay that now. A price asks this, conditions and goals ask `canAfford`: what the running game
// has spent is still among the server's coins.
bool canPay(const std::shared_ptr<MarrowenML> &price);

// Sends at once unless the price is to be checked and too high; then the player is helped to afford it first.
void run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
         std::function<void()> fail = nullptr);

} // namespace PriceCheck
