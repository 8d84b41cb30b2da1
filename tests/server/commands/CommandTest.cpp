/*
 * Checks what the server receives for each command and how the request queue carries it there. A
 * table holds one call per row together with the expected text and way of travel; observe() makes
 * the call under a held queue, and wayOf() and wireOf() turn the resulting post back into those
 * two values. The later tests take single commands and check what the table can't show: parameters
 * left out, local refusals, callbacks, cached answers and side effects on rows, pictures and
 * stores. They share the signed-in staff player and the batching switch set by the fixture, and
 * several turn batching off to see one post per command.
 */
#include "core/reporting/BigData.h"
#include "core/time/ServerTime.h"
#include "engine/device/Device.h"
#include "engine/object/ClassInfo.h"
#include "engine/services/PlatformUser.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueList.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "server/commands/catalogue/SupportCommands.h"
#include "server/commands/catalogue/TutorialCommands.h"
#include "server/requests/RequestQueue.h"
#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

using Texts = std::vector<std::string>;

// The ways differ in what observe() can see. Standard joins a batch only when signed in, Batchable
// also when signed out, and Alone in neither case. The other four arrive although the queue is
// held: Immediate without waiting log lines, ImmediateBatchable with them, Editor without an auth
// token and Upload with a file.
enum Way { Standard, Batchable, Alone, Immediate, ImmediateBatchable, Editor, Upload };

// Known to the compiler as a whole: no code runs to build the table.
struct Sample {
    // The call as written in the table, such as "ServerBase::GetMe". It labels failures and, with
    // a dot in place of the colons, is the name looked up in ClassInfo.
    std::string_view name;
    bool onlyCallsBack; // takes nothing but a callback
    // A plain function pointer, which a lambda without captures converts to, so the table can be
    // constexpr. The arguments are evaluated when send() is called, not when the table is built,
    // and therefore someone("x") or hat("x") finds the objects that the fixture has prepared.
    void (*send)();
    Way way;
    std::string_view wire; // "Command?own=parameters&in=order"
};
// The arguments come with their own parentheses, which keep their commas from splitting the
// macro's parameters and let "Class arguments" form the call. The flag compares the text exactly:
// "(nullptr)" sets it, while "()" and "(nullptr, "t1")" don't. A callback followed by any other
// argument thus doesn't count as taking nothing but a callback.
#define COMMAND(Class, arguments, way, wire)                                                                           \
    {                                                                                                                  \
#Class, std::string_view(#arguments) == "(nullptr)", [] { Class arguments; }, way, wire                        \
    }

// It stands at namespace scope because the lambdas of the table capture nothing. On the wire it
// goes ahead of the command's own parameters, as in "ShopBuy?more=1&id=1".
const ServerData more = {{"more", "1"}}; // what a caller adds

std::shared_ptr<User> someone(const std::string &id) {
    return MarrowenAuthorityServer::Singleton().get<User>(id);
}
// Puts the id into the column as well as the key, since the fixture declares hats as keyed by
// "id". CommodityMarketListRow takes such rows and sends their keys, so hat("x") and hat("y")
// become "rowKeys=x,y". Asking again for the same id gives the row that is there.
std::shared_ptr<MarrowenRow> hat(const std::string &id) {
    const auto row = Game::Me()->getRowSet("hats")->getOrCreate({id});
    row->set("id", id);
    return row;
}

