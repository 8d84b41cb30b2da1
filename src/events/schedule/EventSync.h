#pragma once

#include "contract/EventPhase.h"
#include "contract/EventType.h"
#include "core/states/MonoStateMachine.h"

class MarrowenML;
class ServerRequest;
class TickingTimer;
class TypeRow;

// The game server's schedule of live events, and the player's entries in them. Joins the player wherever an event's
// type allows it, and keeps scores current. The lobby's and the table's context carry one; others don't:
//
//     if (const auto puzzle = EventSync::Current(EventType::Puzzle))
//         _timeLeft->setEnd(puzzle->endTime());
//
// The server's last answer is kept for the whole process, so a new context knows its events from the first moment and
// asks again only when that is due. Within one context events are only added: a later answer never changes or removes
// one, and an event stops running by its times.
class EventSync : public MonoStateMachine {
    REGISTERED;

public:
    class Event;
    class Join;
    using EventRef = std::shared_ptr<Event>;
    using Events = std::vector<EventRef>;

    // Fetches the schedule while the game starts. Calls back whatever the answer is.
    static void BootStrap(const std::function<void()> &callback);
    // The live context's running event of that type; null without one, and in a context that has no `EventSync`.
    static EventRef Current(int typeId);

    // In the order in which they became known. None of these asks the server.
    Events events() const { return _events; }    // of any phase
    EventRef findCurrentEvent(int typeId) const; // the first that runs, or null
    Events findCurrentEvents(int typeId) const;
    EventRef findCurrentEventWithId(int eventId) const; // of any phase
    Events getJoinedEvents() const;

    // Asks the server for the schedule.
    void updateEvents();
    // Joins what can be joined by now.
    void runAutoJoin() { processServerData(); }
    // Makes the record of an event as the server describes it, unless its id is known.
    void add(const engine::ValueMap &dictionary);

protected:
    void onCreation() override;
    void onDestruction() override;

private:
    struct StateIdle : MonoState {};
    struct StateServerProcessing : MonoState {};

    // For the contexts to come.
    static void keepEvent(const engine::Value &event);
    static void keepJoin(const engine::Value &join);
    void gotData();
    void processServerData();
    void syncAgainLater();

    Events _events;
    std::shared_ptr<TickingTimer> _retry; // of a sync whose answer had no lists
    int _failedSyncs = 0;                 // in a row
};

// One live event: scheduled, running or over. All times are seconds of the server's clock.
class EventSync::Event : public std::enable_shared_from_this<Event> {
public:
    // One that is scheduled asks the server about itself a minute after its start, and runs only from then on.
    static EventRef Make(const engine::Ref<EventSync> &eventSync, const engine::ValueMap &dictionary);

    int id() const { return number("id"); }
    const std::shared_ptr<TypeRow> &type() const { return _type; } // its row of "events"; null when there is none
    int subType() const { return number("subtype"); }              // a collection or a lobby variant, by its type
    int schedulerId() const { return number("scheduler_id"); }
    int theme() const { return number("theme"); } // a row of "event_themes", or 0
    std::string themeType() const;                // that row's "event_type"; empty without one
    bool isPlayersCollection() const;             // by its theme
    int phase() const { return number("phase"); } // an `EventPhase`
    int startTime() const { return number("start_time"); }
    int endTime() const { return number("end_time"); }
    const engine::ValueMap &dictionary() const { return _dictionary; }

    bool scheduled() const { return phase() == EventPhase::Scheduled; }
    bool testing() const { return phase() == EventPhase::Testing; }
    bool forceEvent() const; // the player is a developer, for whom events in testing run
    bool preview() const { return forceEvent() && phase() == EventPhase::Preview; }
    bool running() const;
    bool versionCheck() const; // this build is new enough for it
    int timeLeft() const;      // never below 0, like the next
    int endedAgo() const;
    float progress() const; // the share that is still to run

    bool hasJoin() const { return _join != nullptr; }
    const std::shared_ptr<Join> &join() const { return _join; }
    void setJoin(std::shared_ptr<Join> join);

    // Joins the player, if its type does that by itself and all conditions are met.
    void begin();
    void dispose();

    engine::Event<> onStarting; // a scheduled one is about to ask the server
    engine::Event<> onStarted;  // and has its answer
    engine::Event<> onEnding;   // never raised: watch `timeLeft`
    engine::Event<> onJoined;   // by `begin`

private:
    Event(const engine::Ref<EventSync> &eventSync, const engine::ValueMap &dictionary);

    int number(std::string_view key) const;
    bool meetsJoinRequirement() const;
    void onJoin(const ServerRequest &request);
    void updateSingleEvent();
    void afterSingleEventUpdate(const ServerRequest &request);

    engine::ValueMap _dictionary;
    std::shared_ptr<Join> _join;
    std::shared_ptr<TypeRow> _type;
    engine::Ref<EventSync> _eventSync;
    std::shared_ptr<TickingTimer> _eventStart;
    bool _joining = false; // the command is under way
};

// The player's entry in an event. Where the event's type scores by an expression, it watches that while the event runs,
// and has the server count again when the two differ.
class EventSync::Join : public std::enable_shared_from_this<Join> {
public:
    static std::shared_ptr<Join> Make(const engine::Ref<EventSync> &eventSync, const engine::ValueMap &dictionary);

    int eventId() const;
    float score() const;
    int league() const;
    std::shared_ptr<TypeRow> leagueType() const; // its row of "event_leagues"
    int room() const;

    void dispose();

private:
    Join(const engine::Ref<EventSync> &eventSync, const engine::ValueMap &dictionary)
        : _dictionary(dictionary), _eventSync(eventSync) {}

    EventRef runningEvent() const;
    void watchScore();
    void mmlProgress();
    void updateProgress();
    void afterUpgradeProgress(const ServerRequest &request);

    engine::ValueMap _dictionary;
    engine::Ref<EventSync> _eventSync;
    std::shared_ptr<MarrowenML> _mml;
    bool _busy = false; // a score update is under way
};
