// The advent calendar and the rescue, as the server keeps them.
#include "gameserver/store/Rows.h"
#include "gameserver/town/Schedule.h"
#include "tests/gameserver/TablesFixture.h"

// Moves one player through the seasonal events by the clock. The calendar is group 1 with its
// advent_1 marks, the rescue is group 2 with its advent_2 marks, and both count their items in
// currency 4.
class SeasonsTest : public TablesFixture {
protected:
    // The server does its work for a new moment when a request comes, so the clock alone changes
    // nothing that a test could read.
    void goTo(const std::string &moment) {
        // The clock moves by a difference, which is negative on the way back.
        clock.step(double(gameserver::readMoment(moment)) - clock.utc());
        client->ask("Null");
    }
    // Noon keeps a visit clear of both midnights. Days below 10 get the zero that the date format
    // needs.
    void goToDecember(int day) { goTo("2027-12-" + std::string(day < 10 ? "0" : "") + std::to_string(day) + "T12:00"); }
    std::int64_t collected() const { return client->number("currencies", "4", "amount"); }
    std::int64_t mark(const std::string &column) const { return client->number("personal", "", column); }
    // Opens all letters.
    void readMail() {
        // The letters must be in the client's rows before they can be opened.
        client->ask("MessagesSync");
        // Goes over a copy, since opening a letter can change the rows under the loop.
        for (const auto &[id, letter] : std::map(client->rows("messages")))
            client->ask("MessageOpenAttachment", {{"messageId", id}});
    }

    void startAdvent(int day) {
        start();
        goToDecember(day);
        client->ask("AdventStart", {{"groupId", "1"}, {"recordTime", "1"}});
    }
    // Gives the reason of a refusal, and an empty text when the stage was paid.
    std::string decorate() { return refusal("AdventPayout", {{"groupId", "1"}}); }

    // Two missions in the first stage, of which the second opens after a day.
    void startRescue() {
        // The table has to be replaced before the start. The second mission opens 86400 seconds
        // after the rescue begins, at midnight of 2 February, not a day after the visit at noon.
        table("missions", "id|group|requires|payout|auto_trigger\n"
                          R"(9|2|needs 1 more win|gives 1 coin|[{"type":"timeUnlock","time":0}])"
                          "\n"
                          R"(10|2|[]|gives 10 coins|[{"type":"timeUnlock","time":86400}])");
        start();
        goTo("2027-02-01T12:00");
    }
    std::string unlock(const char *id) { return refusal("MissionUnlock", {{"missionId", id}, {"startTime", "0"}}); }
    std::string claim(const char *id) { return refusal("MissionClaim", {{"missionType", id}}); }
};

TEST_F(SeasonsTest, GivesAnItemADayAndPaysEachStageOnce) {
    startAdvent(1);
    for (int day = 1; day <= 24; ++day) {
        goToDecember(day);
        // A stage has 8 days, so the count goes from 8 on the 8th back to 1 on the 9th.
        EXPECT_EQ(collected(), (day - 1) % 8 + 1) << day;
        // Only the 8th, 16th and 24th complete a stage. The second try on the same day is refused
        // even then.
        EXPECT_EQ(decorate().empty(), day % 8 == 0) << day;
        EXPECT_NE(decorate(), "") << day;
        EXPECT_EQ(mark("advent_1_end"), day == 24) << day;
    }
    // A new player has 200 coins; the three full stages bring 400, 600 and 800.
    EXPECT_EQ(client->coins(), 200 + 400 + 600 + 800);
}

