#include "server/requests/CommandTraits.h"

#include <map>

CommandTraits CommandTraits::of(std::string_view command) {
    static const std::map<std::string_view, CommandTraits> special{
        {"GameBefore", {.beginsOrEndsGame = true}},
        // A game that was played can't be reported anew, nor a power-up be taken back.
        {"GameAfterWin", {.beginsOrEndsGame = true, .needsAnswer = true}},
        {"GameAfterLoss", {.beginsOrEndsGame = true, .needsAnswer = true}},
        {"GameQuit", {.beginsOrEndsGame = true}},
        {"GamePowerupUse", {.needsAnswer = true}},

        {"ErrorLog", {.reportsErrors = true}},

        // The player misses nothing meanwhile, and the connection dialog would end the tutorial.
        {"TutorialStep", {.retriesQuietly = true}},

        {"BonusCode", {.pays = true}},
        {"ClaimMobileBonus", {.pays = true}},
        {"GameLevelGroupClaim", {.pays = true}},
        {"IAPProcess2", {.pays = true}},
        {"IOSNotifBonus", {.pays = true}},
        {"LoginRewardsGroupClaim2", {.pays = true}},
        {"MessageOpenAttachment", {.pays = true}},
        {"MissionClaim", {.pays = true}},
        {"PeriodicCollect", {.pays = true}},
        {"PeriodicTimeCollect", {.pays = true}},
        {"RewardMilestoneClaim", {.pays = true}},
        {"SalePackageBuy", {.pays = true}},
        {"SalePackagesRecover", {.pays = true}},
        {"ShopBuy", {.pays = true}},
    };
    const auto found = special.find(command);
    return found == special.end() ? CommandTraits() : found->second;
}
