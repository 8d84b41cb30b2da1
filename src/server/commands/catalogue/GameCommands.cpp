#include "server/commands/catalogue/GameCommands.h"

#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "game/cards/CollectionItem.h"
#include "server/commands/CommandRegister.h"
#include "server/commands/PriceCheck.h"

using namespace engine;
using command::encode;

REGISTER_COMMAND(Server::GameBefore);
REGISTER_COMMAND(Server::GameLowPowerupPopup);
REGISTER_COMMAND(Server::GameLowCurrencyPopup);
REGISTER_COMMAND(Server::GamePointsDoubled);
REGISTER_COMMAND(Server::GameLevelGroupClaim);
REGISTER_COMMAND(Server::PocketBuyAll);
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
    ValueList list;
    for (const CollectionItem &piece : pieces)
        if (piece.collectionID != 0)
            list.add(ValueList{piece.collectionID, piece.collectionPieceID});
    return json::encode(list);
}

Server::GameAfterWin::GameAfterWin(int points, int chest, int cardsRemaining, int coinsFound, int coinsSpent,
                                   std::string_view streakReward, std::string_view powerupRewards, int quickDrawRewards,
                                   int streakOne, int stampedeMode, int gemsSpent, int pocketCardsUsed,
                                   int wildCardsUsed, int undosUsed, int otherPowerupsUsed, int quickDrawsUsed,
                                   const std::vector<CollectionItem> &collectionPieces, Callback callback) {
    syncRequest("GameAfterWin", std::move(callback),
                {{"points", encode(points)},
                 {"chest", encode(chest)},
                 {"cardsRemaining", encode(cardsRemaining)},
                 {"coinsFound", encode(coinsFound)},
                 {"streakReward", encode(streakReward)},
                 {"powerupRewards", encode(powerupRewards)},
                 {"quickDrawRewards", encode(quickDrawRewards)},
                 {"streakOne", encode(streakOne)},
                 {"stampedeMode", encode(stampedeMode)},
                 {"gemsSpent", encode(gemsSpent)},
                 {"coinsSpent", encode(coinsSpent)},
                 {"pocketCardsUsed", encode(pocketCardsUsed)},
                 {"wildCardsUsed", encode(wildCardsUsed)},
                 {"undosUsed", encode(undosUsed)},
                 {"otherPowerupsUsed", encode(otherPowerupsUsed)},
                 {"quickDrawsUsed", encode(quickDrawsUsed)},
                 {"collectedItems", encodePieces(collectionPieces)}});
}

Server::GameAfterLoss::GameAfterLoss(int coinsFound, int coinsSpent, int points, int chest,
                                     std::string_view streakReward, std::string_view powerupRewards, int lossReason,
                                     int streakOne, int stampedeMode, int gemsSpent, int pocketCardsUsed,
                                     int wildCardsUsed, int undosUsed, int otherPowerupsUsed, int quickDrawsUsed,
                                     const std::vector<CollectionItem> &collectionPieces, Callback callback) {
    syncRequest("GameAfterLoss", std::move(callback),
                {{"points", encode(points)},
                 {"coinsFound", encode(coinsFound)},
                 {"chest", encode(chest)},
                 {"streakReward", encode(streakReward)},
                 {"powerupRewards", encode(powerupRewards)},
                 {"lossReason", encode(lossReason)},
                 {"streakOne", encode(streakOne)},
                 {"stampedeMode", encode(stampedeMode)},
                 {"gemsSpent", encode(gemsSpent)},
                 {"coinsSpent", encode(coinsSpent)},
                 {"pocketCardsUsed", encode(pocketCardsUsed)},
                 {"wildCardsUsed", encode(wildCardsUsed)},
                 {"undosUsed", encode(undosUsed)},
                 {"otherPowerupsUsed", encode(otherPowerupsUsed)},
                 {"quickDrawsUsed", encode(quickDrawsUsed)},
                 {"collectedItems", encodePieces(collectionPieces)}});
}

Server::AdventPushNotif::AdventPushNotif(int notifId, int notifTime, Callback callback) {
    syncRequest("AdventPushNotif", std::move(callback),
                {{"notifTime", encode(notifTime)}, {"notifId", encode(notifId)}});
}

Server::CardBackUnlock::CardBackUnlock(int cardBackType, Callback callback, bool checkAfford) {
    const auto price = PriceCheck::priceOf("card_backs", cardBackType);
    PriceCheck::run(price, checkAfford, [=] {
        syncRequest("CardBackUnlock", callback, {{"cardBackType", encode(cardBackType)}});
    });
}

ServerBase::ChanceDrop::ChanceDrop(int chanceDropType, Callback callback, bool checkAfford,
                                   ServerData additionalParameters) {
    const auto price = PriceCheck::priceOf("chance_drop_groups", chanceDropType);
    const ServerData data = extended(std::move(additionalParameters), {{"chanceDropGroup", encode(chanceDropType)}});
    PriceCheck::run(price, checkAfford, [=] { syncRequest("ChanceDrop", callback, data); });
}
