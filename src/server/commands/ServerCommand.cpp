/*
 * Sends commands by the route that each asks for, and answers some from a cache. send chooses:
 * Standard goes through syncRequest, which looks after shown prices and cached answers, while the
 * other kinds set their own queueing and batching and pass both by. Pictures take a separate way
 * through upload. Every route ends in ServerRequest::Send, unless syncRequest finds an answer that
 * is young enough.
 */
#include "server/commands/ServerCommand.h"

#include "contract/ShownPrice.h"
#include "core/config/Settings.h"
#include "core/time/ServerTime.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "server/commands/PriceCheck.h"

#include <algorithm>
#include <map>

using namespace engine;

using SendBehaviour = ServerRequest::SendBehaviour;
using Batchability = ServerRequest::Batchability;

namespace {

// The last answer to each command that a setting allows to be used again for some seconds.
struct AnswerCache {
    struct Answer {
        ServerRequest::Ref request;
        std::string auth; // nobody else gets to see it
    };

    // Without the setting the map is empty, and every command goes to the server.
    ValueMap allowed = Helpers::SettingExists("server_request_cache")
                           ? Helpers::settingJson("server_request_cache").map()
                           : ValueMap(); // seconds by command name
    // The key is the name alone, so calls with different data share one answer. The setting
    // therefore suits commands whose answer doesn't depend on their data.
    std::map<std::string, Answer> answers;
};
Static<AnswerCache> cache;
Static<int> lastRequest;

const std::string &auth() {
    return Marrowen::GetAuthority(Marrowen::AuthorityType::Server).auth;
}

// None when there is none that is young enough.
ServerRequest::Ref cachedAnswer(const std::string &method) {
    const auto found = cache->answers.find(method);
    // An answer fetched under another authority counts as none.
    if (found == cache->answers.end() || found->second.auth != auth())
        return nullptr;
    const auto &request = found->second.request;
    const auto age = ServerTime::Now() - convert::toInt64(request->parameter("time"));
    // With 30 seconds allowed and an answer stamped 1000, it still serves at 1030 but not at 1031.
    // A negative age, when the clock has gone back, is refused too.
    return age >= 0 && age <= convert::toInt64(cache->allowed[method]) ? request : nullptr;
}

} // namespace

REGISTER(ServerCommand, Registered) {}

void ServerCommand::syncRequest(const std::string &method, Callback callback, ServerData data) {
    // Done here so that a purchase needn't wrap its callback itself; the price among its
    // parameters is enough.
    if (std::ranges::count(data, ShownPrice::parameter, &ServerData::value_type::first) > 0)
        callback = PriceCheck::withNewPrices(std::move(callback));
    if (!cache->allowed.has(method)) {
        ServerRequest::Send(method, std::move(callback), std::move(data));
        return;
    }
    if (const auto cached = cachedAnswer(method)) {
        // The callback runs before syncRequest returns, so a caller must be ready for it when it
        // sends.
        if (callback)
            callback(cached);
        return;
    }
    // The authority is noted when sending. If it changes before the answer comes, the answer still
    // belongs to the one that asked.
    const auto keep = [callback = std::move(callback), sender = auth()](const ServerRequest::Ref &request) {
        // The stamp is set on arrival, so the time under way doesn't count towards the age.
        // cachedAnswer reads it back from the request.
        request->setParameter("time", std::to_string(ServerTime::get()));
        cache->answers[request->method()] = {request, sender};
        if (callback)
            callback(request);
    };
    ServerRequest::Send(method, keep, std::move(data));
}

// A purchase sent this way gets no new tables after a changed price, as the callback goes on
// unwrapped.
void ServerCommand::softSyncRequest(const std::string &method, Callback callback, ServerData data,
                                    bool sendMarrowenEvents, ServerRequest::SendBehaviour sendBehaviour,
                                    ServerRequest::Batchability batchability) {
    ServerRequest::Options options;
    options.sendMarrowenEvents = sendMarrowenEvents;
    options.sendBehaviour = sendBehaviour;
    options.batchability = batchability;
    ServerRequest::Send(method, std::move(callback), std::move(data), std::move(options));
}

// Only syncEditorRequest sets this time; ordinary commands leave it alone.
int ServerBase::LastRequest() {
    return *lastRequest;
}

void ServerCommand::syncEditorRequest(const std::string &method, Callback callback, ServerData data) {
    *lastRequest = ServerTime::Now();
    ServerRequest::Options options;
    options.sendBehaviour = SendBehaviour::Immediate;
    options.batchability = Batchability::DoNotBatch;
    options.isEditor = true;
    ServerRequest::Send(method, std::move(callback), std::move(data), std::move(options));
}

void ServerCommand::send(Sending sending, const std::string &method, Callback callback, ServerData data) {
    // Moves the callback and the data out of the parameters, so it may run only once; each case
    // returns right after it.
    const auto softly = [&](SendBehaviour sendBehaviour, Batchability batchability) {
        softSyncRequest(method, std::move(callback), std::move(data), true, sendBehaviour, batchability);
    };
    switch (sending) {
    case Sending::Standard:
        return syncRequest(method, std::move(callback), std::move(data));
    case Sending::Batchable:
        return softly(SendBehaviour::InQueue, Batchability::Batchable);
    case Sending::Alone:
        return softly(SendBehaviour::InQueue, Batchability::DoNotBatch);
    case Sending::Immediate:
        return softly(SendBehaviour::Immediate, Batchability::DoNotBatch);
    case Sending::ImmediateBatchable:
        return softly(SendBehaviour::Immediate, Batchability::Batchable);
    case Sending::Editor:
        return syncEditorRequest(method, std::move(callback), std::move(data));
    }
}

void ServerCommand::upload(const std::string &method, Callback callback, std::string picture) {
    ServerRequest::Options options;
    options.sendBehaviour = SendBehaviour::Immediate;
    options.batchability = Batchability::DoNotBatch;
    // The picture travels as a file beside the parameters, which stay empty, and under this field
    // name for whatever command uploads it.
    options.fileUploads = {{"avatar", std::move(picture)}};
    ServerRequest::Send(method, std::move(callback), {}, std::move(options));
}

// Starts from the caller's parameters and sets the command's own afterwards:
// {"item_conversions_auto", "1"} extended by a key with "7" sends both.
ServerData ServerCommand::extended(ServerData additionalParameters, const ServerData &own) {
    for (const auto &[key, value] : own)
        setParameter(additionalParameters, key, value);
    return additionalParameters;
}