// Every command, as the server must get it.
// clang-format off
constexpr Sample catalogue[] = {
    // Sessions
    COMMAND(ServerBase::GetMe, (nullptr), Alone, "GetMe?"),
    COMMAND(ServerBase::LogSession, (12.5f, nullptr), Batchable, "LogSession?distro=Dev&lang=en&b=1&latency=12.5&notif=0&source=&device=MODEL&operatingSystem=SYSTEM"),
    COMMAND(ServerBase::ClearCache, ("t1", nullptr), Standard, "ClearCache?version=t1"),
    COMMAND(ServerBase::EmptyRequest, (), Standard, "EmptyRequest?"),
    COMMAND(ServerBase::Null, (nullptr), Standard, "Null?"),
    COMMAND(ServerBase::TypesGetCachable, (ValueMap({{"levels", 12}, {"hats", "x"}}), nullptr), Batchable, "TypesGetCachable?levels_hash=12&hats_hash=x"),
    COMMAND(ServerBase::TypesRequest, ("t1", 2, nullptr), Batchable, "TypesRequest?table=t1&typeId=2"),
    COMMAND(ServerBase::FetchObject, ("t1", "t2", nullptr), Standard, "FetchObject?id=t1&type=t2"),
    COMMAND(ServerBase::CloudLoad, (nullptr), Batchable, "CloudLoad?sequence=0"),
    COMMAND(ServerBase::LangSet, ("t1", nullptr), Batchable, "LangSet?lang=t1"),
    COMMAND(ServerBase::LocalizationTranslations, ("t1", "t2", nullptr), Standard, "LocalizationTranslations?language=t1&hash=t2"),
    COMMAND(ServerBase::SchedulerSync, (1, 2, nullptr), Standard, "SchedulerSync?hindsight=1&foresight=2"),
    COMMAND(ServerBase::SchedulerSetFlag, (1, "t2", 3, nullptr), Standard, "SchedulerSetFlag?schedulerId=1&flag=t2&value=3"),
    COMMAND(ServerBase::InstallAttributionMap, ("t1", nullptr), Standard, "InstallAttributionMap?attributionId=t1"),
    COMMAND(ServerBase::LogAdvertisingId, ("t1", nullptr), Batchable, "LogAdvertisingId?adId=t1"),
    COMMAND(ServerBase::LogRunParameters, ("t1", nullptr), Immediate, "LogRunParameters?runParameters=t1&device=Dev"),
    COMMAND(ServerBase::AssetBundleInvoked, (1, nullptr), Standard, "AssetBundleInvoked?assetBundleInvocationType=1"),
    COMMAND(ServerBase::AssetBundleInvokerExpired, (nullptr), Standard, "AssetBundleInvokerExpired?"),
    COMMAND(ServerBase::ContentAlarm, (1, nullptr), Standard, "ContentAlarm?contentAlarmType=1"),
    COMMAND(ServerBase::ChatKeyReset, (nullptr), Standard, "ChatKeyReset?"),
    COMMAND(ServerBase::TermsAccept, (nullptr), Standard, "TermsAccept?"),
    COMMAND(ServerBase::TermsOptOut, (nullptr), Standard, "TermsOptOut?"),
    COMMAND(ServerBase::TermsPrompted, (nullptr), Standard, "TermsPrompted?"),
    COMMAND(ServerBase::RatingStateUpdate, (1, 2, nullptr), Standard, "RatingStateUpdate?state=1&rating=2"),
    COMMAND(ServerBase::BucketTestingUpdate, (Texts{"x", "y"}, nullptr), Standard, "BucketTestingUpdate?data=x,y"),
    COMMAND(ServerBase::WorkerBegin, (ServerBase::WorkerBegin::Reference::Specific, 2, "t3", nullptr), Standard, "WorkerBegin?reference=Specific&whichId=2&targetRowKey=t3"),
    COMMAND(ServerBase::WorkerComplete, (1, nullptr), Standard, "WorkerComplete?workerId=1"),
    COMMAND(Server::LatencyTestResult, (12.5, 12.5, nullptr), Standard, "LatencyTestResult?url1=12.5&url2=12.5"),
    // Playing
    COMMAND(Server::GameBefore, (nullptr), Standard, "GameBefore?"),
    COMMAND(Server::GameBefore, (nullptr, "t1"), Standard, "GameBefore?dealt=t1"),
    COMMAND(Server::GameAfterWin, ({1, 2, 3, 6, 0, 4, "s", "p", {{3, 12}, {0, 5}, {3, 7}}, 7, 8, 9, 5, 10, 11, 12, 13, 14, "15"}, nullptr), Standard, "GameAfterWin?points=1&chest=2&cardsRemaining=3&coinsFound=4&streakReward=s&powerupRewards=p&quickDrawRewards=6&streakOne=7&stampedeMode=8&gemsSpent=9&coinsSpent=5&pocketCardsUsed=10&wildCardsUsed=11&undosUsed=12&otherPowerupsUsed=13&quickDrawsUsed=14&collectedItems=[[3,12],[3,7]]&started=15"),
    COMMAND(Server::GameAfterLoss, ({3, 4, 0, 0, 5, 1, "s", "p", {}, 6, 7, 8, 2, 9, 10, 11, 12, 13}, nullptr), Standard, "GameAfterLoss?points=3&coinsFound=1&chest=4&streakReward=s&powerupRewards=p&lossReason=5&streakOne=6&stampedeMode=7&gemsSpent=8&coinsSpent=2&pocketCardsUsed=9&wildCardsUsed=10&undosUsed=11&otherPowerupsUsed=12&quickDrawsUsed=13&collectedItems=[]"),
    COMMAND(Server::GameQuit, (1, 2, 3, 4, 5, 6, 7, 8, "9", nullptr), Standard, "GameQuit?streakOne=1&stampedeMode=2&gemsSpent=3&pocketCardsUsed=4&wildCardsUsed=5&undosUsed=6&otherPowerupsUsed=7&quickDrawsUsed=8&started=9"),
    COMMAND(Server::GamePowerupUse, (1, 2, nullptr), Standard, "GamePowerupUse?powerUpType=1&powerUpUses=2"),
    COMMAND(Server::GameStreakLog, (1, nullptr), Standard, "GameStreakLog?length=1"),
    COMMAND(Server::GameLowPowerupPopup, (nullptr), Standard, "GameLowPowerupPopup?"),
    COMMAND(Server::GameLowCurrencyPopup, (nullptr), Standard, "GameLowCurrencyPopup?"),
    COMMAND(Server::GamePhase1Prize, (1, nullptr), Standard, "GamePhase1Prize?rewardType=1"),
    COMMAND(Server::GamePhase2Prize, (1, nullptr), Standard, "GamePhase2Prize?rewardType=1"),
    COMMAND(Server::GamePointsDoubled, (nullptr), Standard, "GamePointsDoubled?"),
    COMMAND(Server::GameLevelGroupClaim, (nullptr), Standard, "GameLevelGroupClaim?"),
    COMMAND(Server::PocketBuy, (1, nullptr), Standard, "PocketBuy?pocketType=1"),
    COMMAND(Server::PocketBuyAll, (nullptr), Standard, "PocketBuyAll?"),
    COMMAND(Server::PocketResolve, (nullptr), Standard, "PocketResolve?"),
    COMMAND(Server::PowerupConvert, (nullptr), Standard, "PowerupConvert?"),
    COMMAND(Server::PlayerConvertXP, (nullptr), Standard, "PlayerConvertXP?"),
    COMMAND(Server::PlayerConvertTournamentPoints, (nullptr), Standard, "PlayerConvertTournamentPoints?"),
    COMMAND(Server::PlayerLevelUp, (nullptr), Standard, "PlayerLevelUp?"),
    COMMAND(Server::PeriodicCollect, (nullptr), Standard, "PeriodicCollect?"),
    COMMAND(Server::PeriodicTimeCollect, (nullptr), Standard, "PeriodicTimeCollect?"),
    COMMAND(Server::PeriodicMinigame, (nullptr), Standard, "PeriodicMinigame?"),
    COMMAND(Server::AdventStart, (1, true, nullptr), Standard, "AdventStart?groupId=1&recordTime=1"),
    COMMAND(Server::AdventDone, (1, nullptr), Standard, "AdventDone?groupId=1"),
    COMMAND(Server::AdventPayout, (1, nullptr), Standard, "AdventPayout?groupId=1"),
    COMMAND(Server::AdventPushNotif, (1, 2, nullptr), Standard, "AdventPushNotif?notifTime=2&notifId=1"),
    COMMAND(Server::CardBackSeen, (1, nullptr), Standard, "CardBackSeen?cardBackType=1"),
    COMMAND(Server::CardBackSet, (1, nullptr), Standard, "CardBackSet?cardBackType=1"),
    COMMAND(Server::CardBackTrade, (1, 2, nullptr), Standard, "CardBackTrade?cardbackId=1&cardbackType=2"),
    COMMAND(Server::CardBackUnlock, (1, nullptr), Standard, "CardBackUnlock?cardBackType=1"),
    COMMAND(Server::StatsLog, ("t1", 2, nullptr), Standard, "StatsLog?stat=t1&statAmount=2"),
    COMMAND(ServerBase::ChanceDrop, (1, nullptr, false, more), Standard, "ChanceDrop?more=1&chanceDropGroup=1"),
    // Buying and earning
    COMMAND(ServerBase::ShopBuy, (1, nullptr, false, nullptr, more), Standard, "ShopBuy?more=1&id=1"),
    COMMAND(ServerBase::IAPShopBuy, (1, nullptr), Standard, "ShopIAPRedeem?shopId=1"),
    COMMAND(ServerBase::IAPInitiate, (1, ValueMap({{"k", 1}}), nullptr), Standard, "IAPInitiate?typeId=1&params={\"k\":1}"),
    COMMAND(ServerBase::IAPProcess2, ("t1", 2, 3, nullptr, more), Alone, "IAPProcess2?more=1&payload=t1&logId=3&typeId=2&distro=Dev"),
    COMMAND(ServerBase::IAPAbort, (1, 2, nullptr), Alone, "IAPAbort?typeId=1&logId=2"),
    COMMAND(ServerBase::IAPRestore, ("t1", 2, nullptr), Standard, "IAPRestore?payload=t1&typeId=2&distro=Dev&logOnly=0"),
    COMMAND(ServerBase::IAPRestoreNative, ("t1", 2, nullptr), Standard, "IAPRestoreNative?payload=t1&typeId=2&distro=Dev&logOnly=0"),
    COMMAND(ServerBase::SalePackageBuy, (1, nullptr), Standard, "SalePackageBuy?salePackageId=1"),
    COMMAND(ServerBase::SalePackageClaim, (1, nullptr), Alone, "SalePackageClaim?salePackageId=1"),
    COMMAND(ServerBase::SalePackagesGet, (nullptr), Standard, "SalePackagesGet?"),
    COMMAND(ServerBase::SalePackagesRecover, (nullptr), Standard, "SalePackagesRecover?"),
    COMMAND(ServerBase::SalesOpen, (true, nullptr), Standard, "SalesOpen?afterGame=1"),
    COMMAND(ServerBase::VideoAdPermission, (true, nullptr), Standard, "VideoAdPermission?optedOut=1"),
    COMMAND(ServerBase::VideoAdWatched, (1, nullptr, more), Standard, "VideoAdWatched?more=1&placementId=1"),
    COMMAND(ServerBase::VideoAdPlayed, (1, nullptr), Standard, "VideoAdPlayed?placementId=1"),
    COMMAND(ServerBase::VideoAdReward, (1, nullptr), Standard, "VideoAdReward?placementId=1"),
    COMMAND(ServerBase::VideoAdViewLog, ("t1", nullptr), Batchable, "VideoAdViewLog?provider=t1&distro=Dev"),
    COMMAND(ServerBase::CurrencySync, (nullptr), Standard, "CurrencySync?"),
    COMMAND(ServerBase::CurrencyTopUp, ({{2, 150}, {1, 5}}, nullptr), Standard, "CurrencyTopUp?map={\"2\":\"150\",\"1\":\"5\"}"),
    COMMAND(ServerBase::CommodityMarketGet, (nullptr), Standard, "CommodityMarketGet?"),
    COMMAND(ServerBase::CommodityMarketGetFor, (1, nullptr), Standard, "CommodityMarketGetFor?commodityMarketType=1"),
    COMMAND(ServerBase::CommodityMarketListings, (nullptr), Standard, "CommodityMarketListings?"),
    COMMAND(ServerBase::CommodityMarketListAmount, (1, 2, 3, nullptr), Standard, "CommodityMarketListAmount?price=2&commodityMarketType=1&amount=3"),
    COMMAND(ServerBase::CommodityMarketListRow, (1, 2, {hat("x"), hat("y")}, nullptr), Standard, "CommodityMarketListRow?price=2&commodityMarketType=1&rowKeys=x,y"),
    COMMAND(ServerBase::CommodityMarketDelist, (1, 2, nullptr), Standard, "CommodityMarketDelist?marketId=1&amount=2"),
    COMMAND(ServerBase::CommodityMarketBuy, (1, 2, 3, nullptr), Standard, "CommodityMarketBuy?typeId=1&amount=2&price=3"),
    COMMAND(ServerBase::CustomizationUnlock, (1, nullptr), Standard, "CustomizationUnlock?customizationId=1"),
    COMMAND(ServerBase::CustomizationEquip, (1, 2, nullptr), Standard, "CustomizationEquip?customizationId=1&customizationSlotId=2"),
    COMMAND(ServerBase::CustomizationSetValue, (1, "t2", "t3", nullptr), Standard, "CustomizationSetValue?customizationId=1&key=t2&value=t3"),
    COMMAND(ServerBase::ConvertItems, (1, nullptr), Standard, "ConvertItems?conversionId=1"),
    COMMAND(ServerBase::ItemConversionsRunGroup, (1, nullptr, true, more), Standard, "ItemConversionsRunGroup?more=1&conversionGroupId=1&groupInfo=1"),
    COMMAND(ServerBase::CraftItem, (1, nullptr), Standard, "CraftItem?craftingRecipeId=1"),
    COMMAND(ServerBase::BonusCode, ("t1", nullptr), Standard, "BonusCode?code=t1"),
    COMMAND(ServerBase::ClaimMobileBonus, (nullptr), Standard, "ClaimMobileBonus?"),
    COMMAND(ServerBase::IOSNotifBonus, (nullptr), Standard, "IOSNotifBonus?"),
    COMMAND(ServerBase::MarrowenBank, ("t1", nullptr), Standard, "MarrowenBank?bank=t1"),
    // Events and timed rewards
    COMMAND(ServerBase::EventSync, (nullptr), Standard, "EventSync?"),
    COMMAND(ServerBase::EventSingleUpdate, (1, nullptr), Standard, "EventSingleUpdate?eventID=1"),
    COMMAND(ServerBase::EventJoin, (1, nullptr), Standard, "EventJoin?eventId=1"),
    COMMAND(ServerBase::EventScoreUpdate, (1, nullptr), Standard, "EventScoreUpdate?eventId=1"),
    COMMAND(ServerBase::EventScoreBoard, (1, nullptr), Standard, "EventScoreBoard?eventType=1"),
    COMMAND(ServerBase::EventGetRank, (nullptr), Standard, "EventGetRank?"),
    COMMAND(ServerBase::EventAllianceContributions, (nullptr), Standard, "EventAllianceContributions?"),
    COMMAND(ServerBase::EventAnimatedLeaderboard, (1, 12.5f, nullptr), Standard, "EventAnimatedLeaderboard?eventType=1&pointsEarned=12.5"),
    COMMAND(ServerBase::EventLeaders, (1, nullptr, 2, 3, true, false), Standard, "EventLeaders?friendsOnly=0&sendObjects=1&eventId=1&offset=2&amount=3"),
    COMMAND(ServerBase::EventLeadersByType, (1, nullptr, 2, 3, true, false), Standard, "EventLeaders?friendsOnly=0&sendObjects=1&eventId=1&byType=1&offset=2&amount=3"),
    COMMAND(ServerBase::EventTierInfo, (1, true, nullptr), Standard, "EventTierInfo?idIsType=0&eventId=1&includeFriendData=1"),
    COMMAND(ServerBase::EventTierInfoByType, (1, true, nullptr), Standard, "EventTierInfo?idIsType=1&eventId=1&includeFriendData=1"),
    COMMAND(ServerBase::RoomTournamentInfo, (1, nullptr), Standard, "RoomTournamentInfo?event_type=1"),
    COMMAND(ServerBase::SumGlobalEventDelta, (1, nullptr), Standard, "SumGlobalEventDelta?eventType=1"),
    COMMAND(ServerBase::RollCall, (1, nullptr), Standard, "RollCall?rollCall=1"),
    COMMAND(ServerBase::CollectionComplete, (1, nullptr), Standard, "CollectionComplete?collectionType=1"),
    COMMAND(ServerBase::CollectionConvert, (1, nullptr), Standard, "CollectionConvert?collectionConversionType=1"),
    COMMAND(ServerBase::CollectionGroupClaim, (1, nullptr), Standard, "CollectionGroupClaim?collectionGroupType=1"),
    COMMAND(Server::CollectionGroupClaim, (1, nullptr), Standard, "CollectionGroupClaim?collectionGroupType=1"),
    COMMAND(ServerBase::CollectionItemScrap, (1, nullptr), Standard, "CollectionItemScrap?eventType=1"),
    COMMAND(ServerBase::MissionSync, (nullptr), Standard, "MissionSync?"),
    COMMAND(ServerBase::MissionCleanUp, (nullptr), Standard, "MissionsCleanUp?"),
    COMMAND(ServerBase::MissionUnlock, (1, 2, nullptr), Standard, "MissionUnlock?missionId=1&startTime=2"),
    COMMAND(ServerBase::MissionClaim, (1, nullptr, more), Standard, "MissionClaim?more=1&missionType=1"),
    COMMAND(ServerBase::MissionExchange, (1, nullptr, more), Standard, "MissionsExchange?more=1&missionId=1"),
    COMMAND(ServerBase::MissionsDevSetProgressFull, (1, nullptr), Standard, "MissionsDevSetProgressFull?missionType=1"),
    COMMAND(ServerBase::Tournament1Sync, (nullptr), Standard, "Tournament1Sync?"),
    COMMAND(ServerBase::Tournament1Info, (1, 2, true, true, nullptr), Standard, "Tournament1Info?tournament_id=1&typeId=2&getFriends=1&getGlobalLeaders=1"),
    COMMAND(ServerBase::Tournament1Join, (1, nullptr), Standard, "Tournament1Join?tournament_id=1"),
    COMMAND(ServerBase::Tournament1Leaders, (nullptr), Standard, "Tournament1Leaders?"),
    COMMAND(ServerBase::AchievementClaim, (1, nullptr), Standard, "AchievementClaim?typeId=1"),
    COMMAND(ServerBase::AchievementToasted, (1, nullptr), Standard, "AchievementToasted?typeId=1"),
    COMMAND(ServerBase::RewardMilestoneClaim, ({3, 5}, 10, nullptr, more), Standard, "RewardMilestoneClaim?more=1&rewardMilestoneType=3, 5&claimTarget=10"),
    COMMAND(ServerBase::LoginRewardsGroupSync, (nullptr), Standard, "LoginRewardsGroupSync?"),
    COMMAND(ServerBase::LoginRewardsGroupClaim2, (1, nullptr, more), Standard, "LoginRewardsGroupClaim2?more=1&row_id=1"),
    COMMAND(ServerBase::DailyLoginBonusClaim, (nullptr), Standard, "DailyLoginBonusClaim?"),
    COMMAND(ServerBase::AppointmentSet, (1, 2, nullptr), Standard, "AppointmentSet?typeId=1&custom_duration=2"),
    COMMAND(ServerBase::AppointmentComplete, (1, nullptr), Standard, "AppointmentComplete?appointmentId=1"),
    COMMAND(ServerBase::AppointmentUpgrade, (1, nullptr), Standard, "AppointmentUpgrade?appointmentId=1"),
    COMMAND(ServerBase::AppointmentCancel, (1, nullptr), Standard, "AppointmentCancel?appointmentId=1"),
    COMMAND(ServerBase::VipLevelUp, (nullptr), Standard, "VipLevelUp?"),
    COMMAND(ServerBase::PlayerMilestone, (nullptr), Standard, "PlayerMilestone?"),
    COMMAND(ServerBase::PlayerConversionClaim, (1, nullptr), Standard, "PlayerConversionClaim?conversionId=1"),
    // Clubs
    COMMAND(ServerBase::AllianceCreate, ("t1", 2, "t3", "t4", nullptr), Standard, "AllianceCreate?name=t1&joinRules=2&news=t3&description=t4"),
    COMMAND(ServerBase::AllianceSearch, ("t1", nullptr), Standard, "AllianceSearch?query=t1"),
    COMMAND(ServerBase::AllianceQuickView, ("t1", nullptr), Standard, "AllianceQuickView?allianceId=t1"),
    COMMAND(ServerBase::AllianceJoin, (1, "t2", nullptr), Standard, "AllianceJoin?allianceId=1&passcode=t2"),
    COMMAND(ServerBase::AllianceLeave, (nullptr), Standard, "AllianceLeave?"),
    COMMAND(ServerBase::AllianceSync, (nullptr), Standard, "AllianceSync?"),
    COMMAND(ServerBase::AllianceCheckUpdate, (nullptr), Standard, "AllianceCheckUpdate?"),
    COMMAND(ServerBase::AllianceSeenNews, (nullptr), Standard, "AllianceSeenNews?"),
    COMMAND(ServerBase::AllianceUpdateInfo, ("t1", "t2", "t3", 4, "t5", nullptr), Standard, "AllianceUpdateInfo?name=t1&description=t2&descriptionPrivate=t3&joinRules=4&edited=t5"),
    COMMAND(ServerBase::AllianceUpdateMinLevel, (1, nullptr), Standard, "AllianceUpdateMinLevel?minLevel=1"),
    COMMAND(ServerBase::AlliancePasscodeReset, (nullptr), Standard, "AlliancePasscodeReset?"),
    COMMAND(ServerBase::AllianceInviteToggle, (1, nullptr), Standard, "AllianceInviteToggle?toggle=1"),
    COMMAND(ServerBase::AllianceAvatarSet, (1, nullptr), Standard, "AllianceAvatarSet?allianceAvatarType=1"),
    COMMAND(ServerBase::AllianceAvatarUpload, ("PNG", nullptr), Upload, "AllianceAvatarUpload?avatar=PNG"),
    COMMAND(ServerBase::AllianceSetRank, (1, 2, nullptr), Standard, "AllianceSetRank?userid=1&allianceRank=2"),
    COMMAND(ServerBase::AllianceKick, (1, nullptr), Standard, "AllianceKick?userid=1"),
    COMMAND(ServerBase::AllianceKickAuto, (Texts{"x", "y"}, nullptr), Standard, "AllianceKickAuto?userIds=[\"x\",\"y\"]"),
    COMMAND(ServerBase::AllianceFillMinRanks, (nullptr), Standard, "AllianceFillMinRanks?"),
    COMMAND(ServerBase::AllianceTimedAutoPromote, (nullptr), Standard, "AllianceTimedAutoPromote?"),
    COMMAND(ServerBase::AllianceIdleDemote, (nullptr), Standard, "AllianceIdleDemote?"),
    COMMAND(ServerBase::AllianceInvite, (someone("x"), nullptr), Standard, "AllianceInvite?whoId=x"),
    COMMAND(ServerBase::AllianceInviteAccept, (1, nullptr), Standard, "AllianceInviteAccept?messageId=1"),
    COMMAND(ServerBase::AlliancesInviteCancel, (1, nullptr), Standard, "AlliancesInviteCancel?userid=1"),
    COMMAND(ServerBase::AllianceGlobalInvite, (nullptr), Standard, "AllianceGlobalInvite?"),
    COMMAND(ServerBase::AlliancesGlobalInviteAccept, (1, nullptr), Standard, "AlliancesGlobalInviteAccept?allianceId=1"),
    COMMAND(ServerBase::RecruitUserSearch, ("t1", 2, nullptr), Standard, "RecruitUserSearch?query=t1&results=2"),
    COMMAND(Server::ClubInfo, (nullptr), Standard, "ClubInfo?"),
    COMMAND(Server::ClubCollectionDraw, (nullptr), Standard, "ClubCollectionDraw?"),
    COMMAND(Server::ClubCollectionConfirm, (nullptr), Standard, "ClubCollectionConfirm?"),
    COMMAND(Server::ClubCollectionComplete, (nullptr), Standard, "ClubCollectionComplete?"),
    COMMAND(Server::ClubCollectionCompleteAll, (nullptr), Standard, "ClubCollectionCompleteAll?"),
    COMMAND(Server::ClubCollectionScrap, (nullptr), Standard, "ClubCollectionScrap?"),
    // Friends, messages and the player
    COMMAND(ServerBase::FriendListSync, (nullptr), Standard, "FriendListSync?"),
    COMMAND(ServerBase::FriendListAsk, ("t1", nullptr), Standard, "FriendListAsk?userId=t1"),
    COMMAND(ServerBase::FriendListReply, ("t1", 2, nullptr), Standard, "FriendListReply?userId=t1&acceptValue=2"),
    COMMAND(ServerBase::FriendListCancelRequest, ("t1", nullptr), Standard, "FriendListCancelRequest?userId=t1"),
    COMMAND(ServerBase::FriendListUnfriend, ("t1", nullptr), Standard, "FriendListUnfriend?userId=t1"),
    COMMAND(ServerBase::FriendListBlock, ("t1", nullptr), Standard, "FriendListBlock?userId=t1"),
    COMMAND(ServerBase::FriendListUnblock, ("t1", nullptr), Standard, "FriendListUnblock?userId=t1"),
    COMMAND(ServerBase::FacebookGiftsSync, (nullptr), Standard, "FacebookGiftsSync?"),
    COMMAND(ServerBase::FacebookGiftExclude, (nullptr), Standard, "FacebookGiftsSync?"),
    COMMAND(ServerBase::FacebookGiftSent, (Texts{"x", "y"}, nullptr), Standard, "FacebookGiftSent?who=x,y"),
    COMMAND(ServerBase::FacebookGiftAccept, ("t1", nullptr), Alone, "FacebookGiftAccept?requestId=t1"),
    COMMAND(ServerBase::GiftingSendAmount, (1, 2, 3, nullptr, "t4"), Standard, "GiftingSendAmount?giftingType=1&recipient=2&amount=3&rowKey=t4"),
    COMMAND(ServerBase::GiftingSendRow, (1, 2, Texts{"x", "y"}, nullptr), Standard, "GiftingSendRow?giftingType=1&recipient=2&rowKeys=[\"x\",\"y\"]"),
    COMMAND(ServerBase::MessagesSync, (nullptr), Standard, "MessagesSync?"),
    COMMAND(ServerBase::MessagesRead, (1, nullptr), Standard, "MessagesRead?folderId=1"),
    COMMAND(ServerBase::MessageCompose, ("t1", "t2", 3, nullptr), Standard, "MessageCompose?userId=t1&message=t2&replyTo=3"),
    COMMAND(ServerBase::MessageDelete, (1, nullptr), Standard, "MessageDelete?messageId=1"),
    COMMAND(ServerBase::MessageOpenAttachment, (1, nullptr, more), Standard, "MessageOpenAttachment?more=1&messageId=1"),
    COMMAND(ServerBase::MessageReport, (1, "t2", "t3", nullptr), Standard, "MessageReport?messageId=1&gameName=t2&messageReason=t3"),
    COMMAND(ServerBase::MessageSetSenderRules, (1, SenderRules::Relationship, nullptr), Standard, "MessagesSetSenderRules?messageFolderId=1&newSenderRules=2"),
    COMMAND(ServerBase::UserReport, ("t1", "t2", "t3", nullptr), Standard, "UserReport?otherUser=t1&gameName=t2&messageReason=t3"),
    COMMAND(ServerBase::UserSearch, ("t1", 2, nullptr), Standard, "UserSearch?query=t1&results=2"),
    COMMAND(ServerBase::GetPlayerCard, ("t1", 2, nullptr), Standard, "GetPlayerCard?userId=t1&isFacebook=2"),
    COMMAND(ServerBase::SetName, ("t1", 2, nullptr), Standard, "SetName?name=t1&method=2"),
    COMMAND(ServerBase::SetImage, ("t1", 2, nullptr), Standard, "SetImage?url=t1&method=2"),
    COMMAND(ServerBase::SetContactInfo, ("t1", "t2", "t3", 4, nullptr), Standard, "SetContactInfo?email=t1&first_name=t2&last_name=t3&language=en&method=4"),
    COMMAND(ServerBase::AvatarUpload, ("PNG", nullptr), Upload, "AvatarUpload?avatar=PNG"),
    COMMAND(ServerBase::EmailGameLink, ("t1", nullptr), Standard, "EmailGameLink?email=t1"),
    COMMAND(ServerBase::ReferralAttribution, ("t1", nullptr), Standard, "ReferralAttribution?userid=t1&model=MODEL&name=NAME&type=KIND&os=SYSTEM"),
    COMMAND(ServerBase::AttributionReferralCheck, (nullptr), Standard, "AttributionReferralCheck?"),
    COMMAND(ServerBase::ReferralCreateLink, (nullptr), Standard, "ReferralCreateLink?"),
    COMMAND(ServerBase::ReferralsNames, (nullptr), Standard, "ReferralsNames?"),
    COMMAND(ServerBase::ReferralRewardReached, (1, nullptr), Standard, "ReferralRewardReached?referralRewardType=1"),
    COMMAND(ServerBase::ReferralRewardClaim, (1, 2, nullptr), Standard, "ReferralRewardClaim?referredUserId=1&referralRewardType=2"),
    COMMAND(ServerBase::ReferralScan, (nullptr), Standard, "ReferralScan?"),
    COMMAND(ServerBase::ReferralSet, (1, nullptr), Standard, "ReferralSet?who=1"),
    COMMAND(ServerBase::TelegramSend, (1, 2, {someone("x"), someone("y")}, "t4", nullptr), Standard, "TelegramSend?telegramType=1&telegramCardType=2&who=[\"x\",\"y\"]&message=t4"),
    COMMAND(ServerBase::TelegramOpen, (1, nullptr), Standard, "TelegramOpen?telegramId=1"),
    COMMAND(ServerBase::TelegramGiveaway, (1, nullptr), Standard, "TelegramGiveaway?telegramId=1"),
    COMMAND(ServerBase::TelegramFreebie, (1, nullptr), Standard, "TelegramFreebie?freebieType=1"),
    COMMAND(ServerBase::NewsOpen, (nullptr), Standard, "NewsOpen?"),
    COMMAND(ServerBase::NewsSeen, (1, nullptr), Standard, "NewsSeen?newsSeenId=1"),
    COMMAND(ServerBase::SetSeenNewsItem, (1, nullptr), Standard, "NewsSeen?newsSeenId=1"),
    COMMAND(ServerBase::ToastsSet, (1, nullptr), Standard, "ToastsSet?auto=1"),
    COMMAND(ServerBase::NotifToggle, (true, nullptr), Batchable, "NotifToggle?disable=1"),
    COMMAND(ServerBase::NotifOptStatus, (1, nullptr), Standard, "NotifOptStatus?optStatus=1"),
    COMMAND(ServerBase::NotifSchedule, (1, 2, ValueMap({{"k", 1}}), nullptr), ImmediateBatchable, "NotifSchedule?notifTypeId=1&sendTime=2&params={\"k\":1}"),
    COMMAND(ServerBase::NotifUnschedule, ("t1", nullptr), ImmediateBatchable, "NotifUnschedule?notifId=t1"),
    COMMAND(ServerBase::LeaderboardsFriends, (1, nullptr), Standard, "LeaderboardsFriends?boardType=1"),
    COMMAND(ServerBase::LeaderboardsWindow, (1, 2, 3, nullptr), Standard, "LeaderboardsWindow?boardType=1&limit=2&windowSize=3"),
    COMMAND(ServerBase::PELeaderboardsTop, (1, 2, nullptr, true), Standard, "PELeaderboardsTop?boardType=1&limit=2&sendObjectRecords=1"),
    // Staff, tutorials and support
    COMMAND(Server::EditorOpen, (nullptr), Standard, "EditorOpen?"),
    COMMAND(Server::EditorFindNextApprovableLevel, (1, nullptr), Standard, "EditorFindNextApprovableLevel?levelsType=1"),
    COMMAND(Server::EditorTestBegin, (nullptr), Standard, "EditorTestBegin?"),
    COMMAND(Server::EditorLevelSave, (1, 2, 3, 4, 5, "t6", "t7", 8, 9, "t10", "t11", "t12", "t13", nullptr), Standard, "EditorLevelSave?levelsType=1&minStreak=2&faceDownStack=3&phaseOneLength=4&phaseTwoLength=5&phaseOnePayout=t6&phaseTwoPayout=t7&difficulty=8&weight=9&status=t10&layout=t11&background=t12&knownVersion=t13"),
    COMMAND(Server::EditorUpdateLevelValues, (1, 2, 3, 4, 5, "t6", "t7", nullptr), Standard, "EditorUpdateLevelValues?levelsType=1&faceDownStack=2&minStreak=3&phaseOne=4&phaseTwo=5&status=t6&knownVersion=t7"),
    COMMAND(Server::EditorUpdateFacedownStack, (1, 2, nullptr), Standard, "EditorUpdateFacedownStack?levelsType=1&faceDownStack=2"),
    COMMAND(ServerBase::EditorLocalizeDialog, ("t1", "t2", nullptr), Editor, "EditorLocalizeDialog?localized_key=t1&localized_text=t2"),
    COMMAND(ServerBase::TutorialStart, ("t1", "t2", nullptr), Immediate, "TutorialStart?tutorial=t1&key=t2"),
    COMMAND(ServerBase::TutorialStep, ("t1", 2, 3, nullptr), Immediate, "TutorialStep?tutorial=t1&step=2&variant=3"),
    COMMAND(ServerBase::TutorialSeen2, ("t1", "t2", nullptr), Standard, "TutorialSeen2?tutorial=t1&key=t2"),
    COMMAND(ServerBase::TutorialSetFlag, ("t1", "t2", "t3", nullptr), Immediate, "TutorialSetFlag?tutorialKey=t1&flag=t2&value=t3"),
    COMMAND(ServerBase::SupportTicketCreate, ("t1", "t2", "t3", "t4", 5, nullptr), Standard, "SupportTicketCreate?supportCategoryTypeId=t1&subject=t2&message=t3&replyEmail=t4&name=Ann&platform=Dev&device=MODEL&version=1.7.1&operatingSystem=SYSTEM&reportedId=5"),
    COMMAND(ServerBase::SendSupportEmail, ("t1", "t2", "t3", "t4", nullptr), Standard, "SendSupportEmail?title=t1&type=t2&message=t3&replyEmail=t4&name=Ann&platform=Editor&device=MODEL&version=1.7.1"),};
