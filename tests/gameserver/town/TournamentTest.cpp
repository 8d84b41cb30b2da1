/*
 * Plays the daily tournament, event type 2, through the client's requests and reads back scores,
 * ranks, tiers and letters. Points come from reported games; the clock is then moved on, and the
 * next request makes the server close the old day and send its prize. Some tests keep the
 * neighbours from the tables on the board, others empty that table so that only real players are
 * ranked. Several set the clock back, because a prize must not be paid twice for the same run.
 */
#include "gameserver/rules/Ids.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

using engine::Value;

namespace {

class TournamentTest : public TownFixture {
protected:
    // Without neighbours the ranks depend only on the players of the test. The table has to be
    // emptied before the start.
    void startAlone() {
        table("neighbours", "id|name");
        start();
    }
    // With idIsType set, the 2 names the type of the event and not a single run, so the answer is
    // about today's tournament.
    Value tiers() {
        return client->ask("EventTierInfo",
                           {{"idIsType", "1"}, {"eventId", "2"}, {"includeFriendData", "1"}})["result"];
    }
    std::int64_t points() { return tiers()["status"]["score"].integer(); }
    // Looks in on the next day and comes back. The first request makes the server settle today,
    // the second makes it notice the return, after which today's tournament can go on.
    void visitTomorrow() {
        skip(day);
        client->ask("GetMe");
        skip(-day);
        client->ask("GetMe");
    }
    // Opens the letters with results. Gives the coins of each.
    std::string prizes() {
        std::string coins;
        // A copy, because opening a letter can change the rows.
        for (const auto &[id, letter] : std::map(client->rows("messages"))) {
            const std::int64_t before = client->coins();
            // The folder is tested first, so that other letters stay closed. A letter opened
            // before is refused and adds nothing.
            if (letter["folder"].integer() == gameserver::LetterFolder::Results &&
                refusal("MessageOpenAttachment", {{"messageId", id}}).empty())
                coins += std::to_string(client->coins() - before) + " ";
        }
        return coins;
    }
};

} // namespace

TEST_F(TournamentTest, FollowsTheLastOneWithoutAGap) {
    start();
    const auto both = events(2);
    ASSERT_EQ(both.size(), 2u);
    // The end time is the last second that still belongs to the run.
    EXPECT_EQ(both[1]["start_time"].integer(), both[0]["end_time"].integer() + 1);
    EXPECT_EQ(both[1]["phase"].integer(), 1);
    EXPECT_EQ(refusal("EventJoin", {{"eventId", std::to_string(both[1]["id"].integer())}}), "no such event is running");

    // Nobody has joined before the first points. The score then joins the player, and a later
    // request to join keeps the 700.
    EXPECT_TRUE(client->ask("EventSync")["joins"].list().empty());
    score(*client, 700);
    EXPECT_EQ(client->ask("EventJoin", {{"eventId", eventId(2)}})["join"]["score"].integer(), 700);
    EXPECT_EQ(client->ask("EventSync")["joins"][0]["event_id"], both[0]["id"]);
}

TEST_F(TournamentTest, HasNeighboursWhoseScoresOnlyRise) {
    start();
    skip(16 * hour); // to midnight
    std::map<std::string, std::int64_t> scores;
    std::set<std::string> orders;
    for (int hours = 0; hours < 24; ++hours, skip(hour)) {
        const Value board = leaders(2);
        EXPECT_GT(board["scores"].list().size(), 55u);
        orders.insert(ranks(board));
        // Stores the new score and compares it with the one of the hour before; a neighbour seen
        // for the first time counts from 0.
        for (const Value &line : board["scores"].list())
            EXPECT_LE(std::exchange(scores[line["objectid"].text()], line["score"].integer()), line["score"].integer());
    }
    // The order differs in each of the 24 hours.
    EXPECT_EQ(orders.size(), 24u);
    // The loop has ended at the next midnight, so the day just watched is one day back.
    const std::string yesterday = engine::json::encode(leaders(2, 1)["scores"]);
    skip(2 * day);
    // Two days later it is three days back, and the board must be the same to the last character.
    EXPECT_EQ(engine::json::encode(leaders(2, 3)["scores"]), yesterday);
}

