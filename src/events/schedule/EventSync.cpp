/*
 * Holds the server's last schedule in one process-wide record and builds from it the events and
 * entries of the live context. A fetch fills the record; processServerData then adds the events it
 * doesn't know, attaches the entries and lets each event try to join. A context that starts with a
 * usable record does this at once, and fetches only when the record is out of date or another
 * player's. An answer without its lists is asked for again after a delay.
 */
#include "events/schedule/EventSync.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "core/time/TickingTimer.h"
#include "data/player/User.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "server/commands/catalogue/EventCommands.h"

#include <array>

using namespace engine;

namespace {

// Seconds for which an answer serves new contexts.
constexpr int firstAnswerLasts = 30;
constexpr int answerLasts = 600;
constexpr std::array retryDelays{5.f, 30.f, 60.f}; // the last one repeats

// The server's last answer. A list that it lacked is none.
struct Schedule {
    Value _Events;
    Value _Joins;
    int _NextSync = 0;
    std::string _KnownID; // of the player for whom it was asked
};
Static<Schedule> kept;

std::string playerId() {
    const auto me = Game::Me();
    return me ? me->id() : std::string();
}

void fetch(std::function<void()> then) {
    // Set when asking, not when the answer comes, so onCreation has to compare it before it
    // fetches.
    kept->_KnownID = playerId();
    ServerBase::EventSync([then = std::move(then)](const ServerRequest::Ref &request) {
        kept->_Events = ListOrNone(request->parsed()["events"]);
        kept->_Joins = ListOrNone(request->parsed()["joins"]);
        then();
    });
}

bool runsAs(const EventSync::Event &event, int typeId) {
    return event.type() && event.type()->id() == typeId && event.running();
}

} // namespace

REGISTER(EventSync, MonoStateMachine) {
    state<StateIdle>("StateIdle");
    state<StateServerProcessing>("StateServerProcessing");
}

void EventSync::BootStrap(const std::function<void()> &callback) {
    fetch([callback] {
        // Only the record is filled here; an answer that comes at 1000 serves new contexts until
        // 1030.
        kept->_NextSync = ServerTime::Now() + firstAnswerLasts;
        callback();
    });
}

EventSync::EventRef EventSync::Current(int typeId) {
    const auto sync = Game::Context<EventSync>();
    return sync ? sync->findCurrentEvent(typeId) : nullptr;
}

void EventSync::onCreation() {
    MonoStateMachine::onCreation();
    // processServerData does nothing outside StateIdle, so this has to come before it.
    toState<StateIdle>();
    // For another player the entries become an empty list, not none, which processServerData would
    // take for a failed answer.
    const bool samePlayer = kept->_KnownID == playerId();
    // The events are everybody's; the entries were the other player's.
    if (!samePlayer)
        kept->_Joins = ValueList();
    const bool knowsEvents = !kept->_Events.list().empty();
    if (knowsEvents)
        processServerData();
    if (!knowsEvents || !samePlayer || !Helpers::IsStillAhead(kept->_NextSync, answerLasts))
        updateEvents();
}

void EventSync::onDestruction() {
    for (const EventRef &event : _events)
        event->dispose();
    MonoStateMachine::onDestruction();
}

// --- Queries ---

EventSync::EventRef EventSync::findCurrentEvent(int typeId) const {
    const auto found = std::ranges::find_if(_events, [typeId](const auto &event) { return runsAs(*event, typeId); });
    return found == _events.end() ? nullptr : *found;
}

EventSync::Events EventSync::findCurrentEvents(int typeId) const {
    Events found = _events;
    std::erase_if(found, [typeId](const auto &event) { return !runsAs(*event, typeId); });
    return found;
}

EventSync::EventRef EventSync::findCurrentEventWithId(int eventId) const {
    const auto found = std::ranges::find(_events, eventId, &Event::id);
    return found == _events.end() ? nullptr : *found;
}

EventSync::Events EventSync::getJoinedEvents() const {
    Events found = _events;
    std::erase_if(found, [](const auto &event) { return !event->hasJoin(); });
    return found;
}

// --- Keeping up with the server ---

void EventSync::updateEvents() {
    // syncAgainLater plans nothing while _retry is set, so a pending one is cleared before the new
    // request.
    if (_retry)
        std::exchange(_retry, nullptr)->dispose();
    // fetch stores the answer before this runs, so it reaches the record even when the context has
    // gone.
    fetch([sync = Ref(this)] {
        if (sync)
            sync->gotData();
    });
}

void EventSync::gotData() {
    // Running events that end sooner shorten this: with 2000 and 240 seconds left, the answer
    // lasts 240.
    int lasts = answerLasts;
    for (const EventRef &event : _events)
        if (event->running())
            lasts = std::min(lasts, event->timeLeft());
    kept->_NextSync = ServerTime::Now() + lasts;
    processServerData();
}

void EventSync::syncAgainLater() {
    if (_retry)
        return;
    // Failures in a row wait 5, 30, 60 and again 60 seconds: the fourth has index 3, cut to 2.
    const float delay = retryDelays[std::min(std::size_t(_failedSyncs++), retryDelays.size() - 1)];
    _retry = TickingTimer::Make(this, delay, [this] { updateEvents(); });
}

void EventSync::processServerData() {
    // A call during a pass is dropped, not queued.
    if (!isIn<StateIdle>())
        return;
    if (kept->_Events.isNone() || kept->_Joins.isNone()) {
        Helpers::Log("Events or Joins was null");
        return syncAgainLater();
    }
    _failedSyncs = 0;
    // The order matters: an entry finds its event by id, and begin asks to join only where no
    // entry was attached.
    toState<StateServerProcessing>();
    // One entry that can't be read must not keep the others from running.
    for (const Value &event : kept->_Events.list())
        guarded([&] { add(event.map()); });
    for (const Value &join : kept->_Joins.list())
        guarded([&] {
            // The first entry for an event wins; a later one with the same id is ignored.
            const EventRef event = findCurrentEventWithId(convert::toInt32(join["event_id"]));
            if (event && !event->hasJoin())
                event->setJoin(Join::Make(this, join.map()));
        });
    // events() returns a copy, so the loop holds even if the list grows meanwhile.
    for (const EventRef &event : events())
        guarded([&] { event->begin(); });
    toState<StateIdle>();
}

void EventSync::add(const ValueMap &dictionary) {
    if (!findCurrentEventWithId(convert::toInt32(dictionary["id"])))
        _events.push_back(Event::Make(this, dictionary));
}

void EventSync::keepEvent(const Value &event) {
    ValueList known = kept->_Events.list();
    for (std::size_t i = 0; i < known.size(); ++i)
        if (convert::toInt32(known[i]["id"]) == convert::toInt32(event["id"]))
            known.set(i, event);
}

void EventSync::keepJoin(const Value &join) {
    if (kept->_Joins.isList())
        kept->_Joins.list().add(join);
}
