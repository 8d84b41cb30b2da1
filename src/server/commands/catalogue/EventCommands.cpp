/*
 * Builds the event, mission, achievement and milestone requests that need more than a fixed list
 * of parameters, and registers the commands that take only a callback. Where an event can be named
 * by its id or by its type, two classes share one server method, and a flag among the parameters
 * tells the two meanings of "eventId" apart. A claimed achievement goes to the platform's games
 * service and to the log before it goes to the server.
 */
#include "server/commands/catalogue/EventCommands.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/services/PlatformUser.h"
#include "server/commands/CommandRegister.h"

using namespace engine;
using command::encode;

REGISTER_COMMAND(ServerBase::EventSync);
REGISTER_COMMAND(ServerBase::EventGetRank);
REGISTER_COMMAND(ServerBase::EventAllianceContributions);
REGISTER_COMMAND(ServerBase::MissionSync);
REGISTER_COMMAND(ServerBase::MissionCleanUp);
REGISTER_COMMAND(ServerBase::Tournament1Sync);
REGISTER_COMMAND(ServerBase::Tournament1Leaders);
REGISTER_COMMAND(ServerBase::LoginRewardsGroupSync);
REGISTER_COMMAND(ServerBase::DailyLoginBonusClaim);
REGISTER_COMMAND(ServerBase::VipLevelUp);
REGISTER_COMMAND(ServerBase::PlayerMilestone);

// Sends no "byType", which is the only difference from EventLeadersByType: here "eventId" really
// holds an id.
ServerBase::EventLeaders::EventLeaders(int eventId, Callback callback, int offset, int amount, bool sendObjects,
                                       bool friendsOnly) {
    syncRequest("EventLeaders", std::move(callback),
                {{"friendsOnly", encode(friendsOnly)},
                 {"sendObjects", encode(sendObjects)},
                 {"eventId", encode(eventId)},
                 {"offset", encode(offset)},
                 {"amount", encode(amount)}});
}

ServerBase::EventLeadersByType::EventLeadersByType(int eventType, Callback callback, int offset, int amount,
                                                   bool sendObjects, bool friendsOnly) {
    // The type travels under the name of the id. Type 7 with offset 0 and amount 50 leaves as
    // EventLeaders with eventId=7, byType=1, offset=0 and amount=50.
    syncRequest("EventLeaders", std::move(callback),
                {{"friendsOnly", encode(friendsOnly)},
                 {"sendObjects", encode(sendObjects)},
                 {"eventId", encode(eventType)},
                 {"byType", "1"},
                 {"offset", encode(offset)},
                 {"amount", encode(amount)}});
}

ServerBase::EventTierInfo::EventTierInfo(int eventId, bool includeFriendData, Callback callback) {
    syncRequest("EventTierInfo", std::move(callback),
                {{"idIsType", "0"}, {"eventId", encode(eventId)}, {"includeFriendData", encode(includeFriendData)}});
}
ServerBase::EventTierInfoByType::EventTierInfoByType(int eventTypeId, bool includeFriendData, Callback callback) {
    // The same method as in EventTierInfo. Only "idIsType" differs, "1" instead of "0", so the two
    // must be kept in step.
    syncRequest(
        "EventTierInfo", std::move(callback),
        {{"idIsType", "1"}, {"eventId", encode(eventTypeId)}, {"includeFriendData", encode(includeFriendData)}});
}

ServerBase::MissionsDevSetProgressFull::MissionsDevSetProgressFull(int missionType, Callback callback) {
    const auto me = Game::Me();
    // The null test has to come first. When one of the three conditions fails, nothing is sent and
    // the callback never runs, so a caller must not wait for it.
    if (me && me->isDev() && me->getInt("dev_pass") != 0)
        syncRequest("MissionsDevSetProgressFull", std::move(callback), {{"missionType", encode(missionType)}});
}

ServerBase::AchievementClaim::AchievementClaim(int achievementId, Callback callback) {
    // Runs before the request and doesn't depend on the server's answer.
    SocnetClaim(achievementId);
    // An id that the table doesn't know is left out of the log only; the claim is still sent.
    if (const auto achievement = TypeSelect::Select("achievements", achievementId))
        BigData::Log("achievement", engine::ValueMap{{"achievement", achievement->getString("name")}});
    syncRequest("AchievementClaim", std::move(callback), {{"typeId", encode(achievementId)}});
}

void ServerBase::AchievementClaim::SocnetClaim(int achievementId) {
    // Stays null on platforms other than the two below, and the function then returns without
    // reporting.
    const char *column = nullptr;
    if (Config::DistributionPlatform() == DistributionPlatform::GooglePlay)
        column = "gpgs_id";
    else if (Config::DistributionPlatform() == DistributionPlatform::AppleAppStore)
        column = "appstore_id";
    const auto achievement = TypeSelect::Select("achievements", achievementId);
    if (!column || !achievement || !achievement->hasColumn(column))
        return;
    // An achievement may have the column and still no id in it; such a one is not reported.
    if (const std::string id = achievement->getString(column); !id.empty())
        Service<PlatformUser>::get().reportProgress(id, 100);
}

ServerBase::RewardMilestoneClaim::RewardMilestoneClaim(const std::vector<int> &rewardMilestoneTypes, int target,
                                                       Callback callback, ServerData additionalParameters) {
    // The command's own values win over the caller's: with target 2, an additional claimTarget=9
    // leaves as claimTarget=2, while parameters of other names are kept.
    syncRequest(
        "RewardMilestoneClaim", std::move(callback),
        extended(std::move(additionalParameters),
                 {{"rewardMilestoneType", command::joined(rewardMilestoneTypes)}, {"claimTarget", encode(target)}}));
}