// clang-format on

class CommandTest : public ServerTest {
protected:
    // The types get the id 1 that the table passes to commands about card backs, chance drops and
    // shop items. The hats row set has to be declared before hat() can make rows in it, and the
    // definition must be applied before the player's rows are filled below.
    CommandTest() {
        apply(R"({"ins": [
            {"0": "ObjDef", "object": "user", "rowSets": {"users": [], "personal": [], "hats": ["id"]}},
            {"0": "TypeSet", "table": "card_backs", "data": {"1": {"id": 1, "cost": 1}}},
            {"0": "TypeSet", "table": "chance_drop_groups", "data": {"1": {"id": 1, "cost": "[]"}}},
            {"0": "TypeSet", "table": "shop_items", "data": {"1": {"id": 1, "cost": 1}}}
        ]})");
        Game::setMe(user("9"));
        // The support commands put this name on the wire as "name=Ann", so changing it here
        // changes expected texts in the table.
        row("9")->set("name", "Ann");
        // Staff rights are needed for the table as a whole: with dev at 0
        // MissionsDevSetProgressFull sends nothing, as LeavesOutWhatDoesNotApply shows.
        row("9")->set("dev", 1);
        row("9")->set("dev_pass", 1);
        // Batching must be on for observe(), which tells Standard, Batchable and Alone apart by
        // whether a command shares a post. Tests that count posts or read them one by one switch
        // it off again.
        Config::setBatchServerRequests(true);
    }

    // Sends it behind another command while the queue is held. What arrives, and when, tells how it was sent.
    std::pair<Way, std::string> observe(const Sample &sample) {
        // Indexed by isSignedIn, so 0 is the signed-out round. Both entries are filled before they
        // are read, because the loop can be left early only by the return for a post that passed
        // the queue.
        bool isBatched[2];
        std::string wire;
        // The signed-in round has to come first. A post that passes the queue is judged in that
        // round, where an empty auth field can only mean that the command doesn't send the token.
        // Signed out, the token would be empty for the others too, and each would look like
        // Editor.
        for (const bool isSignedIn : {true, false}) {
            authority().auth = isSignedIn ? "abc" : "";
            posts.clear();
            RequestQueue::hold();
            // Gives the sample a companion to share a batch with. LangSet is Batchable, so it can
            // join in both rounds, and as it is queued first it takes place 0 in the batch and
            // leaves place 1 to the sample, where wireOf() looks for it.
            ServerBase::LangSet("", nullptr);
            // Leaves a log line waiting, which a post that takes such lines along carries in its
            // "_bd" field. Without it Immediate and ImmediateBatchable would look alike.
            BigData::Log("waits for a ride");
            sample.send();
            play(0.2);
            // The queue is still held, so whatever has arrived by now went past it. LangSet is
            // stuck in the queue and can't be mistaken for the sample. It is let out and given
            // time to leave before returning, or it would turn up among the posts of the next
            // sample.
            if (!posts.empty()) {
                const HttpMessage post = posts.front();
                RequestQueue::release();
                play(0.4);
                return {wayOf(post), wireOf(post)};
            }
            RequestQueue::release();
            play(0.4);
            // One post named "Batch" means that both commands travelled together. If they went
            // separately, there are two posts and the text names both.
            isBatched[isSignedIn] = commands() == "Batch";
            // The last post is the batch or, without one, the sample's own, as LangSet went ahead
            // of it. The text kept in the end is that of the signed-out round.
            wire = wireOf(posts.back());
        }
        // Signed out is asked first because it is the stricter case. ShopBuy shares a post when
        // signed in but not when signed out, which makes it Standard; GetMe shares none in either
        // round, which makes it Alone; LogSession shares one even when signed out and is
        // Batchable.
        return {isBatched[false] ? Batchable : isBatched[true] ? Standard : Alone, wire};
    }

    static Way wayOf(const HttpMessage &passedTheQueue) {
        // The order of the tests matters. A file decides at once, whatever the other fields hold,
        // and a missing token is looked for before the log lines, so that an Editor post isn't
        // taken for one of the two immediate ways.
        if (std::ranges::any_of(passedTheQueue.fields, &HttpField::isFile))
            return Upload;
        if (passedTheQueue.field("auth").empty())
            return Editor; // nobody gave this copy of the game a token
        return passedTheQueue.field("_bd").empty() ? Immediate : ImmediateBatchable;
    }

    // The command's own parameters stand before its name, and files at the end.
    static std::string wireOf(const HttpMessage &post) {
        // Brings both shapes of post into one form. A batch holds its commands as a JSON array
        // inside the "batches" field, with the sample at index 1 behind LangSet. A single post has
        // them as form fields, copied here in the order of arrival.
        ValueMap form;
        if (post.field("c") == "Batch")
            form = json::decode(post.field("batches"))[1].map();
        else
            for (const HttpField &field : post.fields)
                form.set(field.name, field.content);
        // Relies on the order of the fields: those before "c" belong to the command, those after
        // it are common to requests and are left out. Fields id=1, c=ShopBuy, auth=abc give
        // "ShopBuy?id=1", and a form that starts with "c" gives just "GetMe?". The question mark
        // stays even then, so the table has to write it.
        std::string parameters;
        bool isOwn = true;
        for (const auto &[key, value] : form) {
            // Once "c" has been met this stays false, so later fields can't count as own again.
            // The exception is "avatar", the file of the two upload commands, which follows at the
            // end.
            isOwn = isOwn && key != "c";
            if (isOwn || key == "avatar")
                parameters += (parameters.empty() ? "" : "&") + std::string(key) + "=" + std::string(value.text());
        }
        return std::string(form["c"].text()) + "?" + parameters;
    }

    // The table is constant, but some values depend on the machine that runs the test. Its texts
    // hold words in capitals for these, and they are filled in just before the comparison.
    static std::string onThisDevice(std::string wire) {
        const std::pair<const char *, std::string> values[] = {{"MODEL", Device::model()},
                                                               {"NAME", Device::name()},
                                                               {"KIND", std::string(enumName(Device::kind()))},
                                                               {"SYSTEM", Device::operatingSystem()}};
        // Replaces the first occurrence of each word, which is enough because no expected text
        // holds one twice. The search minds upper and lower case: in "name=NAME" the parameter's
        // name stays and its value is replaced. A word that isn't there is passed over.
        for (const auto &[word, value] : values)
            if (const std::size_t at = wire.find(word); at != std::string::npos)
                wire.replace(at, std::strlen(word), value);
        return wire;
    }
};

} // namespace

