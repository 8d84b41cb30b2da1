// What waits for the player in the lobby, with the game's own server behind each kind of network.
#include "engine/draw/CanvasGroup.h"
#include "engine/input/Input.h"
#include "engine/object/Scene.h"
#include "postgame/experience/ModalPlayerLevelUp.h"
#include "postgame/experience/SharedOneUpText.h"
#include "postgame/experience/SharedPendingXP.h"
#include "postgame/leaderboard/SharedAnimatedLeaderboard.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class LobbyProgressTest : public StagedGameTest {
protected:
    // The time is fixed, so that prizes and tournaments which depend on the day are the same in
    // each run. Tests begin once the play button is there.
    void SetUp() override {
        perform("options --template contexts/contextMain --player thriving --time 2027-03-01T12:00; until buttonPlay");
    }

    // Taps whatever asks for it, until nothing has for so many seconds.
    void tapThrough(int patience) {
        // Each pass lasts a second, and a tap starts the count of quiet ones again. Buttons are
        // tried in the order of the list, and one pass may tap several.
        for (int quietSeconds = 0, taps = 0; quietSeconds < patience; ++quietSeconds) {
            // A dialog that keeps coming back would hold the loop for ever; after twenty taps the
            // test fails and prints the tree instead. The assertion leaves only this helper, not
            // the test that called it.
            ASSERT_LT(taps, 20) << stage.driver().tree();
            perform("wait 1");
            for (const char *button : {"modalConnectionError/retry", "okay", "claim", "continue"})
                if (stage.driver().until(button, 0) && stage.driver().tap(button)) {
                    ++taps;
                    quietSeconds = 0;
                }
        }
    }
    // Steps the game until a T is in the scene or the time is up. Where a test expects false, the
    // call also serves as the wait.
    template <class T> bool comes(double seconds) {
        return stage.driver().stepUntil([] { return bool(Scene::first<T>()); }, seconds);
    }
};

TEST_F(LobbyProgressTest, RefusedConversionsWaitForTheNextChange) {
    // Both changes are refused. Neither the leaderboard nor new bubbles may come up by themselves
    // in the 42 seconds that follow.
    perform("network refusing; own currencies 3 35; own currencies 5 700");
    EXPECT_FALSE(comes<SharedAnimatedLeaderboard>(22));
    EXPECT_FALSE(comes<SharedPendingXP>(20));
    // The same amount again is enough as the next change. Currency 3 is then converted, while
    // currency 5 still has its 700 and waits for a change of its own.
    perform("network good; own currencies 3 35; wait 20; row currencies 3 amount_c = 35");
    perform("row currencies 5 amount = 700; own currencies 5 700");
    EXPECT_TRUE(comes<SharedAnimatedLeaderboard>(3));
}

TEST_F(LobbyProgressTest, ARefusedLevelReleasesPlayAndComesWithTheNextVisit) {
    // The tap on play comes while the bubbles are under way; they have to be gone within five
    // seconds.
    perform("own currencies 3 36; wait 1; tap buttonPlay");
    ASSERT_TRUE(stage.driver().stepUntil([] { return !Scene::first<SharedPendingXP>(); }, 5));
    // The network turns bad only after the last bubble has gone, so the refusal meets the level
    // and not the points.
    perform("wait 0.7; network refusing; until okay; network good");
    // Ten seconds with a good network bring no payout: a refused level isn't tried again behind
    // the open dialog.
    EXPECT_FALSE(stage.driver().until("modalPlayerLevelUp/payout", 10));
    perform("tap okay; play 0; row users level = 4");
    // No points are added here. The new start alone offers the level again, and this time it is
    // paid.
    perform("restart; until continue 20; tap continue; gone modalPlayerLevelUp; row users level = 5");
}

