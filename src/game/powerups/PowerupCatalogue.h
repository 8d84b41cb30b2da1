#pragma once

#include "contract/PowerupId.h"

#include <memory>
#include <vector>

class MarrowenMLNode;
class MarrowenRow;
class TypeRow;

// The table "power_ups" and the signed-in player's stock of them, by `PowerupId`.
namespace PowerupCatalogue {

// The player's row; one that is missing is made, with an amount of 0.
std::shared_ptr<MarrowenRow> stock(int id);
int owned(int id);

// What one more costs during a game, after so many purchases in it. Without a token it is free.
std::shared_ptr<MarrowenMLNode> price(int id, int level = 1);

// Those that have a weight in the draw of the power-up bar, in the table's order.
std::vector<std::shared_ptr<TypeRow>> barRows();
// Whether the player owns at most "low_powerup_count" of one of those.
bool runsLow();

} // namespace PowerupCatalogue
