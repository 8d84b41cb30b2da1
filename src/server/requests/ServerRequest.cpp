/*
 * Takes one command from Send() to its caller's callback. Send() runs the request at once or
 * queues it; run() completes and signs the form and posts it, and done() reads the answer, calls
 * the caller and gives the queue its turn back. A failed attempt hands over an action that calls
 * run() again on the same object, so its id, its parameters and the analytics it took along carry
 * over. All requests share the events for a stopped game and the note of whose callback is
 * running.
 */
#include "server/requests/ServerRequest.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "core/reporting/ErrorLog.h"
#include "core/reporting/Logging.h"
#include "core/reporting/StatsLog.h"
#include "core/time/ServerTime.h"
#include "data/rows/DataInstructions.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/net/Signature.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "server/requests/CommandTraits.h"
#include "server/requests/HeldAnswers.h"
#include "server/requests/RequestMaker.h"
#include "server/requests/Secrets.h"
#include "server/requests/ServerAnswer.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;

namespace {

struct State {
    Event<> onOldVersion;
    Event<std::string, int> onUserBanned;
    ServerRequest::Ref answered;
};
Static<State> state;

constexpr std::size_t longestLogged = 6000;

// Whether rows tell of their changes, for as long as one answer is dealt with.
class RowEvents {
public:
    explicit RowEvents(bool send) { MarrowenAuthority::setSEND_EVENTS(send); }
    ~RowEvents() { MarrowenAuthority::setSEND_EVENTS(_before); }

private:
    // Initialised before the constructor's body runs, so it holds the setting from before the
    // change.
    const bool _before = MarrowenAuthority::SEND_EVENTS();
};

MarrowenAuthority &authority() {
    return Marrowen::GetAuthority(Marrowen::AuthorityType::Server);
}

// Staff give their copy of the game one; the program holds none.
std::string editorToken() {
    return Helpers::UserConfig("editor_token").value_or("");
}

// Two JSON lists as one; the first may be missing.
std::string joined(std::string first, const std::string &second) {
    // Turns the closing bracket of the first list into a comma and drops the opening one of the
    // second: "[1,2]" and "[3]" become "[1,2,3]". Both brackets must be the outermost characters,
    // and neither list may be empty of entries.
    if (first.empty())
        return second;
    first.back() = ',';
    return first + second.substr(1);
}

} // namespace

void setParameter(ServerData &data, std::string_view key, std::string value) {
    const auto found = std::ranges::find(data, key, &ServerData::value_type::first);
    if (found == data.end())
        data.emplace_back(key, std::move(value));
    else
        found->second = std::move(value);
}

void ServerRequest::Callback::operator()(const Ref &request) const {
    const auto held = _owner.hold();
    if (_work && _owner.exists())
        _work(request);
}

ServerRequest::ServerRequest(std::string method, Callback callback, ServerData data, Options options)
    : _method(std::move(method)),
      _callback(std::move(callback)),
      _data(std::move(data)),
      _options(std::move(options)),
      _id(RequestMaker::newId()) {
    // Settled once, with the auth known at this moment; a retry doesn't ask again.
    if (_options.batchability == Batchability::AutoDetect)
        _options.batchability = mayBeBatched() ? Batchability::Batchable : Batchability::DoNotBatch;
}

ServerRequest::Ref ServerRequest::Send(std::string method, Callback callback, ServerData data, Options options) {
    // The constructor is private, so std::make_shared can't be used. The request must belong to a
    // shared_ptr before run(), which calls shared_from_this().
    const Ref request(new ServerRequest(std::move(method), std::move(callback), std::move(data), std::move(options)));
    if (request->_options.sendBehaviour == SendBehaviour::Immediate)
        request->run();
    else
        add(request);
    return request;
}

ServerRequest::Ref ServerRequest::Send(std::string method, Callback callback, ServerData data) {
    return Send(std::move(method), std::move(callback), std::move(data), Options());
}

bool ServerRequest::mayBeBatched() const {
    return _options.endpointOverride.empty() && _options.sendMarrowenEvents && _options.process &&
           _options.sendBehaviour == SendBehaviour::InQueue && !_method.empty() && !authority().auth.empty();
}

int ServerRequest::code() const {
    const ValueMap answer = _parsed.map();
    if (!answer.has("code"))
        throw std::runtime_error("the answer to " + _method + " has no code");
    return convert::toInt32(answer["code"]);
}

std::string ServerRequest::parameter(std::string_view key) const {
    const auto found = std::ranges::find(_data, key, &ServerData::value_type::first);
    return found == _data.end() ? "" : found->second;
}

void ServerRequest::run() {
    // Only the first attempt counts, so that the single decrement in done() balances it however
    // many retries there were.
    if (++_runCount == 1)
        ActiveRequestsIncrement();
    // Done anew for each attempt, because the time, the auth and the analytics may have changed
    // since the last one, and the signature with them.
    complete();
    // Measured from this attempt, not from the first. If attempts began at 100 and 140 and the
    // answer comes at 141, the clock is set for 1 second of waiting, not 41.
    _askedAt = Time::utc();
    _rawUrl = _options.endpointOverride.empty() ? Config::ApiEndpoint() : _options.endpointOverride;
    for (const auto &[name, bytes] : _options.fileUploads)
        Helpers::Log("Including " + name + " " + std::to_string(bytes.size()) + " bytes.", Helpers::LogServer);
    Helpers::Log(_rawUrl, Helpers::LogServer);
    // Both actions share ownership, so the request lives until it is answered even if its caller
    // kept no reference.
    const auto self = shared_from_this();
    Request(
        {_rawUrl, _data, _options.fileUploads, _id}, [self](const std::string &answer) { self->done(answer); },
        [self] { self->socketError(); });
}