TEST_F(LobbyProgressTest, ARefusedLevelIsNotOfferedAgainInThatVisit) {
    perform("own currencies 3 36");
    ASSERT_TRUE(comes<SharedPendingXP>(1));
    ASSERT_TRUE(stage.driver().stepUntil([] { return !Scene::first<SharedPendingXP>(); }, 20));
    perform("wait 0.7; network refusing; until okay; network good; tap okay; gone modalPlayerLevelUp");
    // One more point in the same visit would be a reason to look at the level again, but no dialog
    // may come in 22 seconds.
    perform("own currencies 3 37");
    EXPECT_FALSE(comes<ModalPlayerLevelUp>(22));
}

TEST_F(LobbyProgressTest, ALevelIsNeitherShownNorLeftBeforeTheServersYes) {
    perform("options --template contexts/contextMain --player thriving --platform GooglePlay; until buttonPlay");
    perform("own currencies 3 36");
    ASSERT_TRUE(comes<SharedPendingXP>(1));
    ASSERT_TRUE(stage.driver().stepUntil([] { return !Scene::first<SharedPendingXP>(); }, 20));
    // The answer is on its way when Escape is pressed. The dialog has to stay and still show level
    // 4, as the new level may appear only after the server has agreed.
    perform("wait 0.7; network late; wait 1; key Escape; wait 3.5; expect modalPlayerLevelUp/level 4");
    perform("until continue 15; expect modalPlayerLevelUp/level 5");
}

TEST_F(LobbyProgressTest, EachLevelHasItsDialogAndTheLeaderboardWaitsForThem) {
    // 51 points are enough for two levels at once, 5 and 6.
    perform("own currencies 3 51; own currencies 5 700");
    for (const std::string level : {"5", "6"}) {
        // While either dialog is open the 700 must still be there, which shows that the
        // leaderboard hasn't begun to convert them.
        perform("until continue 30; expect modalPlayerLevelUp/level " + level + "; row currencies 5 amount = 700");
        perform("tap continue; gone modalPlayerLevelUp");
    }
    EXPECT_TRUE(comes<SharedAnimatedLeaderboard>(3));
    perform("row currencies 2 amount = 295");
}

TEST_F(LobbyProgressTest, HeldAnswersBringNoSecondSetOfBubbles) {
    perform("own currencies 3 35; wait 1");
    // Returns a function that lets the answers through again. Until then the game doesn't know
    // that its points were collected, and must not take them for new ones.
    const auto release = ServerRequest::ProcessResponsesPause();
    perform("wait 20");
    EXPECT_FALSE(comes<SharedPendingXP>(1));
    release();
    EXPECT_FALSE(comes<SharedPendingXP>(2));
}

TEST_F(LobbyProgressTest, BubblesBehindAPageAreCollectedUnseen) {
    // The page opens one second after the points came in, and the bubbles have to do their work
    // behind it.
    perform("own currencies 3 35; wait 1; tap buttonPuzzle; wait 1");
    // Looks for a bubble that can be seen at some moment of the 20 seconds, so false is the good
    // result. The amount checked afterwards proves that the points were collected all the same.
    EXPECT_FALSE(stage.driver().stepUntil(
        [] {
            const auto bubble = Scene::first<SharedPendingXP>();
            return bubble && bubble->object().component<CanvasGroup>()->alpha() > 0;
        },
        20));
    EXPECT_EQ(held("currencies", "3", "amount_c"), 35);
}

TEST_F(LobbyProgressTest, BubblesLeavePlayFree) {
    const auto corners = [](std::string_view name) { return Scene::find(name)->transform().worldCorners(); };
    perform("own currencies 3 65; wait 6");
    const auto bubbles = Scene::all<SharedPendingXP>();
    // Without this the loop below would pass with no bubbles at all.
    EXPECT_GT(bubbles.size(), 20u);
    // Corner 0 of a bubble is compared with corner 2 of the button: the whole crowd has to stay
    // higher than the play button.
    for (const auto &bubble : bubbles)
        EXPECT_GT(bubble->object().transform().worldCorners()[0].y, corners("buttonPlay")[2].y);
}

