/*
 * Runs races, staged missions, screens and roll calls against small tables, and checks who may
 * join, how scores and rooms add up and which prizes arrive. A race test calls startRace(), lets
 * players win, join and report their score through race(), and then reads the room or moves the
 * clock past the end to receive letters. Tables have to be written before the server starts, since
 * a mistake in them is found at the start. Some tests end a race early with a wrong clock, to show
 * that prizes are not paid twice.
 */
#include "gameserver/rules/Ids.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

using engine::Value;

namespace {

// A daily race of type 20, scored by the wins that a player has.
class EventsTest : public TownFixture {
protected:
    // Sets up the tables and starts the server, so a test that needs other neighbours must write
    // that table first. The third tier belongs to group 6, while the race pays group 5, so its
    // single coin must not turn up in a prize.
    void startRace(const std::string &object, int roomSize, const std::string &requirement = "") {
        table("events", "id|object|join_req|scoring_method|scoring|reward_id|neighbour_score|room_size\n20|" + object +
                            "|" + requirement + "|MML|needs 1 wins|5|1000|" + std::to_string(roomSize));
        table("calendar", "id|type|from|every|lasts\n1|20|2020-01-01|1 day|1 day");
        table("tiered_rewards", "id|group_id|cohort_method|cohort_min|cohort_max|payout\n"
                                "1|5|Rank|1||gives 100 coins\n2|5|Rank|2|4|gives 10 coins\n3|6|Rank|1||gives 1 coin");
        start();
    }
    // The wins come before the join and still count, because this race is scored by the wins that
    // a player has. Calling it again adds to the earlier wins: 1 and then 3 give a score of 4.
    void race(Client &player, int wins) {
        while (wins--)
            win(player);
        player.ask("EventJoin", {{"eventId", eventId(20)}});
        player.ask("EventScoreUpdate", {{"eventId", eventId(20)}});
    }
    static Value room(Client &player) { return player.ask("RoomTournamentInfo", {{"event_type", "20"}}); }
    std::int64_t sum() { return client->ask("SumGlobalEventDelta", {{"eventType", "20"}})["globalScore"].integer(); }
};

} // namespace

TEST_F(EventsTest, AdmitsThoseWhoMeetItsCondition) {
    startRace("user", 0, "needs 2 wins");
    // The id is taken once, so after a day it still names the run that is over.
    const Client::Fields event{{"eventId", eventId(20)}};
    EXPECT_EQ(refusal("EventJoin", event), "not reached");
    EXPECT_EQ(refusal("EventScoreUpdate", event), "not joined");
    EXPECT_EQ(refusal("EventJoin", {{"eventId", "2"}}), "no such event");
    race(*client, 2);
    EXPECT_EQ(client->ask("EventSync")["joins"][0]["score"].integer(), 2);
    skip(day);
    EXPECT_EQ(refusal("EventScoreUpdate", event), "no such event is running");
}

TEST_F(EventsTest, FillsOneRoomAfterTheOther) {
    startRace("user", 8); // two seats for real players
    Client second(*server, "second"), third(*server, "third");
    // Taken before anyone races, so that the final sum shows just the three wins, from both rooms
    // together.
    const std::int64_t ofNeighbours = sum();
    second.start();
    third.start();
    for (Client *player : {&*client, &second, &third})
        race(*player, 1);
    // Six neighbours and two players fill the first room. The third player gets a new one with six
    // neighbours and nobody else, hence seven.
    EXPECT_EQ(room(*client)["scores"].list().size(), 8u);
    EXPECT_NE(ranks(room(*client)).find("1002:"), std::string::npos);
    EXPECT_EQ(room(third)["scores"].list().size(), 7u);
    EXPECT_EQ(ranks(room(third)).find("1002:"), std::string::npos);
    EXPECT_EQ(sum(), ofNeighbours + 3);
}

