// Players who bring others, and gifts of the social network: each prize is paid once.
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/TablesFixture.h"

using ReferralsTest = TablesFixture;
using NetworkGiftsTest = TablesFixture;

// The newcomer reports a goal as reached and the referrer claims its prize, so each step is
// checked from both sides, before and after the win.
TEST_F(ReferralsTest, PaysWhoBroughtAPlayerOnceForEachGoal) {
    table("referral_rewards", "id|req|payout\n1|needs 1 win|gives 50 coins");
    start();
    Client newcomer(*server, "other");
    newcomer.start();
    newcomer.ask("ReferralAttribution", {{"userid", client->id()}});
    // The row about the newcomer is read only after the referrer has asked for ReferralsNames,
    // here as in the tests below.
    client->ask("ReferralsNames");
    const std::int64_t arrival = client->number("referred_users", newcomer.id(), "time");
    EXPECT_GT(arrival, 0);

    const Client::Fields goal{{"referredUserId", newcomer.id()}, {"referralRewardType", "1"}};
    EXPECT_EQ(newcomer.ask("ReferralRewardReached", goal)["refused"].text(), "not reached");
    EXPECT_EQ(refusal("ReferralRewardClaim", goal), "nothing is waiting");
    // Moves the clock so that a report or claim that rewrote the row's time would no longer match
    // the arrival noted above.
    clock.step(100);
    win(newcomer);
    // Two equal rounds: the first claim passes, as an empty refusal means success. In the second
    // the report is still answered with 1 but puts nothing up for a claim again, so the coins end
    // at 200 + 50 and not at 300.
    for (const char *expected : {"", "nothing is waiting"}) {
        EXPECT_EQ(newcomer.ask("ReferralRewardReached", goal)["code"].integer(), 1);
        EXPECT_EQ(refusal("ReferralRewardClaim", goal), expected);
    }
    EXPECT_EQ(client->coins(), 250);
    EXPECT_EQ(client->rows("referred_users").at(newcomer.id())["collected"].text(), "[1]");
    EXPECT_EQ(client->number("referred_users", newcomer.id(), "time"), arrival);
}

TEST_F(ReferralsTest, OnlyAFirstStartByTheLinkOfAnotherRealPlayerCounts) {
    start();
    // Each text is both the device's name and the id it sends, except that "self" is replaced by
    // the newcomer's own id. 99999999999 doesn't fit into 32 bits, and "x" is no number at all.
    for (const std::string link : {"self", "3", "4242", "99999999999", "-1", "x"}) {
        SCOPED_TRACE(link);
        Client newcomer(*server, link);
        newcomer.start();
        newcomer.ask("ReferralAttribution", {{"userid", link == "self" ? newcomer.id() : link}});
        // The mark is set even though the id was turned down. It uses up the single chance, so the
        // valid id sent next comes too late and referred_by stays 0.
        EXPECT_EQ(newcomer.number("personal", "", "attribution"), 1);
        newcomer.ask("ReferralAttribution", {{"userid", client->id()}});
        EXPECT_EQ(newcomer.number("personal", "", "referred_by"), 0);
    }
    client->ask("ReferralsNames");
    EXPECT_TRUE(client->rows("referred_users").empty());
}

