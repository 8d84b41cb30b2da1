/*
 * Prepared answers take the place of the server while TournamentSync reads its lists, shares
 * running syncs, keeps leaders and joins tournaments. The constructor runs the bootstrap once and
 * then empties posts, so each test counts just the requests it causes. Contexts built later start
 * from those lists. Time is moved by hand, since age decides whether something is asked for again.
 */
#include "progression/tournaments/TournamentSync.h"

#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

// Tournament 5 has two entries, of which the first counts; 6 is joined by club 3; 7 has no entry;
// and 99 is not in the list. The object data is JSON inside a string and has to be decoded a
// second time.
constexpr const char *lists = R"({"code": 1,
    "tournaments": [{"id": 5, "type": 1, "started_time": 0, "ended_time": 0},
                    {"id": 6, "type": 2, "started_time": 9, "ended_time": -1},
                    {"id": 7, "type": 1, "started_time": 9, "ended_time": 0}],
    "joins": [{"tournament_id": 5, "score": 12.5, "league": 2, "object_data": "{\"name\": \"Rosie\"}"},
              {"tournament_id": 5, "score": 1}, {"tournament_id": 6, "object_id": "3"}, {"tournament_id": 99}]})";

class TournamentSyncTest : public ServerTest {
protected:
    TournamentSyncTest() {
        apply(R"({"ins": [{"0": "ObjDef", "object": "alliance", "rowSets": {"alliances": []}},
            {"0": "TypeSet", "table": "tournaments", "data": {"1": {"id": 1, "object": "user"}, "2": {"id": 2, "object": "alliance"}}},
            {"0": "TypeSet", "table": "tournament_leagues", "data": {
                "1": {"id": 1, "tournament_id": 2, "league_id": 2}, "2": {"id": 2, "tournament_id": 1, "league_id": 2}}}]})");
        answer(lists);
        TournamentSync::BootStrap([] {});
        play(1);
        posts.clear();
    }

    Ref<TournamentSync> newContext() {
        return build("<object><TournamentSync/></object>")->component<TournamentSync>();
    }
};

TEST_F(TournamentSyncTest, MirrorsTheListsOfTheStart) {
    row()->set("alliance", 3);
    const auto sync = newContext();
    play(1);
    // The lists of the bootstrap are still fresh, so a new context sends no request.
    EXPECT_EQ(commands(), "");
    EXPECT_EQ(sync->findCurrentTournamentsByType(1).size(), 2u);
    // Tournament 6 carries an ended_time of -1 and is not current, while the 0 of the others
    // leaves them in.
    EXPECT_FALSE(sync->findCurrentTournamentByType(2));
    const auto first = sync->findCurrentTournamentByType(1);
    EXPECT_FALSE(first->isRunning());
    EXPECT_EQ(first->join()->score(), 12.5f);
    // Both types have a league 2. The entry belongs to type 1, so it must find row 2 and not row
    // 1.
    EXPECT_EQ(first->join()->leagueType()->id(), 2);
    EXPECT_EQ(first->join()->objectData()["name"].text(), "Rosie");

    // The entry of a club goes for good when the player leaves it.
    EXPECT_EQ(sync->getJoinedTournaments().size(), 1u);
    row()->set("alliance", 4);
    EXPECT_TRUE(sync->getJoinedTournaments().empty());
    row()->set("alliance", 3);
    EXPECT_TRUE(sync->getJoinedTournaments().empty());
}

TEST_F(TournamentSyncTest, ThoseWhoAskDuringASyncShareTheNext) {
    // After 30 seconds the lists are old enough for a new context to sync by itself. That first
    // sync fails, and both askers are served by the one after it: two requests, not three.
    clock.step(30);
    answer(R"({"code": 0})");
    answer(lists);
    const auto sync = newContext();
    for (const char *asker : {"a", "b"})
        sync->syncTournaments([=, this] { notes += sync->findCurrentTournamentWithId(7) ? asker : "?"; });
    play(2);
    EXPECT_EQ(commands(), "Tournament1Sync Tournament1Sync");
    EXPECT_EQ(notes, "ab");
}

TEST_F(TournamentSyncTest, KeepsItsLeadersForTwoMinutes) {
    const auto tournament = newContext()->findCurrentTournamentWithId(7);
    answer(R"({"code": 1, "leaders": [1, 2]})");
    answer(R"({"code": 0})");
    // The calls come at about 0, 100, 130 and 130 seconds. The second is answered from what was
    // kept; the third asks again and fails; the fourth repeats that failure without a request. The
    // two leaders from the first answer stay.
    for (const int wait : {0, 100, 30, 0}) {
        clock.step(wait);
        tournament->tournamentInfo(note("info"), false, true);
        play(1);
    }
    EXPECT_EQ(notes, "info=1 info=1 info=0 info=0 ");
    EXPECT_EQ(posts.size(), 2u);
    EXPECT_EQ(tournament->leaders().list().size(), 2u);
}

TEST_F(TournamentSyncTest, AJoinOutlivesItsContext) {
    const auto tournament = newContext()->findCurrentTournamentWithId(7);
    answer(R"({"code": 1, "joined": "0"})");
    // The field joined decides, not the code: the first attempt has code 1 but joined "0" and
    // never calls back, while the second reports its -4 and its entry is stored. A context built
    // later still finds room 8.
    answer(R"({"code": -4, "joined": "1", "join": {"tournament_id": 7, "room": 8}})");
    for (const char *attempt : {"first", "second"}) {
        tournament->joinTournament(note(attempt));
        play(1);
    }
    EXPECT_EQ(notes, "second=-4 ");
    EXPECT_EQ(newContext()->findCurrentTournamentWithId(7)->join()->room(), 8);
}

} // namespace
