/*
 * Draws how many coins a game lays out and cuts the number by the player's wealth. `choose` first
 * takes what `besideTheTable` adds up from the upper limit, draws between the limits, and hands
 * the draw to `shareOf`.
 */
#include "game/round/TableCoins.h"

#include "contract/Currency.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/values/Chance.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"

#include <algorithm>
#include <cmath>

namespace TableCoins {

namespace {

int coinsIn(const MarrowenML::ML &reward) {
    int coins = 0;
    for (const MarrowenML::ML &token : Helpers::TokensOf(reward))
        if (Helpers::IsCurrency(*token, Currency::Coins))
            coins += int(token->target());
    return coins;
}

} // namespace

int choose(double owned) {
    const int least = Helpers::settingInt("min_game_coins");
    const int limit = Helpers::settingInt("max_game_coins") - besideTheTable();
    // If the other rewards leave no more than `least`, nothing is drawn and `least` is used.
    return shareOf(limit > least ? Helpers::Random(least, limit) : least, owned);
}

int shareOf(int most, double owned) {
    const double wealth = Helpers::settingFloat(SettingId::CoinsOfLeastShare);
    const double leastShare = Helpers::settingFloat(SettingId::LeastShareOfCoins);
    // With a wealth of 1000 and a least share of 0.1, owning 250 gives 0.75 of `most`, and owning
    // 2000 gives 0.1. Equal values count as lacking 1, which avoids 0 / 0.
    const double lacking = wealth == owned ? 1 : wealth - owned;
    return int(std::nearbyint(std::min(std::max(lacking / wealth, leastShare), 1.0) * most));
}

int besideTheTable() {
    int coins = Helpers::settingInt(SettingId::CoinCardReward) + coinsIn(Helpers::settingMML("chest_alt_payout"));
    if (const auto prizes = TypeSelect::Select("quick_draw_prizes"))
        for (const auto &prize : *prizes)
            if (prize->getInt("active") == 1)
                coins += coinsIn(prize->getMML("payout"));
    return coins;
}

} // namespace TableCoins
