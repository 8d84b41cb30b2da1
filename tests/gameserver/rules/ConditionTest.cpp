/*
 * Checks how conditions written in a table's cells are judged, and which cells keep the server
 * from starting. The first test gives every condition a row of its own among the achievements and
 * claims each: a claim that isn't refused means that the condition is met. The second writes one
 * faulty mission at a time and expects start() to throw an error with the file, the line and the
 * cause. The helpers only put together the JSON text of conditions.
 */
#include "tests/gameserver/TablesFixture.h"

using ConditionTest = TablesFixture;

namespace {

// What is given as more goes in unchanged before the closing brace, so it must begin with a comma,
// as in ,"object":"alliance".
std::string coins(const std::string &comparison, int target, const std::string &more = {}) {
    return R"({"type":"cell","rowSet":"currencies","rowKey":2,"column":"amount","operator":")" + comparison +
           R"(","target":)" + std::to_string(target) + more + "}";
}

// Compares the player's last request with a moment that lies offset seconds from now. The claim
// itself has just been made, so an offset of -3600 isn't met and one of 3600 is.
std::string beganBefore(int offset) {
    return R"({"type":"cell","rowSet":"users","rowKey":"","column":"last_request","operator":"<",)"
           R"("target":{"type":"time","offset":)" +
           std::to_string(offset) + "}}";
}

// Each side gets a list of its own, so both are passed without brackets.
std::string either(const std::string &one, const std::string &other) {
    return R"([{"type":"expression","operator":"or","ml":[[)" + one + "],[" + other + "]]}]";
}

} // namespace

TEST_F(ConditionTest, IsMetAsInTheGame) {
    // The player begins with 200 coins: "<" 200 fails and "<" 201 holds. Conditions in a list must
    // all be met, also in nested lists, so 200 coins don't help where 21 gems are missing. A "req"
    // says when its condition counts at all: more than 200 coins is not asked for, because the
    // "req" of fewer than 5 coins doesn't hold. The cases with fixed times need a clock between
    // 1700000000 and 1900000000.
    const std::vector<std::pair<std::string, bool>> cases{
        {"", true},
        {"1", true},
        {"0", false},
        {"needs 200 coins, 21 gems", false},
        {"[" + coins("<", 200) + "]", false},
        {"[[" + coins("<", 201) + "]," + coins("=", 200) + "]", true},
        {"[" + coins(">", 200) + "]", false},
        {"[" + coins(">", 200, R"(,"req":[)" + coins("<", 5) + "]") + "]", true},
        {"[" + coins(">=", 1, R"(,"object":"alliance")") + "]", false},
        {either(coins(">", 500), coins("<", 5)), false},
        {either(coins(">", 500), coins(">", 5)), true},
        {R"([{"type":"time","operator":">=","target":1900000000}])", false},
        {R"([{"type":"time","operator":"between","start_time":1700000000,"end_time":1900000000}])", true},
        {R"([{"type":"timeUnlock","time":0}])", false}, // nothing has started
        {"[" + beganBefore(-3600) + "]", false},
        {"[" + beganBefore(3600) + "]", true},
    };
    // A row's id is its place among the cases, which the claims below use as typeId. There is no
    // payout column, so no claim changes the coins that later cases compare.
    std::string rows = "id|requires";
    for (std::size_t i = 0; i < cases.size(); ++i)
        rows += "\n" + std::to_string(i) + "|" + cases[i].first;
    table("achievements", rows);
    start();
    for (std::size_t i = 0; i < cases.size(); ++i)
        EXPECT_EQ(refusal("AchievementClaim", {{"typeId", std::to_string(i)}}).empty(), cases[i].second)
            << cases[i].first;
}

TEST_F(ConditionTest, WhatIsNotUnderstoodIsAMistakeInTheTable) {
    // A bar separates the cells: "[]|40" puts 40 into payout, and "[]||needs" leaves payout empty
    // and fills in_game_cost. Amounts are tried out level by level: linear/90/-1 gives 90 - 90 = 0
    // at level 90 and 90 - 91 = -1 at level 91, which is the level the message names.
    const std::vector<std::pair<std::string, std::string>> cases{
        {R"([{"type":"method","method":"IsLucky"}])", R"(requires: the server doesn't understand the type "method")"},
        {"need 3 more wins",
         "requires: this is neither words such as \"needs 3 wins\" or \"gives 40 coins\" nor a list of tokens"},
        {"gives 3 wins", R"(requires: the server doesn't understand the operator "+=")"},
        {"needs lineal/1/2 wins", R"(requires: the server doesn't understand the amount "lineal/1/2")"},
        {R"([{"type":"timeUnlock","tiem":5}])",
         R"(requires: the server doesn't understand the time "{"type":"timeUnlock","tiem":5}")"},
        {"[]|gives -5 wins", R"(payout: the server doesn't understand the amount "-5")"},
        {"[]|40", "payout: a number alone doesn't say of what; write \"needs 40 coins\" or \"gives 40 coins\""},
        {"[]|gives fifty/1/2 coins", R"(payout: the server doesn't understand the amount "fifty/1/2")"},
        {"[]|gives linear/50 coins", R"(payout: the server doesn't understand the amount "linear/50")"},
        {"[]|gives linear/50/5/x coins", R"(payout: the server doesn't understand the amount "linear/50/5/x")"},
        {"[]|gives range/1/5 coins", R"(payout: the server doesn't understand the amount "range/1/5")"},
        {"[]|gives index/0/1/5/2 coins", R"(payout: the server doesn't understand the amount "index/0/1/5/2")"},
        {"[]|gives linear/1/0.5 coins", R"(payout: the server doesn't understand the amount "linear/1/0.5")"},
        {"[]||needs points/10/20/30 coins",
         R"(in_game_cost: the server doesn't understand the amount at level 0 of "points/10/20/30")"},
        {"[]||needs expo/8/0.25/2 coins", R"(in_game_cost: the server doesn't understand the amount "expo/8/0.25/2")"},
        {"[]||needs linear/90/-1 coins",
         R"(in_game_cost: the server doesn't understand the amount at level 91 of "linear/90/-1")"},
        {R"([]|[{"type":"chanceDrop","group":1}])", R"(payout: the server doesn't understand the type "chanceDrop")"},
        {"needs 3 wins", R"(a mission that comes anew must ask for more, as in "needs 3 more wins", without a "req")"},
        {R"([{"type":"cell","rowSet":"stats","rowKey":"wins","column":"c","operator":">=","target":3,"relative":1,)"
         R"("req":[{"type":"timeUnlock","time":5}]}])",
         R"(a mission that comes anew must ask for more, as in "needs 3 more wins", without a "req")"},
    };
    for (const auto &[cells, mistake] : cases) {
        table("missions", "id|requires|payout|in_game_cost\n1|" + cells);
        try {
            start();
            // Reached only if the server has started in spite of the mistake.
            ADD_FAILURE() << cells;
        } catch (const std::runtime_error &error) {
            EXPECT_EQ(error.what(), assets + "/tables/missions.tsv:2: " + mistake);
        }
    }
}
