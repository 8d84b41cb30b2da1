/*
 * Plays a daily collection and a daily common goal through client requests, and checks what is
 * credited, paid and sent by letter when a run ends. The tests move the clock over the end of a
 * run, make a request so that the server settles it, and then open the letters. Several of them
 * also set the clock wrong and back again, which must neither lose items nor pay twice.
 */
#include "tests/gameserver/town/TownFixture.h"

using engine::Value;

namespace {

// A daily collection of one item. A game lays three, a turn-in takes two, and a run takes two turn-ins.
class CollectionsTest : public TownFixture {
protected:
    // Collection 2 has an item but no line in the calendar, so turning it in is refused. Event 3
    // is likewise idle until a test replaces the calendar.
    CollectionsTest() {
        table("neighbours", "id|name");
        table("events", "id|object|join_req|reward_id\n7|user||0\n3|user||5");
        table("calendar", "id|type|subtype|from|every|lasts\n1|7|1|2020-01-01|1 day|1 day");
        table("collections", "id|event_max|payout\n1|2|gives 100 coins\n2|2|gives 1 coin");
        table("collection_items", "id|collection_id|amount_required\n11|1|2\n12|2|1");
    }
    void find(const std::string &pairs) { win(*client, {{"collectedItems", pairs}}); }
    std::int64_t items() { return client->number("collection_items", "11|" + eventId(7), "amount"); }
    std::string turnIn(const std::string &id = "1") { return refusal("CollectionComplete", {{"collectionType", id}}); }
    // Counts the difference, so coins from direct turn-ins stay out of it. An id without a letter
    // adds nothing.
    std::int64_t coinsByLetter() {
        const std::int64_t before = client->coins();
        for (const char *id : {"1", "2", "3", "4"})
            client->ask("MessageOpenAttachment", {{"messageId", id}});
        return client->coins() - before;
    }

    const std::string all = "[[1,11],[1,11],[1,11]]";
};

} // namespace

TEST_F(CollectionsTest, CreditsNoMoreThanWasLaid) {
    start();
    EXPECT_EQ(engine::json::encode(client->ask("GameBefore")["collectionPieces"]), all);
    // Of the two pairs one counts, since item 12 was never laid.
    client->report("GameAfterLoss", {{"collectedItems", "[[1,11],[2,12]]"}});
    EXPECT_EQ(items(), 1);
    // Four are reported but three were laid, so the count goes from 1 to 4. The malformed lists
    // after it add nothing, and scrapping during the run takes nothing away.
    find("[[1,11],[1,11],[1,11],[1,11]]");
    find("nonsense");
    find("[7,[],{}]");
    client->ask("CollectionItemScrap", {{"eventType", "7"}});
    EXPECT_EQ(items(), 4);
    EXPECT_EQ(client->rows("collection_items").size(), 1u);
}

TEST_F(CollectionsTest, PaysUpToItsLimitAndBeginsAnewWithEachRun) {
    start();
    EXPECT_EQ(turnIn(), "items are missing");
    EXPECT_EQ(turnIn("2"), "no such event is running");
    find(all);
    find(all);
    const std::int64_t coins = client->coins();
    // Six items were found and two turn-ins take four, so the third is refused for the limit and
    // not for want of items.
    for (const char *answer : {"", "", "claimed already"})
        EXPECT_EQ(turnIn(), answer);
    EXPECT_EQ(client->coins(), coins + 200);
    EXPECT_EQ(items(), 2);
    EXPECT_TRUE(client->ask("GameBefore")["collectionPieces"].list().empty());

    skip(day);
    EXPECT_EQ(turnIn(), "items are missing");
    client->ask("CollectionItemScrap", {{"eventType", "7"}});
    client->ask("GetMe");
    EXPECT_EQ(client->number("collections", "1", "event_completion_count"), 0);
    EXPECT_TRUE(client->rows("collection_items").empty());
    // The two items left over bring no letter, because the limit of that run was used up.
    EXPECT_EQ(coinsByLetter(), 0);
}

TEST_F(CollectionsTest, SendsWhatWasNotTurnedInAlsoWhenItEndsDuringAGame) {
    start();
    find(all);
    client->ask("GameBefore");
    skip(day);
    // The game began before the end and is reported after it. The three items found earlier pay
    // for one turn-in, so 200 coins show that this game's items count too.
    client->report("GameAfterWin", {{"collectedItems", all}});
    EXPECT_EQ(items(), 0);
    EXPECT_EQ(coinsByLetter(), 200);
}

TEST_F(CollectionsTest, SendsTheTiersOfTheCommonGoalToThoseWhoHelped) {
    table("calendar", "id|type|from|every|lasts\n1|3|2020-01-01|1 day|1 day");
    table("tiered_rewards", "id|group_id|cohort_min|payout\n1|5|1|gives 1 coin\n2|5|2|gives 10 coins\n"
                            "3|5|3|gives 100 coins");
    start();
    Client other(*server, "other");
    other.start();
    win(*client);
    win(other);
    skip(day);
    win(other);
    skip(day);
    // Two wins on the first day reach the tiers of 1 and 10 coins, but not the third. The second
    // day adds nothing for a player who did not win in it.
    EXPECT_EQ(coinsByLetter(), 11);
}

TEST_F(CollectionsTest, AClockThatWasWrongByAYearCostsNoItemsAndNoPayout) {
    start();
    const auto visitAt = [&](double offset) {
        skip(offset);
        client->ask("CollectionItemScrap", {{"eventType", "7"}});
        skip(-offset);
    };
    find("[[1,11]]");
    visitAt(-365 * day);
    client->ask("GetMe");
    EXPECT_EQ(items(), 1);

    visitAt(365 * day);
    client->ask("GetMe");
    EXPECT_EQ(items(), 1);
    find(all);
    // Now the run is really over: 1 + 3 items make two turn-ins.
    visitAt(day);
    EXPECT_EQ(coinsByLetter(), 200);
}

TEST_F(CollectionsTest, WhatWasTurnedInWhileTheClockWasAheadLeavesTheLimitOfToday) {
    start();
    skip(365 * day);
    find(all);
    EXPECT_EQ(turnIn(), "");
    skip(-365 * day);
    client->ask("GetMe");
    EXPECT_EQ(client->number("collections", "1", "event_completion_count"), 0);
}

TEST_F(CollectionsTest, EachTierIsSentOnceAlthoughAWrongClockEndedTheGoalEarly) {
    table("calendar", "id|type|from|every|lasts\n1|3|2020-01-01|1 day|1 day");
    table("tiered_rewards", "id|group_id|cohort_min|payout\n1|5|1|gives 1 coin\n2|5|2|gives 10 coins");
    start();
    win(*client);
    skip(365 * day);
    client->ask("GetMe");
    skip(-365 * day);
    win(*client);
    skip(day);
    // The early end sends the first tier for one win, and the real end adds the second for two.
    // Sending the first again would make 12.
    EXPECT_EQ(coinsByLetter(), 11);
}
