#pragma once

#include "server/commands/Command.h"

// Signing in, game tables, schedules, consent, and what the server wants to know about a session.
namespace ServerBase {
using namespace command;

// After every answer to GetMe, before the one who sent it hears of it.
engine::Event<> &OnAfterGetMe();

class GetMe : public ServerCommand {
    REGISTERED;

public:
    explicit GetMe(Callback callback, bool sendMarrowenEvents = true);
};

// For those who can't go on without the player's rows, which would show a newcomer without a coin. A refusal asks the
// player for another try.
void fetchPlayer(std::function<void()> fetched);

class LogSession : public ServerCommand {
public:
    LogSession(float latency, Callback callback);
};
class LogRunParameters : public ServerCommand {
public:
    LogRunParameters(std::string_view parameters, Callback callback);
};
using LogAdvertisingId = Batchable<"LogAdvertisingId", Text<"adId">>;
using InstallAttributionMap = Standard<"InstallAttributionMap", Text<"attributionId">>;
using RatingStateUpdate = Standard<"RatingStateUpdate", Int<"state">, Int<"rating">>;
using BucketTestingUpdate = Standard<"BucketTestingUpdate", CommaList<"data">>;

// Takes along what waits to be told to the server.
class EmptyRequest : public ServerCommand {
public:
    EmptyRequest();
};
using Null = Standard<"Null">;

// Fetches the game tables that differ from those of the map, which holds a digest by table name.
class TypesGetCachable : public ServerCommand {
public:
    TypesGetCachable(const engine::ValueMap &cacheMap, Callback callback);
};
using TypesRequest = Batchable<"TypesRequest", Text<"table">, Int<"typeId">>;
using FetchObject = Standard<"FetchObject", Text<"id">, Text<"type">>;
using ClearCache = Standard<"ClearCache", Text<"version">>;

// The device's rows, kept by the server. Both call back at once, without a request, when there is nothing to send.
class CloudSave : public ServerCommand {
    REGISTERED;

public:
    explicit CloudSave(Callback callback);
};
class CloudLoad : public ServerCommand {
    REGISTERED;

public:
    explicit CloudLoad(Callback callback);
};

using LangSet = Batchable<"LangSet", Text<"lang">>;
using LocalizationTranslations = Standard<"LocalizationTranslations", Text<"language">, Text<"hash">>;

using SchedulerSync = Standard<"SchedulerSync", Int<"hindsight">, Int<"foresight">>;
using SchedulerSetFlag = Standard<"SchedulerSetFlag", Int<"schedulerId">, Text<"flag">, Int<"value">>;

using AssetBundleInvoked = Standard<"AssetBundleInvoked", Int<"assetBundleInvocationType">>;
using AssetBundleInvokerExpired = Standard<"AssetBundleInvokerExpired">;
using ContentAlarm = Standard<"ContentAlarm", Int<"contentAlarmType">>;
using ChatKeyReset = Standard<"ChatKeyReset">;

using TermsAccept = Standard<"TermsAccept">;
using TermsOptOut = Standard<"TermsOptOut">;
using TermsPrompted = Standard<"TermsPrompted">;

class WorkerBegin : public ServerCommand {
public:
    enum class Reference { Any, Specific };
    WorkerBegin(Reference reference, int whichId, std::string_view targetRowKey, Callback callback);
};
using WorkerComplete = Standard<"WorkerComplete", Int<"workerId">>;

} // namespace ServerBase

namespace Server {
using namespace command;

using LatencyTestResult = Standard<"LatencyTestResult", Double<"url1">, Double<"url2">>;

} // namespace Server