TEST_F(TournamentTest, SendsTheNamesAndFacesOfThoseOnTheBoard) {
    start();
    // Asks for only three lines. The player has no points and stands behind the 60 others, so his
    // own line comes separately.
    const Value board = leaders(2, 0, 3);
    EXPECT_EQ(board["in_top"].integer(), 0);
    EXPECT_EQ(board["me"]["rank"].integer(), 61);
    // Each line needs an update that carries the same id and name.
    for (const Value &line : board["scores"].list())
        EXPECT_TRUE(std::ranges::any_of(board["ins"].list(), [&](const Value &update) {
            return update["meta"]["object_id"] == line["objectid"] && update["data"]["name"] == line["name"];
        }));
    // The pictures come from the same server, so each neighbour's image must be found there.
    for (const auto [id, neighbour] : server->tables().rows("neighbours")) {
        const engine::HttpMessage face{"GET", "host", "/clients/art/" + neighbour["image"].text(), {}, {}};
        EXPECT_EQ(server->answer(face).status, 200) << id;
    }
    const Value first = board["scores"][0];
    const Value card = client->ask("GetPlayerCard", {{"userId", first["objectid"].text()}, {"isFacebook", "0"}});
    EXPECT_EQ(card["event"]["rank"].integer(), 1);
    EXPECT_EQ(card["event"]["points"], first["score"]);
}

TEST_F(TournamentTest, LeadsThroughEveryTierByThePointsThatItNames) {
    start();
    skip(12 * hour);
    // Tiers count down from 9 to 1, the best.
    for (int tier = 9; tier > 1; --tier) {
        const Value goal = client->ask("GameBefore");
        ASSERT_EQ(goal["nextId"].integer(), tier - 1);
        // Stops one point short. The lost game below brings that point, which shows that a loss
        // counts as well and that the goal is exact.
        score(*client, goal["pointsToNext"].integer() - 1);
        client->ask("GameBefore");
        const Value report = client->report("GameAfterLoss", {{"points", "1"}});
        EXPECT_EQ(report["oldTierInfo"]["tiers"]["in"][0]["id"].integer(), tier);
        EXPECT_EQ(report["tierInfo"]["tiers"]["in"][0]["id"].integer(), tier - 1);
        // The report and the separate request must tell the same.
        EXPECT_EQ(engine::json::encode(report["tierInfo"]), engine::json::encode(tiers()));
        // The tier's share of the 61 on the board gives its lowest rank.
        const double share = std::stod(server->tables().cell("tiered_rewards", tier - 1, "cohort_max").text());
        EXPECT_LE(double(report["tierInfo"]["status"]["rank"].integer()), 61 * share);
    }
    // Above the first tier there is no next one.
    EXPECT_EQ(client->ask("GameBefore")["nextId"].integer(), -1);
    EXPECT_EQ(tiers()["tiers"]["behind"].list().size(), 8u);
}

