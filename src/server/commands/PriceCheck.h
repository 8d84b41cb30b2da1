#pragma once

#include <functional>
#include <memory>
#include <string_view>

class MarrowenMLNode;

// For commands that cost something. The player pays on the server; the game only spares them a refusal.
namespace PriceCheck {

// What a row of a game table costs; none when there is no such row.
std::shared_ptr<MarrowenMLNode> priceOf(std::string_view table, int id);

// Sends at once unless the price is to be checked and too high; then the player is helped to afford it first.
void run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
         std::function<void()> fail = nullptr);

} // namespace PriceCheck