TEST_F(EventsTest, SendsThePrizesOfTheFirstPlaces) {
    table("neighbours", "id|name");
    startRace("user", 0);
    Client second(*server, "second"), idle(*server, "idle");
    second.start();
    idle.start();
    race(*client, 2);
    race(second, 1);
    race(idle, 0);
    skip(day);
    // Everyone has 200 coins at first. Two wins bring 100 for the first rank and one win brings 10
    // for the second. The idle player joined too, and would be third and within the tier of ranks
    // 2 to 4, but a score of zero earns no letter.
    for (const auto &[player, coins] : {std::pair{&*client, 300}, {&second, 210}, {&idle, 200}}) {
        player->ask("MessageOpenAttachment", {{"messageId", "1"}});
        player->ask("GetMe");
        EXPECT_EQ(player->coins(), coins);
        EXPECT_EQ(player->rows("messages").size(), coins > 200 ? 1u : 0u);
    }
}

TEST_F(EventsTest, CountsAClubAsOneWithItsNeighbours) {
    // Di is in no club and so does not appear in the ranking. The zeal keeps club 7 ahead of club
    // 8 even after the three wins.
    table("neighbours", "id|name|alliance|zeal\n1|Ann|7|100\n2|Ben|7|100\n3|Cy|8|10\n4|Di|0|100");
    startRace("alliance", 0);
    EXPECT_EQ(refusal("EventJoin", {{"eventId", eventId(20)}}), "not in a club");
    EXPECT_EQ(ranks(room(*client)), "7:1 8:2");
    const Value before = room(*client)["scores"];

    // Writes the club into the player's row directly, without the requests and conditions of
    // joining one.
    const auto enter = [&](int club) {
        server->withOwnPlayer([&](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "users", ""}).set("alliance", club);
        });
    };
    enter(8);
    race(*client, 3);
    EXPECT_EQ(room(*client)["me"]["score"].integer(), before[1]["score"].integer() + 3);
    enter(7); // the points stay with the club
    EXPECT_EQ(ranks(room(*client)), "7:1 8:2");
    EXPECT_EQ(room(*client)["scores"][1]["score"].integer(), before[1]["score"].integer() + 3);
    EXPECT_EQ(sum(), before[0]["score"].integer() + before[1]["score"].integer() + 3);
}

TEST_F(EventsTest, OpensStagedMissionsByItsOwnCalendar) {
    // The mission opens 86400 seconds, one day, into a run of two days. The three tries fall on
    // the first day, the second, and the day after the end. The start time of 0 that the client
    // sends would make it open at once, so the first refusal shows that it is not believed.
    table("missions", "id|group|requires|auto_trigger\n"
                      R"(9|2|[]|[{"type":"timeUnlock","time":86400}])");
    table("events", "id\n16");
    table("calendar", "id|type|subtype|from|every|lasts\n1|16|2|2027-01-15|1 year|2 days");
    start();
    for (const char *expected : {"too early", "", "no such event is running"}) {
        EXPECT_EQ(refusal("MissionUnlock", {{"missionId", "9"}, {"startTime", "0"}}), expected);
        skip(day);
    }
}

TEST_F(EventsTest, DoesNotStartWithAMistakeInTheTown) {
    table("calendar", "id|type|from|every|lasts\n1|99|2020-01-01|1 day|1 day");
    EXPECT_THROW(start(), std::runtime_error);
    // Drops type 99, so that the first mistake cannot be what throws the second time.
    table("calendar", "id|type|from|every|lasts\n1|2|2020-01-01|1 day|1 day");
    table("neighbours", "id|name\n1001|Impostor");
    EXPECT_THROW(start(), std::runtime_error);
}

TEST_F(EventsTest, ARaceForGamePointsCountsThemOnceItIsJoined) {
    table("events", "id|object|scoring_method\n20|user|Game points");
    table("calendar", "id|type|from|every|lasts\n1|20|2020-01-01|1 day|1 day");
    start();
    score(*client, 300);
    client->ask("EventJoin", {{"eventId", eventId(20)}});
    score(*client, 500);
    // The 300 points from before the join are left out, unlike the earlier wins in a race scored
    // by wins.
    EXPECT_EQ(room(*client)["me"]["score"].integer(), 500);
}

