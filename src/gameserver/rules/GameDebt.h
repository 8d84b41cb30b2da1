#pragma once

#include "gameserver/commands/Command.h"

#include <algorithm>

namespace gameserver {

// Takes the coins that the running game has cost so far, also from a player who has killed it. If its report comes
// after all, that takes them once more, and `settled` goes back.
inline void settleGameDebt(const Command &command) {
    Row &game = command.secret("game");
    if (!game.exists() || game.number("debt") <= 0)
        return;
    Row &coins = command.row(Currency::Coins);
    const std::int64_t paid = std::min(game.number("debt"), std::max<std::int64_t>(coins.number("amount"), 0));
    coins.add("amount", -paid);
    game.set("debt", 0).add("settled", paid);
}

} // namespace gameserver
