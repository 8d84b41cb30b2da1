/*
 * Sends the requests around friends, gifts, messages, contact details, referrals and
 * notifications. The constructors encode what they are given and ask for the request at once. Some
 * add what the caller needn't know, such as the language code or the facts about the device.
 * Optional values are left out when missing, so that the server sees no key instead of an empty
 * one. GetPlayerCard also acts on the answer, before the caller's callback gets it.
 */
#include "server/commands/catalogue/SocialCommands.h"

#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/device/Device.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "server/commands/CommandRegister.h"
#include "server/downloads/RemoteImageLoader.h"

using namespace engine;
using command::encode;

// Like the others registered with this macro here, a command without parameters of its own.
REGISTER_COMMAND(ServerBase::FriendListSync);
REGISTER_COMMAND(ServerBase::FacebookGiftsSync);
// A class and not an alias, so its constructor, which takes only a callback, is named here.
// REGISTERED in the class belongs to it.
REGISTER(ServerBase::FacebookGiftExclude, ServerCommand) {
    constructor<ServerBase::FacebookGiftExclude, ServerRequest::Callback>();
}
REGISTER_COMMAND(ServerBase::MessagesSync);
REGISTER_COMMAND(ServerBase::AttributionReferralCheck);
REGISTER_COMMAND(ServerBase::ReferralCreateLink);
REGISTER_COMMAND(ServerBase::ReferralsNames);
REGISTER_COMMAND(ServerBase::ReferralScan);
REGISTER_COMMAND(ServerBase::NewsOpen);

ServerBase::GiftingSendAmount::GiftingSendAmount(int giftingType, int recipient, int amount, Callback callback,
                                                 std::string_view rowKey) {
    ServerData data = {
        {"giftingType", encode(giftingType)}, {"recipient", encode(recipient)}, {"amount", encode(amount)}};
    // An empty key counts as none given.
    if (!rowKey.empty())
        data.emplace_back("rowKey", rowKey);
    syncRequest("GiftingSendAmount", std::move(callback), std::move(data));
}

ServerBase::MessageOpenAttachment::MessageOpenAttachment(int messageId, Callback callback,
                                                         ServerData additionalParameters) {
    // Only -1 stands for no message: an id of 0 would still be sent. The other constructor passes
    // -1 to get here without an id.
    if (messageId != -1)
        additionalParameters = extended(std::move(additionalParameters), {{"messageId", encode(messageId)}});
    syncRequest("MessageOpenAttachment", std::move(callback), std::move(additionalParameters));
}
ServerBase::MessageOpenAttachment::MessageOpenAttachment(Callback callback, ServerData additionalParameters)
    : MessageOpenAttachment(-1, std::move(callback), std::move(additionalParameters)) {}

ServerBase::MessageSetSenderRules::MessageSetSenderRules(int messageFolderId, SenderRules newSenderRules,
                                                         Callback callback) {
    // The request's name begins with Messages, unlike that of the class. The rule travels as its
    // number, from 0 for Default to 3 for None, so a new order of the enumerators would change
    // what is sent.
    syncRequest("MessagesSetSenderRules", std::move(callback),
                {{"messageFolderId", encode(messageFolderId)}, {"newSenderRules", encode(int(newSenderRules))}});
}

// The picture is on its way before anybody shows it.
static void preloadPicture(const ServerRequest::Ref &answer) {
    // The id is taken from the answer, not from the question. An answer without one starts no
    // download.
    const Value userId = answer->parsed()["userid"];
    if (!userId.isNone())
        RemoteImageLoader::Preload(
            Helpers::imageURL(MarrowenAuthorityServer::Singleton().get<User>(convert::toText(userId))), nullptr, false);
}

ServerBase::GetPlayerCard::GetPlayerCard(std::string_view userId, int isFacebook, Callback callback,
                                         bool preloadImage) {
    const auto answered = [callback = std::move(callback), preloadImage](const ServerRequest::Ref &request) {
        // The preload comes first, so the download has been asked for by the time the caller's
        // callback runs.
        if (preloadImage)
            preloadPicture(request);
        // A caller that only wants the picture fetched may pass no callback.
        if (callback)
            callback(request);
    };
    syncRequest("GetPlayerCard", answered, {{"userId", encode(userId)}, {"isFacebook", encode(isFacebook)}});
}

ServerBase::SetContactInfo::SetContactInfo(std::string_view email, std::string_view first_name,
                                           std::string_view last_name, int method, Callback callback) {
    // The language is the one in use at the moment of the call, not an argument.
    syncRequest("SetContactInfo", std::move(callback),
                {{"email", encode(email)},
                 {"first_name", encode(first_name)},
                 {"last_name", encode(last_name)},
                 {"language", LocalizationLoader::MyLanguageCode()},
                 {"method", encode(method)}});
}

ServerBase::ReferralAttribution::ReferralAttribution(const std::optional<std::string> &referredUserId,
                                                     Callback callback) {
    ServerData data;
    // Only a missing id is left out; one that is present but empty is sent as it is.
    if (referredUserId)
        data.emplace_back("userid", *referredUserId);
    // The facts about the device go along with or without a referring player.
    data.emplace_back("model", Device::model());
    data.emplace_back("name", Device::name());
    data.emplace_back("type", enumName(Device::kind()));
    data.emplace_back("os", Device::operatingSystem());
    syncRequest("ReferralAttribution", std::move(callback), std::move(data));
}

ServerBase::TelegramSend::TelegramSend(int telegramType, int telegramCardType,
                                       const std::vector<std::shared_ptr<User>> &who, std::string_view message,
                                       Callback callback) {
    // Only the ids of the users are sent. No pointer may be null, as each is followed unchecked.
    std::vector<std::string> ids;
    for (const auto &user : who)
        ids.push_back(user->id());
    syncRequest("TelegramSend", std::move(callback),
                {{"telegramType", encode(telegramType)},
                 {"telegramCardType", encode(telegramCardType)},
                 {"who", command::jsonList(ids)},
                 {"message", encode(message)}});
}

ServerBase::NotifSchedule::NotifSchedule(int notifTypeId, int sendTime, const Value &notifParams, Callback callback) {
    ServerData data = {{"notifTypeId", encode(notifTypeId)}, {"sendTime", encode(sendTime)}};
    // Parameters that aren't a map leave the key out, whereas IAPInitiate sends null for them.
    if (notifParams.isMap())
        data.emplace_back("params", encode(notifParams.map()));
    // The same way of sending as NotifUnschedule has in the header, so that both are treated
    // alike.
    send(Sending::ImmediateBatchable, "NotifSchedule", std::move(callback), std::move(data));
}

ServerBase::PELeaderboardsTop::PELeaderboardsTop(int boardType, int limit, Callback callback, bool sendObjectRecords) {
    // sendObjectRecords is sent even when false, so the server always finds the key.
    syncRequest(
        "PELeaderboardsTop", std::move(callback),
        {{"boardType", encode(boardType)}, {"limit", encode(limit)}, {"sendObjectRecords", encode(sendObjectRecords)}});
}