TEST_F(SeasonsTest, KeepsNewItemsApartUntilTheOldOnesAreHung) {
    startAdvent(1);
    for (int day = 2; day <= 12; ++day) {
        goToDecember(day);
        // From the 9th on the new items wait, because the 8 of the first stage are still in hand.
        EXPECT_EQ(collected(), std::min(day, 8)) << day;
    }
    // The claim time stays within the first stage too, although the player came on the 12th.
    EXPECT_LT(client->number("login_reward_groups", "1", "next_claim_time"), gameserver::readMoment("2027-12-09"));
    EXPECT_EQ(refusal("AdventDone", {{"groupId", "1"}}), "stages are left");
    EXPECT_EQ(decorate(), "");
    // The items of the 9th to the 12th come forward now that the first 8 are hung.
    EXPECT_EQ(collected(), 4);
    EXPECT_EQ(mark("advent_1_level"), 1);
    EXPECT_NE(decorate(), "");

    // He stays away until the third stage, and hangs both on one day.
    goToDecember(17);
    // The second stage is over with 4 of its 8 items. The item of the 17th belongs to the third
    // and waits.
    EXPECT_EQ(collected(), 4);
    goToDecember(24);
    EXPECT_EQ(decorate(), "");
    // These are the items of the 17th and the 24th.
    EXPECT_EQ(collected(), 2);
    EXPECT_EQ(decorate(), "");
    EXPECT_EQ(mark("advent_1_end"), 1);
    // A stage that is over pays by its share of items: 4 of 8 make 300 out of 600, and 2 of 8 make
    // 200 out of 800.
    EXPECT_EQ(client->coins(), 200 + 400 + 300 + 200);
}

TEST_F(SeasonsTest, SendsEachStageThatWasNotHungAndBeginsAnewNextYear) {
    table("level_groups", "id"); // which send letters, too
    startAdvent(1);
    // Leaves out the 10th and the 24th, so the second and third stages get 7 items each.
    for (int day = 2; day <= 23; ++day)
        if (day != 10)
            goToDecember(day);
    goTo("2028-01-01");
    EXPECT_EQ(decorate(), "no such event is running");
    client->ask("MessagesSync");
    // One letter for each stage.
    EXPECT_EQ(client->rows("messages").size(), 3u);
    readMail();
    // The first stage pays in full, the others seven eighths: 525 of 600 and 700 of 800.
    EXPECT_EQ(client->coins(), 200 + 400 + 525 + 700);
    // The marks and items of the last year must not reach into the new calendar.
    goTo("2028-12-02");
    EXPECT_EQ(mark("advent_1_promo_seen"), 0);
    EXPECT_EQ(collected(), 0);
}

// A player has the rows of the time before each day was noted: the days are those on which he came.
TEST_F(SeasonsTest, GoesOnFromTheRowsOfAnEarlierServer) {
    // Coins follow from the items: 4 of 8 in the first stage give 200 of 400, and 3 of 8 in the
    // second give 225 of 600. The player who comes on the 12th with 8 old items also gets one for
    // that day, which is worth 75.
    const struct {
        const char *who;
        int level, items, stage;
        // The day after the last visit. If it lies ahead of today, as for the last player, today
        // brings no item.
        const char *nextClaim;
        int today;
        int inHand, coins; // after today's visit, and after all letters
    } players[]{
        {"in the first stage", 0, 3, 0, "2027-12-04", 4, 4, 200},
        {"who has been there today", 0, 4, 0, "2027-12-05", 4, 4, 200},
        {"who didn't know that he is to hang them", 0, 8, 0, "2027-12-09", 12, 8, 400 + 75},
        {"who has hung them today", 1, 0, 0, "2027-12-09", 8, 0, 0},
        {"in the second stage", 1, 2, 1, "2027-12-11", 11, 3, 225},
        {"who has finished", 3, 0, 2, "2027-12-25", 28, 0, 0},
        {"whose clock was ahead", 0, 3, 0, "2027-12-17", 5, 3, 150},
    };
    for (const auto &player : players) {
        start();
        goToDecember(1);
        // Writes the rows past the requests, so that they hold just what the older server would
        // have left.
        server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t id) {
            rows.at({"user", id, "personal", ""})
                .set("advent_1_promo_seen", 1)
                .set("advent_1_start", gameserver::readMoment("2027-12-01") + 1)
                .set("advent_1_level", player.level);
            rows.at({"user", id, "currencies", "4"}).set("amount", player.items);
            rows.at({"user", id, "login_reward_groups", "1"})
                .set("stage", player.stage)
                .set("next_claim_time", gameserver::readMoment(player.nextClaim));
        });
        goToDecember(player.today);
        client->ask("GetMe");
        EXPECT_EQ(collected(), player.inHand) << player.who;
        EXPECT_EQ(mark("advent_1_level"), player.level) << player.who;
        // After the end the letters pay what is still in hand.
        goTo("2028-01-01");
        readMail();
        EXPECT_EQ(client->coins(), 200 + player.coins) << player.who;
        // The next player has to start before the calendar begins.
        goTo("2027-11-01");
    }
}

