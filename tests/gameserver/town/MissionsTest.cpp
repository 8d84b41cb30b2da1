// The shipped daily missions, and the statistics that their goals count.
#include "engine/value/Convert.h"
#include "tests/gameserver/TablesFixture.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

constexpr int day = 24 * 60 * 60;

// Compares what the tables offer with what the player has: turns() reads the server's tables, and
// live() the client's rows. The missions in one list are rivals, of which one is active on a day.
class MissionsTest : public TablesFixture {
protected:
    // The shipped daily missions. Each list takes turns; one without a slot is always there.
    std::vector<std::vector<std::string>> turns() const {
        // A mission without a slot gets a key of its own, so that 9 becomes "always 9" and forms a
        // list of one. Without this such missions would share a slot and look like rivals.
        std::map<std::string, std::vector<std::string>> slots;
        for (const auto [id, mission] : server->tables().rows("missions"))
            if (mission["group"].integer() == 1)
                slots[mission["slot"].integer() ? engine::convert::toText(mission["slot"])
                                                : "always " + std::string(id)]
                    .emplace_back(id);
        std::vector<std::vector<std::string>> turns;
        for (const auto &[slot, missions] : slots)
            turns.push_back(missions);
        return turns;
    }
    std::set<std::string> live() {
        std::set<std::string> ids;
        for (const auto &[id, mission] : client->rows("missions"))
            if (mission["active"].integer() == 1)
                ids.insert(id);
        return ids;
    }
    auto statistic(const std::string &name) { return client->number("stats", name, "c"); }
};

TEST_F(MissionsTest, TakeTurnsFromMidnightToMidnightHoweverRarelyThePlayerComes) {
    start();
    const auto all = turns();
    // Guards the lines below, since the maximum of an empty range is undefined.
    ASSERT_GE(all.size(), 4u);
    const std::size_t longest = std::ranges::max(all, {}, &std::vector<std::string>::size).size();
    // A turn that followed from the date alone would fail here: in a list of four, a player who
    // comes every second day would meet just two of them. As many visits as the longest list has
    // missions must be enough to see them all.
    for (const int daysBetween : {1, 2, 3}) {
        std::set<std::string> seen;
        for (std::size_t visits = 0; visits < longest; ++visits, clock.step(daysBetween * day)) {
            client->ask("MissionSync");
            // The reset time is put at midnight, whatever the hour of the visit.
            EXPECT_EQ(client->number("mission_groups", "1", "last_reset_time") % day, 0);
            const std::set<std::string> today = live();
            for (const auto &rivals : all)
                EXPECT_EQ(std::ranges::count_if(rivals, [&](const auto &id) { return today.contains(id); }), 1);
            seen.insert(today.begin(), today.end());
        }
        for (const auto &rivals : all)
            for (const std::string &id : rivals)
                EXPECT_TRUE(seen.contains(id)) << id << " never comes to who plays every " << daysBetween << " days";
    }
}

TEST_F(MissionsTest, GoOnWhenAClockThatWasAYearAheadIsPutRight) {
    start();
    const double today = clock.utc();
    for (const double now : {today + 365 * day, today, today + day}) {
        clock.setUtc(now);
        client->ask("MissionSync");
        // The integer division cuts the time down to midnight, as 100000 becomes 86400. The reset
        // time must follow the clock backwards too, or no new day would begin until the year had
        // passed.
        EXPECT_EQ(client->number("mission_groups", "1", "last_reset_time"), std::int64_t(now) / day * day);
        EXPECT_EQ(live().size(), turns().size());
    }
}

TEST_F(MissionsTest, KeepTheirProgressWhileTheClockIsWrong) {
    // One win completes 102 and leaves 101 half done, which gives both a claim and a partial count
    // that could get lost.
    table("missions",
          "id|group|requires|payout\n101|1|needs 2 more wins|gives 31 coins\n102|1|needs 1 more win|gives 1 coin");
    start();
    const double today = clock.utc();
    client->ask("MissionSync");
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "102"}}), "");
    // Each wrong day is followed by a return to the right one, so a loss in either direction would
    // show up below.
    for (const int days : {-365, -1, 1, 2, 365, -400})
        for (const double now : {today + days * day, today}) {
            clock.setUtc(now);
            client->ask("MissionSync");
        }
    clock.setUtc(today + 30 * day);
    client->ask("MissionSync");
    // This win belongs to the day a month ahead. If it counted for today as well, 101 would have
    // two wins and could be claimed below.
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "102"}}), "") << "the mission of that day";
    clock.setUtc(today);
    client->ask("MissionSync");
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "101"}}), "not reached");
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "102"}}), "claimed already");
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "101"}}), "");
    // A day that really is new clears the count, in contrast to the returns above.
    clock.step(day);
    client->ask("MissionSync");
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "101"}}), "not reached");
}