TEST_F(EventsTest, TheShootOutPaysItsWinnerOnceHoweverOftenAWrongClockEndsIt) {
    // Gives the number of prizes so far.
    const auto visitNextYear = [&] {
        // 364 days are 52 whole weeks, so the visit falls on the same weekday. The score of 0
        // there shows that another run is on.
        skip(364 * day);
        EXPECT_EQ(client->ask("RoomTournamentInfo", {{"event_type", "102"}})["me"]["score"].integer(), 0);
        skip(-364 * day);
        return std::ranges::count_if(client->rows("messages"), [](const auto &letter) {
            return letter.second["body"].text() == gameserver::keyOf(gameserver::LetterText::Place);
        });
    };
    start();
    for (int wins = 0; wins < 5; ++wins)
        win(*client);
    client->ask("EventJoin", {{"eventId", eventId(102)}});
    // The player has joined, but five plain wins do not earn a prize yet.
    EXPECT_EQ(visitNextYear(), 0);
    for (int round = 0; round < 2; ++round) {
        for (int wins = 0; wins < 10; ++wins)
            score(*client, 100'000);
        // The first round of high scores brings the prize. The second round raises the score
        // further, and ending the run once more must not bring another.
        EXPECT_EQ(visitNextYear(), 1);
    }
}

TEST_F(EventsTest, ARaceThatAWrongClockHasEndedBringsTheRestOfItsPrizeWhenItIsOver) {
    table("neighbours", "id|name");
    startRace("user", 0);
    Client rival(*server, "rival");
    rival.start();
    race(*client, 1);
    race(rival, 2);
    // The clock runs ahead while the player is second with 1 win against 2, which sends 10 coins.
    // Back in the race three more wins make 4, and the first place is worth 100, of which 10 are
    // already paid.
    skip(day);
    client->ask("GetMe");
    skip(-day);
    client->ask("GetMe");
    race(*client, 3);
    skip(day);
    client->ask("GetMe");
    for (const char *letter : {"1", "2"})
        EXPECT_EQ(refusal("MessageOpenAttachment", {{"messageId", letter}}), "");
    EXPECT_EQ(client->coins(), 300) << "10 for the second place, and 90 more for the first";
}

TEST_F(EventsTest, CountsOpenedScreensUntilTheyExpire) {
    table("asset_bundle_invocations",
          "id|unique_name|max_invokes|end_time\n1|sale|1|" + std::to_string(std::int64_t(engine::Time::utc()) + 60));
    start();
    const Client::Fields screen{{"assetBundleInvocationType", "1"}};
    EXPECT_EQ(refusal("AssetBundleInvoked", screen), "");
    EXPECT_EQ(refusal("AssetBundleInvoked", screen), "opened often enough");
    client->ask("AssetBundleInvokerExpired");
    // The end time is still ahead, so the request leaves the count alone. One second past it both
    // the count and its expiry are gone.
    EXPECT_EQ(client->number("personal", "", "abi_sale"), 1);
    clock.step(61);
    client->ask("AssetBundleInvokerExpired");
    EXPECT_EQ(client->number("personal", "", "abi_sale"), 0);
    EXPECT_EQ(client->number("personal", "", "abi_sale_exp"), 0);
}

TEST_F(EventsTest, RollCallsKeepToTheirLimits) {
    table("roll_calls", "id|max_roll_calls|cooldown_time|force_time|cooldown_attempts|force_attempts\n"
                        "1|2|0|-1|0|-1\n2|-1|7000|-1|0|-1\n3|-1|0|-1|2|-1\n4|1|0|-1|0|2\n5|1|0|9000|0|-1");
    start();
    std::vector<std::string> shown(5);
    for (int attempt = 0; attempt < 5; ++attempt, skip(hour))
        for (std::size_t id = 1; id <= shown.size(); ++id)
            shown[id - 1] += client->ask("RollCall", {{"rollCall", std::to_string(id)}})["code"].integer() ? "x" : "-";
    EXPECT_EQ(shown, (std::vector<std::string>{"xx---", "x-x-x", "x--x-", "x-x-x", "x--x-"}));
}
