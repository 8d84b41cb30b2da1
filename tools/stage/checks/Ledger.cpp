/*
 * Keeps a file of the commands a game sends and of the server's rows after them, so that a later
 * process can tell what a killed one left behind. `pass` stands between the game and the server's
 * handler and writes a sent line before each command, then the changed rows and a done line after
 * it. The constructor replays the file, settles a command that has no done line and compares the
 * rows with the server's. `_rows` is the last known state against which each change is measured,
 * and `check` sends the gathered claims again to see whether they change it.
 */
#include "tools/stage/checks/Ledger.h"

#include "core/config/Config.h"
#include "engine/base/Time.h"
#include "engine/net/Signature.h"
#include "engine/services/Checkout.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/people/Plans.h"
#include "gameserver/store/Rows.h"
#include "tools/stage/DeviceFolder.h"
#include "tools/stage/Words.h"
#include "tools/stage/town/OwnServer.h"

#include <algorithm>
#include <cmath>
#include <csignal>
#include <ctime>
#include <fcntl.h>
#include <fstream>
#include <random>
#include <set>
#include <unistd.h>
#include <utility>

using namespace engine;

namespace stage {

namespace {

// Lines of the file: a command is sent, a row is now like that, the command is done.
constexpr const char *fileName = "/ledger";
constexpr char sent = '?', row = '=', done = '.';

// Once a player has had these, the same again has to bring nothing. A game's pay isn't here: by then another game may
// be running, which waits for its own.
bool paysOnce(std::string_view command) {
    static const std::set<std::string_view> claims{"ClaimMobileBonus",
                                                   "PeriodicCollect",
                                                   "PeriodicTimeCollect",
                                                   "GameLevelGroupClaim",
                                                   "MissionClaim",
                                                   "BonusCode",
                                                   "IOSNotifBonus",
                                                   "LoginRewardsGroupClaim2",
                                                   "AchievementClaim",
                                                   "IAPProcess2",
                                                   "IAPRestore",
                                                   "IAPRestoreNative",
                                                   "GamePointsDoubled",
                                                   "RewardMilestoneClaim",
                                                   "MessageOpenAttachment",
                                                   "AppointmentComplete"};
    return claims.contains(command);
}

// The next start has to send such a command again.
bool isResult(const HttpMessage &request) {
    return request.field("c") == "GameAfterWin" || request.field("c") == "GameAfterLoss";
}

std::int64_t hourOf(const HttpMessage &request) {
    // In whole hours: 7300 falls into hour 2. A field that can't be read counts as 0.
    return convert::parseInteger(request.field("_t")).value_or(0) / 3600;
}

std::string inWords(const HttpMessage &request) {
    ValueList fields;
    for (const HttpField &field : request.fields)
        fields.add(ValueList{field.name, field.content});
    // `requestIn` reads these parts back by their position, so both have to change together. Of
    // the headers, only the request id is kept.
    return json::encode(
        ValueList{request.method, request.host, request.path, std::string(request.header("X-Request-Id")), fields});
}

HttpMessage requestIn(std::string_view words) {
    const Value request = json::decode(words);
    const auto part = [&](std::size_t index) { return std::string(request.list()[index].text()); };
    HttpMessage message{.method = part(0), .host = part(1), .path = part(2), .fields = {}, .headers = {}};
    message.headers.emplace_back("X-Request-Id", part(3));
    for (const Value &field : request.list()[4].list())
        message.fields.push_back({std::string(field.list()[0].text()), std::string(field.list()[1].text())});
    return message;
}

// What neighbours are about to do, or have just done, comes and goes by itself.
bool isPlan(std::string_view rowSet) {
    namespace plans = gameserver::plans;
    return rowSet == plans::friendships || rowSet == plans::answers || rowSet == plans::pieces;
}

// All else that the server keeps for the player, also for itself.
std::map<std::string, std::string> rowsOf(OwnServer &server) {
    std::map<std::string, std::string> found;
    for (const char *object : {"user", "server"})
        for (const auto [rowSet, keys] : server.rows(object))
            if (!isPlan(rowSet))
                for (const auto [key, columns] : keys.map())
                    found[std::string(object) + " " + std::string(rowSet) + " " + std::string(key)] =
                        json::encode(columns);
    return found;
}

// One line for each place that is new or has other columns, and one with nothing after the tab for
// each that is gone. `read` takes them apart at the first tab. No difference gives an empty text,
// which the callers use as the test for equality.
std::string changes(const std::map<std::string, std::string> &before, const std::map<std::string, std::string> &now) {
    std::string lines;
    for (const auto &[place, columns] : now)
        if (const auto old = before.find(place); old == before.end() || old->second != columns)
            lines += row + place + '\t' + columns + '\n';
    for (const auto &[place, columns] : before)
        if (!now.contains(place))
            lines += row + place + '\t' + '\n';
    return lines;
}

// Mostly in the first millisecond, in which the server is at work; else at any later moment.
void killSoon() {
    std::random_device chance;
    // The exponent lies evenly between -5 and 0, so the delay runs from 10 microseconds to a
    // second, and three of five fall below a millisecond. An exponent of -2.5 gives about 3
    // milliseconds.
    const double seconds = std::pow(10, -5.0 * chance() / double(std::random_device::max()));
    sigevent death{};
    death.sigev_notify = SIGEV_SIGNAL;
    death.sigev_signo = SIGKILL;
    timer_t timer{};
    itimerspec when{};
    // The nanoseconds have to stay below a full second, or the system refuses them, and above 0,
    // which would leave the timer disarmed.
    when.it_value = {0, std::clamp(long(seconds * 1e9), 1L, 999'999'999L)};
    if (::timer_create(CLOCK_MONOTONIC, &death, &timer) != 0 || ::timer_settime(timer, 0, &when, nullptr) != 0)
        throw Failure("the system kills nobody");
}

} // namespace

Payments Payments::ofThisDevice() {
    const Checkout &checkout = Service<Checkout>::get();
    const bool hasStore = Config::DistributionPlatform() != DistributionPlatform::Dev;
    // Without a store `taken` stays empty, and `check` then leaves out the comparison with the
    // server's count.
    return {.taken = hasStore ? std::optional(checkout.payments()) : std::nullopt,
            .undelivered = int(checkout.undelivered().size())};
}

Ledger::Ledger(const std::string &folder, Network::Handler handler, OwnServer &server)
    : _folder(folder), _server(server), _handler(std::move(handler)) {
    // Comes first, as the choice below rests on the rows and the unfinished command found in the
    // file.
    read();
    const std::string file = folder + fileName;
    // Appending keeps the lines of earlier processes, which the next `read` replays from the
    // start.
    _file = ::open(file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (_file < 0)
        throw Failure("can't write " + file);
    if (_unfinished)
        finishLastCommand();
    else if (const std::string differences = changes(_rows, rowsOf(_server)); !_rows.empty() && !differences.empty())
        throw Failure("the last game left other rows than its last command:\n" + differences);
    accept();
}

Ledger::~Ledger() {
    ::close(_file);
}

// Takes the server's present rows as given, whoever changed them. From here on, a difference
// belongs to what comes next.
void Ledger::accept() {
    Rows now = rowsOf(_server);
    write(changes(_rows, now));
    _rows = std::move(now);
}

// Any request does what has become due for the player, such as a neighbour's letter. That is no claim's second pay.
void Ledger::settle() const {
    if (_claims.empty())
        return;
    // A copy of the last claim serves as the visit, because it already carries the player's
    // fields. Its command becomes "Null", and the claim's request id goes with the headers.
    HttpMessage visit = _claims.back();
    visit.headers.clear();
    for (HttpField &field : visit.fields)
        if (field.name == "c")
            field.content = "Null";
    // Signed last, since the signature is made from the fields and the command among them has just
    // changed.
    std::ranges::find(visit.fields, "sig", &HttpField::name)->content = Signature().of(visit.fields);
    _handler(visit);
}

void Ledger::check(const Payments &payments) {
    // Both before the first claim: what was due is done and accepted, so that it isn't taken for a
    // second pay.
    settle();
    accept();
    std::string findings;
    // By value, so that the new id doesn't reach the claim in `_claims`.
    for (HttpMessage claim : _claims) {
        // Compares whole hours, not a distance: a claim of 10:59 is left out at 11:00, one of
        // 10:01 still counts at 10:58.
        if (hourOf(claim) != std::int64_t(Time::utc()) / 3600)
            continue; // by now the next day's gift may wait
        // Another id makes this a new command instead of a repetition of the first. The signature
        // still holds, as it is made from the fields alone.
        claim.headers = {{"X-Request-Id", "again " + std::string(claim.header("X-Request-Id"))}};
        _handler(claim);
        Rows now = rowsOf(_server);
        if (const std::string paid = changes(_rows, now); !paid.empty())
            findings += std::string(claim.field("c")) + " pays again:\n" + paid;
        // Moves on with each claim, so that the next one isn't blamed for what this one paid.
        _rows = std::move(now);
    }
    if (payments.undelivered > 0)
        findings += std::to_string(payments.undelivered) + " payments wait for their goods\n";
    // An empty `taken` is replaced by `granted` itself and so never differs. Inside, it is
    // therefore known to have a value.
    if (const int granted = _server.countPayments(); granted != payments.taken.value_or(granted))
        findings +=
            std::to_string(*payments.taken) + " payments were taken, and " + std::to_string(granted) + " granted\n";
    if (_isResultOwed)
        findings += "the server never heard of the last game's result\n";
    if (!findings.empty())
        throw Failure(findings);
}

void Ledger::read() {
    std::ifstream lines(_folder + fileName);
    for (std::string line; std::getline(lines, line);) {
        const std::string words = line.substr(1);
        if (line[0] == sent) {
            // Stays set if the file ends before a done line, which is how a killed process shows.
            _unfinished = requestIn(words);
        } else if (line[0] == row) {
            const std::size_t end = words.find('\t');
            // Nothing after the tab means that the row is gone, as `changes` writes it.
            if (end + 1 == words.size())
                _rows.erase(words.substr(0, end));
            else
                _rows[words.substr(0, end)] = words.substr(end + 1);
        } else if (line[0] == done) {
            // The 1 stands for a command that the server answered with success. The claims of
            // earlier processes are thus gathered again and can be checked in this one.
            if (_unfinished && words == "1" && paysOnce(_unfinished->field("c")))
                _claims.push_back(*_unfinished);
            _unfinished.reset();
        }
    }
}

// In one piece: a killed process has written all of it or nothing.
void Ledger::write(const std::string &lines) const {
    if (!lines.empty() && ::write(_file, lines.data(), lines.size()) != ssize_t(lines.size()))
        throw Failure("the ledger can't be written");
}

HttpAnswer Ledger::pass(const HttpMessage &request) {
    // Other paths are no commands and leave no line in the ledger.
    if (request.path != "/index.php")
        return _handler(request);
    // Changes since the last command, such as those of a script's line, are written before this
    // one is sent, so that they don't count as its traces.
    accept();
    // Stored ahead of the command, because a process killed in it has no later chance to do so.
    DeviceFolder(_folder).setLastTime(Time::utc());
    // Has to be in the file before the handler runs. Otherwise a kill during the command would
    // leave changed rows without a command to explain them.
    write(sent + inWords(request) + '\n');
    if (_last.isReached(request.field("c")))
        killSoon();
    // The timer may already be running, so the process can end anywhere from here on.
    HttpAnswer answer = _handler(request);
    const bool isDone = json::decode(answer.content)["code"].integer() == 1;
    Rows now = rowsOf(_server);
    // Rows and done line go out in one write, so the file can't show the new rows of a command
    // that still counts as unfinished.
    write(changes(_rows, now) + done + (isDone ? "1" : "0") + '\n');
    _rows = std::move(now);
    if (isDone && paysOnce(request.field("c")))
        _claims.push_back(request);
    if (isDone && isResult(request))
        _isResultOwed = false;
    return answer;
}

void Ledger::lose(const HttpMessage &request) {
    _isResultOwed = isResult(request);
}

// All or nothing: a command that has left any trace is known as done, and asking for it again changes nothing.
void Ledger::finishLastCommand() {
    // Compares the server's rows with those from before the command. No trace means that it was
    // lost; with traces it is sent again under its old id and must change nothing more.
    const Rows left = rowsOf(_server);
    const std::string traces = changes(_rows, left);
    // A lost command is no failure in itself, but if it was a game's result, `check` complains
    // until the game has sent one that succeeds.
    if (traces.empty())
        return lose(*_unfinished);
    _handler(*_unfinished);
    if (const std::string rest = changes(left, rowsOf(_server)); !rest.empty())
        throw Failure(std::string(_unfinished->field("c")) + " was half done:\n" + traces + "and the rest:\n" + rest);
    // Its traces show that it was carried out, so it joins the claims although its done line was
    // never written.
    if (paysOnce(_unfinished->field("c")))
        _claims.push_back(*_unfinished);
}

} // namespace stage
