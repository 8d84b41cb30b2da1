/*
 * These tests play through the tournament screens of a staged game: ranks, prizes, results of the
 * day before and the news. Scores are handed straight to the server command, after which a restart
 * or a move of the clock lets the lobby find them. Steps are written as lines for perform, and the
 * rest is read from the scene or from what the player holds. The last fixture repeats the way from
 * the prize to the ranks under several kinds of network trouble, where the gems must come out the
 * same.
 */
#include "contract/Currency.h"
#include "core/values/Formatting.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/scoring/ScoreManager.h"
#include "progression/tournaments/ChickletTournamentInfo.h"
#include "progression/tournaments/ModalNewsToday.h"
#include "progression/tournaments/ModalPastResults.h"
#include "progression/tournaments/ModalTournamentInfo.h"
#include "server/commands/catalogue/GameCommands.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class TournamentScreensTest : public StagedGameTest {
protected:
    static constexpr int gemsAtFirst = 120;
    static constexpr int gemsOfLegend = 10;

    void enter(const std::string &options = "") {
        perform("options --template contexts/contextMain --player contender --time 2027-03-02T15:00 " + options +
                "; wait 1");
    }
    // The lobby shows them from the next start on.
    void score(int points) {
        // The points are first owned as a currency and then turned into a tournament score by the
        // command, so this order matters.
        perform("own currencies 5 " + std::to_string(points));
        Server::PlayerConvertTournamentPoints(nullptr);
        perform("wait 1");
    }
    void winYesterday() {
        enter();
        score(9'000'000);
        // The day has to end before there is a result to collect, and the restart makes the lobby
        // show it.
        perform("skip 1d; restart; until modalPastResults/collect 20; wait 1");
    }
    // Waits until the player sees that, and asks for another try whenever the game offers one.
    void tryAgainUntil(const std::string &name) {
        // Each round waits up to a second for the name before it looks for something to retry.
        // After 120 rounds it returns without a check of its own, so a caller has to test
        // afterwards that the screen is there.
        for (int second = 0; second < 120 && !stage.driver().until(name, 1); ++second)
            if (Scene::find("modalConnectionError"))
                perform("tap modalConnectionError/retry");
            else if (stage.driver().until("leaders/retry", 0.1))
                perform("tap leaders/retry");
    }
    int gems() { return held("currencies", std::to_string(Currency::Gems)); }
};

TEST_F(TournamentScreensTest, ThePlayerOutsideTheLeadersComesLast) {
    enter();
    score(8000);
    perform("restart; tap buttonTournament; until tournamentRank; wait 1; expect currentTierName Cowhand");
    const auto rows = Scene::all<ChickletTournamentInfo>();
    // 25 leaders and the player's own row, which is added because 8000 points are not enough to be
    // among them.
    ASSERT_EQ(rows.size(), 26u);
    EXPECT_EQ(rows.back()->find<Text>("face/middle/name")->text(), "Rosie");

    const auto list = rows.back()->object().componentAbove<ScrollView>();
    perform("tap prizes; until StateHere; wait 1.5; expect tiers Top 75%; tap buttonBack; wait 1");
    // The list comes back from the prizes with its inertia off and gets it back within half a
    // second; a list that stayed without it would fail the second check.
    EXPECT_FALSE(list->inertia());
    perform("wait 0.5");
    EXPECT_TRUE(list->inertia());

    // Even in a state that hides the ranks, the back button has to close the screen.
    Scene::first<ModalTournamentInfo>()->toStateByName("StateBackground");
    perform("wait 0.1; gone tournamentRank; tap buttonBack; gone modalTournamentInfo");
}

TEST_F(TournamentScreensTest, MidnightBringsTheNextTournament) {
    enter();
    score(8000);
    // Nine hours from 15:00 lead past midnight while the ranks of an earlier day are open. The
    // screen has to turn to the new day by itself, with a score of 0.
    perform("restart; tap buttonTournament; until tournamentRank; wait 1; tap earlier; wait 1; skip 9h; wait 2");
    perform("expect day Today's ranks; expect tournamentScore 0; expect StateActive/timeLeft 23h 59m; look");
}

