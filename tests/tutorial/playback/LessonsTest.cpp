// The shipped lessons, with a player who taps about while Tilda points at things.
#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/object/Scene.h"
#include "game/cards/PlayPile.h"
#include "postgame/experience/ModalPlayerLevelUp.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"
#include "tools/stage/players/Following.h"
#include "tutorial/guides/SharedTutorialDialog.h"
#include "tutorial/guides/Spotlight.h"
#include "tutorial/guides/Tapigator.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/steps/Blocker.h"
#include "ui/modals/MonoModal.h"

using namespace engine;
using Vostrand::Tutorial::Blocker;
using Vostrand::Tutorial::Spotlight;
using Vostrand::Tutorial::Tapigator;

namespace {

// How a player comes to each of them.
const std::map<std::string, std::string> lessons{
    {"tutorial_first_game", "options --tutorials on --platform GooglePlay; tap buttonGuest; tap buttonAccept"},
    {"tutorial_lobby", "options --template contexts/contextMain --player customer --tutorials on"},
    {"tutorial_club", "options --template contexts/contextMain --player member --time 2027-03-01T12:00 --tutorials on;"
                      "follow 4; wait 1; tap sharedLobbyClub"},
    {"tutorial_undo", "options --level 2 --player seasoned --tutorials on"},
    {"tutorial_wild", "options --level 3 --player seasoned --tutorials on"},
    {"tutorial_pockets", "options --level 4 --player seasoned --tutorials on"},
    {"tutorial_powerup_bar", "options --level 5 --player seasoned --tutorials on"},
    {"tutorial_chest", "options --level 7 --player seasoned --tutorials on"},
    {"tutorial_min_streak", "options --level 11 --tutorials on"},
    {"tutorial_balloon_up", "options --level 16 --tutorials on"},
    {"tutorial_balloon_down", "options --level 20 --tutorials on"},
    {"tutorial_lock", "options --level 25 --tutorials on"},
    {"tutorial_horse", "options --level 32 --tutorials on"},
    {"tutorial_pocket_power", "options --level 902 --player seasoned --tutorials on; play 0; wait 1;"
                              "tap pocket5; wait 1; tap pocket7; wait 1; tap pocket2"},
    {"tutorial_quick_draw", "options --template contexts/contextMain --level 940 --player outOfPowerups --tutorials on;"
                            "setting powerup_ready_count 2;"
                            "own power_ups 11 1; own power_ups 12 1; own power_ups 16 1;"
                            "open contexts/contextPlay;"
                            "play 2; wait 2.6; tap buttonPowerup; wait 2;"
                            "play 2; wait 2.6; tap buttonPowerup; wait 2;"
                            "play 2; wait 2.6; tap buttonPowerup; wait 2;"
                            "play 30; until sharedPostGameQuickDraw"},
};

// The first one, at a table with pocket cards.
constexpr const char *withPockets = "options --level 1 --player seasoned --tutorials on";

// Brings the game to a lesson with the lines listed above, then taps as an impatient player would.
// The helpers find the running lesson and what it has lifted, and turn the engine's points into
// the stage's. What the taps have cost is read from the server, not from the screen.
class LessonsTest : public StagedGameTest {
protected:
    // A lesson that is loaded but hasn't begun has a negative `playingStep` and doesn't count.
    // Null if none of that name is playing, so callers can use this as a condition to wait for.
    static Ref<Tutorial> running(const std::string &name) {
        for (const auto &tutorial : Scene::all<Tutorial>())
            if (tutorial->object().name() == name && tutorial->playingStep >= 0)
                return tutorial;
        return nullptr;
    }
    // What is brought forward hangs below the "frame" of a Spotlight. Lights without a frame or
    // with an empty one are passed over; null if nothing is lifted.
    static Ref<SceneObject> lifted() {
        for (const auto &light : Scene::all<Spotlight>())
            if (const auto frame = light->object().child("frame"); frame && frame->childCount() > 0)
                return frame->child(0);
        return nullptr;
    }
    // `sight` has y going up, the driver counts from the top: on a screen 1080 high, y 980 is
    // tapped at 100.
    void tap(glm::vec2 point) { stage.driver().tap({point.x, float(Screen::size().y) - point.y}); }

