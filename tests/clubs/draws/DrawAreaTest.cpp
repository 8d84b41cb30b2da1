/*
 * Plays the card draws of the club screen and checks which card lies on a stack afterwards. A test
 * enters, skips the replay of the draws that friends left, and then draws by itself, because the
 * draw button comes up when the replay is over. Where a club mate or damaged data is needed, a
 * cell on the server or the player's own row is changed behind the screen's back.
 */
#include "clubs/draws/DrawAreaMachine.h"
#include "clubs/event/ModalClub.h"
#include "engine/object/Scene.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class DrawAreaTest : public StagedGameTest {
protected:
    // Three Kings and the Jack of Spades, two club cards, and three friendly draws to be replayed.
    void enter() {
        perform("options --template contexts/contextMain --player stacked --time 2027-03-01T12:00");
        perform("tap sharedLobbyClub; until stack1/SharedCard");
    }
    void skipReplay() { perform("tap buttonSkip; until buttonDraw; wait 3"); }
    void leave() { perform("tap buttonBack; gone modalClub"); }
};

TEST_F(DrawAreaTest, AStackShowsNoCardThatIsStillInTheAir) {
    enter();
    skipReplay();
    // The second draw starts while the first card still flies. The Queen, 12, has landed and the
    // King hasn't, so stack 4 may show 13 only after the flying card is gone.
    perform("tap buttonDraw; wait 0.9; tap buttonDraw; wait 1.5; expect stack4 12 of Spades");
    perform("gone sharedClubCardDraw; expect stack4 13 of Spades");
}

TEST_F(DrawAreaTest, TheCardIsKeptWhenAClubMatePlayedTheLastKing) {
    enter();
    skipReplay();
    // The screen still believes in the Jack when the draw is tapped. The refused draw costs
    // nothing: both draws are left.
    stage.run().server().setCell("club_stacks", "4", "value", 13);
    perform("tap buttonDraw; until modalMessage; expect modalMessage filled your stacks; tap modalMessage/okay");
    perform("expect stack4 13 of Spades; expect drawsAvailable 2; tap buttonTurnInStacks; until buttonDraw");
}

TEST_F(DrawAreaTest, UnconfirmedDrawsAreReplayedWhenTheScreenLoadsAnew) {
    enter();
    // The skipped replay can't be confirmed to the server now, so after reset() the same draws
    // must play again, and only then count as done.
    perform("network refusing");
    skipReplay();
    perform("network good");
    ModalClub::Current()->reset();
    skipReplay();
    perform("expect stack2 13 of Clubs; row personal pending_draw_count = 0");
}

TEST_F(DrawAreaTest, MalformedFriendlyDrawsArePassedOver) {
    enter();
    skipReplay();
    // An entry starts with stack and value, as [4,11,5] puts the Jack on stack 4. So 0 and 5 are
    // no stacks, and 14 is beyond the King.
    for (const char *draws : {"[no]", "[ ]", R"([7, null, [], [1], ["1", "2", 5], [0, 5, 5], [5, 5, 5], [1, 14, 5]])",
                              "[[1e99, -1e99, 5]]", "[[4, 11, null], [4, 11, [5]], [4, 11, -1]]"}) {
        SCOPED_TRACE(draws);
        stage.run().server().setCell("personal", "", "pending_draws", "[[4,11,5]]");
        Game::Me()->personal()->set("pending_draws", draws);
        Scene::first<DrawAreaMachine>()->detectState();
        perform("until StatePending; until buttonDraw 15; expect stack1 13 of Diamonds; expect stack4 11 of Spades");
    }
    leave();
}

TEST_F(DrawAreaTest, AnItemThatTheGameDoesNotKnowIsWonWithoutItsFlight) {
    enter();
    skipReplay();
    perform("tap buttonDraw; wait 3; tap buttonDraw; wait 3");
    // Empties the table after the draws, so the prize has no row to be drawn from. The turn-in
    // still counts it and starts the stack at the ace.
    TypeSelect::registerTable(std::make_shared<TypeTable>("club_collection_items", ValueMap()));
    perform("tap buttonTurnInStacks; until buttonDraw 1; expect stack4 1 of Spades; row stats items_collected c = 1");
    leave();
}

} // namespace