TEST_F(TournamentScreensTest, TheLobbyCatchesUpAfterAWeeksSleep) {
    enter();
    score(8000);
    // The game is not restarted after the week, so the open lobby must find the current tournament
    // itself. The clock is a little past 15:00 again, which leaves 8h 59m.
    perform("restart; wait 2; skip 7d; wait 2; tap buttonTournament; until tournamentRank; wait 1");
    perform("expect StateActive/timeLeft 8h 59m");
    // The result of 2 March is still waiting and appears when the lobby is opened anew.
    perform("open contexts/contextMain; until modalPastResults/collect 20; wait 1; expect date 02 March");
}

TEST_F(TournamentScreensTest, TheLevelsOfTheLobbyGoOnTowardsTheNextGiftAtMidnight) {
    perform("options --template contexts/contextMain --player thriving --time 2027-03-01T12:00");
    perform("until sharedLevelArcNodeFinal/gift; wait 2");
    // On the last level of the first group.
    (*Game::Me())["users"]->getOrCreate({""})->set("daily_level", 10);
    Game::Me()->personal()->set("level_group_payout", 0);
    perform("wait 0.2; expect sharedLevelArcNodeFinal StateCurrent; look");
    // Twelve hours from noon bring the next day while the lobby stays open, so the row of levels
    // must change without a restart.
    perform("skip 12h; wait 2; expect sharedLevelArcNodeFinal StateNoGift");
    // Three levels further than the gift, and one for coming back.
    perform("expect levelArc/slot[5] StatePresent; expect levelArc/slot[5] 5");
}

TEST_F(TournamentScreensTest, DoublePointsThatBeganInTheNightAreShownAndCountedAtOnce) {
    perform("options --template contexts/contextMain --player contender --level 901 --time 2027-03-03T16:00");
    // The lobby is already open when the clock moves from 16:00 to 18:00. The double points have
    // to be noticed there, not just at a start.
    perform("wait 1; skip 2h; wait 3; tap buttonPlay; play 99; until buttonCancel 30; tap buttonCancel");
    perform("until sharedPostGameDoublePoints/label 20");
    // The plain score is read before the result is sent, since the figure for today must be
    // exactly twice as large.
    const int points = Game::Context<ScoreManager>()->score();
    perform("result; wait 3; expect today/number " + Helpers::Grouped(2 * points));
}

TEST_F(TournamentScreensTest, TheLargestFiguresFitInTheWordiestLanguage) {
    enter("--language German --size 1440x1080");
    score(987'654'321);
    perform("restart; tap buttonTournament; until StateMaxTier; wait 1; expect tournamentScore 987.654.321; look");
    // With this score the player is one of the 25 leaders, so no extra row follows.
    EXPECT_EQ(Scene::all<ChickletTournamentInfo>().size(), 25u);
    perform("tap prizes; until StateHere; wait 1.5; look");
    perform("skip 1d; restart; until modalPastResults/collect 20; wait 1; expect date Dienstag, 2. März 2027; look");
}

TEST_F(TournamentScreensTest, RefusedListsSaySoAndComeWithAnotherTry) {
    enter();
    // Leaders are kept for two minutes, so time has to pass before a refusing network can make a
    // difference.
    perform("skip 2m; network refusing; tap buttonTournament; until leaders/retry; wait 1; expect currentTierName "
            "None; look");
    // Having no tier because the list failed must not look like having reached the highest one.
    EXPECT_FALSE(stage.driver().until("StateMaxTier", 0.1));
    perform("network good; tap leaders/retry; until chickletTournamentInfo; expect currentTierName Greenhorn");
    perform(
        "network refusing; tap earlier; until leaders/retry; network good; tap later; until chickletTournamentInfo");
    perform("network refusing; tap prizes; until tiers/retry; network good; tap tiers/retry; until StateHere");
}