TEST_F(ReferralsTest, ManyStrangersWhoComeByALinkKeepNobodyOut) {
    // With no requirement in the table, the reward can be reached without a win, which the end of
    // the test relies on.
    table("referral_rewards", "id|req|payout\n1||gives 50 coins");
    start();
    const auto bring = [&](const char *rewards) {
        server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t player) {
            // Fills the referrer's rows to the limit. Times rise with the ids, so 5001 is the
            // oldest, but its reward 1 is uncollected; with "[]" for the others, 5002 is the
            // oldest that has nothing waiting.
            for (std::int64_t stranger = 5001; stranger <= 5000 + gameserver::limits::rowsOfOthers; ++stranger)
                rows.at({"user", player, "referred_users", std::to_string(stranger)})
                    .set("time", stranger)
                    .set("rewards", stranger == 5001 ? "[1]" : rewards)
                    .set("collected", "[]");
        });
    };
    const auto counts = [&](const char *device) {
        Client newcomer(*server, device);
        newcomer.start();
        newcomer.ask("ReferralAttribution", {{"userid", client->id()}});
        EXPECT_EQ(newcomer.number("personal", "", "attribution"), 1) << "or it comes again at every start";
        client->ask("ReferralsNames");
        return client->rows("referred_users").contains(newcomer.id());
    };
    bring("[]");
    EXPECT_TRUE(counts("Ann"));
    // Ann's row came in and 5002 went out, so the number stays at the limit while the older 5001
    // keeps its waiting reward.
    EXPECT_EQ(std::ssize(client->rows("referred_users")), gameserver::limits::rowsOfOthers);
    EXPECT_TRUE(client->rows("referred_users").contains("5001"));
    EXPECT_FALSE(client->rows("referred_users").contains("5002"));
    // Now all the strangers have a reward waiting, 5002 again among them, so the row to give up is
    // that of a newcomer without one.
    bring("[1]");
    EXPECT_TRUE(counts("Bob")) << "in Ann's place";
    EXPECT_TRUE(counts("Cid"));

    // The same device name leads back to the same player. Ann's row had to make way for Bob, yet
    // the goal she reaches now can still be claimed by her referrer.
    Client ann(*server, "Ann");
    ann.start();
    ann.ask("ReferralRewardReached", {{"referralRewardType", "1"}});
    EXPECT_EQ(refusal("ReferralRewardClaim", {{"referredUserId", ann.id()}, {"referralRewardType", "1"}}), "");
}

TEST_F(NetworkGiftsTest, EachRequestPaysOnceAndOnlySoManyADay) {
    table("facebook_gifts", "id|payout\n4|gives 10 coins");
    start();
    const auto accept = [&](int request) {
        return client->ask("FacebookGiftAccept", {{"requestId", "r_" + std::to_string(request)}});
    };
    // Ten gifts use up the day, and the eleventh gets -5. A day later request 1 is still known as
    // paid and gets -6, while 11 pays, which makes eleven gifts of 10 coins.
    for (int request = 1; request <= 10; ++request)
        EXPECT_EQ(accept(request)["reward_id"].integer(), 4);
    EXPECT_EQ(accept(11)["code"].integer(), -5);
    clock.step(86400);
    EXPECT_EQ(accept(1)["code"].integer(), -6);
    EXPECT_EQ(accept(11)["code"].integer(), 1);
    EXPECT_EQ(client->coins(), 200 + 110);
}

TEST_F(NetworkGiftsTest, AFriendIsLeftOutForADayAfterAGift) {
    start();
    const auto leftOut = [&] { return engine::json::encode(client->ask("FacebookGiftsSync")["who"]); };
    client->ask("FacebookGiftSent", {{"who", "11,12"}});
    clock.step(3600);
    client->ask("FacebookGiftSent", {{"who", "13"}});
    EXPECT_EQ(leftOut(), R"(["11","12","13"])");
    // The day counts from each friend's own gift: 11 and 12 are now exactly 86400 seconds old and
    // drop out, while 13 is at 82800 and stays.
    clock.step(86400 - 3600);
    EXPECT_EQ(leftOut(), R"(["13"])");
    client->ask("FacebookGiftSent", {{"who", "11"}});
    EXPECT_EQ(client->ask("FacebookGiftsSync")["who"].list().size(), 2u);
}

TEST_F(NetworkGiftsTest, NeighboursAreFriendsThereOnceThePlayerHasSignedIn) {
    start();
    EXPECT_TRUE(client->ask("FriendListSync")["fb_friends"].list().empty());
    // The payload with the network's id is what signs the player in; until then the list of
    // friends there is empty.
    client->ask("PESaveKeys", {{"payload", engine::digest::base64Encode(R"({"fb_uid":"1000"})")}});
    EXPECT_EQ(client->ask("FriendListSync")["fb_friends"].list().size(), 12u);
    // A neighbour has an id of its own in the network: 7003 leads to player 3, while 3 isn't an id
    // there.
    EXPECT_EQ(client->ask("GetPlayerCard", {{"userId", "7003"}, {"isFacebook", "1"}})["userid"].text(), "3");
    EXPECT_EQ(refusal("GetPlayerCard", {{"userId", "3"}, {"isFacebook", "1"}}), "no such player");
}
