/*
 * Reads the player's entry from its dictionary and, for a running event scored by "MML", compares
 * the expression's progress with the stored score. A difference sends a request, and the entry in
 * its answer replaces the dictionary. The watch ends when a progress report finds the event no
 * longer running.
 */
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

static constexpr float secondsBetweenReports = 30;

std::shared_ptr<EventSync::Join> EventSync::Join::Make(const Ref<EventSync> &eventSync, const ValueMap &dictionary) {
    const std::shared_ptr<Join> made(new Join(eventSync, dictionary));
    // Not in the constructor: the first comparison may call shared_from_this, which needs the
    // shared pointer to exist.
    made->watchScore();
    return made;
}

void EventSync::Join::dispose() {
    if (_mml)
        std::exchange(_mml, nullptr)->dispose();
}

int EventSync::Join::eventId() const {
    return convert::toInt32(_dictionary["event_id"]);
}

float EventSync::Join::score() const {
    return convert::toFloat(_dictionary["score"]);
}

int EventSync::Join::league() const {
    return convert::toInt32(_dictionary["league"]);
}

std::shared_ptr<TypeRow> EventSync::Join::leagueType() const {
    return TypeSelect::Select("event_leagues", league());
}

int EventSync::Join::room() const {
    return convert::toInt32(_dictionary["room"]);
}

EventSync::EventRef EventSync::Join::runningEvent() const {
    // Looked up each time, since the event owns this entry and a shared pointer back would keep
    // both alive.
    const EventRef event = _eventSync ? _eventSync->findCurrentEventWithId(eventId()) : nullptr;
    return event && event->running() ? event : nullptr;
}

void EventSync::Join::watchScore() {
    // The event must already be in the list of its EventSync, or nothing is watched.
    const EventRef event = runningEvent();
    if (!event || !event->type() || event->type()->getString("scoring_method") != "MML")
        return;
    _mml = MarrowenML::Make(event->type()->getJsonList("scoring"), 1, Game::Me());
    _mml->activateEvents(secondsBetweenReports);
    _mml->onProgress.listen(this, [this](const auto &) { mmlProgress(); });
    mmlProgress();
}

// With a score of 5 and progress of 8 a request goes out; while one is under way, changes wait for
// the next report.
void EventSync::Join::mmlProgress() {
    if (!runningEvent())
        dispose();
    else if (_mml && !_busy && float(_mml->progress()) != score())
        updateProgress();
}

void EventSync::Join::updateProgress() {
    _busy = true;
    ServerBase::EventScoreUpdate(
        eventId(), [join = shared_from_this()](const auto &request) { join->afterUpgradeProgress(*request); });
}

void EventSync::Join::afterUpgradeProgress(const ServerRequest &request) {
    // Cleared even when the answer has no entry, or no later score would be sent.
    _busy = false;
    if (const Value fresh = request.parsed()["join"]; fresh.isMap())
        _dictionary = fresh.map();
}
