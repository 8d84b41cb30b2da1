/*
 * Decides from an event's dictionary and the server's clock whether the event runs, joins the
 * player to it and takes it from scheduled to running. Numbers are read from the dictionary at
 * each call, so the answer to a single update changes phase and times at once by replacing it. A
 * scheduled event waits on a timer, asks the server about itself and then calls begin, whose
 * answer brings the entry.
 */
#include "clubs/membership/Alliance.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

static constexpr int secondsToStart = 60; // that the server is given to start a scheduled event

// number reads _dictionary, which is declared before _type and so is set first; swapping the
// declarations would break the lookup.
EventSync::Event::Event(const Ref<EventSync> &eventSync, const ValueMap &dictionary)
    : _dictionary(dictionary), _type(TypeSelect::Select("events", number("type"))), _eventSync(eventSync) {}

EventSync::EventRef EventSync::Event::Make(const Ref<EventSync> &eventSync, const ValueMap &dictionary) {
    const EventRef made(new Event(eventSync, dictionary));
    // The timer ticks each second until updateSingleEvent disposes it. The event holds the timer,
    // so the callback takes a plain pointer rather than keep the event alive.
    if (made->scheduled())
        made->_eventStart = TickingTimer::Make(made, 1, [event = made.get()] { event->updateSingleEvent(); });
    return made;
}

void EventSync::Event::dispose() {
    if (_eventStart)
        _eventStart->dispose();
    if (_join)
        _join->dispose();
}

int EventSync::Event::number(std::string_view key) const {
    return convert::toInt32(_dictionary[key]);
}

std::string EventSync::Event::themeType() const {
    const auto row = theme() > 0 ? TypeSelect::Select("event_themes", theme()) : nullptr;
    return row ? row->getString("event_type") : "";
}

bool EventSync::Event::isPlayersCollection() const {
    return themeType() == "Single Player Collection" || themeType() == "Single Item Collection";
}

bool EventSync::Event::forceEvent() const {
    const auto me = Game::Me();
    return me && me->getInt("dev") > 0;
}

bool EventSync::Event::running() const {
    const int now = ServerTime::Now();
    // Both ends count: from 100 to 200 it still runs at 200, when timeLeft is 0. An event in
    // testing ignores its times.
    return phase() == EventPhase::Running ? startTime() <= now && now <= endTime() : testing() && forceEvent();
}

bool EventSync::Event::versionCheck() const {
    const std::string version = _type ? _type->getString("min_version") : "";
    return version.empty() || Helpers::IsAtLeastVersion(version);
}

int EventSync::Event::timeLeft() const {
    return std::max(0, endTime() - ServerTime::Now());
}

int EventSync::Event::endedAgo() const {
    return std::max(0, ServerTime::Now() - endTime());
}

float EventSync::Event::progress() const {
    const int duration = endTime() - startTime();
    // From 1000 to 1400, at 1300, this gives 100 / 400 = 0.25; an event without duration gives 0
    // instead of a division by zero.
    return duration > 0 ? float(timeLeft()) / float(duration) : 0;
}

// --- Joining ---

void EventSync::Event::setJoin(std::shared_ptr<Join> join) {
    // The old entry would otherwise go on watching its score.
    if (_join)
        _join->dispose();
    _join = std::move(join);
}

void EventSync::Event::begin() {
    // begin is called on each pass over the schedule, so _joining keeps a second command from
    // going out before the first is answered.
    if (_join || _joining || !_type || !versionCheck() || _type->getString("join_method") != "Auto")
        return;
    if (ServerTime::Now() >= number("join_cutoff_time") || !running() || !meetsJoinRequirement())
        return;
    _joining = true;
    ServerBase::EventJoin(id(), [event = shared_from_this()](const auto &request) { event->onJoin(*request); });
}

// What a club's event asks for, it asks of the club.
bool EventSync::Event::meetsJoinRequirement() const {
    const auto me = Game::Me();
    MarrowenML::Who who = me;
    // A null here refuses the join. begin has checked running first, so the start time makes a
    // difference only to an event in testing.
    if (me && _type->getString("object") == "alliance")
        who = ServerTime::Now() < startTime() ? nullptr : me->alliance();
    return who && MarrowenML::Make(_type->getJsonList("join_req"), 1, who)->canAfford();
}

void EventSync::Event::onJoin(const ServerRequest &request) {
    // Cleared even on failure, so that a later begin can try again.
    _joining = false;
    const Value join = request.parsed()["join"];
    if (!request.succeeded() || convert::toText(request.parsed()["joined"]) != "1" || !join.isMap())
        return;
    keepJoin(join);
    setJoin(Join::Make(_eventSync, join.map()));
    onJoined.raise();
}

// --- From scheduled to running ---

void EventSync::Event::updateSingleEvent() {
    // With a start at 1000, the first tick from 1060 on goes through.
    if (ServerTime::Now() - secondsToStart < startTime())
        return;
    onStarting.raise();
    // Stopped before asking, so that further ticks don't repeat the request.
    _eventStart->dispose();
    ServerBase::EventSingleUpdate(
        id(), [event = shared_from_this()](const auto &request) { event->afterSingleEventUpdate(*request); });
}

void EventSync::Event::afterSingleEventUpdate(const ServerRequest &request) {
    const Value fresh = request.parsed()["event"];
    if (!fresh.isMap())
        return;
    _dictionary = fresh.map();
    keepEvent(fresh);
    // Too early: the device's clock had jumped ahead, and this answer has put ours right again.
    if (_eventSync && scheduled() && ServerTime::Now() < startTime()) {
        _eventStart = TickingTimer::Make(shared_from_this(), 1, [this] { updateSingleEvent(); });
        return;
    }
    onStarted.raise();
    // After a scene load the new context joins it by its own record.
    if (_eventSync)
        begin();
}
