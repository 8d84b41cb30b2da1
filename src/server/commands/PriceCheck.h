#pragma once

#include "server/requests/ServerRequest.h"

class MarrowenML;
class MarrowenMLNode;

// For commands that cost something. The player pays on the server; the game only spares them a refusal, and tells what
// the player has agreed to:
//
//     ServerBase::SalePackageBuy(sale, answered, PriceCheck::shown(price, payout));
namespace PriceCheck {

// What a row of a game table costs; none when there is no such row.
std::shared_ptr<MarrowenMLNode> priceOf(std::string_view table, int id);

// Whether the player can pay that now. A price asks this, conditions and goals ask `canAfford`: what the running game
// has spent is still among the server's coins.
bool canPay(const std::shared_ptr<MarrowenML> &price);

// Sends at once unless the price is to be checked and too high; then the player is helped to afford it first.
void run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
         std::function<void()> fail = nullptr);

// The price on the button and the payout beside it, for the parameters of a purchase: nothing is bought if one of them
// has changed since. Null adds nothing; so does the payout of an advertisement, which the player has watched by then.
ServerData shown(const std::shared_ptr<MarrowenML> &price, const std::shared_ptr<MarrowenML> &payout = nullptr);
// The payout for the data of a purchase with real money.
std::string inWords(MarrowenML &amounts);
// Whether a purchase was refused for that reason.
bool hasChanged(const ServerRequest &answer);
// The text that tells of it, or else that one for any other refusal.
std::string_view refusalKey(const ServerRequest &answer, std::string_view other = "Source.SOMETHING_WENT_WRONG");
// The callback of a purchase. After such a refusal the game first fetches the new tables, and then the cells that sell
// show their new rows; any other page with a price shows it anew when it hears of the refusal.
ServerRequest::Callback withNewPrices(ServerRequest::Callback answered);

} // namespace PriceCheck
