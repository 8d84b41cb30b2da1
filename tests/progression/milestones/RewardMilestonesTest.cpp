/*
 * Checks how a reward track reckons its targets, what can be claimed on it and whom it tells. A
 * test writes a ladder with targets() and then moves the player with stand(), and tracks that
 * already exist follow the new standing. Events and answers are appended to notes, so one string
 * comparison covers their number and their order. The last tests ask RewardMilestonesSync about
 * the same tracks.
 */
#include "events/schedule/EventSync.h"
#include "progression/milestones/RewardMilestonesSync.h"
#include "tests/progression/milestones/TrackTest.h"

using namespace engine;
using BasedOn = RewardMilestones::BasedOn;

class RewardMilestonesTest : public TrackTest {
protected:
    // The ids are joined without a separator, so "111" is milestone 1 three times over. This stays
    // readable only with ids of one digit.
    static std::string ids(const RewardMilestones::Milestones &milestones) {
        std::string all;
        for (const Milestone *milestone : milestones)
            all += std::to_string(milestone->type()->id());
        return all;
    }
    int claim(int track = 1) { return RewardMilestones::RewardMilestonesClaim(track, 10, note("claim"), true); }
};

TEST_F(RewardMilestonesTest, TellsOnceWhatBecameClaimable) {
    // Ids follow the order of writing, not the height: id 1 stands at 20, id 2 at 5 and id 3 at
    // 10. So the last milestone is id 1.
    targets({{20}, {5}, {10}});
    stand(10, 14);
    RewardMilestones track(1);
    track.onClaimBecomeAvailable.listen(nobody, [&](auto rows) { notes += std::to_string(rows.at(0)->id()); });
    track.onProgressUpdated.listen(nobody, [&] { notes += "p"; });
    track.onLastClaimUpdated.listen(nobody, [&] { notes += "c"; });
    EXPECT_EQ(track.getNextTarget(BasedOn::LastClaimed), 20);
    EXPECT_EQ(track.milestoneState(*track.getMilestone(3)), RewardMilestoneState::Claimed);
    EXPECT_EQ(track.milestoneState(*track.getLastMilestone()), RewardMilestoneState::Locked);
    // Two of three milestones are reached, and 14 is 0.4 of the way from 10 to 20: (2 + 0.4) / 3 =
    // 0.8.
    EXPECT_FLOAT_EQ(track.fill(RewardMilestones::ProgressMode::PercentMilestoneRelative), 0.8f);
    stand(10, 20);
    EXPECT_EQ(ids(track.claimableMilestones()), "1");
    stand(20, 21);
    track.dispose();
    stand(0, 0);
    // Progress 20 gives "1" and then "p", claiming 20 gives "c", and progress 21 gives "p" without
    // a second "1". After dispose() the last change is not heard.
    EXPECT_EQ(notes, "1pcp");
}

TEST_F(RewardMilestonesTest, RepeatsATargetUpToItsMaximum) {
    targets({{10, 5, 25}, {15}});
    const RewardMilestones track(1);
    const Milestone &repeating = *track.getMilestone(1);
    // The row stands for 10, 15, 20 and 25. A last claim of 12, between two targets, leads to 15.
    // After 25 the next target is reckoned as 30, but that is above the maximum and can't be
    // claimed even with a progress of 99.
    for (const auto &[lastClaim, next] : {std::pair{0, 10}, {10, 15}, {12, 15}, {25, 30}}) {
        stand(lastClaim, 99);
        EXPECT_EQ(repeating.getNextTarget(BasedOn::LastClaimed), next);
        EXPECT_EQ(repeating.isClaimable(), next <= 25);
    }
    EXPECT_EQ(track.getPreviousTarget(9), std::nullopt);
    EXPECT_EQ(track.getPreviousTarget(24), 20);
    EXPECT_EQ(track.getNextMilestone(12), &repeating); // of two alike, the earlier
    EXPECT_EQ(track.getPreviousMilestone(15), &repeating);
    // Of the targets 10, 15, 20 and 25 three come back, so one end of the range is left out. 15
    // counts once, for the repeating row, though milestone 2 has it too.
    EXPECT_EQ(ids(track.getMilestonesInRange(10, 25)), "111");
    EXPECT_EQ(ids(track.getMilestonesStartingFrom(0, 2)), "11");
}