TEST_F(CommandTest, EachTravelsAsTheServerKnowsIt) {
    for (const Sample &sample : catalogue) {
        // The samples run in table order on one fixture, so rows made by earlier ones, such as the
        // hats, are still there for later ones.
        const auto [way, wire] = observe(sample);
        // The text fixes names and order as the server has them, which needn't match the C++ call:
        // AdventPushNotif(1, 2) gives "notifTime=2&notifId=1", and EventLeadersByType travels as
        // EventLeaders with "byType=1". Values are fixed too: the collected items {3, 12}, {0, 5},
        // {3, 7} of GameAfterWin arrive as "[[3,12],[3,7]]", so the entry with 0 is dropped and
        // the repeated 3 is kept.
        EXPECT_EQ(wire, onThisDevice(std::string(sample.wire))) << sample.name;
        // Names are compared instead of the values, so that a failure prints a readable word and
        // not a number.
        EXPECT_EQ(enumName(way), enumName(sample.way)) << sample.name;
    }
}

TEST_F(CommandTest, AuthoredActionsFindThemByName) {
    for (const Sample &sample : catalogue) {
        std::string name(sample.name);
        // Turns "Server::ClubInfo" into "Server.ClubInfo", the form that ClassInfo knows. Just the
        // commands that take nothing but a callback must be found there; the others pass whether
        // they are registered or not.
        name.replace(name.find("::"), 2, ".");
        EXPECT_TRUE(!sample.onlyCallsBack || ClassInfo::find(name)) << name;
    }
    Config::setBatchServerRequests(false);
    int calls = 0;
    // A callback from authored data gets its request wrapped in a Value, and it is unwrapped here
    // to reach the code. No answer was queued, so 1 is what the test server replies by itself.
    const Value callback([&](const Value &request) {
        ++calls;
        EXPECT_EQ((*request.as<ServerRequest::Ref>())->code(), 1);
    });
    EXPECT_TRUE(ClassInfo::find("Server.ClubInfo")->make(0, {{callback}}));
    // An empty value in place of the callback must be accepted and the command made without one.
    // That is why two commands are made but just one call is counted.
    EXPECT_TRUE(ClassInfo::find("ServerBase.EventSync")->make(0, {{Value()}}));
    play(0.5);
    EXPECT_EQ(calls, 1);
}

