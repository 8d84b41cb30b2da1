#pragma once

#include "server/commands/Command.h"

class MarrowenMLNode;
class User;

// Clubs, which the server calls alliances.
namespace ServerBase {
using namespace command;

// With `checkAfford`, a price that the player can't pay is resolved first, and without success nothing is sent
// and `declined` runs. `shown` is the price on the button.
class AllianceCreate : public ServerCommand {
public:
    AllianceCreate(std::string_view name, int joinRules, std::string_view news, std::string_view description,
                   Callback callback, bool checkAfford = false, std::function<void()> declined = nullptr,
                   const std::shared_ptr<MarrowenMLNode> &shown = nullptr);
};
using AllianceSearch = Standard<"AllianceSearch", Text<"query">>;
using AllianceQuickView = Standard<"AllianceQuickView", Text<"allianceId">>;
using AllianceJoin = Standard<"AllianceJoin", Int<"allianceId">, Text<"passcode">>;
using AllianceLeave = Standard<"AllianceLeave">;
using AllianceSync = Standard<"AllianceSync">;
using AllianceCheckUpdate = Standard<"AllianceCheckUpdate">;
using AllianceSeenNews = Standard<"AllianceSeenNews">;

// All four with each edit. The last parameter names the one that was edited: the server leaves the others alone.
using AllianceUpdateInfo = Standard<"AllianceUpdateInfo", Text<"name">, Text<"description">, Text<"descriptionPrivate">,
                                    Int<"joinRules">, Text<"edited">>;
using AllianceUpdateMinLevel = Standard<"AllianceUpdateMinLevel", Int<"minLevel">>;
using AlliancePasscodeReset = Standard<"AlliancePasscodeReset">;
using AllianceInviteToggle = Standard<"AllianceInviteToggle", Int<"toggle">>;
using AllianceAvatarSet = Standard<"AllianceAvatarSet", Int<"allianceAvatarType">>;
using AllianceAvatarUpload = Upload<"AllianceAvatarUpload">;

using AllianceSetRank = Standard<"AllianceSetRank", Int<"userid">, Int<"allianceRank">>;
using AllianceKick = Standard<"AllianceKick", Int<"userid">>;
using AllianceKickAuto = Standard<"AllianceKickAuto", JsonList<"userIds">>;
using AllianceFillMinRanks = Standard<"AllianceFillMinRanks">;
using AllianceTimedAutoPromote = Standard<"AllianceTimedAutoPromote">;
using AllianceIdleDemote = Standard<"AllianceIdleDemote">;

class AllianceInvite : public ServerCommand {
public:
    AllianceInvite(const std::shared_ptr<User> &who, Callback callback);
};
using AllianceInviteAccept = Standard<"AllianceInviteAccept", Int<"messageId">>;
using AlliancesInviteCancel = Standard<"AlliancesInviteCancel", Int<"userid">>;
using AllianceGlobalInvite = Standard<"AllianceGlobalInvite">;
using AlliancesGlobalInviteAccept = Standard<"AlliancesGlobalInviteAccept", Int<"allianceId">>;
using RecruitUserSearch = Standard<"RecruitUserSearch", Text<"query">, Int<"results">>;

} // namespace ServerBase

namespace Server {
using namespace command;

using ClubInfo = Standard<"ClubInfo">;
using ClubCollectionDraw = Standard<"ClubCollectionDraw">;
using ClubCollectionConfirm = Standard<"ClubCollectionConfirm">;
using ClubCollectionComplete = Standard<"ClubCollectionComplete">;
using ClubCollectionCompleteAll = Standard<"ClubCollectionCompleteAll">;
using ClubCollectionScrap = Standard<"ClubCollectionScrap">;

} // namespace Server
