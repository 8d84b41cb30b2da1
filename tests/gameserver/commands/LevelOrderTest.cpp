/*
 * Plays a game server through test clients to see which level it deals next. A table of 31 small
 * levels is written before the server starts. A helper then asks for a game and reports a win over
 * and over, noting the level dealt each time, and the tests compare these lists.
 */
#include "tests/gameserver/TablesFixture.h"

#include <algorithm>
#include <numeric>
#include <set>
#include <span>

class LevelOrderTest : public TablesFixture {
protected:
    // Later laps hold 31 - 12 = 19 levels, numbers 13 to 31.
    static constexpr int levels = 31, firstChapter = 12, ofLaterLap = levels - firstChapter;

    LevelOrderTest() {
        std::string rows = "id|status|face_down_stack|layout";
        for (int id = 1; id <= levels; ++id)
            rows += "\n" + std::to_string(id) +
                    R"(|Approved|9|{"rounds":[[{"x":0,"y":0,"z":1,"cardNum":0,"face_down":0,"rot":0}]],"stacks":[]})";
        table("levels", rows);
        start();
    }

    // The levels that the player wins one after another.
    static std::vector<int> won(Client &player, int games) {
        std::vector<int> dealt;
        for (int game = 0; game < games; ++game) {
            dealt.push_back(int(player.ask("GameBefore")["level_type"].integer()));
            player.report("GameAfterWin");
        }
        return dealt;
    }
};

TEST_F(LevelOrderTest, BringsTheOldLevelsBackInAnotherOrderWithoutTheFirstChapter) {
    Client other(*server, "another device");
    other.start();
    std::vector<int> inOrder(levels), later(ofLaterLap);
    std::iota(inOrder.begin(), inOrder.end(), 1);
    std::iota(later.begin(), later.end(), firstChapter + 1);

    std::set<std::vector<int>> laps;
    for (Client *player : {&*client, &other}) {
        std::vector<int> dealt = won(*player, levels);
        EXPECT_EQ(dealt, inOrder);
        for (int lap = 0; lap < 4; ++lap) {
            std::vector<int> order = won(*player, ofLaterLap);
            for (const int level : order) {
                // The last 19 / 2 = 9 levels dealt may not hold this one. The window reaches back
                // over the end of the lap before, so the first later lap can't open with 23 to 31.
                EXPECT_EQ(std::ranges::count(std::span(dealt).last(ofLaterLap / 2), level), 0) << "so soon again";
                dealt.push_back(level);
            }
            laps.insert(order);
            std::ranges::sort(order);
            EXPECT_EQ(order, later);
        }
    }
    EXPECT_EQ(laps.size(), 8u) << "each lap of each player has an order of its own";
}

TEST_F(LevelOrderTest, DealsALevelUntilItIsWon) {
    // 34 wins put the player three levels into the second lap, where the order is no longer plain
    // counting.
    won(*client, levels + 3);
    const std::int64_t lost = client->ask("GameBefore")["level_type"].integer();
    client->report("GameAfterLoss");
    EXPECT_EQ(won(*client, 1)[0], lost);
    EXPECT_NE(won(*client, 1)[0], lost);
}
