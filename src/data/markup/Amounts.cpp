/*
 * Tells which tokens are amounts of a currency by their row set and key, and builds the data of a
 * cell token that adds an amount.
 */
#include "data/markup/Amounts.h"

#include "contract/Currency.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"

bool Helpers::IsCurrency(MarrowenML &token, int currency) {
    auto *cell = dynamic_cast<MarrowenMLLeafCell *>(&token);
    // Row keys are text, so the number is compared in decimal form.
    return cell && cell->rowSet() == "currencies" && cell->rowKey() == std::to_string(currency);
}

bool Helpers::IsDivisible(MarrowenML &token) {
    return IsCurrency(token, Currency::Gems) || IsCurrency(token, Currency::Coins) ||
           IsCurrency(token, Currency::TournamentPoints);
}

engine::ValueMap Helpers::AmountToken(std::string_view rowSet, int rowKey, int amount) {
    return {{"type", "cell"},     {"rowSet", rowSet}, {"rowKey", rowKey},
            {"column", "amount"}, {"operator", "+="}, {"target", amount}};
}