TEST_F(CommandTest, LeavesOutWhatDoesNotApply) {
    // Unbatched, so that wireOf() can read every post as a form of its own. It takes index 1 of a
    // batch and would miss the rest.
    Config::setBatchServerRequests(false);
    ServerBase::ItemConversionsRunGroup(1, nullptr);
    ServerBase::GiftingSendAmount(1, 2, 3, nullptr);
    ServerBase::MessageOpenAttachment(nullptr, more);
    ServerBase::ReferralAttribution(std::nullopt, nullptr);
    // The null parameters leave no "params" behind, where the table's call with a map sends one.
    // The calls above do the same with an absent group flag, row key, message id and referrer.
    ServerBase::NotifSchedule(1, 2, nullptr, nullptr);
    // Takes the staff right away from the player, so that the next call is dropped before it
    // reaches the queue. It has to come after the other calls to leave them as they were.
    row("9")->set("dev", 0);
    ServerBase::MissionsDevSetProgressFull(1, nullptr);
    play(1);
    std::string wires;
    for (const HttpMessage &post : posts)
        wires += wireOf(post) + " ";
    // Five texts for six calls, as the staff command is missing. The order isn't that of the
    // calls: NotifSchedule was made fifth but arrives second, because it goes past the queue,
    // while GiftingSendAmount and the two after it wait for their turn behind the first command.
    EXPECT_EQ(wires, onThisDevice("ItemConversionsRunGroup?conversionGroupId=1 NotifSchedule?notifTypeId=1&sendTime=2 "
                                  "GiftingSendAmount?giftingType=1&recipient=2&amount=3 MessageOpenAttachment?more=1 "
                                  "ReferralAttribution?model=MODEL&name=NAME&type=KIND&os=SYSTEM "));
}

