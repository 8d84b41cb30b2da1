/*
 * Builds the requests that concern the session and the player as a whole: fetching the player,
 * logging the start, checking tables by hash, and saving to or loading from the cloud. GetMe is
 * the centre: each answer first updates the bucket tests, then raises a shared event and only then
 * reaches the caller, and fetchPlayer puts a retry on top of it. The cloud commands may decide not
 * to send; they then call back with a null request, so their callbacks must be ready for one.
 */
#include "server/commands/catalogue/SessionCommands.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/start/RunParameters.h"
#include "core/values/Compression.h"
#include "data/player/User.h"
#include "data/rows/MarrowenWrite.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Device.h"
#include "engine/net/Network.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "platform/analytics/BucketTesting.h"
#include "platform/notifications/NotificationWrapper.h"
#include "server/commands/CommandRegister.h"

#include <ctime>

using namespace engine;
using command::encode;

REGISTER_COMMAND(ServerBase::Null);
REGISTER_COMMAND(ServerBase::AssetBundleInvokerExpired);
REGISTER_COMMAND(ServerBase::ChatKeyReset);
REGISTER_COMMAND(ServerBase::TermsAccept);
REGISTER_COMMAND(ServerBase::TermsOptOut);
REGISTER_COMMAND(ServerBase::TermsPrompted);
REGISTER(ServerBase::GetMe, ServerCommand) {
    constructor<ServerBase::GetMe, ServerRequest::Callback>();
}
REGISTER(ServerBase::CloudSave, ServerCommand) {
    constructor<ServerBase::CloudSave, ServerRequest::Callback>();
}
REGISTER(ServerBase::CloudLoad, ServerCommand) {
    constructor<ServerBase::CloudLoad, ServerRequest::Callback>();
}

// One event for all GetMe commands; other code reaches it through OnAfterGetMe.
static Static<Event<>> onAfterGetMe;

Event<> &ServerBase::OnAfterGetMe() {
    return *onAfterGetMe;
}

ServerBase::GetMe::GetMe(Callback callback, bool sendMarrowenEvents) {
    // Success isn't looked at here, so listeners and the callback also hear of an answer that
    // failed and must check for themselves if it matters. The caller comes last and finds the work
    // of the listeners already done.
    const auto answered = [callback = std::move(callback)](const ServerRequest::Ref &request) {
        BucketTesting::AfterGetMe();
        OnAfterGetMe().raise();
        if (callback)
            callback(request);
    };
    softSyncRequest("GetMe", answered, {}, sendMarrowenEvents, ServerRequest::SendBehaviour::InQueue,
                    ServerRequest::Batchability::DoNotBatch);
}

// `fetched` must not be empty, since it is called without a test. A failure hands a retry to the
// listeners of OnSocketError, and nothing is repeated until one of them calls it. After two
// failures that were retried and then a success, the event was raised twice and `fetched` ran
// once.
void ServerBase::fetchPlayer(std::function<void()> fetched) {
    GetMe([fetched = std::move(fetched)](const ServerRequest::Ref &request) {
        if (request->succeeded())
            fetched();
        else
            ServerRequest::OnSocketError().raise([fetched] { fetchPlayer(fetched); });
    });
}

ServerBase::LogSession::LogSession(float latency, Callback callback) {
    send(Sending::Batchable, "LogSession", std::move(callback),
         {{"distro", std::string(enumName(Config::DistributionPlatform()))},
          {"lang", LocalizationLoader::MyLanguageCode()},
          {"b", "1"},
          {"latency", encode(latency)},
          {"notif", encode(NotificationWrapper::LaunchNotifType())},
          {"source", RunParameters::LaunchParam("source")},
          {"device", Device::model()},
          {"operatingSystem", Device::operatingSystem()}});
}

ServerBase::LogRunParameters::LogRunParameters(std::string_view parameters, Callback callback) {
    // Passes the queue, unlike LogSession. The platform is sent as "device" here; LogSession calls
    // it "distro" and uses "device" for the model.
    send(Sending::Immediate, "LogRunParameters", std::move(callback),
         {{"runParameters", encode(parameters)}, {"device", std::string(enumName(Config::DistributionPlatform()))}});
}

ServerBase::EmptyRequest::EmptyRequest() {
    syncRequest("EmptyRequest", nullptr);
}

ServerBase::TypesGetCachable::TypesGetCachable(const ValueMap &cacheMap, Callback callback) {
    ServerData data;
    // A table "levels" with hash abc gives levels_hash=abc. An empty map still sends the request,
    // without parameters.
    for (const auto &[table, hash] : cacheMap)
        data.emplace_back(std::string(table) + "_hash", convert::toText(hash));
    send(Sending::Batchable, "TypesGetCachable", std::move(callback), std::move(data));
}

// Such as "12/26/2026 08:05:00".
static std::string dateAndTime(double utc) {
    // Drops the fraction: 90.7 becomes 90 and is written as "01/01/1970 00:01:30".
    const std::time_t seconds = std::time_t(utc);
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    char text[32];
    // strftime returns the length without the final zero, 19 for this format, which fits into the
    // 32 characters. The text is filled before the string's constructor reads it.
    return {text, std::strftime(text, sizeof text, "%m/%d/%Y %H:%M:%S", &parts)};
}

ServerBase::CloudSave::CloudSave(Callback callback) {
    // Nothing is sent while cloud saves are off. The callback then runs with null before the
    // constructor returns.
    if (!MarrowenWrite::CloudSaveEnabled()) {
        if (callback)
            callback(nullptr);
        return;
    }
    const auto me = Game::DeviceMe();
    send(Sending::Batchable, "CloudSave", std::move(callback),
         {{"sequence", encode((*me)["users"]->getOrCreate({""})->getInt("cloud_save_sequence"))},
          {"blob", Helpers::CompressString(json::encode(me->nativeData()))},
          {"time", dateAndTime(Time::utc())}});
}

ServerBase::CloudLoad::CloudLoad(Callback callback) {
    // Without a network the answer is null and comes at once, as in CloudSave when it is off.
    if (!Network::isReachable()) {
        if (callback)
            callback(nullptr);
        return;
    }
    const auto answered = [callback = std::move(callback)](const ServerRequest::Ref &request) {
        const Value rows = json::decode(convert::toText(request->parsed()["blob"]));
        // The player's data is replaced only by a successful answer whose blob decodes to a map;
        // otherwise it stays as it was. This happens before the callback, which therefore sees the
        // loaded data.
        if (request->succeeded() && rows.isMap())
            Game::Me()->setNativeData(rows.map());
        if (callback)
            callback(request);
    };
    send(Sending::Batchable, "CloudLoad", answered, {{"sequence", encode(Game::Me()->valInt("cs_seq"))}});
}

ServerBase::WorkerBegin::WorkerBegin(Reference reference, int whichId, std::string_view targetRowKey,
                                     Callback callback) {
    // The reference travels as the name of its enumerator, so renaming one changes what the server
    // receives.
    syncRequest("WorkerBegin", std::move(callback),
                {{"reference", std::string(enumName(reference))},
                 {"whichId", encode(whichId)},
                 {"targetRowKey", encode(targetRowKey)}});
}
