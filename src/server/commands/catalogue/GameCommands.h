#pragma once

#include "server/commands/Command.h"
#include "server/commands/catalogue/GameResult.h"

class MarrowenMLNode;

// Playing a level, and what follows it.
namespace Server {
using namespace command;

// `dealt` is the last game whose cards this device has laid on the table, by the name that its answer gave it in
// "started". Another one that the server still holds open was left before that, and costs nothing.
class GameBefore : public ServerCommand {
    REGISTERED;

public:
    explicit GameBefore(Callback callback, std::string_view dealt = {});
};

class GameAfterWin : public ServerCommand {
public:
    static ServerData Form(const GameResult &result);
    GameAfterWin(const GameResult &result, Callback callback);
};
class GameAfterLoss : public ServerCommand {
public:
    static ServerData Form(const GameResult &result);
    GameAfterLoss(const GameResult &result, Callback callback);
};
using GameQuit =
    Standard<"GameQuit", Int<"streakOne">, Int<"stampedeMode">, Int<"gemsSpent">, Int<"pocketCardsUsed">,
             Int<"wildCardsUsed">, Int<"undosUsed">, Int<"otherPowerupsUsed">, Int<"quickDrawsUsed">, Text<"started">>;

using GamePowerupUse = Standard<"GamePowerupUse", Int<"powerUpType">, Int<"powerUpUses">>;
using GameStreakLog = Standard<"GameStreakLog", Int<"length">>;
using GameLowPowerupPopup = Standard<"GameLowPowerupPopup">;
using GameLowCurrencyPopup = Standard<"GameLowCurrencyPopup">;
using GamePhase1Prize = Standard<"GamePhase1Prize", Int<"rewardType">>;
using GamePhase2Prize = Standard<"GamePhase2Prize", Int<"rewardType">>;
using GamePointsDoubled = Standard<"GamePointsDoubled">;
using GameLevelGroupClaim = Standard<"GameLevelGroupClaim">;

using PocketBuy = Extended<"PocketBuy", "pocketType">;
class PocketBuyAll : public ServerCommand {
    REGISTERED;

public:
    explicit PocketBuyAll(Callback callback, ServerData additionalParameters = {});
};
using PocketResolve = Standard<"PocketResolve">;
using PowerupConvert = Standard<"PowerupConvert">;

using PlayerConvertXP = Standard<"PlayerConvertXP">;
using PlayerConvertTournamentPoints = Standard<"PlayerConvertTournamentPoints">;
using PlayerLevelUp = Standard<"PlayerLevelUp">;

using PeriodicCollect = Standard<"PeriodicCollect">;
using PeriodicTimeCollect = Standard<"PeriodicTimeCollect">;
using PeriodicMinigame = Standard<"PeriodicMinigame">;

using AdventStart = Standard<"AdventStart", Int<"groupId">, Flag<"recordTime">>;
using AdventDone = Standard<"AdventDone", Int<"groupId">>;
using AdventPayout = Standard<"AdventPayout", Int<"groupId">>;
class AdventPushNotif : public ServerCommand {
public:
    AdventPushNotif(int notifId, int notifTime, Callback callback);
};

using CardBackSeen = Standard<"CardBackSeen", Int<"cardBackType">>;
using CardBackSet = Standard<"CardBackSet", Int<"cardBackType">>;
using CardBackTrade = Standard<"CardBackTrade", Int<"cardbackId">, Int<"cardbackType">>;
// With `checkAfford`, a price that the player can't pay is resolved first, and without success nothing is sent. `shown`
// is the price on the button.
class CardBackUnlock : public ServerCommand {
public:
    CardBackUnlock(int cardBackType, Callback callback, bool checkAfford = false,
                   const std::shared_ptr<MarrowenMLNode> &shown = nullptr);
};

using StatsLog = Standard<"StatsLog", Text<"stat">, Int<"statAmount">>;

} // namespace Server

namespace ServerBase {

class ChanceDrop : public ServerCommand {
public:
    ChanceDrop(int chanceDropType, Callback callback, bool checkAfford = false, ServerData additionalParameters = {});
};

} // namespace ServerBase
