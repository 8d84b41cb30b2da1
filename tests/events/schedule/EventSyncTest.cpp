/*
 * Checks how the client learns of events, joins them and keeps their state, against a server whose
 * answers are queued beforehand. startWith() loads events and entries as at the start of the game;
 * newContext() then builds a fresh component, as on entering another screen, which must find what
 * earlier ones knew. sent() lets time pass and gives the commands of just that span, so an empty
 * string proves silence. An answer has to be queued before the step that asks for it.
 */
#include "events/schedule/EventSync.h"

#include "clubs/membership/Alliance.h"
#include "core/time/ServerTime.h"
#include "data/tables/TypeSelect.h"
#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

// The ids of the event types below; the last has no row in the table.
enum Type { Plain = 1, Auto, Demanding, TooNew, OfClub, Scored, Unknown };

class EventSyncTest : public ServerTest {
protected:
    EventSyncTest() {
        // Declares what a club consists of, with its currencies keyed by type, so that a club can
        // hold coins like a player.
        apply(
            R"({"ins": [{"0": "ObjDef", "object": "alliance", "rowSets": {"alliances": [], "currencies": ["type"]}}]})");
        const Value fiveCoins = json::decode(
            R"([{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount", "operator": ">=", "target": 5}])");
        const auto joining = [](int id, const Value &requirement) {
            return ValueMap{{"id", id}, {"join_method", "Auto"}, {"join_req", requirement}};
        };
        // Each of these two has a single obstacle besides the usual ones: a version that is too
        // high, and coins that the club must have instead of the player.
        ValueMap tooNew = joining(TooNew, ValueList()), ofClub = joining(OfClub, fiveCoins);
        tooNew.set("min_version", "999.0");
        ofClub.set("object", "alliance");
        TypeSelect::registerTable(std::make_shared<TypeTable>(
            "events",
            ValueMap{{"1", ValueMap{{"id", int(Plain)}}},
                     {"2", joining(Auto, ValueList())},
                     {"3", joining(Demanding, fiveCoins)},
                     {"4", tooNew},
                     {"5", ofClub},
                     {"6", ValueMap{{"id", int(Scored)}, {"scoring_method", "MML"}, {"scoring", fiveCoins}}}}));
    }

    // Its times count from now.
    static ValueMap event(int id, int type, int start = -10, int end = 1000, int phase = EventPhase::Running) {
        const int now = ServerTime::Now();
        return {{"id", id},
                {"type", type},
                {"start_time", now + start},
                {"end_time", now + end},
                {"phase", phase},
                {"join_cutoff_time", now + end}};
    }
    static ValueMap join(int eventId, int score = 0) { return {{"event_id", eventId}, {"score", score}}; }
    static void setCoins(MarrowenObject &who, int amount) {
        who["currencies"]->getOrCreate({2})->set("amount", amount);
    }

    // Code 1 marks the answer as a success; without a queued answer the tests treat a command as
    // failed.
    void answerWith(ValueMap fields) {
        fields.set("code", 1);
        answer(json::encode(fields));
    }
    void startWith(const ValueList &events, const ValueList &joins = {}) {
        answerWith({{"events", events}, {"joins", joins}});
        EventSync::BootStrap([] {});
        // A failed ASSERT leaves only this helper, not the test that called it.
        ASSERT_EQ(sent(), "EventSync");
    }
    Ref<EventSync> newContext() {
        // The old context goes first, so that two components don't run side by side.
        if (_context)
            _context->destroy();
        _context = build("<object><EventSync/></object>");
        return _context->component<EventSync>();
    }
    // The commands of the next seconds.
    std::string sent(double seconds = 0.5) {
        play(seconds);
        const std::string all = commands();
        // Forgets what has been read, so that the next call reports only newer commands.
        posts.clear();
        return all;
    }

private:
    Ref<SceneObject> _context;
};

