/*
 * Takes the club's collection through its life: items are held, turned in for a prize and counted,
 * on a screen that a slow network, the end of the week or the loss of the club may interrupt.
 * hold() writes the player's items and turnIn() walks through the prize, which needs a complete
 * set and an open screen. The results are read from the server's rows as well as from the screen,
 * so a turn-in that only looks finished is noticed.
 */
#include "clubs/event/ModalClub.h"
#include "clubs/event/ClubCollection.h"
#include "clubs/event/SharedStackTurnIn.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Scene.h"
#include "tests/support/StagedGameTest.h"
#include "tutorial/playback/Tutorial.h"
#include "ui/animation/ABAnimation.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

class ModalClubTest : public StagedGameTest {
protected:
    // Items are owned per week, so the week has to fit the date that start() pins. The
    // collection's five items are 6 to 10.
    static constexpr int week = 373010, collection = 2, firstItem = 6;

    // The options are appended without a gap, so they have to begin with a space.
    void start(const std::string &options = "") {
        perform("options --template contexts/contextMain --player member --time 2027-03-01T12:00" + options);
    }
    void enter(const std::string &options = "") {
        start(options);
        perform("until sharedLobbyClub");
    }
    // Amounts go to items 6, 7, 8 and so on by position. Zeros are written too, so a second call
    // replaces the first.
    void hold(const std::vector<int> &amounts) {
        int item = firstItem;
        for (const int amount : amounts)
            perform("own club_collection_items " + std::to_string(item++) + "|" + std::to_string(week) + " " +
                    std::to_string(amount));
    }
    // Takes the prize, and closes the chat that tells of it.
    void turnIn() {
        perform("tap buttonTurnInCollection; until modalItemReceived; tap modalItemReceived/claim");
        perform("gone modalItemReceived; wait 1; tap chatHandle; wait 1");
    }
};

TEST_F(ModalClubTest, TheWishListNamesWhatIsMissingAndWhatIsToSpare) {
    enter();
    hold({0, 1, 3, 0, 2});
    // An item with none is looked for, one with more than one can be spared, and one with exactly
    // one is in neither list: 0, 1, 3, 0, 2 gives Apple and Cheese against Honey and Rosette.
    EXPECT_EQ(ClubCollection(collection, week).wishList(),
              "I'm looking for: Apple, Cheese. I can spare: Honey, Rosette");
    hold({0, 1, 1, 1, 1});
    // With nothing above one, the sentence about spare items is left out.
    EXPECT_EQ(ClubCollection(collection, week).wishList(), "I'm looking for: Apple");
}

TEST_F(ModalClubTest, OfEqualCollectorsTheEarlierComesFirst) {
    enter();
    hold({1, 1, 1, 1, 1});
    // The player's one collection scores more than a neighbour's, and is the latest.
    perform("tap sharedLobbyClub; until buttonDraw");
    turnIn();
    // Only someone else's card offers to add a friend, so the player, who collected last, hasn't
    // taken the second place.
    perform("tap chickletDrawLeaders[2]; until modalPlayerCard; wait 1; expect modalPlayerCard Add friend");
}

// In the very frame: the next step would look for the screen.
TEST_F(ModalClubTest, ItsTutorialGoesWithIt) {
    start(" --tutorials on");
    perform("follow 4; tap sharedLobbyClub");
    // Stops on the frame in which the tutorial appears, so that the screen closes before the
    // tutorial has taken a step.
    ASSERT_TRUE(stage.driver().stepUntil([] { return Scene::first<Tutorial>().exists(); }, 10));
    ModalClub::Current()->close();
    EXPECT_FALSE(Scene::first<Tutorial>());
}

TEST_F(ModalClubTest, OnlyADeveloperGetsAnotherCollection) {
    enter();
    // Neither the forced collection in the row nor the dispatch has an effect for an ordinary
    // member: the name stays the same.
    Game::Me()->defaultRow()->set("force_club", 3);
    perform("tap sharedLobbyClub; until buttonDraw");
    ModalClub::Current()->sendDispatch(1);
    perform("expect collectionName The County Fair");

    enter(" --player curator");
    for (int item = 11; item <= 15; ++item)
        perform("own club_collection_items " + std::to_string(item) + "|" + std::to_string(week) + " 1");
    perform("tap sharedLobbyClub; until buttonDraw; expect collectionName The Marshal's Kit");
    turnIn();
    // The turn-in uses up the items. The dispatch then brings the next collection, whose first
    // item is the Banjo.
    perform("row stats collections c = 1; expect item1 x0");
    ModalClub::Current()->sendDispatch(1);
    perform("tap item1; expect modalConfirm Banjo");
}

TEST_F(ModalClubTest, FitsTheWordierLanguages) {
    for (const std::string language : {"German", "Spanish"}) {
        enter(" --language " + language);
        perform("tap sharedLobbyClub; until buttonDraw; wait 2; look");
    }
}

TEST_F(ModalClubTest, ATurnInThatBeginsWhileTheScreenLoadsIsSeenThrough) {
    enter();
    hold({1, 1, 1, 1, 1});
    // The screen is up but its data is still on the way. The late answer must not undo the
    // turn-in, nor count it twice.
    perform("network late; tap sharedLobbyClub; until modalClub; wait 3; tap buttonTurnInCollection");
    perform("until modalItemReceived 20; network good; tap modalItemReceived/claim; gone modalItemReceived");
    perform("until buttonDraw; row stats collections c = 1; tap buttonBack; gone modalClub");
}

TEST_F(ModalClubTest, AWeekThatEndsInMidTurnInIsToldAndStillPaysThePrize) {
    enter();
    hold({1, 1, 1, 1, 1});
    // The clock jumps four days while the turn-in is under way, past the end of the week. The
    // player is told, and the prize is paid all the same.
    perform("tap sharedLobbyClub; until buttonDraw; tap buttonTurnInCollection; skip 4d; until modalMessage; wait 1");
    perform("expect modalMessage The club week is over; tap modalMessage/okay; tap modalClubExpired/scrap");
    perform("tap modalMessage/okay; row currencies 2 amount = 2800");
}

TEST_F(ModalClubTest, LosingTheClubClosesOnlyThisScreenAndLeavesNothingBehind) {
    enter();
    hold({1, 1, 1, 1, 1});
    perform("tap sharedLobbyClub; until stack1/SharedCard; tap buttonTurnInCollection");
    int ends = 0;
    // Runs beside the turn-in of the collection, to see that its end is reported even when the
    // screen vanishes under it, and exactly once.
    SharedStackTurnIn::Make(firstItem, {}, [&] { ++ends; });
    perform("wait 0.5");
    Game::Me()->defaultRow()->set("alliance", 0);
    perform("gone modalClub; tap modalMessage/okay; wait 5; row stats collections c = 0");
    EXPECT_EQ(ends, 1);
    // A card left in the animation's register would outlive the screen that owned it.
    EXPECT_FALSE(ABAnimation::PGet("pendingCC"));
    // The lobby alone is left, and the tap on the puzzle button shows that nothing invisible still
    // lies over it.
    EXPECT_EQ(ModalStack::Current()->stackSize(), 1);
    perform("tap buttonPuzzle; until modalPuzzle");
}

} // namespace
