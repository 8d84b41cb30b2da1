/*
 * Declares the commands around events and rewards, and constructing one is what sends it. The
 * aliases need no code of their own: the first string is the server's method, and the typed names
 * behind it are the parameters in the order of the constructor's arguments. The classes are for
 * requests with a condition, a side effect, a list or a fixed flag. The strings are what the
 * server sees, so their spelling must stay as it is even where it differs from the alias or from a
 * neighbour: MissionCleanUp sends "MissionsCleanUp", and "eventId", "eventID" and "event_type" all
 * occur.
 */
#pragma once

#include "server/commands/Command.h"

// Events, collections, missions, tournaments, achievements and timed rewards.
namespace ServerBase {
using namespace command;

using EventSync = Standard<"EventSync">;
using EventSingleUpdate = Standard<"EventSingleUpdate", Int<"eventID">>;
using EventJoin = Standard<"EventJoin", Int<"eventId">>;
using EventScoreUpdate = Standard<"EventScoreUpdate", Int<"eventId">>;
using EventScoreBoard = Standard<"EventScoreBoard", Int<"eventType">>;
using EventGetRank = Standard<"EventGetRank">;
using EventAllianceContributions = Standard<"EventAllianceContributions">;
using EventAnimatedLeaderboard = Standard<"EventAnimatedLeaderboard", Int<"eventType">, Float<"pointsEarned">>;
// For one particular event, named by its id; EventLeadersByType asks the same server method by
// type.
class EventLeaders : public ServerCommand {
public:
    // The two flags stand side by side and the compiler won't notice if they are swapped:
    // sendObjects comes first.
    EventLeaders(int eventId, Callback callback, int offset, int amount, bool sendObjects, bool friendsOnly);
};
// Takes the same kinds of arguments as EventLeaders, so an id passed here by mistake compiles and
// is then sent as a type.
class EventLeadersByType : public ServerCommand {
public:
    EventLeadersByType(int eventType, Callback callback, int offset, int amount, bool sendObjects, bool friendsOnly);
};
// Expects an event's id and says so to the server with idIsType=0.
class EventTierInfo : public ServerCommand {
public:
    EventTierInfo(int eventId, bool includeFriendData, Callback callback);
};
// Expects an event's type and sends idIsType=1 to the method that EventTierInfo uses.
class EventTierInfoByType : public ServerCommand {
public:
    EventTierInfoByType(int eventTypeId, bool includeFriendData, Callback callback);
};
using RoomTournamentInfo = Standard<"RoomTournamentInfo", Int<"event_type">>;
using SumGlobalEventDelta = Standard<"SumGlobalEventDelta", Int<"eventType">>;
using RollCall = Standard<"RollCall", Int<"rollCall">>;

using CollectionComplete = Standard<"CollectionComplete", Int<"collectionType">>;
using CollectionConvert = Standard<"CollectionConvert", Int<"collectionConversionType">>;
using CollectionGroupClaim = Standard<"CollectionGroupClaim", Int<"collectionGroupType">>;
using CollectionItemScrap = Standard<"CollectionItemScrap", Int<"eventType">>;

using MissionSync = Standard<"MissionSync">;
using MissionCleanUp = Standard<"MissionsCleanUp">;
using MissionUnlock = Standard<"MissionUnlock", Int<"missionId">, Int<"startTime">>;
using MissionClaim = Extended<"MissionClaim", "missionType">;
using MissionExchange = Extended<"MissionsExchange", "missionId">;
// For developers who hold a pass; for anybody else nothing happens.
class MissionsDevSetProgressFull : public ServerCommand {
public:
    // The callback runs only if the request was sent; for a player without the right it is
    // dropped.
    MissionsDevSetProgressFull(int missionType, Callback callback);
};

using Tournament1Sync = Standard<"Tournament1Sync">;
using Tournament1Info =
    Standard<"Tournament1Info", Int<"tournament_id">, Int<"typeId">, Flag<"getFriends">, Flag<"getGlobalLeaders">>;
using Tournament1Join = Standard<"Tournament1Join", Int<"tournament_id">>;
using Tournament1Leaders = Standard<"Tournament1Leaders">;

// Tells the phone's own games service too.
class AchievementClaim : public ServerCommand {
public:
    AchievementClaim(int achievementId, Callback callback);
    // Static and public, so that the games service can be told of an achievement without a claim
    // being sent to the server.
    static void SocnetClaim(int achievementId);
};
using AchievementToasted = Standard<"AchievementToasted", Int<"typeId">>;
// Claims several milestone types with one request; they travel joined in a single parameter.
class RewardMilestoneClaim : public ServerCommand {
public:
    // An additional parameter named "rewardMilestoneType" or "claimTarget" is replaced by the
    // command's own value.
    RewardMilestoneClaim(const std::vector<int> &rewardMilestoneTypes, int target, Callback callback,
                         ServerData additionalParameters = {});
};

using LoginRewardsGroupSync = Standard<"LoginRewardsGroupSync">;
using LoginRewardsGroupClaim2 = Extended<"LoginRewardsGroupClaim2", "row_id">;
using DailyLoginBonusClaim = Standard<"DailyLoginBonusClaim">;

using AppointmentSet = Standard<"AppointmentSet", Int<"typeId">, Int<"custom_duration">>;
using AppointmentComplete = Standard<"AppointmentComplete", Int<"appointmentId">>;
using AppointmentUpgrade = Standard<"AppointmentUpgrade", Int<"appointmentId">>;
using AppointmentCancel = Standard<"AppointmentCancel", Int<"appointmentId">>;

using VipLevelUp = Standard<"VipLevelUp">;
using PlayerMilestone = Standard<"PlayerMilestone">;
using PlayerConversionClaim = Standard<"PlayerConversionClaim", Int<"conversionId">>;

} // namespace ServerBase
