#pragma once

#include "engine/object/Ref.h"

#include <memory>
#include <vector>

class MarrowenML;
class ServerRequest;
class SharedPowerupUI;

// The player's eight pockets, one for each rank from 2 to 9. A pocket is empty when the player owns no card of its
// rank.
namespace Pockets {

bool isEmpty(int rank);
std::vector<int> emptyRanks(); // the lowest first
// Of one card for each of those ranks.
std::shared_ptr<MarrowenML> priceOf(const std::vector<int> &ranks);

// How many pocket refills the player has; the server turns each into a card for an empty pocket.
int refills();
// The ranks that it has filled so, from its answer to `PocketResolve`.
std::vector<int> converted(const ServerRequest &answer);

// The power-up panel, on which the pockets lie during a game; null outside one.
engine::Ref<SharedPowerupUI> panel();

} // namespace Pockets
