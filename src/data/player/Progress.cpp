/*
 * Reads the wins from column "c" of the player's "stats", and judges a feature's condition afresh
 * at each call. GamesWon needs a signed-in player.
 */
#include "data/player/Progress.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"

int Helpers::GamesWon() {
    const auto wins = (*Game::Me())["stats"]->get({"wins"});
    return wins ? wins->getInt("c") : 0;
}

bool Helpers::FeatureIsUnlocked(int feature) {
    const auto row = TypeSelect::Select("feature_unlocks", feature);
    return !row || row->getMML("req_ml")->canAfford();
}
