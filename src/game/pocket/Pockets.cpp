/*
 * Answers questions about the pockets from the player's stock, the catalogue and the server's
 * answers. It keeps no state, so each call reflects the rows as they are at that moment, including
 * while a dialog holds updates back.
 */
#include "game/pocket/Pockets.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/value/Convert.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/SharedObjectManager.h"
#include "server/requests/ServerRequest.h"

using namespace engine;

namespace Pockets {

bool isEmpty(int rank) {
    return PowerupCatalogue::owned(rank) <= 0;
}

std::vector<int> emptyRanks() {
    std::vector<int> ranks;
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
        if (isEmpty(rank))
            ranks.push_back(rank);
    return ranks;
}

std::shared_ptr<MarrowenML> priceOf(const std::vector<int> &ranks) {
    // Starts from an empty list, so no ranks give an empty price rather than null.
    const MarrowenML::Node total = MarrowenML::Make("[]");
    for (const int rank : ranks)
        total->merge(PowerupCatalogue::price(rank));
    return total;
}

int refills() {
    // Creates the row if the player has none yet, so there is always one to read the amount from.
    return (*Game::Me())["currencies"]->getOrCreate({Currency::PocketRefills})->getInt("amount");
}

std::vector<int> converted(const ServerRequest &answer) {
    std::vector<int> ranks;
    for (const Value &rank : answer.parsed()["converted"].list())
        ranks.push_back(convert::toInt32(rank));
    return ranks;
}

Ref<SharedPowerupUI> panel() {
    // The views exist only within a game, hence the check before asking them for the panel.
    const auto views = Game::Context<SharedObjectManager>();
    return views ? views->sharedPowerupUI() : nullptr;
}

} // namespace Pockets