TEST_F(TournamentTest, RanksRealPlayersAndShowsFriendsInTheirTiers) {
    startAlone();
    Client rival(*server, "rival"), twin(*server, "twin"), idle(*server, "idle");
    for (Client *other : {&rival, &twin, &idle})
        other->start();
    // Joining without points doesn't bring a place on the board below.
    idle.ask("EventJoin", {{"eventId", eventId(2)}});
    score(rival, 13'000);
    score(twin, 500);
    score(*client, 500);
    // Equal scores share rank 2. The player with the lower id stands first, although the other
    // scored earlier.
    EXPECT_EQ(ranks(leaders(2)), "1002:1 1001:2 1003:2");

    client->ask("FriendListAsk", {{"userId", rival.id()}});
    rival.ask("FriendListReply", {{"userId", client->id()}, {"acceptValue", "1"}});
    const Value told = rival.ask("EventTierInfo", {{"idIsType", "1"}, {"eventId", "2"}, {"includeFriendData", "0"}});
    std::vector<std::int64_t> withFriends;
    // Collects each tier ahead that shows the rival, to find that it is exactly one and the same
    // that he is told himself.
    for (const Value &tier : tiers()["tiers"]["ahead"].list())
        if (tier["friends"][0].text() == rival.id())
            withFriends.push_back(tier["id"].integer());
    EXPECT_EQ(withFriends, std::vector{told["result"]["tiers"]["in"][0]["id"].integer()});
}

TEST_F(TournamentTest, ShowsBothEndsOfAClimb) {
    start();
    score(*client, 1'000'000);
    // The points may come in the notation of a floating-point number; the delta below shows that
    // they are read as a whole million.
    const Value climb = client->ask("EventAnimatedLeaderboard", {{"eventType", "2"}, {"pointsEarned", "1E+06"}});
    const engine::ValueList lines = climb["scores"].list();
    EXPECT_LT(lines.size(), 25u);
    // The list begins with the player at his new place and ends at rank 61, where he was without
    // points. It leaves out part of the board between.
    EXPECT_EQ(lines[0]["objectid"], climb["objectId"]);
    EXPECT_EQ(lines[0]["delta"].integer(), 1'000'000);
    EXPECT_EQ(lines[lines.size() - 1]["rank"].integer(), 61);
    // Asking for the climb doesn't add the points again.
    EXPECT_EQ(points(), 1'000'000);
}

TEST_F(TournamentTest, SendsItsPrizeOnceHoweverLongThePlayerWasAway) {
    startAlone();
    const std::string id = eventId(2);
    const std::int64_t end = events(2)[0]["end_time"].integer() + 1;
    score(*client, 6'500);
    // Hundreds of tournaments pass meanwhile, but only the one with points sends a letter.
    skip(400 * day);
    EXPECT_EQ(refusal("PlayerLevelUp"), "not enough experience"); // a refusal doesn't take the letter back
    ASSERT_EQ(client->rows("messages").size(), 1u);
    const engine::ValueMap letter = client->rows("messages").at("1");
    EXPECT_EQ(letter["folder"].integer(), 2);
    // The letter is dated to the end of the tournament, not to the day on which the player came
    // back.
    EXPECT_EQ(letter["send_time"].integer(), end);
    EXPECT_EQ(letter["metadata"].text(), R"({"eventId":)" + id + R"(,"prize":7,"score":6500,"rank":1})");
    EXPECT_EQ(points(), 0);
    // The finished run can still be asked for by its id.
    EXPECT_EQ(
        ranks(client->ask("EventLeaders", {{"eventId", id}, {"offset", "0"}, {"amount", "3"}, {"friendsOnly", "0"}})),
        "1001:1");

    for (const char *expected : {"", "opened already"})
        EXPECT_EQ(refusal("MessageOpenAttachment", {{"messageId", "1"}}), expected);
    // The prize is 55 coins on top of the 200 at the start.
    EXPECT_EQ(client->coins(), 255);

    // Neither a clock that is set back nor a day without points brings another.
    skip(-400 * day);
    score(*client, 100);
    skip(402 * day);
    client->ask("GetMe");
    EXPECT_EQ(client->rows("messages").size(), 1u);
}

TEST_F(TournamentTest, BringsTheRestOfThePrizeThatAWrongClockHasPaidTooEarly) {
    startAlone();
    const std::int64_t gems = client->number("currencies", "1", "amount");
    score(*client, 100);
    visitTomorrow();
    // The tournament isn't over by the right clock, yet the visit to tomorrow has paid 30 coins
    // for 100 points.
    EXPECT_EQ(prizes(), "30 ");
    score(*client, 6'000);
    visitTomorrow();
    // With 6100 points the prize is 55 coins, of which 30 are paid already.
    EXPECT_EQ(prizes(), "25 ");
    score(*client, 100'000);
    skip(day);
    client->ask("GetMe");
    // The better prize is 150 coins and 10 gems, so 95 coins are left after 30 and 25.
    EXPECT_EQ(prizes(), "95 ");
    EXPECT_EQ(client->number("currencies", "1", "amount"), gems + 10);
    skip(-day);
    visitTomorrow();
    // The same end is reached once more with the same points, and nothing is left to pay.
    EXPECT_EQ(prizes(), "");
}

// Before it was noted what a run has paid, that was all.
TEST_F(TournamentTest, PaysNothingAgainThatAnEarlierServerHasPaid) {
    startAlone();
    score(*client, 6'000);
    const std::string today = eventId(2);
    server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t player) {
        // Notes the run as ended, with no word of what it has paid. The visit to tomorrow must
        // then take it as paid in full.
        rows.at({"server", player, "ended_runs", today}).set("run", std::stoll(today)).set("prizes", 2);
    });
    visitTomorrow();
    EXPECT_EQ(prizes(), "");
}

TEST_F(TournamentTest, CountsAGameOverMidnightForTheNewDay) {
    startAlone();
    EXPECT_EQ(client->number("users", "", "daily_level"), 1);
    score(*client, 100);
    score(*client, 100);
    client->ask("GameBefore");
    client->report("GameAfterLoss");
    // Two wins have raised the level from 1 to 3; the lost game leaves it.
    EXPECT_EQ(client->number("users", "", "daily_level"), 3);

    client->ask("GameBefore");
    skip(16 * hour);
    // The total still adds up both days, 200 and 50, while the new tournament has only the 50.
    EXPECT_EQ(client->report("GameAfterWin", {{"points", "50"}})["totalScore"].integer(), 250);
    EXPECT_EQ(points(), 50);
    EXPECT_EQ(client->number("users", "", "daily_level"), 5) << "two levels, one for the new day and this one";
    EXPECT_EQ(std::to_string(client->number("users", "", "daily_level_event")), eventId(2));
    // The old day keeps its score from before midnight.
    EXPECT_EQ(leaders(2, 1)["me"]["score"].integer(), 200);
}

TEST_F(TournamentTest, CountsAReportOnceThatComesAgainOnTheNextDay) {
    startAlone();
    client->ask("GameBefore");
    const Value first = client->report("GameAfterWin", {{"points", "50"}});
    skip(day);
    // The repeated report gets a fresh time, but its points stay with the day of the first one.
    EXPECT_EQ(client->askAgain()["time"].integer(), first["time"].integer() + day);
    EXPECT_EQ(points(), 0);
    EXPECT_EQ(leaders(2, 1)["me"]["score"].integer(), 50);
}

TEST_F(TournamentTest, AnswersWhateverItIsAsked) {
    start();
    score(*client, 100);
    const std::string today = eventId(2);
    // Goes through 8 requests, 6 events and 7 other values, 336 in all, with numbers that are out
    // of range, not finite or missing.
    for (const char *name : {"EventSingleUpdate", "EventJoin", "EventScoreUpdate", "EventTierInfo", "EventLeaders",
                             "RoomTournamentInfo", "EventAnimatedLeaderboard", "SumGlobalEventDelta"})
        for (const std::string &event : std::vector<std::string>{today, "2", "0", "-999", "366000001", "2147483001"})
            for (const char *other : {"0", "1", "-2147483648", "2147483647", "1e999", "NaN", ""}) {
                Client::Fields fields;
                // The requests spell the key differently, so each gets the event under all four
                // names.
                for (const char *key : {"eventId", "eventID", "eventType", "event_type"})
                    fields.push_back({key, event});
                for (const char *key :
                     {"byType", "idIsType", "offset", "amount", "friendsOnly", "includeFriendData", "pointsEarned"})
                    fields.push_back({key, other});
                const Value answer = client->ask(name, fields);
                // Either a proper answer or a refusal with its reason.
                EXPECT_TRUE(answer["code"].integer() == 1 || answer["refused"].isText()) << name << event << other;
            }
    // Not one of them may change the score.
    EXPECT_EQ(points(), 100);
}

TEST_F(TournamentTest, PagesBackAWeek) {
    start();
    // -1 says that there is no tournament to turn to.
    EXPECT_EQ(leaders(2)["next_event_id"].integer(), -1);
    EXPECT_EQ(std::to_string(leaders(2, 1)["next_event_id"].integer()), eventId(2));
    // A negative number of days leads back just as a positive one does.
    EXPECT_EQ(leaders(2)["endTime"].integer() - leaders(2, -2)["endTime"].integer(), 2 * day);
    // Six days back there is still an older one to turn to; seven days back is the last.
    EXPECT_GT(leaders(2, 6)["prev_event_id"].integer(), 0);
    EXPECT_EQ(leaders(2, 7)["prev_event_id"].integer(), -1);
    EXPECT_EQ(leaders(2, -2'147'483'647)["refused"].text(), "too long ago");
}

TEST_F(TournamentTest, DoublesThePointsOfThoseWhoJoinedTheEvent) {
    start();
    EXPECT_EQ(events(6).at(0)["phase"].integer(), 0); // for Saturday
    const std::string id = eventId(6);
    skip(day);
    EXPECT_EQ(client->ask("EventSingleUpdate", {{"eventID", id}})["event"]["phase"].integer(), 1);
    // These points come before the player joins and count once.
    score(*client, 100);
    EXPECT_EQ(refusal("EventJoin", {{"eventId", id}}), "");
    score(*client, 1000);
    // 100, and twice the 1000 that were scored after joining.
    EXPECT_EQ(points(), 2100);
    skip(day);
    score(*client, 1000);
    // A day later the points count once again.
    EXPECT_EQ(points(), 1000);
}

TEST_F(TournamentTest, PaysGamesWithoutOne) {
    // An empty calendar means that no event runs at all. A win must still pay the coins found in
    // it, and the request to convert points must not be refused.
    table("calendar", "id|type|from|every|lasts");
    start();
    win(*client, {{"points", "100"}, {"coinsFound", "5"}});
    EXPECT_EQ(client->coins(), 205);
    EXPECT_EQ(refusal("PlayerConvertTournamentPoints"), "");
}