TEST_F(TournamentScreensTest, TheNewsShowTheBestPrizeOrNothing) {
    enter();
    ModalNewsToday::Make();
    perform("wait 1; expect modalNewsToday The Pellwick Cup; expect modalNewsToday/payout 150; look");
    // Ten hours from 15:00 are beyond the end of the tournament. The time left stops at 0s, and
    // joining then just closes the news.
    perform("skip 10h; wait 0.1; expect modalNewsToday/timeLeft 0s; tap join; gone modalNewsToday; skip 5d");
    const auto without = ModalNewsToday::Make();
    perform("wait 0.05");
    // Five days later there is nothing to announce, and the news must be gone after a moment.
    EXPECT_FALSE(without);
}

TEST_F(TournamentScreensTest, AResultThatIsLeftUnpaidComesAgain) {
    winYesterday();
    // The collection is refused, yet the player must get back to the lobby, with the gems
    // unchanged.
    perform("tap first/taken; tap modalPlayerCard/buttonClose; network refusing; tap modalPastResults/collect; tap "
            "okay; gone "
            "modalPastResults; network good; until buttonPlay");
    EXPECT_EQ(gems(), gemsAtFirst);

    int wentOn = 0;
    // Going back has to call the callback exactly once, or whatever waits for the results would
    // hang or go on twice.
    ModalPastResults::Make((*Game::Me())["messages"]->first(), [&] { ++wentOn; })->processBackInput();
    perform("wait 1");
    EXPECT_EQ(wentOn, 1);

    // The game is killed between collecting and claiming. The prize must be there after the
    // restart, and just once: 120 + 10 gems.
    perform("restart; until modalPastResults/collect 20; tap modalPastResults/collect; until modalItemReceived/claim; "
            "restart killed; tap buttonTournament");
    EXPECT_EQ(gems(), gemsAtFirst + gemsOfLegend);
}

class TournamentsInTroubleTest : public TournamentScreensTest, public testing::WithParamInterface<const char *> {
protected:
    void duringTrouble(const std::string &lines) {
        // Some kinds of trouble produce answers that can't be parsed; the error this logs is
        // expected here and must not fail the test.
        perform("allow Error parsing server response");
        perform("network " + std::string(GetParam()) + "; " + lines + "; wait 4; network good");
    }
};

TEST_P(TournamentsInTroubleTest, ThePrizeIsPaidOnceAndTheScreensCanBeLeft) {
    winYesterday();
    duringTrouble("tap modalPastResults/collect");
    // Where the trouble ends in a message, the results close unpaid and return with a restart.
    // Otherwise the game offers another try, which the loop below takes.
    if (Scene::find("modalMessage"))
        perform("tap okay; gone modalPastResults; restart; wait 2; tap modalPastResults/collect");
    tryAgainUntil("modalItemReceived/claim");
    perform("tap modalItemReceived/claim; gone modalPastResults; wait 2");
    EXPECT_EQ(gems(), gemsAtFirst + gemsOfLegend);
    // What the screen shows must agree with what the player holds, even after a prize that took
    // several tries.
    EXPECT_EQ(shown(Currency::Gems), gems());

    duringTrouble("tap buttonTournament; wait 0.5; tap prizes; wait 0.5; tap buttonBack");
    tryAgainUntil("chickletTournamentInfo");
    // The long wait leaves time for answers still on their way, which must not keep the player
    // from leaving the screen.
    perform("wait 12; tap buttonBack; gone modalTournamentInfo; until buttonPlay");
}

INSTANTIATE_TEST_SUITE_P(Networks, TournamentsInTroubleTest,
                         testing::Values("gone", "late", "silent", "failing", "refusing", "nonsense"));

} // namespace