TEST_F(CommandTest, PricesAreCheckedOnlyWhenAsked) {
    // Replaces the fixture's price by a condition on the player's rows: the hat with key 2 must
    // have an amount of at least 10. There is no such hat yet, so the item can't be afforded at
    // first.
    apply(R"({"ins": [{"0": "TypeSet", "table": "shop_items", "data": {"1": {"id": 1, "cost":
        [{"type": "cell", "rowSet": "hats", "column": "amount", "rowKey": "2", "operator": ">=", "target": 10}]}}}]})");
    Config::setBatchServerRequests(false);
    int refusals = 0;
    // Gives the number of posts since the start of the test, not those of this purchase. A
    // purchase refused on the device therefore shows as an unchanged number together with one more
    // refusal.
    const auto buy = [&](bool checkAfford) {
        ServerBase::ShopBuy(1, nullptr, checkAfford, [&] { ++refusals; });
        play(0.2);
        return posts.size();
    };
    EXPECT_EQ(buy(false), 1u) << "the server decides";
    EXPECT_EQ(buy(true), 1u);
    EXPECT_EQ(refusals, 1);
    // Exactly 10 meets the condition ">=" with target 10. The checked purchase now goes out as the
    // second post, and the refusals stay at 1.
    Game::Me()->getRowSet("hats")->getOrCreate({2})->set("amount", 10);
    EXPECT_EQ(buy(true), 2u);
    EXPECT_EQ(refusals, 1);
}

