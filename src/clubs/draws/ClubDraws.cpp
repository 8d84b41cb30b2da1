#include "clubs/draws/ClubDraws.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/Currency.h"

std::shared_ptr<MarrowenRow> ClubDraws::row() {
    return (*Game::Me())["currencies"]->getOrCreate({Currency::ClubDraws});
}

int ClubDraws::held() {
    return row()->getInt("amount");
}