TEST_F(EventSyncTest, AsksAgainOnlyWhenThatIsDue) {
    const ValueList events{event(1, Plain, -10, 130)};
    startWith(events);
    // With the half second played by startWith() the data is about 28 seconds old and still good;
    // three seconds later it must be asked for again.
    clock.step(27);
    EXPECT_TRUE(newContext()->findCurrentEvent(Plain));
    EXPECT_EQ(sent(), "");

    // The next answer serves until the event ends.
    clock.step(3);
    answerWith({{"events", events}, {"joins", ValueList()}});
    EXPECT_TRUE(newContext()->findCurrentEvent(Plain));
    EXPECT_EQ(sent(), "EventSync");
    // About 126 seconds after the start the event still runs, so nothing is asked. Five seconds
    // on, its end at 130 has passed and a new request is due.
    clock.step(95);
    newContext();
    EXPECT_EQ(sent(), "");
    clock.step(5);
    newContext();
    EXPECT_EQ(sent(), "EventSync");
}

TEST_F(EventSyncTest, AnotherPlayerDoesNotInheritTheEntries) {
    const ValueList events{event(1, Plain)};
    // Of two entries for the same event the first counts, hence 500 and not 7; an entry for an
    // event that isn't known does no harm.
    startWith(events, {join(1, 500), join(1, 7), join(99)});
    EXPECT_EQ(newContext()->getJoinedEvents().at(0)->join()->score(), 500);

    // The entries belong to the player who was signed in, so the change alone must cause a new
    // request, however fresh the data is.
    Game::setMe(user("8"));
    answerWith({{"events", events}, {"joins", ValueList{join(1, 20)}}});
    const auto sync = newContext();
    EXPECT_EQ(sent(), "EventSync");
    EXPECT_EQ(sync->findCurrentEventWithId(1)->join()->score(), 20);
}

TEST_F(EventSyncTest, RunsByPhaseAndTimes) {
    const struct {
        int start, end, phase, dev;
        // The first case starts and ends at this very second and still runs, so both limits are
        // included. Phase 3 runs only for the dev value 2, even past the end; phases 0 and 4 don't
        // run in spite of fitting times.
        bool running;
    } cases[] = {{0, 0, 1, 0, true},   {-9, -1, 1, 0, false}, {1, 9, 1, 0, false}, {-9, 9, 0, 0, false},
                 {-9, 9, 3, 0, false}, {-9, -1, 3, 2, true},  {-9, 9, 4, 1, false}};
    for (const auto &each : cases) {
        row()->set("dev", each.dev);
        EXPECT_EQ(EventSync::Event::Make(nullptr, event(1, Plain, each.start, each.end, each.phase))->running(),
                  each.running)
            << "case " << &each - cases;
    }
}

TEST_F(EventSyncTest, KeepsWhatItKnowsInTheOrderOfComing) {
    startWith({event(9, Plain), event(8, Unknown)});
    const auto sync = newContext();
    // Event 9 comes again with an end in the past. The known one must be kept as it was, in its
    // first place, while 3 is added behind.
    answerWith({{"events", ValueList{event(3, Plain), event(9, Plain, -10, -5)}}, {"joins", ValueList()}});
    sync->updateEvents();
    sent();
    const auto running = sync->findCurrentEvents(Plain);
    ASSERT_EQ(running.size(), 2u);
    EXPECT_EQ(running[0]->id(), 9);
    EXPECT_EQ(sync->events().size(), 3u);
    // An event without a type is kept in the list but not offered as current.
    EXPECT_FALSE(sync->findCurrentEvent(Unknown));
}

TEST_F(EventSyncTest, RepeatsAFailedSyncEverMoreSeldomAndOnlyWhileItLives) {
    const auto sync = newContext();
    EXPECT_EQ(sent(), "EventSync");
    // Requests go out at about 5, 35, 95 and 155 seconds: the delay grows to a minute and stays
    // there. The margins of 2 and 2.1 seconds enclose each of these moments.
    for (const int delay : {5, 30, 60, 60}) {
        sync->runAutoJoin();
        EXPECT_EQ(sent(delay - 2), "");
        EXPECT_EQ(sent(2.1), "EventSync");
    }
    sync->object().destroy();
    // Longer than the longest delay, so a repetition left over from the destroyed component would
    // show.
    EXPECT_EQ(sent(70), "");
}