TEST_F(LobbyProgressTest, TheArcOfANewTournamentGoesOnTowardsItsOwnGift) {
    // A day later a new tournament runs. The arc already stands at slot 5 and leads to node 10,
    // whose own gift isn't there yet.
    perform("skip 1d; restart; until buttonPlay; wait 1; expect levelArc/slot[5] StatePresent");
    perform("expect sharedLevelArcNodeFinal 10; expect sharedLevelArcNodeFinal StateNoGift");
}

TEST_F(LobbyProgressTest, TheGiftOfTheArcStopsPulsingUnderTheFinger) {
    perform("wait 1");
    const Transform &gift = Scene::find("sharedLevelArcNodeFinal")->child("StateGift/gift")->transform();
    // The pointer is pressed and not released, so the gift stays held for the whole loop.
    Input::pointerPressed(0, gift.worldPosition());
    // Ten looks within a second: a pulse that went on would lift the scale to 1 or more in one of
    // them.
    for (int step = 0; step < 10; ++step) {
        perform("wait 0.1");
        EXPECT_LT(gift.localScale().y, 1);
    }
}

TEST_F(LobbyProgressTest, ARisingNumberCallsBackOnceAndStaysIfAskedTo) {
    using enum SharedOneUpText::PostAnimationHandler;
    for (const auto handler : {Destroy, Leave}) {
        int calls = 0;
        // The reference doesn't keep the number alive. After the animation it is empty with
        // Destroy and still valid with Leave, while the callback has run once in both.
        const auto number = SharedOneUpText::Make(
            Scene::find("buttonPlay"), {0, 20}, 12500, [&] { ++calls; }, 0, false, handler, 0.5f, false);
        perform("wait 0.2; expect sharedOneUpText 12,500; wait 1");
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(bool(number), handler == Leave);
    }
}

class TroubledProgressTest : public LobbyProgressTest, public testing::WithParamInterface<const char *> {};

// Whatever was refused or lost is offered again, at the latest with the next start; in the end each is paid once.
TEST_P(TroubledProgressTest, PaysEverythingOnce) {
    perform("allow Error parsing server response");
    const std::string trouble = std::string("network ") + GetParam();
    const char *prizes[] = {"sharedLevelArcNodeFinal/gift", "sharedPeriodicPrizes/collect", "sharedTimePrizes/collect"};
    // A prize is taken while the network is in trouble, then once more if it is still offered.
    // Whether the first tap was lost or only its answer, the 355 coins below have to come out the
    // same.
    for (const char *prize : prizes) {
        perform(trouble + "; tap " + prize + "; wait 12; network good");
        tapThrough(6);
        if (stage.driver().until(prize, 0) && stage.driver().tap(prize))
            tapThrough(3);
    }
    perform("expect coins 355; own currencies 3 36; own currencies 5 700; wait 1; tap sharedPendingXP; wait 2");
    // The trouble lasts 25 seconds, long enough to meet the conversion of the points and what
    // follows it.
    perform(trouble + "; wait 25; network good");
    tapThrough(20);
    // Ends the game without a proper goodbye; the new start is the last chance for whatever is
    // still owed.
    perform("until buttonPlay; restart killed");
    tapThrough(20);
    // The same end for each kind of trouble: one level, no points left to convert and 45 coins
    // more than before. Anything paid twice or lost would show here.
    perform("row users level = 5; row currencies 5 amount = 0; row currencies 2 amount = 400; expect coins 400");
    perform("tap buttonPlay; play 0");
}

// The parameter itself becomes the name of the test, as in PaysEverythingOnce/late, so a failure
// tells at once which kind of trouble it was.
INSTANTIATE_TEST_SUITE_P(, TroubledProgressTest,
                         testing::Values("gone", "late", "silent", "failing", "refusing", "nonsense"),
                         [](const auto &each) { return each.param; });

} // namespace
