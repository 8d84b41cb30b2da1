/*
 * Turns the payout of the fire mode into single-token gifts. A first pass copies the tokens that
 * stay whole and sets the divisible ones aside; a second shares those out over the slots still
 * free, so the whole ones must be counted first.
 */
#include "game/table/FireGifts.h"

#include "contract/Currency.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/values/Chance.h"
#include "data/markup/Amounts.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"

namespace {

using Token = std::shared_ptr<MarrowenMLLeafCell>;

constexpr int fewestSlots = 10;

MarrowenML::ML giftOf(const Token &token, int amount) {
    // A deep copy, as writing the new amount into shared data would change the payout.
    const engine::Value data = engine::Value(token->data()).deepCopy();
    data.map().set("target", amount);
    return MarrowenML::Make(engine::ValueList{data});
}

std::vector<int> sharesOf(const Token &token, int slots) {
    const int amount = int(token->target());
    if (amount == 0 || slots <= 0)
        return {};
    const bool isPoints = Helpers::IsCurrency(*token, Currency::TournamentPoints);
    std::vector<int> shares =
        Helpers::distibuteValue(amount, slots, isPoints ? Helpers::settingInt(SettingId::SmallestPointsOnCard) : 1);
    // Shares of nothing would make empty gifts and use up slots.
    std::erase_if(shares, [](int share) { return share <= 0; });
    return shares;
}

} // namespace

std::vector<MarrowenML::ML> splitIntoGifts(MarrowenML &payout, int cardCount) {
    std::vector<MarrowenML::ML> gifts;
    std::vector<Token> divisible;
    for (const MarrowenML::ML &each : payout.tokens()) {
        const Token token = std::dynamic_pointer_cast<MarrowenMLLeafCell>(each);
        if (token && Helpers::IsDivisible(*token))
            divisible.push_back(token);
        else if (token && (token->rowSet() == "power_ups" || token->rowSet() == "currencies"))
            gifts.push_back(giftOf(token, int(token->target())));
    }

    // The slots that one currency doesn't fill are left to the next.
    const int slots = std::max(cardCount, fewestSlots);
    // Each token gets an equal part of what is left. With 12 slots, 2 whole gifts and 3 tokens,
    // the first may fill (12 - 2) / 3 = 3; if it fills only 2, the next may fill (12 - 4) / 2 = 4.
    for (int toDo = int(divisible.size()); const Token &token : divisible)
        for (const int share : sharesOf(token, (slots - int(gifts.size())) / toDo--))
            gifts.push_back(giftOf(token, share));
    return gifts;
}
