/*
 * Declares the requests between players and those about the player's own name, picture, news and
 * notifications. Aliases such as Standard, Batchable or Alone fix a request's name, its keys and
 * their types, and the choice of template settles how it is sent. A class stands where a
 * constructor has more to do: leave out an optional value, turn objects into ids, add facts about
 * the device or look at the answer first. None of these classes has fields, so an object needn't
 * be kept once it is made.
 */
#pragma once

#include "server/commands/Command.h"

// Only pointers to it appear here; the source file includes the full type.
class User;

// Who may write into a folder of the inbox.
enum class SenderRules { Default, All, Relationship, None };

// Friends, gifts, messages, referrals, the player's own looks, and notifications.
namespace ServerBase {
using namespace command;

using FriendListSync = Standard<"FriendListSync">;
using FriendListAsk = Standard<"FriendListAsk", Text<"userId">>;
using FriendListReply = Standard<"FriendListReply", Text<"userId">, Int<"acceptValue">>;
using FriendListCancelRequest = Standard<"FriendListCancelRequest", Text<"userId">>;
using FriendListUnfriend = Standard<"FriendListUnfriend", Text<"userId">>;
using FriendListBlock = Standard<"FriendListBlock", Text<"userId">>;
using FriendListUnblock = Standard<"FriendListUnblock", Text<"userId">>;

using FacebookGiftsSync = Standard<"FacebookGiftsSync">;
// Has no request of its own name: it makes a FacebookGiftsSync and hands it the callback, so the
// answer is the one to that command.
class FacebookGiftExclude : public ServerCommand {
    REGISTERED;

public:
    // The temporary is gone at the end of the statement, which does no harm, as its constructor
    // has passed the callback on by then.
    explicit FacebookGiftExclude(Callback callback) { FacebookGiftsSync{std::move(callback)}; }
};
using FacebookGiftSent = Standard<"FacebookGiftSent", CommaList<"who">>;
using FacebookGiftAccept = Alone<"FacebookGiftAccept", Text<"requestId">>;
class GiftingSendAmount : public ServerCommand {
public:
    // The three numbers are all int, so the compiler doesn't notice a wrong order: type,
    // recipient, amount.
    GiftingSendAmount(int giftingType, int recipient, int amount, Callback callback, std::string_view rowKey = {});
};
using GiftingSendRow = Standard<"GiftingSendRow", Int<"giftingType">, Int<"recipient">, JsonList<"rowKeys">>;

using MessagesSync = Standard<"MessagesSync">;
using MessagesRead = Standard<"MessagesRead", Int<"folderId">>;
using MessageCompose = Standard<"MessageCompose", Text<"userId">, Text<"message">, Int<"replyTo">>;
using MessageDelete = Standard<"MessageDelete", Int<"messageId">>;
class MessageOpenAttachment : public ServerCommand {
public:
    // A messageId of -1 means none, and the key is then left out.
    MessageOpenAttachment(int messageId, Callback callback, ServerData additionalParameters = {});
    // For attachments that aren't named by a message id. Whatever else the server needs to find
    // them has to be in the additional parameters.
    explicit MessageOpenAttachment(Callback callback, ServerData additionalParameters = {});
};
using MessageReport = Standard<"MessageReport", Int<"messageId">, Text<"gameName">, Text<"messageReason">>;
class MessageSetSenderRules : public ServerCommand {
public:
    // The rules are sent as a number, so SenderRules must keep the order that the server knows.
    MessageSetSenderRules(int messageFolderId, SenderRules newSenderRules, Callback callback);
};

using UserReport = Standard<"UserReport", Text<"otherUser">, Text<"gameName">, Text<"messageReason">>;
using UserSearch = Standard<"UserSearch", Text<"query">, Int<"results">>;
class GetPlayerCard : public ServerCommand {
public:
    // isFacebook is sent with the id, as a number. preloadImage stays on the device: it only
    // decides whether the picture of the user in the answer is fetched ahead.
    GetPlayerCard(std::string_view userId, int isFacebook, Callback callback, bool preloadImage = false);
};

using SetName = Standard<"SetName", Text<"name">, Int<"method">>;
using SetImage = Standard<"SetImage", Text<"url">, Int<"method">>;
class SetContactInfo : public ServerCommand {
public:
    // Three texts in a row are easily swapped: first the address, then the first and the last
    // name. The language is added by the constructor.
    SetContactInfo(std::string_view email, std::string_view first_name, std::string_view last_name, int method,
                   Callback callback);
};
using AvatarUpload = Upload<"AvatarUpload">;
using EmailGameLink = Standard<"EmailGameLink", Text<"email">>;

class ReferralAttribution : public ServerCommand {
public:
    // Without a referring player the server only learns about the device.
    ReferralAttribution(const std::optional<std::string> &referredUserId, Callback callback);
};
using AttributionReferralCheck = Standard<"AttributionReferralCheck">;
using ReferralCreateLink = Standard<"ReferralCreateLink">;
using ReferralsNames = Standard<"ReferralsNames">;
using ReferralRewardReached = Standard<"ReferralRewardReached", Int<"referralRewardType">>;
using ReferralRewardClaim = Standard<"ReferralRewardClaim", Int<"referredUserId">, Int<"referralRewardType">>;
using ReferralScan = Standard<"ReferralScan">;
using ReferralSet = Standard<"ReferralSet", Int<"who">>;

class TelegramSend : public ServerCommand {
public:
    // The users are read during the call and sent as a list of ids, so the vector needn't outlive
    // it. An empty list is sent too.
    TelegramSend(int telegramType, int telegramCardType, const std::vector<std::shared_ptr<User>> &who,
                 std::string_view message, Callback callback);
};
using TelegramOpen = Standard<"TelegramOpen", Int<"telegramId">>;
using TelegramGiveaway = Standard<"TelegramGiveaway", Int<"telegramId">>;
using TelegramFreebie = Standard<"TelegramFreebie", Int<"freebieType">>;

using NewsOpen = Standard<"NewsOpen">;
using NewsSeen = Standard<"NewsSeen", Int<"newsSeenId">>;
using SetSeenNewsItem = NewsSeen;

using ToastsSet = Standard<"ToastsSet", Int<"auto">>;
using NotifToggle = Batchable<"NotifToggle", Flag<"disable">>;
using NotifOptStatus = Standard<"NotifOptStatus", Int<"optStatus">>;
class NotifSchedule : public ServerCommand {
public:
    // The parameters are a map or none.
    NotifSchedule(int notifTypeId, int sendTime, const engine::Value &notifParams, Callback callback);
};
using NotifUnschedule = Command<ServerCommand::Sending::ImmediateBatchable, "NotifUnschedule", Text<"notifId">>;

using LeaderboardsFriends = Standard<"LeaderboardsFriends", Int<"boardType">>;
using LeaderboardsWindow = Standard<"LeaderboardsWindow", Int<"boardType">, Int<"limit">, Int<"windowSize">>;
class PELeaderboardsTop : public ServerCommand {
public:
    // The limit is passed on as it is, without a check of its range.
    PELeaderboardsTop(int boardType, int limit, Callback callback, bool sendObjectRecords = false);
};

} // namespace ServerBase