// On a retry these fields are there already and are overwritten in place, so the order of the form
// stays the same.
void ServerRequest::WriteCommonFields(ServerData &data, std::string command, std::string auth) {
    ::setParameter(data, "c", std::move(command));
    ::setParameter(data, "auth", std::move(auth));
    ::setParameter(data, "v", std::to_string(Config::Version) + "." + std::to_string(Config::SubVersion));
    ::setParameter(data, "b", "1");
    ::setParameter(data, "_t", std::to_string(ServerTime::get()));
}

void ServerRequest::complete() {
    WriteCommonFields(_data, _method, _options.isEditor ? editorToken() : authority().auth);
    if (_options.batchability != Batchability::DoNotBatch) {
        if (BigData::HasPendingEvents()) {
            // What was popped stays with the request, since a failed attempt must not lose it. If
            // the first attempt took [a] and [b] has gathered by the second, the second sends
            // [a,b]. With nothing new pending, the parameter from the earlier attempt is still in
            // the form.
            _events = joined(std::move(_events), BigData::PopEvents());
            setParameter("_bd", digest::base64Encode(_events));
        }
        if (StatsLog::HasPendingStats()) {
            _stats = joined(std::move(_stats), StatsLog::PopEvents());
            setParameter("_stats", digest::base64Encode(_stats));
        }
    }
    // Must come last, as it covers the fields set above.
    setParameter("sig", MakeSig(_data));
}

std::string ServerRequest::MakeSig(const ServerData &data) {
    return Signature().of(data);
}

void ServerRequest::Request(ServerPost post, std::function<void(const std::string &)> callback,
                            std::function<void()> timeout) {
    RequestMaker::request(std::move(post), std::move(callback), std::move(timeout));
}

bool ServerRequest::retriesQuietly() const {
    return CommandTraits::of(_method).retriesQuietly;
}

void ServerRequest::socketError() {
    DispatchSocketError([self = shared_from_this()] { self->run(); }, *this);
}

void ServerRequest::done(const std::string &answer) {
    // Treated like a lost connection, before anything of the answer is stored: the request stays
    // counted and keeps its turn in the queue until a later attempt is answered.
    if (ServerAnswer::callsForRepeat(answer, _method))
        return socketError();
    _raw = answer;
    // A stopped game gets no callback, and neither the queue nor the count is released.
    if (!read())
        return;
    performCallback();
    // Immediate requests never took a turn in the queue, so they have none to give back. The
    // callback has run by now, so whatever it queued was added while this request still held its
    // turn.
    if (_options.sendBehaviour == SendBehaviour::InQueue)
        release();
    ActiveRequestsDescrement();
}

// False when the server has stopped this game for good.
bool ServerRequest::read() {
    // Lasts until read() returns, so the caller's callback runs under the former setting again.
    const RowEvents events(_options.sendMarrowenEvents);
    const bool isSignIn = _method.empty(); // nothing but secrets
    if (!isSignIn && Helpers::isLogged(Helpers::LogServer))
        Helpers::Log(Secrets::blank(_raw, longestLogged), Helpers::LogServer);
    try {
        const ValueMap answer = ServerAnswer::parse(_raw);
        // Kept before the instructions are applied, so the callback still finds the answer if
        // applying them throws.
        _parsed = answer;
        if (!ServerAnswer::receive(answer, _askedAt))
            return false;
        if (_options.process)
            ServerAnswer::apply(answer, HeldAnswers::waitsForPayout(_method));
    } catch (const std::exception &error) {
        ServerAnswer::logUnreadable(error.what());
        reportUnreadable();
    }
    // Also reached after an exception: an unreadable answer ends the request all the same, with
    // its callback called and the queue moving on.
    return true;
}

// While the game is being developed, the server's developers want to see what their server said.
void ServerRequest::reportUnreadable() const {
    const bool isReport = CommandTraits::of(_method).reportsErrors; // else a broken server would get no rest
    const bool isSignIn = _method.empty();
    if (Config::HardwarePlatform() == HardwarePlatform::Editor && Game::Me() && !isReport && !isSignIn)
        ServerBase::ErrorLog("Error parsing server response", -1,
                             {{"command", _method}, {"data", _rawUrl}, {"response", Secrets::blank(_raw)}}, nullptr);
}

void ServerRequest::performCallback() {
    // One callback may lead to another request's callback. Putting the former one back keeps
    // Answered() right for the rest of the outer callback, and null after the outermost.
    const Ref before = std::exchange(state->answered, shared_from_this());
    guarded([this] { _callback(shared_from_this()); });
    state->answered = before;
}

ServerRequest::Ref ServerRequest::Answered() {
    return state->answered;
}

std::function<void()> ServerRequest::ProcessResponsesPause(float autoRelease) {
    return HeldAnswers::holdAll(autoRelease);
}

void ServerRequest::ProcessResponsesResume() {
    HeldAnswers::releaseAll();
}

int ServerRequest::ProcessReposonsePauseCount() {
    return HeldAnswers::count();
}
void ServerRequest::ProcessResponsesQueue(const ValueMap &item, bool waitsForPayout) {
    HeldAnswers::add(item, waitsForPayout);
}
void ServerRequest::ProcessResponse(const ValueMap &response) {
    DataInstructions::apply(response);
}

Event<> &ServerRequest::OnOldVersion() {
    return state->onOldVersion;
}
Event<std::string, int> &ServerRequest::OnUserBanned() {
    return state->onUserBanned;
}