TEST_F(SeasonsTest, InvitesNobodyAfterTheLastDay) {
    start();
    // On the 24th the calendar still runs and the invitation is open; a day later both marks are
    // set, and starting it by request brings no item.
    goToDecember(24);
    EXPECT_EQ(mark("advent_1_promo_seen"), 0);
    goToDecember(25);
    EXPECT_EQ(mark("advent_1_promo_seen"), 1);
    EXPECT_EQ(mark("advent_1_end"), 1);
    client->ask("AdventStart", {{"groupId", "1"}, {"recordTime", "1"}});
    EXPECT_EQ(collected(), 0);
}

TEST_F(SeasonsTest, LeadsThroughTheMissionsOfAStageInOrder) {
    startRescue();
    EXPECT_EQ(unlock("9"), "");
    // It is noon of the first day, and the mission opens at midnight.
    EXPECT_EQ(unlock("10"), "too early");
    goTo("2027-02-02");
    // The time has come, but mission 9 isn't claimed yet.
    EXPECT_EQ(unlock("10"), "not its turn");
    EXPECT_EQ(claim("9"), "not reached");
    win(*client);
    EXPECT_EQ(claim("9"), "");
    EXPECT_EQ(claim("9"), "claimed already");
    const Client::Fields rescue{{"groupId", "2"}};
    EXPECT_EQ(refusal("AdventPayout", rescue), "the stage isn't complete");
    EXPECT_EQ(unlock("10"), "");
    // An empty list of requirements is met at once.
    EXPECT_EQ(claim("10"), "");
    EXPECT_EQ(refusal("AdventPayout", rescue), "");
    EXPECT_NE(refusal("AdventPayout", rescue), "");
    EXPECT_EQ(mark("advent_2_level"), 1);
    // The start, the two missions and the first stage of the rescue.
    EXPECT_EQ(client->coins(), 200 + 1 + 10 + 400);
}

TEST_F(SeasonsTest, SendsTheLastMissionAndItsStageWhenTheRescueEnds) {
    startRescue();
    unlock("9");
    win(*client);
    claim("9");
    goTo("2027-02-28T23:59");
    unlock("10");
    // Only the clock moves here, so the claim itself is the first request after the end and has to
    // close the rescue before it answers.
    clock.step(60);
    EXPECT_EQ(claim("10"), "not active");
    EXPECT_FALSE(client->rows("missions").contains("10")) << "the refusal tells what the end has removed";
    const std::int64_t before = client->coins();
    readMail();
    // Mission 10 was unlocked and met but not claimed. The letters bring its 10 coins and the 400
    // of the stage that it completes.
    EXPECT_EQ(client->coins(), before + 10 + 400);
    goTo("2028-02-01");
    EXPECT_EQ(unlock("9"), "");
    // The win of the last year doesn't count for the same mission in the new one.
    EXPECT_EQ(claim("9"), "not reached");
}

TEST_F(SeasonsTest, CountsEveryShippedMissionOfTheRescueInTwoYears) {
    start();
    for (const std::string year : {"2027", "2028"}) {
        // By the middle of February the time locks of all 15 missions must have opened.
        goTo(year + "-02-14");
        for (int id = 9; id <= 23; ++id) {
            const std::string mission = std::to_string(id);
            ASSERT_EQ(unlock(mission.c_str()), "") << year << " " << id;
            int games = 0;
            // Each round tries the claim first and plays a game only if the goal isn't reached.
            // Ten games are the limit, so a mission that doesn't count them ends in the assertion
            // below instead of an endless loop.
            while (claim(mission.c_str()) == "not reached" && ++games <= 10) {
                client->ask("GameBefore");
                client->ask("GamePowerupUse", {{"powerUpType", "10"}});
                client->report("GameAfterWin", {{"points", "20000"}, {"coinsFound", "40"}});
            }
            ASSERT_EQ(client->number("missions", mission, "claimed"), 1) << year << " " << id;
            // A mission that can be claimed without a game would have counted something from
            // before it was unlocked.
            EXPECT_GT(games, 0) << year << " " << id;
            // Five missions make a stage, so it can be paid after 13, 18 and 23.
            EXPECT_EQ(refusal("AdventPayout", {{"groupId", "2"}}).empty(), id % 5 == 3) << year << " " << id;
        }
        EXPECT_EQ(refusal("AdventDone", {{"groupId", "2"}}), "");
    }
}

