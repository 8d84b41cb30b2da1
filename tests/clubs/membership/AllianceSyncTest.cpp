/*
 * Tests what the game asks the server on behalf of a club, and which actions a member's rank
 * allows. The fixture feeds in a small table of ranks and makes the player a member; setMembers()
 * then builds the club for each case, and play() lets the requests run. The tests compare the
 * commands sent, in their order, so a step that is skipped, doubled or out of turn shows.
 */
#include "clubs/membership/AllianceSync.h"

#include "clubs/membership/Alliance.h"
#include "clubs/membership/ClubRank.h"
#include "core/time/ServerTime.h"
#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

// The player is the 7, in the club 3.
class AllianceSyncTest : public ServerTest {
protected:
    AllianceSyncTest() {
        // The ranks have different limits on purpose: -1 in idle_demote or max_count means no
        // limit, rank 3 has one seat, and rank 1 lacks the rights.
        apply(R"({"ins": [
            {"0": "ObjDef", "object": "alliance", "rowSets": {"alliances": [], "personal": [], "members": ["userid"]}},
            {"0": "TypeSet", "table": "alliance_ranks", "data": {
                "1": {"id": 1, "idle_kick": 100, "idle_demote": -1, "auto_promote": 50, "min_count": 9, "max_count": -1},
                "2": {"id": 2, "idle_kick": 0, "idle_demote": 0, "max_count": -1, "can_demote_at": 2, "can_promote_to": 2,
                      "edit_news": 2},
                "3": {"id": 3, "idle_demote": -1, "auto_promote": 1, "min_count": 1, "max_count": 1, "can_demote_at": 3,
                      "can_promote_to": 3, "edit_news": 1}}}]})");
        sync = build("<object><AllianceSync/></object>")->component<AllianceSync>();
        play(1);
        row()->set("alliance", 3);
    }

    struct Member {
        int rank;
        int idle = 0;
        int timeInRank = 0;
    };
    // They get the ids 7, 8…
    void setMembers(const std::vector<Member> &members) {
        // reset() first, so that a case doesn't inherit members from the one before.
        const auto rows = sync->myAlliance()->getRowSet("members");
        rows->reset();
        for (int id = 7; const Member &member : members) {
            // Both times are given as seconds ago, so an idle of 100 is exactly 100 seconds at the
            // moment of writing.
            rows->create({{"userid", id},
                          {"rank", member.rank},
                          {"last_active", ServerTime::Now() - member.idle},
                          {"rank_time", ServerTime::Now() - member.timeInRank}},
                         {id});
            ++id;
        }
    }

    Ref<AllianceSync> sync;
};

TEST_F(AllianceSyncTest, AsksOnlyForWhatIsDue) {
    // A limit has to be passed, not reached: 100 idle and 50 in rank ask for nothing, 101 and 51
    // do. Rank 9 has no row and is passed over. A club without a rank 3 has that seat filled,
    // while the minimum of 9 for rank 1 is not pursued.
    const std::pair<std::vector<Member>, const char *> cases[]{
        {{{3, 999, 999}, {1, 100, 50}, {2}, {9, 999, 999}}, ""},
        {{{3}, {2, 1}}, "AllianceIdleDemote"},
        {{{2}}, "AllianceFillMinRanks"},
        {{{3}, {1, 0, 51}}, "AllianceTimedAutoPromote"},
        {{{1, 101, 51}, {2, 999}, {1, 101}},
         "AllianceKickAuto AllianceIdleDemote AllianceFillMinRanks AllianceTimedAutoPromote"}};
    for (const auto &[members, expected] : cases) {
        posts.clear();
        setMembers(members);
        answers = {{200, R"({"code": 0})"}}; // a refusal ends nothing
        int done = 0;
        // The callback comes once per round, even when there was nothing to ask.
        sync->maintain([&] { ++done; });
        play(3);
        EXPECT_EQ(commands(), expected);
        EXPECT_EQ(done, 1);
    }
    // From the last case: the two of rank 1 with 101 idle seconds. Member 8, of rank 2, was idle
    // for 999, but an idle_kick of 0 kicks nobody.
    EXPECT_EQ(posts[0].field("userIds"), R"(["7","9"])");
}

TEST_F(AllianceSyncTest, EachStepSeesWhatTheLastAnswerChanged) {
    setMembers({{3}, {1, 101, 101}});
    // Member 8 is due for both a kick and a promotion. As the answer to the kick deletes the row,
    // the promotion must not be asked for any more.
    answer(R"({"code": 1, "ins": [
        {"0": "delete", "meta": {"object": "alliance", "object_id": "3", "row_set": "members", "key": "8"}}]})");
    sync->maintain();
    play(3);
    EXPECT_EQ(commands(), "AllianceKickAuto");
}

TEST_F(AllianceSyncTest, OneRefreshServesAllWhoWaitAndIsReusedForAMinute) {
    sync->getSyncRequest(note("a"));
    sync->getSyncRequest(note("b"));
    // After 50 seconds the first answer still serves; 12 more make it 62, past the minute, so "d"
    // needs a second request.
    play(50);
    sync->getSyncRequest(note("c"));
    EXPECT_EQ(takeNotes(), "a=1 b=1 c=1 ");
    play(12);
    sync->getSyncRequest(note("d"));
    play(1);
    EXPECT_EQ(takeNotes(), "d=1 ");
    EXPECT_EQ(commands(), "AllianceSync AllianceSync");
}

TEST_F(AllianceSyncTest, RanksOfferWhatTheirRowsAllow) {
    // For each member: Kick, Demote, Promote, and whether that Loses the own rank.
    const std::pair<int, const char *> cases[]{{3, "|KP|KDPL|KD|"}, {2, "|KP|KD||"}, {1, "||||"}, {9, "||||"}};
    for (const auto &[own, expected] : cases) {
        setMembers({{own}, {1}, {2}, {3}});
        const auto club = sync->myAlliance();
        const ClubRank rank(club->rank());
        std::string offers;
        for (const auto &member : club->members()) {
            offers += rank.mayKick(*member) ? "K" : "";
            offers += rank.mayDemote(*member) ? "D" : "";
            offers += rank.mayPromote(*member) ? rank.isLostByPromoting(*member, *club) ? "PL|" : "P|" : "|";
        }
        EXPECT_EQ(offers, expected);
        // edit_news is 1 for rank 3 and 2 for rank 2, and only the 1 grants it.
        EXPECT_EQ(rank.grants("edit_news"), own == 3);
    }
}

} // namespace
