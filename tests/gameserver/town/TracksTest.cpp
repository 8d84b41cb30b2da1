/*
 * Plays a timed collecting event and checks what its reward tracks pay. Small tables set up a
 * one-day event that returns every second day. Wins and losses add progress, a claim pays the
 * reached targets up to the one it names, and what is still unclaimed when the event closes
 * arrives attached to a message. The tests move the clock by whole days, so the order of skips,
 * wins and claims decides which occurrence is credited.
 */
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

namespace {

// An event on every other day, in which a win finds five horseshoes and a loss one.
class TracksTest : public TownFixture {
protected:
    // Track 1 pays 1 coin at 5, 10 at 8, and 100 at 10, 15 and 20, as its last row repeats in
    // steps of 5. Track 2 is inactive, track 3 requires 99 wins, and track 4 has no target rows of
    // its own but names track 1 in target_overrides.
    void startHunt(const std::string &object = "user", const std::string &progress = "needs 1 horseshoes") {
        table("events", "id|object|reward_milestones\n20|" + object + "|1");
        table("calendar", "id|type|from|every|lasts\n1|20|2027-01-15|2 days|1 day");
        table("reward_milestones", "id|active|progress_ml|req_ml|target_overrides|win_items|loss_items\n1|1|" +
                                       progress +
                                       "|||5|1\n2|0|needs 1 wins||[1]\n3|1|needs 1 wins|needs 99 wins|[1]\n"
                                       "4|1|needs 1 horseshoes||[1]");
        table("reward_milestone_targets", "id|reward_milestone|target|loop_target|target_max|payout\n"
                                          "1|1|5|||gives 1 coin\n2|1|8|||gives 10 coins\n3|1|10|5|20|gives 100 coins");
        start();
    }
    // An empty answer means that the claim was accepted.
    std::string claim(int target, const std::string &tracks = "1") {
        return refusal("RewardMilestoneClaim",
                       {{"rewardMilestoneType", tracks}, {"claimTarget", std::to_string(target)}});
    }
    std::int64_t won() const { return client->coins() - 200; }
    std::int64_t found() const { return client->number("currencies", "500", "amount"); }
};

} // namespace

TEST_F(TracksTest, PaysEachReachedTargetOnce) {
    startHunt();
    win(*client);
    client->ask("GameBefore");
    client->report("GameAfterLoss");
    EXPECT_EQ(found(), 6);
    EXPECT_EQ(claim(8), "not reached");
    EXPECT_EQ(claim(4), "nothing is waiting");
    for (const char *track : {"2", "3", "9", ""})
        EXPECT_EQ(claim(5, track), "no such track is open");

    for (int game = 0; game < 5; ++game)
        win(*client);
    // Pays 5, 8, 10 and 15 together: 1 + 10 + 100 + 100 = 211. Naming the closed track 2 beside
    // track 1 does not refuse the claim.
    const auto paid = client->ask("RewardMilestoneClaim", {{"rewardMilestoneType", "1, 2"}, {"claimTarget", "15"}});
    EXPECT_EQ(engine::json::decode(paid["paidout"].text())[0]["target"].integer(), 211);
    EXPECT_EQ(client->number("reward_milestones", "1", "last_claim"), 15);
    EXPECT_EQ(claim(8), "nothing is waiting");
    EXPECT_EQ(claim(30), ""); // the repetitions end at 20
    EXPECT_EQ(won(), 311);
    EXPECT_EQ(claim(5, "4"), ""); // which borrows the ladder
    EXPECT_EQ(won(), 312);
}

TEST_F(TracksTest, SendsWhatWasLeftAndBeginsAnew) {
    startHunt();
    win(*client);
    win(*client);
    claim(5);
    skip(day);
    EXPECT_EQ(claim(10), "nothing is waiting");
    win(*client);
    EXPECT_EQ(found(), 10);
    // Ten were found but only target 5 was claimed, so the message brings 10 + 100, which makes
    // 111 with the coin from before.
    client->ask("MessageOpenAttachment", {{"messageId", "1"}});
    EXPECT_EQ(won(), 111);

    skip(day);
    EXPECT_EQ(claim(5), "not reached");
    win(*client);
    EXPECT_EQ(claim(5), "");
    EXPECT_EQ(found(), 5);
    EXPECT_EQ(client->rows("messages").size(), 1u);
}

TEST_F(TracksTest, GoesOnWhereItWasWhenAWrongClockIsPutRight) {
    startHunt();
    win(*client);
    claim(5);
    // 364 is even, so this lands on another open day with a count of its own: two wins make 10 and
    // pay 1 + 10 + 100.
    skip(364 * day);
    win(*client);
    win(*client);
    claim(10);
    EXPECT_EQ(won(), 112);

    // The first occurrence still has its 5 found and its claim. One more win makes 10, and the
    // message after its end adds 110 to 112.
    skip(-364 * day);
    EXPECT_EQ(claim(5), "nothing is waiting");
    EXPECT_EQ(found(), 5);
    win(*client);
    skip(day);
    client->ask("EventSync");
    client->ask("MessageOpenAttachment", {{"messageId", std::to_string(client->rows("messages").size())}});
    EXPECT_EQ(won(), 222);

    skip(363 * day);
    EXPECT_EQ(claim(10), "nothing is waiting");
    win(*client);
    EXPECT_EQ(claim(15), "");
}

TEST_F(TracksTest, CountsForAClub) {
    startHunt("alliance", R"([{"type":"cell","object":"alliance","rowSet":"reward_milestones","rowKey":"1",)"
                          R"("column":"c","operator":">=","target":1}])");
    win(*client);
    EXPECT_EQ(claim(5), "not reached");
    // The win before joining is not credited to the club. With it the count would be 15 and the
    // message would bring another 100.
    server->withOwnPlayer([](gameserver::Rows &rows, std::int64_t player) {
        rows.at({"user", player, "users", ""}).set("alliance", 7);
    });
    win(*client);
    win(*client);
    EXPECT_EQ(claim(5), "");
    skip(2 * day);
    EXPECT_EQ(claim(5), "not reached");
    client->ask("MessageOpenAttachment", {{"messageId", "1"}});
    EXPECT_EQ(won(), 111);
}

TEST_F(TracksTest, WhoLeavesAClubKeepsWhatWasReachedThere) {
    startHunt("alliance", R"([{"type":"cell","object":"alliance","rowSet":"reward_milestones","rowKey":"1",)"
                          R"("column":"c","operator":">=","target":1}])");
    const auto moveTo = [&](int club) {
        server->withOwnPlayer([club](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "users", ""}).set("alliance", club);
        });
    };
    moveTo(7);
    win(*client);
    win(*client);
    EXPECT_EQ(claim(5), "");
    moveTo(8);
    win(*client);
    // Club 8 has its own 5 by now, but this player was already paid that target while in club 7.
    EXPECT_EQ(claim(5), "nothing is waiting");
    moveTo(0);
    skip(2 * day);
    client->ask("GetMe");
    client->ask("MessageOpenAttachment", {{"messageId", "1"}});
    EXPECT_EQ(won(), 111);
}