TEST_F(MissionsTest, CountAGoalThatADesignerHasChangedFromThenOn) {
    // The players are kept in a file, so that they survive the second start with the changed
    // table.
    const std::string head = "id|group|requires|payout\n101|1|", players = assets + "/players.db";
    table("missions", head + "needs 1 more stampede|gives 31 coins");
    start(players);
    client->ask("MissionSync");
    // These wins do not serve the stampede goal. They must not serve the new goal either, although
    // it counts wins: it starts from zero when the player next syncs.
    for (int game = 0; game < 3; ++game)
        win(*client);
    client.reset();
    table("missions", head + "needs 2 more wins|gives 31 coins");
    start(players);
    client->ask("MissionSync");
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "101"}}), "not reached");
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "101"}}), "");
}

TEST_F(MissionsTest, ComeAnewHoweverManyLettersAreUnread) {
    table("missions", "id|group|requires|payout\n101|1|needs 1 more win|gives 31 coins");
    std::string letters;
    // Writes a thousand letters, with a comma before all but the first.
    for (int id = 5001; id <= 6000; ++id)
        letters += (letters.empty() ? "\"" : ", \"") + std::to_string(id) + R"(": {"sender": 0})";
    // The stream is a temporary that closes at the end of this statement, so the file is complete
    // before the server starts.
    std::ofstream(assets + "/newPlayer.json") << R"({"messages": {)" << letters << "}}";
    start();
    client->ask("MissionSync");
    win(*client);
    clock.step(day);
    EXPECT_EQ(refusal("MissionSync"), "");
    // The thousand letters stay, and the mission that was reached but not claimed adds one.
    EXPECT_EQ(client->rows("messages").size(), 1001u);
}

TEST_F(MissionsTest, SendsWhatWasLeftUnclaimedOnce) {
    // The amounts differ so that the attachment tells which mission it pays. After one win 101 is
    // reached and left, 102 is claimed, and 103 stands at one of two.
    table("missions", "id|group|requires|payout\n"
                      "101|1|needs 1 more win|gives 31 coins\n"
                      "102|1|needs 1 more game|gives 32 coins\n"
                      "103|1|needs 2 more wins|gives 33 coins");
    start();
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "102"}}), "");
    clock.step(day);
    client->ask("GameBefore");
    EXPECT_EQ(refusal("MissionClaim", {{"missionType", "101"}}), "not reached") << "a game begins the new day too";
    client->ask("MissionSync");
    // A second new day, on which nothing was reached, must not send the letter again.
    clock.step(day);
    client->ask("MissionSync");
    std::vector<std::string> attachments;
    for (const auto &[key, letter] : client->rows("messages"))
        if (engine::convert::toText(letter["body"]) == "600")
            attachments.push_back(letter["attachment"].text());
    ASSERT_EQ(attachments.size(), 1u);
    EXPECT_NE(attachments[0].find("31"), std::string::npos);
    // One was claimed and one was paid by letter, and both count as done.
    EXPECT_EQ(statistic("missions_done"), 2);
}

TEST_F(MissionsTest, CountsWhatGamesBring) {
    start();
    client->ask("GameBefore");
    for (const char *powerUp : {"1", "7", "10"})
        client->ask("GamePowerupUse", {{"powerUpType", powerUp}});
    client->report("GameAfterWin",
                   {{"points", "700"}, {"coinsFound", "30"}, {"stampedeMode", "1"}, {"quickDrawRewards", "2"}});
    win(*client, {{"coinsFound", "-10"}});
    client->ask("GameBefore");
    client->report("GameAfterLoss", {});
    win(*client);
    // The negative coins of the second game are ignored, so 30 remain. Two wins, a loss and a win
    // give four games and a best streak of 2. Of the three power-ups one counts as a wild and one
    // as a pocket.
    const std::map<std::string, int> expected{
        {"games_finished", 4}, {"coins_brought_home", 30}, {"stampede_wins", 1},
        {"gallery_prizes", 2}, {"power_ups_played", 3},    {"wilds_played", 1},
        {"pockets_played", 1}, {"win_streak_best", 2},     {"points_scored", 700}};
    for (const auto &[name, amount] : expected)
        EXPECT_EQ(statistic(name), amount) << name;
}

} // namespace
