/*
 * Checks the club's board in the lobby: how many waiting cards it lays out, whether its draw card
 * follows the currency, and what becomes of a lifted card when the club's screen is opened and
 * closed. The constructor enters the lobby, so each test begins with a board already there, and
 * makeWith() swaps it for one with another number of waiting draws. The last test looks at the
 * news dialog.
 */
#include "clubs/lobby/SharedLobbyClub.h"

#include "clubs/lobby/ModalClubNewsUpdated.h"
#include "engine/object/Scene.h"
#include "tests/support/StagedGameTest.h"
#include "ui/animation/ABAnimation.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

class SharedLobbyClubTest : public StagedGameTest {
protected:
    SharedLobbyClubTest() {
        perform("options --template contexts/contextMain --player member; until buttonPlay; wait 1");
    }

    // A new board in place of the lobby's.
    static void makeWith(int pendingDraws) {
        // Set before the new board is made, which has to find the number there.
        Game::Me()->personal()->set("pending_draw_count", pendingDraws);
        // Fetched while it is the only board; after Make() the search could return either. It is
        // destroyed last, because the new one needs its parent.
        SceneObject &old = Scene::first<SharedLobbyClub>()->object();
        SharedLobbyClub::Make()->object().setParent(old.parent(), false);
        old.destroy();
    }
    static int pendingCards() {
        int count = 0;
        // The board has five places, pending0 to pending4, so seven waiting draws still show as
        // five cards.
        for (int place = 0; place < 5; ++place)
            count += Scene::find("pending" + std::to_string(place)).exists();
        return count;
    }
};

TEST_F(SharedLobbyClubTest, ShowsTheCardsThatWait) {
    for (const auto &[waiting, shown] : {std::pair{0, 0}, {3, 3}, {7, 5}}) {
        makeWith(waiting);
        EXPECT_EQ(pendingCards(), shown);
    }
    // Without the currency both the card and its counter go, and they return with it, without a
    // new board.
    perform("until drawCard; expect counter 6; own currencies 9 0; gone drawCard; gone sharedLobbyClub/counter");
    perform("own currencies 9 2; until drawCard; expect counter 2");
}

TEST_F(SharedLobbyClubTest, NoLiftedCardOutlivesTheClubsScreen) {
    makeWith(4);
    perform("wait 0.5; network late; tap sharedLobbyClub");
    // A second tap while the screen is still loading must not open another: the stack stays at the
    // lobby and one club screen.
    Scene::first<SharedLobbyClub>()->tapClub();
    perform("wait 1");
    EXPECT_EQ(ModalStack::Current()->stackSize(), 2);
    // The top card of four, pending3, is lifted along with the draw card. Both are handed to the
    // animation, so someone has to clear them if the screen closes before it has loaded.
    EXPECT_TRUE(ABAnimation::PGet("pendingCC") && ABAnimation::PGet("pending3"));

    ModalStack::Current()->pop();
    perform("wait 0.1");
    EXPECT_EQ(pendingCards(), 0);
    EXPECT_FALSE(ABAnimation::PExists("pendingCC") || Scene::find("drawCard"));
    perform("network good; until buttonPlay; until drawCard");
}

TEST_F(SharedLobbyClubTest, TheNewsCanBeAcceptedOnlyAfterTwoSeconds) {
    ModalClubNewsUpdated::Make();
    EXPECT_FALSE(stage.driver().until("accept", 1.9));
    perform("expect newsText Welcome, partner!; tap accept; gone modalClubNewsUpdated");
}

} // namespace