TEST_F(CommandTest, GetMeTellsOthersBeforeItsSender) {
    // Even a failed answer must reach both the general listeners and the sender. The order counts
    // for code that reacts to the sender's callback: by then those who listen to OnAfterGetMe have
    // already been told.
    answer(R"({"code": 0})");
    ServerBase::OnAfterGetMe().listen(nobody, [this] { notes += "others "; });
    ServerBase::GetMe(note("me"));
    play(0.2);
    EXPECT_EQ(takeNotes(), "others me=0 ");
}

TEST_F(CommandTest, APlayerCardBringsItsPicture) {
    Config::setBatchServerRequests(false);
    // Counts the requests for the picture. The answer is 404 because the test asks just whether it
    // was fetched, not what becomes of it.
    Network::serve("pictures.example", [this](const HttpMessage &) {
        notes += "picture ";
        return HttpAnswer{404, ""};
    });
    row("12")->set("image", "https://pictures.example/12");
    // The answers are queued in the order of the three calls below. The first card succeeds but
    // doesn't ask for its picture, the second succeeds and asks, the third asks but fails with
    // code 0. So a single "picture" is expected, and it comes after the callbacks because fetching
    // takes a further trip.
    for (const char *text : {R"({"code": 1, "userid": 12})", R"({"code": 1, "userid": 12})", R"({"code": 0})"})
        answer(text);
    for (const bool preloadImage : {false, true, true})
        ServerBase::GetPlayerCard("12", 0, note("card"), preloadImage);
    play(1);
    EXPECT_EQ(takeNotes(), "card=1 card=1 card=0 picture ");
}