// --- The device's clock is wrong for a visit, and is put right ---

TEST_F(SeasonsTest, GoesOnInTheRescueThatAWrongClockHasLeft) {
    table("missions", "id|group|requires|payout|auto_trigger\n"
                      R"(9|2|needs 1 more win|gives 1 coin|[{"type":"timeUnlock","time":0}])"
                      "\n"
                      R"(10|2|needs 2 more wins|gives 10 coins|[{"type":"timeUnlock","time":0}])");
    start();
    goTo("2027-02-01T12:00");
    unlock("9");
    win(*client);
    claim("9");
    unlock("10");
    win(*client);
    // A year too early and too late, within the calendar, later in the same rescue, and after its
    // end.
    for (const char *wrong : {"2026-02-02", "2028-02-02", "2027-12-02", "2027-02-20", "2027-04-01"}) {
        goTo(wrong);
        goTo("2027-02-02");
        // The one item comes from mission 9, the only one claimed.
        EXPECT_EQ(collected(), 1) << wrong;
        EXPECT_EQ(client->number("missions", "9", "claimed"), 1) << wrong;
        EXPECT_EQ(unlock("9"), "not its turn") << wrong;
        EXPECT_EQ(claim("10"), "not reached") << wrong;
    }
    // One win was counted before the clock went wrong, so this second one must be enough.
    win(*client);
    EXPECT_EQ(claim("10"), "");
}

TEST_F(SeasonsTest, PaysAWholeStageOnceWhateverAWrongClockDidToTheCalendar) {
    for (const char *wrong : {"2026-12-07", "2027-12-20", "2027-12-28", "2028-01-05", "2028-12-03", "2000-01-01"}) {
        startAdvent(1);
        for (int day = 2; day <= 8; ++day) {
            goToDecember(day);
            // The clock goes wrong on the 3rd and the 6th, with a stage half filled.
            if (day % 3 == 0) {
                goTo(wrong);
                decorate(); // which may pay what is there
                readMail();
                goToDecember(day);
            }
            // Whatever was paid under the wrong date, the items and the level are back as if
            // nothing had happened.
            EXPECT_EQ(collected(), day) << wrong;
            EXPECT_EQ(mark("advent_1_level"), 0) << wrong;
        }
        EXPECT_EQ(decorate(), "") << wrong;
        EXPECT_NE(decorate(), "") << wrong;
        readMail();
        // The sum is the same whether parts of the stage were paid earlier or not.
        EXPECT_EQ(client->coins(), 200 + 400) << wrong;
        goToDecember(9);
        EXPECT_EQ(collected(), 1) << wrong;
        EXPECT_EQ(mark("advent_1_level"), 1) << wrong;
        goTo("2027-11-01");
    }
}

// The game adds the days to come, and finds the stage's reward by the sum.
TEST_F(SeasonsTest, TellsOfAnItemThatAWrongClockHasBroughtOnlyFromItsDayOn) {
    startAdvent(1);
    // The item of the 5th is hidden on the second visit to the 3rd and on the 4th, and shows again
    // on the 6th: the 1st, 3rd, 4th, 5th and 6th make 5.
    const struct { int day, items; } visits[]{{3, 2}, {5, 3}, {3, 2}, {4, 3}, {6, 5}, {8, 6}};
    for (const auto &[day, items] : visits) {
        goToDecember(day);
        EXPECT_EQ(collected(), items) << day;
    }
    EXPECT_EQ(decorate(), "");
    // Six of the 8 items give 300 of the 400 coins.
    EXPECT_EQ(client->coins(), 200 + 300);
}

TEST_F(SeasonsTest, InvitesToTheCalendarAfterAClockThatWasPastIt) {
    start();
    goToDecember(28);
    EXPECT_EQ(mark("advent_1_end"), 1);
    // On the 28th the calendar was marked as ended; going back must take off both marks, or the
    // player could no longer be invited.
    goToDecember(3);
    EXPECT_EQ(mark("advent_1_promo_seen"), 0);
    EXPECT_EQ(mark("advent_1_end"), 0);
}
