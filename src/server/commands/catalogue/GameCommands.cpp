/*
 * Builds the requests around a played level: its start, the report of a win or a loss, and
 * purchases that may need a price check. Both reports start from a GameResult; Form lists what
 * belongs to that ending, and a shared helper adds the counters that both have in common.
 * Purchases with a check put their request into a closure and leave it to PriceCheck whether and
 * when it is sent. The registrations cover the commands that can be constructed from a callback
 * alone.
 */
#include "server/commands/catalogue/GameCommands.h"

#include "data/markup/MarrowenMLNode.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/commands/CommandRegister.h"
#include "server/commands/PriceCheck.h"

using namespace engine;
using command::encode;

// Registered with the callback only, so a game begun this way names no dealt game.
REGISTER(Server::GameBefore, ServerCommand) {
    constructor<Server::GameBefore, ServerRequest::Callback>();
}
// The additional parameters keep their default here, which is none.
REGISTER(Server::PocketBuyAll, ServerCommand) {
    constructor<Server::PocketBuyAll, ServerRequest::Callback>();
}
REGISTER_COMMAND(Server::GameLowPowerupPopup);
REGISTER_COMMAND(Server::GameLowCurrencyPopup);
REGISTER_COMMAND(Server::GamePointsDoubled);
REGISTER_COMMAND(Server::GameLevelGroupClaim);
REGISTER_COMMAND(Server::PocketResolve);
REGISTER_COMMAND(Server::PowerupConvert);
REGISTER_COMMAND(Server::PlayerConvertXP);
REGISTER_COMMAND(Server::PlayerConvertTournamentPoints);
REGISTER_COMMAND(Server::PlayerLevelUp);
REGISTER_COMMAND(Server::PeriodicCollect);
REGISTER_COMMAND(Server::PeriodicTimeCollect);
REGISTER_COMMAND(Server::PeriodicMinigame);

// [[collection, piece], …]; pieces without a collection don't count.
static std::string encodePieces(const std::vector<CollectionItem> &pieces) {
    // The pairs (3, 7), (0, 2), (3, 7) become [[3,7],[3,7]]: order and duplicates are kept, and
    // the one with collection 0 is dropped.
    ValueList list;
    for (const CollectionItem &piece : pieces)
        if (piece.collectionID != 0)
            list.add(ValueList{piece.collectionID, piece.collectionPieceID});
    return json::encode(list);
}

// What is reported however the game ended, behind the parameters of that ending.
static ServerData withCounters(ServerData data, const GameResult &result) {
    // Appends without looking for equal names, so an ending must not use one of these names
    // itself, or it would be sent twice. A win has 7 parameters of its own and leaves with 17, a
    // loss has 6 and leaves with 16; "started" comes on top.
    data.insert(data.end(), {{"streakOne", encode(result.streakOne)},
                             {"stampedeMode", encode(result.stampedeMode)},
                             {"gemsSpent", encode(result.gemsSpent)},
                             {"coinsSpent", encode(result.coinsSpent)},
                             {"pocketCardsUsed", encode(result.pocketCardsUsed)},
                             {"wildCardsUsed", encode(result.wildCardsUsed)},
                             {"undosUsed", encode(result.undosUsed)},
                             {"otherPowerupsUsed", encode(result.otherPowerupsUsed)},
                             {"quickDrawsUsed", encode(result.quickDrawsUsed)},
                             {"collectedItems", encodePieces(result.collectionPieces)}});
    // Left out altogether when empty, instead of being sent as a blank name.
    if (!result.started.empty())
        data.emplace_back("started", result.started);
    return data;
}

Server::GameBefore::GameBefore(Callback callback, std::string_view dealt) {
    // Without a dealt game the request carries no parameter at all, so the server never gets an
    // empty "dealt".
    syncRequest("GameBefore", std::move(callback), dealt.empty() ? ServerData() : ServerData{{"dealt", encode(dealt)}});
}

// Static, so the report can be put together without being sent. "cardsRemaining" and
// "quickDrawRewards" occur in this form only.
ServerData Server::GameAfterWin::Form(const GameResult &result) {
    const ServerData win{{"points", encode(result.points)},
                         {"chest", encode(result.chest)},
                         {"cardsRemaining", encode(result.cardsRemaining)},
                         {"coinsFound", encode(result.coinsFound)},
                         {"streakReward", encode(result.streakReward)},
                         {"powerupRewards", encode(result.powerupRewards)},
                         {"quickDrawRewards", encode(result.quickDrawRewards)}};
    return withCounters(win, result);
}

Server::GameAfterWin::GameAfterWin(const GameResult &result, Callback callback) {
    syncRequest("GameAfterWin", std::move(callback), Form(result));
}

// Takes "lossReason" in place of the two parameters that only a win has. A field added to
// GameResult reaches the server only when it is listed here, in the win's form or in withCounters.
ServerData Server::GameAfterLoss::Form(const GameResult &result) {
    const ServerData loss{{"points", encode(result.points)},
                          {"coinsFound", encode(result.coinsFound)},
                          {"chest", encode(result.chest)},
                          {"streakReward", encode(result.streakReward)},
                          {"powerupRewards", encode(result.powerupRewards)},
                          {"lossReason", encode(result.lossReason)}};
    return withCounters(loss, result);
}

Server::GameAfterLoss::GameAfterLoss(const GameResult &result, Callback callback) {
    syncRequest("GameAfterLoss", std::move(callback), Form(result));
}

Server::PocketBuyAll::PocketBuyAll(Callback callback, ServerData additionalParameters) {
    syncRequest("PocketBuyAll", std::move(callback), std::move(additionalParameters));
}

// Both numbers are plain ints and the compiler won't notice if they are swapped: the id comes
// first, although the time is first in the list below.
Server::AdventPushNotif::AdventPushNotif(int notifId, int notifTime, Callback callback) {
    syncRequest("AdventPushNotif", std::move(callback),
                {{"notifTime", encode(notifTime)}, {"notifId", encode(notifId)}});
}

Server::CardBackUnlock::CardBackUnlock(int cardBackType, Callback callback, bool checkAfford,
                                       const std::shared_ptr<MarrowenMLNode> &shown) {
    // Without a price from the button, the one for this card back is looked up in the "card_backs"
    // table.
    const auto price = shown ? shown : PriceCheck::priceOf("card_backs", cardBackType);
    const ServerData data = extended(PriceCheck::shown(shown), {{"cardBackType", encode(cardBackType)}});
    // The closure copies callback and data because it may run after the constructor has ended. No
    // handler for a refusal is given, so a caller learns nothing when the request isn't sent.
    PriceCheck::run(price, checkAfford, [=] { syncRequest("CardBackUnlock", callback, data); });
}

ServerBase::ChanceDrop::ChanceDrop(int chanceDropType, Callback callback, bool checkAfford,
                                   ServerData additionalParameters) {
    // The price comes from the table in every case; unlike CardBackUnlock, this command takes none
    // from the button.
    const auto price = PriceCheck::priceOf("chance_drop_groups", chanceDropType);
    // The type is sent as "chanceDropGroup" and replaces a caller's parameter of that name.
    const ServerData data = extended(std::move(additionalParameters), {{"chanceDropGroup", encode(chanceDropType)}});
    PriceCheck::run(price, checkAfford, [=] { syncRequest("ChanceDrop", callback, data); });
}