TEST_F(CommandTest, CloudSaveIsOff) {
    int calls = 0;
    // The callback must come even though nothing is sent, with a null request in place of an
    // answer. The sum counts just such null calls, so a real request would leave it unchanged.
    ServerBase::CloudSave([&](const ServerRequest::Ref &request) { calls += !request; });
    EXPECT_EQ(calls, 1);
    // Without a network CloudLoad has to give up within the call itself: the count is checked
    // before any time is played. The play after it shows that nothing was kept back to be sent
    // later.
    Network::setReachable(false);
    ServerBase::CloudLoad([&](const ServerRequest::Ref &request) { calls += !request; });
    EXPECT_EQ(calls, 2);
    play(0.5);
    EXPECT_TRUE(posts.empty());
}

TEST_F(CommandTest, CloudLoadReplacesMyRows) {
    // The saved rows are JSON text inside the JSON answer, hence the escaped quotes. The first
    // answer is applied and renames the player to Bea. The second holds a usable blob but has code
    // 0 and must be ignored. The third has a good code but a blob that can't be read, and must
    // leave the rows as they are.
    answer(R"({"code": 1, "blob": "{\"users\": {\"\": {\"name\": \"Bea\"}}}"})");
    answer(R"({"code": 0, "blob": "{\"users\": {\"\": {\"name\": \"Eve\"}}}"})");
    answer(R"({"code": 1, "blob": "damaged"})");
    for (int i = 0; i < 3; ++i) {
        ServerBase::CloudLoad(note("loaded"));
        play(0.2);
        // The same name is expected in all three rounds, since just the first may change anything.
        // The callback hears the server's code regardless, so the damaged blob still reports 1.
        EXPECT_EQ(Game::Me()->name(), "Bea");
    }
    EXPECT_EQ(takeNotes(), "loaded=1 loaded=0 loaded=1 ");
}

TEST_F(CommandTest, StoresHearOfAchievements) {
    // Three kinds of achievement: one with a name in the store, one whose name is empty and one
    // that lacks the column.
    apply(R"({"ins": [{"0": "TypeSet", "table": "achievements", "data":
        {"1": {"id": 1, "gpgs_id": "first win"}, "2": {"id": 2, "gpgs_id": ""}, "3": {"id": 3}}}]})");
    auto &games = Service<PlatformUser>::get();
    ServerBase::AchievementClaim(1, nullptr);
    EXPECT_TRUE(games.progress.empty()) << "this device has no store";
    Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
    // Id 4 isn't in the table at all and must not stop the claim. Of the four just "first win" is
    // reported, with a progress of 100. No time is played before the check, so the report doesn't
    // wait for the server's answer.
    for (const int id : {1, 2, 3, 4})
        ServerBase::AchievementClaim(id, nullptr);
    EXPECT_EQ(games.progress, (std::map<std::string, double>{{"first win", 100}}));
}

TEST_F(CommandTest, RepeatsOfSomeCommandsAreAnsweredFromTheLastAnswer) {
    // The setting maps a command's name to the seconds for which its last answer may be used
    // again. It is JSON kept as text inside the row, hence the second level of quotes.
    apply(R"({"ins": [{"0": "TypeSet", "table": "settings", "data":
        {"1": {"id": 1, "name": "server_request_cache", "value": "{\"SchedulerSync\": 300}"}}}]})");
    // Splits what is noted at the bar: words before it came within the call, so from the kept
    // answer, and words after it needed a trip to the server. "sync=2 | " is thus a repeat
    // answered at once, and "| sync=2 " a real request.
    const auto sync = [&](int hindsight) {
        ServerBase::SchedulerSync(hindsight, 0, note("sync"));
        const std::string atOnce = takeNotes();
        play(0.2);
        return atOnce + "| " + takeNotes();
    };
    Config::setBatchServerRequests(false);
    // The time in this answer starts the 300 seconds. At 1300 the age is 300 and the answer still
    // serves, at 1301 it is 301 and a new request goes out. The code 2 makes the kept answer
    // recognisable, as later requests get the test server's usual 1.
    answer(R"({"code": 2, "time": 1000})");
    EXPECT_EQ(sync(1), "| sync=2 ");
    EXPECT_EQ(sync(5), "sync=2 | ") << "whatever the parameters and the code";
    ServerTime::set(1300);
    EXPECT_EQ(sync(1), "sync=2 | ");
    ServerTime::set(1301);
    EXPECT_EQ(sync(1), "| sync=1 ");
    // The fresh answer has taken the place of the old one and serves repeats in turn.
    EXPECT_EQ(sync(1), "sync=1 | ");
    // A new token stands for another player. The time hasn't moved, so the kept answer would still
    // be young enough, and the token alone makes the request go out.
    authority().auth = "somebody else's";
    EXPECT_EQ(sync(1), "| sync=1 ") << "nobody sees another player's answers";
    // EventSync isn't named in the setting. Its second call has no answer yet when the notes are
    // read, so a single "event=1" shows that it wasn't served from the first.
    ServerBase::EventSync(note("event"));
    play(0.2);
    ServerBase::EventSync(note("event"));
    EXPECT_EQ(takeNotes(), "event=1 ");
}
