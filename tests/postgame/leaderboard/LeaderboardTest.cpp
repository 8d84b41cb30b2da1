/*
 * Follows a player's climb on the leaderboard, from the rows worked out of a list of scores to the
 * board that plays them and the bonus panel that brings the board up. The board passes through a
 * chain of hooks: resume() lets it go on and halt() leaves it standing, so a test can stop it at a
 * chosen moment and look. The tests of the board and the panel share one climb, from 250 to 1,650
 * points.
 */
#include "core/creation/Creation.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "postgame/leaderboard/ChickletAnimatedLeaderboard.h"
#include "postgame/leaderboard/SharedAnimatedLeaderboard.h"
#include "postgame/leaderboard/SharedBonusPoints.h"
#include "tests/support/GameTest.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

namespace {

// The name also serves as the id, by which Climb finds the player's own line; the score goes in as
// "delta".
ValueMap line(const std::string &name, int rank, double score) {
    return {{"objectid", name}, {"name", name}, {"rank", rank}, {"delta", score}};
}

TEST(ClimbTest, PutsThePlayerAtTheOldAndTheNewPlace) {
    struct Case {
        const char *what;
        ValueList scores;
        double before, now;
        const char *rows;
        int newRank;
    };
    // In "passing two" the 50 points from before lie below C with 60, so the old row stands fifth
    // and D moves from 5 to 6. Where nobody is passed there is a single own row, nothing moves and
    // Z keeps its 40. B with 50 isn't passed in "ties", as the player had as many before.
    const Case cases[] = {
        {"passing two",
         {line("A", 1, 90), line("me", 2, 80), line("B", 3, 70), line("C", 4, 60), line("D", 5, 10)},
         50,
         80,
         "1A 2new 3B 4C 5old 6D ",
         2},
        {"passing nobody skips no rank",
         {line("A", 1, 90), line("me", 2, 80), line("B", 3, 70), line("C", 4, 60), line("Z", 40, 1)},
         75,
         80,
         "1A 2old 3B 4C 40Z ",
         2},
        {"no points", {line("A", 1, 90), line("me", 2, 80), line("B", 3, 70)}, 80, 80, "1A 2old 3B ", 2},
        {"not listed", {line("A", 7, 90), line("B", 8, 70)}, 5, 80, "7A 8new 9B 10old ", 8},
        {"ties", {line("A", 1, 80), line("me", 2, 80), line("B", 3, 50)}, 50, 80, "1A 2old 3B ", 2},
        {"less than a point apart",
         {line("B", 3, 80.2), line("me", 2, 80.4), line("A", 1, 80.6)},
         80,
         80.4,
         "1A 2new 3B 4old ",
         2},
        {"alone", {}, 0, 80, "1old ", 1},
    };
    for (const Case &each : cases) {
        const Climb climb(each.scores, {"me", "Rosie", each.before, each.now});
        std::string rows;
        // Writes each row as its rank and a mark, "old" or "new" for the player's own rows and the
        // name for the others. A row is asked for "myold" first.
        for (const ValueMap &row : climb.rows)
            rows += convert::toText(row["rank"]) +
                    (row.has("myold")   ? "old"
                     : row.has("mynew") ? "new"
                                        : convert::toText(row["name"])) +
                    " ";
        EXPECT_EQ(rows, each.rows) << each.what;
        EXPECT_EQ(climb.myNewRank, each.newRank) << each.what;
    }
}

class LeaderboardTest : public GameTest {
protected:
    // Twenty others, a hundred points apart; the player climbs from 250 points to 1,650, the fifth place.
    static ValueList standings() {
        // The player's line comes first in the list although the rank is 5, so the board can't
        // rely on the order it is given.
        ValueList scores{line("7", 5, 1650)};
        // The others have 2,000 points down to 100. The fourth has 1,700 and the fifth 1,600, so
        // the player's 1,650 belong between them, and from the fifth on each rank is one higher.
        for (int i = 1; i <= 20; ++i)
            scores.add(line(std::to_string(100 + i), i + (i >= 5), 2100 - 100 * i));
        return scores;
    }
    static Ref<SharedAnimatedLeaderboard> makeBoard() {
        return SharedAnimatedLeaderboard::Make(standings(), 250, 1650, "7", "Rosie");
    }
};

TEST_F(LeaderboardTest, GoesThroughItsHooksAndSettlesAtTheNewPlace) {
    enter();
    const auto board = makeBoard();
    std::string order;
    char letter = 'a';
    // The hooks stand in the order in which the board should reach them, and each gets the next
    // letter. A hook left out, repeated or out of turn changes the text.
    for (Hook *hook :
         {&board->hookBeforeSlideIn, &board->hookBeforeScrollToOldScore, &board->hookBeforeLift,
          &board->hookBeforeScrollToNewScore, &board->hookBeforeLower, &board->hookBeforeSlideOut, &board->hookEnd})
        hook->add(nobody, [&, own = letter++](const Hook::Ref &run) {
            order += own;
            run->resume();
        });
    // This listener keeps the run and doesn't resume it, so the board stands still before it
    // slides out and its rows can be checked at leisure.
    Hook::Ref held;
    board->hookBeforeSlideOut.add(
        nobody, [&](const Hook::Ref &run) { held = run; }, -1);
    player.step(20);
    ASSERT_TRUE(held);
    // Counted from zero, this is the fifth row, which fits the rank of 5 below.
    EXPECT_EQ(board->myChicklet()->object().siblingIndex(), 4u);
    EXPECT_TRUE(player.shows("rows/chickletAnimatedLeaderboard[4]", "Rosie")) << player.tree("rows");
    EXPECT_TRUE(player.shows("rows/chickletAnimatedLeaderboard[4]", "1,650"));
    EXPECT_TRUE(player.shows("rows/chickletAnimatedLeaderboard[4]/rank", "5"));
    held->resume();
    player.step(1);
    EXPECT_EQ(order, "abcdefg");
    // After the last hook the board removes itself, and the reference to it becomes empty.
    EXPECT_FALSE(board);
}

// "1,400" beside a shown "250" would be read as one number.
TEST_F(LeaderboardTest, HidesTheScoreWhilePointsGoIntoIt) {
    enter();
    const auto board = makeBoard();
    // Halted here, the board hasn't begun to raise the score, so the test alone decides what
    // happens to the row.
    board->hookBeforeScrollToNewScore.add(nobody, [](const Hook::Ref &run) { run->halt(); });
    player.step(20);
    const auto row = board->myChicklet();
    const auto shownSize = [&] { return row->scoreObj()->transform().localScale().x; };
    // The score doesn't vanish at once: it still has its full size right after the call and has
    // shrunk to nothing 0.4 seconds later.
    row->receive(Helpers::create("ui/pill"));
    EXPECT_EQ(shownSize(), 1);
    player.step(0.4);
    EXPECT_EQ(shownSize(), 0);
    // Counting up to the new score brings it back.
    row->animateScore(1650);
    player.step(0.4);
    EXPECT_EQ(shownSize(), 1);
}

TEST_F(LeaderboardTest, StaysAfterAHaltAndTakesItsLiftedRowAlongWhenDestroyed) {
    enter();
    const auto board = makeBoard();
    board->hookBeforeLower.add(nobody, [](const Hook::Ref &run) { run->halt(); });
    player.step(20);
    ASSERT_TRUE(board);
    const auto row = board->myChicklet();
    // The lifted row hangs in the topmost layer and no longer under the board. Destroying the
    // board's object wouldn't take it along by itself, so the board has to see to it.
    EXPECT_EQ(row->object().parent(), CanvasManager::GetLayer(CanvasManager::Layer::TopMost));
    board->object().destroy();
    player.step(0.1);
    EXPECT_FALSE(row);
}

TEST_F(LeaderboardTest, BonusPointsLeaveWhateverTheServerAnswers) {
    enter();
    const std::string whole = json::encode(
        ValueMap{{"code", 1}, {"scores", standings()}, {"prevScore", 250}, {"currentScore", 1650}, {"objectId", "7"}});
    // Besides the whole answer there is one with code 0, one without scores and one with no scores
    // and a text for a number. The panel has to cope with each of them.
    for (const std::string &answer : {whole, std::string(R"({"code": 0})"), std::string(R"({"code": 1})"),
                                      std::string(R"({"code": 1, "scores": [], "prevScore": "x"})")}) {
        SCOPED_TRACE(answer.substr(0, 50));
        server.answers["EventAnimatedLeaderboard"] = answer;
        const auto panel = SharedBonusPoints::Make(12500);
        player.step(0.9);
        EXPECT_TRUE(player.shows("bonusPoints", "12,500"));
        // The board has to come for the whole answer and must stay away for the others.
        EXPECT_EQ(player.until("SharedAnimatedLeaderboard/container", 3), answer == whole);
        player.step(12);
        // The panel goes in each case, with or without a board, and no board is left behind for
        // the next round.
        EXPECT_FALSE(panel);
        EXPECT_FALSE(Scene::first<SharedAnimatedLeaderboard>());
    }
    // The server gets the plain digits, not the "12,500" that the panel shows.
    EXPECT_EQ(server.parameter("EventAnimatedLeaderboard", "pointsEarned"), "12500");
}

TEST_F(LeaderboardTest, AStreakCellShowsItsScore) {
    enter();
    const auto cell =
        Helpers::create("chicklet/chickletStreakOfTheWeek", {}, CanvasManager::GetLayer(CanvasManager::Layer::Modal));
    // The cell is filled through its dispatcher, from a map as a row would bring it; the score
    // ends up in the child called "level", with its thousands set apart.
    cell->component<TieInDispatcher>()->dispatch(ValueMap{{"objectid", "12"}, {"score", 1234}});
    player.step(0.1);
    EXPECT_TRUE(player.shows("chickletStreakOfTheWeek/level", "1,234"));
}

} // namespace
