/*
 * Plays small tutorials, written as XML in each test, on a page of their own and checks that
 * targets, dims, arrows, hands and bubbles come and go as they should. The fixture opens that page
 * first, and `run` then turns the steps into an object and starts it. From there the stage's lines
 * move time on and tap, while the tests look straight into the scene. A reference that has turned
 * false is the sign that a lesson, a bubble or a hand is gone.
 */
#include "engine/motion/Tween.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "tests/support/StagedGameTest.h"
#include "tutorial/guides/Dialog.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/guides/SharedTutorialDialog.h"
#include "tutorial/guides/Spotlight.h"
#include "tutorial/guides/TutorialArrow.h"
#include "tutorial/playback/Tutorial.h"

using namespace engine;
using Vostrand::Tutorial::Dialog;
using Vostrand::Tutorial::SharedTutorialBlock;
using Vostrand::Tutorial::TutorialArrow;

namespace {

class GuidesTest : public StagedGameTest {
protected:
    void SetUp() override { perform("options --template dev/tutorial; until teach; wait 0.5"); }

    // The Tutorial stands before its steps in the object. The template is freed when this returns,
    // but the object made from it plays on, so callers follow it through the returned reference.
    static Ref<Tutorial> run(const std::string &steps) {
        const std::string xml = "<object name='lesson'><Tutorial/>" + steps + "</object>";
        const std::unique_ptr<Template> lesson(Template::parse(xml, "test.xml").get());
        const auto tutorial = lesson->make()->component<Tutorial>();
        tutorial->play(nullptr, false);
        return tutorial;
    }
    // The fields are pasted in as attributes of the single step, so they need single quotes around
    // their values. Two of these in a row make two Tapigators, not one with two steps.
    static std::string guide(const std::string &fields) {
        return "<Tapigator arrowTemplate='tutorial/arrow'><steps><TapigatorStep offset='0 -90' " + fields +
               "/></steps></Tapigator>";
    }
    // The wait comes first because the blocks, the arrow and the placeholder may take a moment to
    // go. That time also passes for the caller, whose later checks see the scene 0.6 seconds on.
    void expectPageFree() {
        perform("wait 0.6");
        EXPECT_TRUE(Scene::all<SharedTutorialBlock>().empty());
        EXPECT_FALSE(Scene::first<TutorialArrow>());
        EXPECT_FALSE(Scene::find("placeholder"));
    }
};

// Both behaviours run on the same button, so the second round also depends on the first having put
// it back under its parent at index 2.
TEST_F(GuidesTest, OnlyTheTargetGetsTheTapAndReturnsToItsPlace) {
    const auto howdy = Scene::find("howdy"), home = howdy->parent();
    const glm::vec3 place = howdy->transform().worldPosition();
    for (const std::string behaviour : {"forced", "optional"}) {
        const auto lesson =
            run("<Blocker/>" + guide("pathString='howdy' dimBackground='true' behaviour='" + behaviour + "'"));
        // Neither of these two taps is on the guided point, so the lesson must outlive them. By
        // then the target has another parent but still stands where it stood.
        perform("follow 0; tap 960 440; tap 100 100");
        ASSERT_TRUE(lesson);
        EXPECT_NE(howdy->parent(), home);
        EXPECT_NEAR(howdy->transform().worldPosition().x, place.x, 0.1);
        perform("follow 1");
        EXPECT_FALSE(lesson);
        expectPageFree();
        EXPECT_EQ(howdy->parent(), home);
        EXPECT_EQ(howdy->siblingIndex(), 2u);
    }
    // One note for each of the two rounds: a further tap that reached a button would show here.
    perform("expect notes howdy howdy");
}

// The finger goes down on the target and comes up far away from it. The button must still hear of
// the release, or it would keep the size it has while pressed.
TEST_F(GuidesTest, ATargetThatGotThePressGetsTheReleaseToo) {
    const auto howdy = Scene::find("howdy");
    run(guide("pathString='howdy' sendMessages='true' imageFlash='false'"));
    perform("follow 0");
    const glm::ivec2 place(howdy->transform().worldPosition());
    // The stage counts y from the top and the engine from the bottom, hence 1080 minus y on a
    // screen of that height: an engine y of 700 becomes 380.
    perform("drag " + std::to_string(place.x) + " " + std::to_string(1080 - place.y) + " 100 100; wait 1.5");
    EXPECT_FLOAT_EQ(howdy->transform().localScale().y, 1);
}

// The lesson starts while the button is still at scale 0 with 0.3 seconds of growing ahead. If the
// guide took that size for the button's own, it would later give back a button too small to see.
TEST_F(GuidesTest, ATargetThatIsStillGrowingEndsAtItsFullSize) {
    const auto howdy = Scene::find("howdy");
    howdy->transform().setScale(0);
    scale(howdy, 1, 0.3f);
    run(guide("pathString='howdy' autoTap='true' autoTapTime='1.2'"));
    perform("wait 1");
    // After 1 second the automatic tap, due at 1.2, is still to come, so the target is a tenth
    // larger than its full size. At 1.5 it is over and the scale is 1 again.
    EXPECT_NEAR(howdy->transform().localScale().x, 1.1, 0.01);
    perform("wait 0.5");
    EXPECT_EQ(howdy->transform().localScale().x, 1);
}

TEST_F(GuidesTest, AnAutomaticTapDoesNotCountAfterARealOne) {
    const auto lesson = run(guide("pathString='howdy' autoTap='true' autoTapTime='2'") +
                            guide("pathString='ready' autoTap='true' autoTapTime='4'"));
    const auto arrow = Scene::first<TutorialArrow>();
    // These 2 seconds take in the moment at which the first step's automatic tap was due. Had it
    // still counted, it would have ended the second step and with it the lesson.
    perform("follow 1; wait 2");
    ASSERT_TRUE(lesson);
    EXPECT_EQ(arrow->target(), Scene::find("ready"));
    // That makes 4.2 seconds since the real tap, just past the second step's own 4.
    perform("wait 2.2");
    EXPECT_FALSE(lesson);
}

TEST_F(GuidesTest, ATargetThatIsMissingOrLeavesIsPassedOver) {
    // The first two steps name a moon that isn't there, so their messages have to be allowed
    // before the lesson starts.
    perform("allow found no target; allow No such referenced");
    const auto lesson = run(guide("pathString='moon'") + guide("referenceType='reference' referenceKey='moon'") +
                            guide("pathString='howdy'") + guide("pathString='ready'"));
    const auto buttons = Scene::find("buttons");
    perform("follow 0");
    // Hidden for 2.2 seconds, the buttons cost the lesson one step but not its life: shown again,
    // they serve the step for "ready". Destroying them then ends that one too.
    buttons->setActive(false);
    perform("wait 2.2");
    buttons->setActive(true);
    perform("follow 0");
    buttons->destroy();
    perform("wait 0.2");
    EXPECT_FALSE(lesson);
    EXPECT_FALSE(Scene::find("ready"));
    expectPageFree();
}

TEST_F(GuidesTest, EachHighlightIsClearedWithItsOwnDim) {
    // The opening tag is left out, so that the same steps can follow both a plain BringForward and
    // one that clears.
    const std::string steps = "<steps><BringForwardStep targetString='howdy' dimBackground='true'/>"
                              "<BringForwardStep targetString='ready' parentString='buttons' dimBackground='true'/>"
                              "</steps></BringForward>";
    // The last step waits for an object that doesn't come. So the lesson is still running when the
    // page must be free, and its end can't be what cleared it.
    run("<BringForward>" + steps + "<BringForward clearingMode='clear'>" + steps + "<WaitForSceneObject path='moon'/>");
    perform("wait 0.5");
    EXPECT_EQ(Scene::all<Vostrand::Tutorial::Spotlight>().size(), 2u);
    perform("wait 0.5");
    expectPageFree();
    EXPECT_EQ(Scene::find("buttons")->child(0)->name(), "ready");
    EXPECT_EQ(Scene::find("buttons")->child(2)->transform().localScale().x, 1);
}

TEST_F(GuidesTest, TheDragShowsUntilItsConditionHolds) {
    const auto lesson =
        run("<Blocker/><Dragigator arrowTemplate='shared/sharedTutorialArrow' moduleName='TutorialPage' "
            "memberName='_ready'><steps><DragigatorStep pathString='teach'/>"
            "<DragigatorStep pathString='ready' duration='2'/>"
            "<DragigatorStep pathString='howdy' duration='3'/></steps></Dragigator>");
    const auto hand = CanvasManager::GetLayer(CanvasManager::Layer::TopMost)->child(0);
    // The waits add up: the hand is looked at after 2, 5.2 and 7.5 seconds. It is in motion, so 15
    // pixels either way are allowed.
    for (const auto &[seconds, x] : {std::pair{"2", 960}, {"3.2", 1410}, {"2.3", 960}}) {
        perform(std::string("wait ") + seconds);
        EXPECT_NEAR(hand->transform().worldPosition().x, x, 15) << seconds;
    }
    // The tap fulfils the condition named by `moduleName` and `memberName`, and that ends the
    // lesson and takes the hand away.
    perform("tap ready; wait 0.1");
    EXPECT_FALSE(lesson);
    EXPECT_FALSE(hand);
}

TEST_F(GuidesTest, LinesEndInTheirOwnWayInOneBubble) {
    const auto lesson = run("<Dialog dialogTemplate='tutorial/dialogBelow'><dialogs>"
                            "<DialogText isLocalized='true' localizationKey='GUIDE_HORSE' endingMode='waitForTap'/>"
                            "</dialogs></Dialog><Dialog clearingMode='clear'><dialogs>"
                            "<DialogText isLocalized='true' localizationKey='MOON' text='Plain' endingDelay='2'/>"
                            "</dialogs></Dialog>");
    // Taken once and used for both dialogs: the second must go on in the same bubble, and only its
    // clearing takes the bubble away.
    const auto bubble = Scene::first<SharedTutorialDialog>();
    perform("wait 0.7");
    EXPECT_FALSE(bubble->waitsForTap());
    EXPECT_FALSE(lesson->object().component<Dialog>()->missingLocalization());
    perform("tap 9 9");
    EXPECT_TRUE(bubble->waitsForTap());
    // The stubborn line is still there a second after a tap in the corner, and Plain comes only
    // after `follow 1`. Plain has an ending delay of 2 seconds: after 1.7 the lesson lives, after
    // 2.7 it is over.
    perform("tap 9 9; wait 1; expect line stubborn; tap 9 9; follow 1; expect line Plain; tap 9 9; wait 1.7");
    EXPECT_TRUE(lesson);
    perform("wait 1");
    EXPECT_FALSE(lesson);
    EXPECT_FALSE(bubble);
}

TEST_F(GuidesTest, ALineWhoseBubbleWentWithAnotherTutorialEnds) {
    const std::string line = "<Blocker/><Dialog dialogTemplate='tutorial/dialogBelow'><dialogs>"
                             "<DialogText text='Howdy'/></dialogs></Dialog>";
    const auto first = run(line);
    EXPECT_TRUE(first->object().component<Dialog>()->missingLocalization());
    // Killing the second lesson takes the bubble that the first one's line stands in.
    // `expectPageFree` then gives the first 0.6 seconds to notice and end by itself, so it must
    // come before the last check.
    run(line)->forceKill();
    expectPageFree();
    EXPECT_FALSE(first);
}

} // namespace