TEST_F(EventSyncTest, JoinsOnlyWhatItMay) {
    ValueMap closed = event(5, Auto);
    closed.set("join_cutoff_time", 0);
    // Every event has its own reason not to be joined: no automatic joining, too few coins, the
    // version, no club, a closed entry, a later start, no type, or an entry already there.
    startWith({event(1, Plain), event(2, Demanding), event(3, TooNew), event(4, OfClub), closed, event(6, Auto, 500),
               event(7, Unknown), event(8, Auto)},
              {join(8)});
    const auto sync = newContext();
    EXPECT_EQ(sent(), "");

    // A refused join is tried again by the next pass, and never twice at once.
    setCoins(*Game::Me(), 5);
    sync->runAutoJoin();
    sync->runAutoJoin();
    EXPECT_EQ(sent(), "EventJoin");
    int joined = 0;
    sync->findCurrentEventWithId(2)->onJoined.listen(nobody, [&] { ++joined; });
    answerWith({{"joined", "1"}, {"join", join(2)}});
    sync->runAutoJoin();
    EXPECT_EQ(sent(), "EventJoin");
    EXPECT_EQ(joined, 1);

    // A club's event asks for the club's coins.
    row()->set("alliance", 3);
    sync->runAutoJoin();
    // The player's own five coins don't count here, and the club has none yet.
    EXPECT_EQ(sent(), "");
    setCoins(*Game::Me()->alliance(), 5);
    answerWith({{"joined", "1"}, {"join", join(4)}});
    sync->runAutoJoin();
    // The component goes while the join is under way; the answer must still be kept for the next
    // context, which then knows the entries for 8, 2 and 4.
    sync->object().destroy();
    EXPECT_EQ(sent(), "EventJoin");
    EXPECT_EQ(newContext()->getJoinedEvents().size(), 3u);
}

TEST_F(EventSyncTest, AScheduledEventStartsAMinuteLate) {
    startWith({event(1, Plain, 10, 1000, EventPhase::Scheduled)});
    const auto scheduled = newContext()->events().at(0);
    scheduled->onStarting.listen(nobody, [&] { notes += "starting "; });
    scheduled->onStarted.listen(nobody, [&] { notes += "started"; });
    answerWith({{"event", event(1, Plain, 10)}});
    // The start is due after 10 seconds, and the question to the server a minute later, at about
    // 70; this span ends just before.
    EXPECT_EQ(sent(68), "");
    EXPECT_FALSE(scheduled->running());
    EXPECT_EQ(sent(20), "EventSingleUpdate");
    // The same event object changes its state, so whoever holds it needn't look it up again.
    EXPECT_TRUE(scheduled->running());
    EXPECT_EQ(notes, "starting started");

    EXPECT_TRUE(newContext()->findCurrentEvent(Plain));
}

TEST_F(EventSyncTest, AScheduledEventStartsAlthoughTheDevicesClockJumpedAYearAhead) {
    // Both are made before the clock jumps, so their times stay those of the server.
    const ValueMap announced = event(1, Plain, 10, 1000, EventPhase::Scheduled), begun = event(1, Plain, 10);
    startWith({announced});
    const auto scheduled = newContext()->events().at(0);
    // This answer still says scheduled but carries the server's time, which sets the clock right;
    // the event must then wait and ask once more instead of giving up.
    answerWith({{"event", announced}, {"time", ServerTime::Now()}});
    clock.setUtc(clock.utc() + 365 * 24 * 60 * 60);
    EXPECT_EQ(sent(30), "EventSingleUpdate");
    answerWith({{"event", begun}});
    EXPECT_EQ(sent(60), "EventSingleUpdate");
    EXPECT_TRUE(scheduled->running());
}

TEST_F(EventSyncTest, HasTheServerCountAgainWhileTheEventRuns) {
    setCoins(*Game::Me(), 2);
    startWith({event(1, Scored, -10, 100)}, {join(1, 2)});
    const auto entry = newContext()->events().at(0)->join();
    // Two coins match the known score of 2, so there is nothing to count.
    EXPECT_EQ(sent(), "");

    answerWith({{"join", join(1, 3)}});
    setCoins(*Game::Me(), 3);
    EXPECT_EQ(sent(35), "EventScoreUpdate");
    EXPECT_EQ(entry->score(), 3);

    // Passes the end at 100 seconds. The commands of this span aren't read here, so the empty
    // result below covers it as well as the new coin.
    play(70);
    setCoins(*Game::Me(), 4);
    EXPECT_EQ(sent(35), "");
}

} // namespace
