/*
 * A table of cases feeds TierStanding with decoded answers and checks the current tier, the next
 * one and the way between them. An id of 0 in the table stands for no tier.
 */
#include "progression/tournaments/TierStanding.h"

#include "engine/value/Json.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

using TierStandingTest = EngineTest;

TEST_F(TierStandingTest, FindsTheTiersAndTheWayBetweenThem) {
    const std::string lead = R"({"id": 10, "enter_score": 900})";
    const std::string low = R"({"id": 9, "enter_score": 100, "exit_score": 500})";
    const std::string top = R"({"id": 1, "enter_score": 500, "exit_score": 500})";
    const struct {
        std::string in, ahead;
        int score, current, next;
        float progress;
        int pointsNeeded;
    } cases[] = {{low, lead + "," + top, 200, 9, 1, 0.25f, 300},
                 {lead, low, 50, 0, 9, 0.5f, 50},
                 {top, lead, 500, 1, 0, 1, 0},
                 {low, top, 700, 9, 1, 1, 0},
                 {"", "", 0, 0, 0, 0, 0}};
    for (const auto &each : cases) {
        SCOPED_TRACE(each.score);
        const TierStanding standing(json::decode(R"({"tiers": {"in": [)" + each.in + R"(], "ahead": [)" + each.ahead +
                                                 R"(]}, "status": {"score": )" + std::to_string(each.score) + "}}"));
        EXPECT_EQ(standing.current() ? standing.current()->id : 0, each.current);
        EXPECT_EQ(standing.next() ? standing.next()->id : 0, each.next);
        EXPECT_EQ(standing.progress(), each.progress);
        EXPECT_EQ(standing.pointsNeeded(), each.pointsNeeded);
        EXPECT_TRUE(!standing.current() || standing.progressTowards(*standing.current()) == 1);
    }
}

} // namespace