    // On what is lifted and beside it, as fast as fingers can, until she has said all.
    void tapAbout(const Ref<Tutorial> &lesson) {
        // Up to 90 seconds of game time in steps of a tenth, thus at most some 900 rounds. The
        // lesson can end with any step or tap, which is why it is asked for again before each
        // further tap.
        for (double seconds = 0; lesson && seconds < 90; seconds += 0.1) {
            stage.driver().step(0.1);
            // Taken before the two taps below, so that the hasty ones come first and the guided
            // one last.
            const auto guided = stage::guidedPoint();
            if (const auto target = lifted(); target && lesson) {
                // While a Tapigator is pointing, a tap on the target is the very one it asks for.
                // That is left to the guided point.
                if (!Tapigator::Tapigating())
                    tap(sight::bounds(*target).centre());
                if (lesson)
                    tap({sight::bounds(*target).right() + 12, sight::bounds(*target).centre().y});
            }
            if (lesson && guided)
                tap(*guided);
        }
        // Also fails when the 90 seconds have run out with the lesson still going.
        EXPECT_FALSE(lesson);
    }
};

TEST_F(LessonsTest, TapsOnAndBesideWhatIsLiftedOnlyReadTheLines) {
    perform("options --template contexts/contextMain");
    // The game has to be running before its table of tutorials can be read.
    stage.run();
    std::vector<std::string> names;
    for (const auto &row : *TypeSelect::Select("tutorials")) // some are for tests alone
        if (const std::string name = row->getString("asset_name"); name.starts_with("tutorial_"))
            names.push_back(name);
    for (const std::string &name : names) {
        SCOPED_TRACE(name);
        // A lesson added to the table needs an entry in `lessons` too, or the test stops here and
        // the trace names it.
        ASSERT_TRUE(lessons.contains(name));
        perform(lessons.at(name));
        ASSERT_TRUE(stage.driver().stepUntil([&] { return running(name).exists(); }, 30));
        // All of this is noted once the lesson runs and before the first tap. Whatever the way to
        // the lesson has spent or opened is thus left out of the comparison.
        const auto context = Game::Context();
        const auto dialogs = MonoModal::OpenModals().size();
        // Has to be asked now: after `tapAbout` the lesson's object is gone.
        const bool isToTap = running(name)->object().component<Tapigator>().exists();
        const int wildCards = held("power_ups", "1"), gems = held("currencies", "1");
        tapAbout(running(name));
        perform("wait 2");
        EXPECT_EQ(Game::Context(), context);
        EXPECT_EQ(MonoModal::OpenModals().size(), dialogs);
        // Only a lesson with a Tapigator may lead the player to a first move. In the others no tap
        // may have got through to the cards.
        EXPECT_TRUE(isToTap || !PlayState::hasBegun());
        EXPECT_EQ(held("power_ups", "1"), wildCards);
        // Gems may grow during a lesson but not shrink, whereas the wild cards must stay exactly
        // as they were.
        EXPECT_GE(held("currencies", "1"), gems);
        // Exactly 1: the server has heard of the lesson, and the many taps haven't counted it
        // twice.
        EXPECT_EQ(held("tutorials", name, "seen"), 1);
    }
}

TEST_F(LessonsTest, ATapTooManyOnTheLastLineSpendsNoWildCard) {
    perform(lessons.at("tutorial_wild") + "; follow 2; wait 0.3");
    const int wildCards = held("power_ups", "1");
    // Worked out once and used for both taps, so that only the time between them differs.
    const glm::vec2 wild = sight::bounds(*Scene::find("buttonWild")).centre();
    tap(wild);
    perform("wait 2");
    EXPECT_EQ(held("power_ups", "1"), wildCards);
    // The same tap 2 seconds later does cost a wild card. This shows that the point was right and
    // that it was the lesson which kept the first tap from the button.
    tap(wild);
    perform("wait 2");
    EXPECT_EQ(held("power_ups", "1"), wildCards - 1);
}

// From the first frame in which the table takes taps: a pocket card on which no card of the table fits.
TEST_F(LessonsTest, AHastyTapDoesntSpoilTheFirstLesson) {
    perform(withPockets);
    stage.run();
    ASSERT_TRUE(stage.driver().until("pocket2", 30));
    // Goes on frame by frame until the lesson's Blocker takes over, so that no frame in between is
    // left untried.
    for (const glm::vec2 pocket = sight::bounds(*Scene::find("pocket2")).centre(); !Blocker::IsBlocking();) {
        // Press and release go straight to the input within one frame, in the engine's own
        // coordinates, so there is no turning of y as in `tap`.
        Input::pointerPressed(0, pocket);
        Input::pointerReleased(0, pocket);
        stage.driver().step(Driver::frameLength);
    }
    EXPECT_FALSE(PlayState::hasBegun());
    // The card that was tapped in vain is no obstacle: the lesson can still be followed to the
    // first move.
    perform("follow 4");
    EXPECT_TRUE(PlayState::hasBegun());
}

// The pocket power's lesson speaks of the card that has started it. Once the player knows it, the deck stays quick.
TEST_F(LessonsTest, AHastyDrawDoesntSpoilTheLessonOfThePocketPower) {
    const std::string lesson = "tutorial_pocket_power", option = "--tutorials on", start = lessons.at(lesson);
    // The same way to the table without the option: "--player seasoned --tutorials on; play 0"
    // becomes "--player seasoned ; play 0". The lesson then doesn't start.
    const std::string known = std::string(start).erase(start.find(option), option.size());
    for (const bool isDue : {true, false}) {
        perform(isDue ? start : known);
        // Stops as soon as the lesson runs. Where it isn't due, all 30 rounds are played, with a
        // tap on the deck and one on a pocket card in each.
        for (int taps = 0; taps < 30 && !running(lesson); ++taps)
            for (const std::string name : {"buttonDraw", "pocket3"})
                tap(sight::bounds(*Scene::find(name)).centre());
        // With the lesson due, the 2 that was played last must still lie on top when it starts.
        // Without it, the same taps must have covered that card.
        EXPECT_EQ(game()->playPile()->topRank() == 2, isDue);
        EXPECT_EQ(running(lesson).exists(), isDue);
    }
}

// It speaks of the bubbles of the win, which are still there then. Later ones pop by themselves while Tilda speaks.
TEST_F(LessonsTest, TheTownsLessonWaitsForTheEndOfAChatAndALevelForTheLesson) {
    const auto speaks = [] { return Scene::first<SharedTutorialDialog>().exists(); };
    // The chat is opened right after the return to the lobby, and 20 seconds are far more than the
    // lesson would need to start if the chat didn't hold it back.
    perform("options --level 901 --tutorials on; play all; tap buttonLobby; until buttonPlay; tap chatHandle; wait 20");
    EXPECT_EQ(held("currencies", "3", "amount_c"), 0);
    EXPECT_FALSE(speaks());
    // With the chat closed again the lesson comes, and after it `amount_c` has gone from 0 to 3.
    perform("tap chatHandle; follow 2; wait 20");
    EXPECT_EQ(held("currencies", "3", "amount_c"), 3);
    // Now the currency rises while Tilda is speaking. `amount_c` follows to 6 during the lesson,
    // but the modal for the new level has to wait until she is done.
    perform("follow 0; own currencies 3 6; wait 20");
    EXPECT_EQ(held("currencies", "3", "amount_c"), 6);
    EXPECT_TRUE(speaks() && !Scene::first<ModalPlayerLevelUp>());
    perform("follow 2; until modalPlayerLevelUp");
    EXPECT_FALSE(speaks());
}

// The game server was so late that the table waited no longer.
TEST_F(LessonsTest, TildaKeepsQuietOnceAPocketCardIsPlayed) {
    for (const std::string &start : {std::string(withPockets), lessons.at("tutorial_chest")}) {
        // The network falls silent only once the table's first modal is up, and 12 seconds are
        // more than the table waits for an answer. So the tap on the pocket card is a real move,
        // made before any lesson.
        perform(start + "; until modalPreGameInfo 20; network silent; wait 12; tap pocket2");
        EXPECT_TRUE(PlayState::hasBegun());
        perform("until modalConnectionError 90; network good; tap modalConnectionError/retry; wait 3");
        // With the server back, the lesson would be free to start. It must not, since the move it
        // is about has been made.
        EXPECT_FALSE(Scene::first<Tutorial>());
    }
}

// So it is with the lesson of the pocket power, whose cards fit on the pocket card that has earned them.
TEST_F(LessonsTest, TheLessonOfThePocketPowerComesLateOnlyWhileItsCardsFit) {
    const std::string lesson = "tutorial_pocket_power";
    // An empty move leaves the 2 on top and the lesson may still come, however late. The other one
    // plays a further pocket card during the silence, and then it has to stay away.
    for (const std::string move : {"", "tap pocket8; "}) {
        // The move has to come before the network is good again, as the lesson can start from then
        // on.
        perform(lessons.at(lesson) + "; network silent; wait 12; " + move + "network good; wait 20");
        EXPECT_EQ(running(lesson).exists(), move.empty());
    }
}

} // namespace