TEST_F(RewardMilestonesTest, BorrowsTargetsAndDoesWithout) {
    targets({{4}, {5}, {6}});
    const RewardMilestones borrowing(3), bare(2), missing(9);
    // From 5 upwards with an open end, which leaves out the 4. The borrowed rows carry the id of
    // the borrowing track, 3, and its tint.
    const auto shown = borrowing.dataSourceClamped(5, -1);
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown[0].getInt("reward_milestone_id"), 3);
    EXPECT_EQ(shown[1].getString("tint"), "red");
    EXPECT_EQ(borrowing.sprite(), "icons/star");
    // Track 2 is in the table but has no targets, and track 9 isn't there at all; both have to
    // behave like an empty ladder.
    for (const RewardMilestones *track : {&bare, &missing}) {
        EXPECT_FALSE(track->isAvailable() || track->getLastMilestone() || track->getPreviousMilestone(7));
        EXPECT_TRUE(RewardMilestonesSync::RewardList(track->id(), 3).empty());
    }
}

TEST_F(RewardMilestonesTest, SendsAClaimOnlyWhenSomethingIsToBeHad) {
    targets({{5}, {8}});
    stand(8, 0);
    // Each refusal has its own code: no track given, a target below the last claim, an inactive
    // track, nothing left above 8, and track 3, whose condition asks for a coin the player lacks.
    EXPECT_EQ(RewardMilestones::RewardMilestonesClaim(std::vector<int>(), 1, nullptr, true), -1);
    EXPECT_EQ(RewardMilestones(1).claim(5, nullptr, true), -2);
    EXPECT_EQ(claim(2), -3);
    EXPECT_EQ(claim(), -4);
    EXPECT_EQ(claim(3), -6);
    targets({{5}, {8}, {10, 5}});
    stand(8, 9);
    // The next target is 10 and the progress 9, one short. With 10 the claim goes out.
    EXPECT_EQ(claim(), -5);
    stand(8, 10);
    EXPECT_EQ(RewardMilestones::RewardMilestonesClaim({1, 12}, 10, note("claim"), true), 1);
    play(1);
    ASSERT_EQ(commands(), "RewardMilestoneClaim");
    EXPECT_EQ(posts[0].field("rewardMilestoneType"), "1, 12");
    EXPECT_EQ(notes, "claim=1 ");
}

TEST_F(RewardMilestonesTest, ReckonsLoopingRowsByTheTracksModulus) {
    targets({{5}, {10, 10}});
    stand(20, 25);
    const auto info = RewardMilestonesSync::Info(1);
    // Counted from the claimed 20, the player has 5 of the 10 up to the next target, 30; counted
    // from zero it is 25 of 30.
    EXPECT_EQ(info.progressHumanText + " " + info.totalProgressHumanText, "5/10 25/30");
    EXPECT_EQ(info.progressHumanPercent, 0.5f);
    for (const auto &reward : RewardMilestonesSync::RewardList(1, 1))
        notes += std::to_string(reward.target) + (reward.claimed ? "+" : " ");
    EXPECT_EQ(notes, "5+10+20+30 40 ");
    targets({{5}});
    EXPECT_EQ(RewardMilestonesSync::RewardList(1, 1).size(), 1u);
    EXPECT_EQ(RewardMilestonesSync::Info(1).progressHumanPercent, 0);
}

TEST_F(RewardMilestonesTest, WatchesTheTracksOfRunningEvents) {
    targets({{5}, {10}});
    table("events", R"({"20": {"id": 20, "reward_milestones": 1}})");
    const auto context = build("<object><EventSync/><RewardMilestonesSync/></object>");
    context->component<EventSync>()->add({{"id", 1}, {"type", 20}, {"phase", 1}, {"end_time", 2'000'000'000}});
    const auto sync = context->component<RewardMilestonesSync>();
    sync->getRewardMilestoneDispatcher(1, [&](const auto &dispatcher) {
        dispatcher->onClaimedUpdated.listen(nobody, [&](bool isReady) { notes += isReady ? "+" : "-"; });
    });
    sync->getRewardMilestoneDispatcher(2, [&](const auto &dispatcher) { notes += dispatcher ? "?" : "none"; });
    play(0.1);
    // Only the step from 4 to 5 makes something claimable, so there is one "+" and none for 6.
    for (const int progress : {4, 5, 6})
        stand(0, progress);
    RewardMilestones::OwnRow(1)->set("last_claim", 5);
    // The sync still answers from its last look. forceUpdateClaimed() makes it look again, and
    // since 6 doesn't reach the next target, 10, "-" follows.
    EXPECT_TRUE(sync->getRewardMilestoneClaimable(1));
    sync->forceUpdateClaimed();
    EXPECT_EQ(notes, "none+-");
}
