#include "gameserver/commands/Handlers.h"

#include "gameserver/commands/Command.h"

#include <set>
#include <sstream>
#include <unordered_map>

namespace gameserver {

namespace {

// What the client may send besides: reports that this server has no use for, and requests that no screen makes. Nothing
// happens, and the answer is yes.
constexpr const char *otherCommands = R"(
    AllianceAvatarSet AllianceAvatarUpload AllianceCheckUpdate AllianceGlobalInvite AllianceInvite
    AllianceInviteAccept AllianceInviteToggle AlliancesGlobalInviteAccept AlliancesInviteCancel
    AllianceUpdateMinLevel CardBackTrade ChanceDrop CloudLoad CloudSave CommodityMarketBuy CommodityMarketDelist
    CommodityMarketGet CommodityMarketGetFor CommodityMarketListAmount CommodityMarketListings
    CommodityMarketListRow ConvertItems CraftItem CustomizationEquip CustomizationSetValue CustomizationUnlock
    DailyLoginBonusClaim EditorLocalizeDialog EmailGameLink EmptyRequest EventAllianceContributions EventGetRank
    EventScoreBoard GamePhase2Prize GameStreakLog GiftingSendRow ItemConversionsRunGroup LatencyTestResult
    LeaderboardsFriends LeaderboardsWindow LocalizationTranslations LogRunParameters MarrowenBank
    MessagesSetSenderRules MissionsDevSetProgressFull MissionsExchange NewsOpen NewsSeen NotifSchedule
    NotifUnschedule Null PELeaderboardsTop PERatingMade PERatingSaveStatus PeriodicMinigame RecruitUserSearch
    ReferralScan ReferralSet SalePackageClaim SalesOpen SchedulerSetFlag SendSupportEmail ShopIAPRedeem
    TelegramFreebie TelegramGiveaway TelegramOpen TelegramSend TermsPrompted Tournament1Leaders TutorialSetFlag
    TutorialStep TypesRequest UserReport UserSearch VideoAdPlayed VideoAdReward VideoAdViewLog WorkerBegin
    WorkerComplete)";

std::unordered_map<std::string, Handler> collectHandlers() {
    std::unordered_map<std::string, Handler> all;
    for (const auto handlers : {sessionCommands, tutorialCommands, gameCommands, progressCommands, rewardCommands,
                                bonusCommands, eventCommands, shopCommands, purchaseCommands, profileCommands,
                                letterCommands, friendCommands, clubCommands, clubEventCommands, collectionCommands,
                                appointmentCommands, referralCommands, networkGiftCommands, editorCommands})
        for (const auto &[name, handler] : handlers())
            all.emplace(name, handler);
    std::istringstream names(otherCommands);
    for (std::string name; names >> name;)
        all.emplace(name, [](Command &) {});
    return all;
}

} // namespace

Handler findHandler(const std::string &command) {
    static const auto handlers = collectHandlers();
    const auto found = handlers.find(command);
    return found == handlers.end() ? nullptr : found->second;
}

bool onlyReads(std::string_view command) {
    static const std::set<std::string_view> readers{"TypesGetCachable",   "GetMe",
                                                    "GetPlayerCard",      "FriendListSync",
                                                    "MessagesSync",       "EventSync",
                                                    "EventSingleUpdate",  "EventTierInfo",
                                                    "EventLeaders",       "EventAnimatedLeaderboard",
                                                    "RoomTournamentInfo", "SumGlobalEventDelta",
                                                    "SalePackagesGet",    "AllianceSearch",
                                                    "AllianceQuickView",  "AllianceSync",
                                                    "EditorOpen",         "EditorFindNextApprovableLevel"};
    return readers.contains(command);
}

bool mayBeForgotten(std::string_view command) {
    return sessionCommands().contains(command) || tutorialCommands().contains(command) || command == "EventJoin" ||
           command == "LoginRewardsGroupSync" || command == "AllianceSync" || command == "AllianceQuickView" ||
           command == "ReferralAttribution" || command == "FacebookGiftsSync";
}

} // namespace gameserver
