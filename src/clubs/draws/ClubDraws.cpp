/*
 * Reads the player's club draws from the player's rows: the count from a currency row that is
 * created when it is first asked for, the friendly draws from JSON text.
 */
#include "clubs/draws/ClubDraws.h"

#include "clubs/draws/ClubStacks.h"
#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

std::shared_ptr<MarrowenRow> ClubDraws::row() {
    return (*Game::Me())["currencies"]->getOrCreate({Currency::ClubDraws});
}

int ClubDraws::held() {
    return row()->getInt("amount");
}

std::vector<ClubDraws::FriendlyDraw> ClubDraws::friendly() {
    std::vector<FriendlyDraw> draws;
    const engine::Value pending = engine::json::decode(Game::Me()->personal()->getString("pending_draws"));
    // An entry is a list of stack, value and user id. One with stack 0 is skipped, since stacks
    // start at 1.
    for (const engine::Value &draw : pending.list())
        if (ClubStacks::isCard(draw[0].integer(), draw[1].integer()))
            draws.emplace_back(int(draw[0].integer()), int(draw[1].integer()), engine::convert::toText(draw[2]));
    return draws;
}
