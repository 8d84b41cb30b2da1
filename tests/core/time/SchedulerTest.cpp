/*
 * Feeds Scheduler a schedule from a scripted server answer and checks when its items begin and
 * end. The fixture sets the server's clock to 1000 and notes each beginning and end with its time,
 * so the text shows both moment and order while play() moves the clock. A load() asks for the
 * schedule, gives the answer time to arrive and counts the callback.
 */
#include "core/time/Scheduler.h"
#include "core/time/ServerTime.h"
#include "engine/value/Json.h"
#include "tests/support/EngineTest.h"
#include "tests/support/ScriptedServer.h"

using namespace engine;

class SchedulerTest : public EngineTest {
protected:
    SchedulerTest() {
        ServerTime::set(1000);
        Scheduler::OnBecameActive().listen(nobody, [this](const Scheduler::Item &item) { note("begins", *item); });
        Scheduler::OnInitialized().listen(nobody, [this] { ++starts; });
        Scheduler::OnBecameEnded().listen(nobody, [this](const Scheduler::Item &item) { note("ends", *item); });
    }

    void note(const std::string &what, const Scheduler::ScheduledItem &item) {
        events += std::to_string(item.id()) + " " + what + " at " + std::to_string(ServerTime::Now()) + "; ";
    }
    void load(const std::string &items) {
        server.answers["SchedulerSync"] = R"({"code": 1, "schedule": [)" + items + "]}";
        Scheduler::UpdateSchedule(60, 60, [this] { ++calls; });
        play(0.2);
    }

    ScriptedServer server;
    std::string events;
    int calls = 0;
    int starts = 0;
};

TEST_F(SchedulerTest, ItemsBeginAndEndByTheGamesClock) {
    // Item 1 is over before 1000 and item 2 has already begun, so of these two just the end of 2
    // is told. Item 4 begins and ends in the same second, in that order. Numbers may come as text,
    // and the entry without an id is dropped, which leaves four items.
    load(
        R"({"id": 1, "start_time": 900, "end_time": 950, "data": "{\"herd\": 7}"}, {"id": 2, "start_time": 900, "end_time": 1010},
            {"id": "3", "start_time": "1005", "end_time": "1020", "parent": 2},
            {"id": 4, "start_time": 1007, "end_time": 1007, "parent": 9}, {"start_time": 1001})");
    EXPECT_EQ(events, "");
    play(30);
    EXPECT_EQ(events, "3 begins at 1005; 4 begins at 1007; 4 ends at 1007; 2 ends at 1010; 3 ends at 1020; ");
    const auto items = Scheduler::ScheduledItems();
    ASSERT_EQ(items.size(), 4u);
    EXPECT_EQ(items[2]->parent(), items[1]);
    EXPECT_FALSE(items[3]->parent());
    EXPECT_EQ(json::encode(items[0]->rawData()) + json::encode(items[1]->rawData()), R"({"herd":7}{})");

    load(R"({"id": 2, "start_time": 1100, "end_time": 1200}, {"id": 5, "start_time": 2000, "end_time": 2001})");
    EXPECT_EQ(items[1]->endTime(), 1010); // the first version stays
    EXPECT_EQ(items[1]->children().size(), 1u);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(starts, 1);
}

TEST_F(SchedulerTest, AClockThatIsSetMovesTheBeginning) {
    load(R"({"id": 1, "start_time": 1010, "end_time": 1020})");
    // From 990 the clock gets to about 1005 in 15 seconds, short of 1010; another 20 seconds take
    // it past both moments.
    ServerTime::set(990);
    play(15);
    EXPECT_EQ(events, "");
    play(20);
    EXPECT_EQ(events, "1 begins at 1010; 1 ends at 1020; ");
}

TEST_F(SchedulerTest, IsFetchedOnceAndMayBeMissing) {
    for (int i = 0; i < 2; ++i)
        Scheduler::Bootstrap([this] { ++calls; });
    // No answer is scripted here, yet both callbacks come, after a single request.
    play(1);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(server.parameter("SchedulerSync", "hindsight"), "259200");
    EXPECT_EQ(server.count("SchedulerSync"), 1);
    EXPECT_FALSE(Scheduler::Initialized());
}
