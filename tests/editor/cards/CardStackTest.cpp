/*
 * Lays out, drags, turns and edits card stacks on the editor's table and compares each card's
 * place, angle, height and look, read from the top card down. Some steps call the stack directly,
 * others send pointer and key input through the engine or the driver, whose pixels onScreen and
 * inPicture work out. Views follow a moment after the input, so the tests settle before they read
 * them.
 */
#include "contract/Levels.h"
#include "engine/input/Input.h"
#include "tests/editor/EditorTableTest.h"

using engine::Input;

namespace {

class CardStackTest : public EditorTableTest {
protected:
    // A new stack already has one card, so the loop starts at 1 and adds the rest.
    void makeFan(int cards, const std::string &options = {}) {
        open(unsavedLevel, options);
        editor().addCardStack();
        settle();
        for (int more = 1; more < cards; ++more)
            editor().addCardToStack();
    }
};

TEST_F(CardStackTest, AFanIsTheSameInAWindowOfAnySize) {
    for (const std::string size : {"1920x1080", "1024x768"}) {
        makeFan(4, "--size " + size);
        stack(0)->updateYJerk(2);
        stack(0)->updateRotation(10);
        stack(0)->updateRotationOffset(5);
        stack(0)->updateRotationAcceleration(2);
        // The usual step of 20 grows by the jerk of 2 each time: 22, 24, 26. The angle starts at
        // 10 and rises by a steady 5 + 2 = 7.
        EXPECT_EQ(ys(0), (Numbers{0, 22, 46, 72})) << size;
        EXPECT_EQ(each(0, &Card::rotation), (Numbers{10, 17, 24, 31}));
        // 10 - 40 = -30 wraps to 330; the fifth card then lies at 330 + 4 * 7 = 358.
        stack(0)->incrementRotation(-40);
        stack(0)->addCard();
        EXPECT_EQ(each(0, &Card::rotation), (Numbers{330, 337, 344, 351, 358}));
    }
}

TEST_F(CardStackTest, SnapsHalvesToTheEvenStep) {
    open(threePairs);
    // A step of 0 snaps nothing. 240 / 96 = 2.5 goes to 2 steps, 192, while 240 / 160 = 1.5 goes
    // to 2 steps, 320: halves go to the even number.
    for (const auto &[step, expected] : {std::pair(0, 240), {96, 192}, {160, 320}}) {
        // Opened afresh, as the stacks would otherwise start from where the last step put them.
        editor().afterOpenSelected(threePairs);
        editor().snappingXUpdated(step);
        stack(0)->incrementXOffset(0);
        stack(2)->incrementXOffset(0);
        EXPECT_EQ(xs(0).front(), -expected);
        EXPECT_EQ(xs(2).front(), expected);
    }
}

TEST_F(CardStackTest, AddsAndRemovesCardsInOrder) {
    makeFan(2);
    // This turns the second card, and the two cards added after it come flipped as well.
    stack(0)->flipSelected();
    stack(0)->addCard();
    stack(0)->addCard();
    EXPECT_EQ(each(0, &Card::zIndex), (Numbers{0, -1, -2, -3}));
    EXPECT_EQ(each(0, &Card::flipped), (Numbers{0, 1, 1, 1}));

    stack(0)->updateRotationOffset(5);
    stack(0)->setSelectedIndex(1);
    stack(0)->removeCard();
    // Ids stay with their cards, so 1 is missing from now on, while heights, places and angles
    // close the gap.
    EXPECT_EQ(each(0, &Card::id), (Numbers{0, 2, 3}));
    EXPECT_EQ(each(0, &Card::zIndex), (Numbers{0, -1, -2}));
    EXPECT_EQ(ys(0), (Numbers{0, 20, 40}));
    EXPECT_EQ(each(0, &Card::rotation), (Numbers{0, 5, 10}));
    stack(0)->incrementSelected(1);
    stack(0)->removeCard();
    EXPECT_EQ(stack(0)->card()->id(), 0);

    // The top card goes up to 9, but the new card must still take -2, one below the lowest, and
    // not 8.
    stack(0)->cards().front()->setZIndex(9);
    stack(0)->addCard();
    EXPECT_EQ(each(0, &Card::zIndex), (Numbers{9, -1, -2})) << "it lies under all of them";
    settle();
    EXPECT_EQ(each(0, [](const Card &card) { return card.view()->object().siblingIndex(); }), (Numbers{2, 1, 0}));
}

TEST_F(CardStackTest, RanksAndSuitsGoRoundThroughRandom) {
    makeFan(1);
    // 0 stands for a random rank, so one step down from it is the king, 13, and one step up from
    // the king is 0 again.
    EXPECT_EQ(stack(0)->incrementCardNum(-1), 13);
    perform("expect sharedLevelEditorStack K");
    EXPECT_EQ(stack(0)->incrementCardNum(+1), 0);
    for (const int suit : {0, 1, 2, 3, -1})
        EXPECT_EQ(stack(0)->incrementCardSuit(), suit);
}

TEST_F(CardStackTest, ADropOnABarGoesBackToTheLastGoodOne) {
    makeFan(2);
    stage.driver().drag(inPicture(0, 0), inPicture(300, -50), 0.2);
    settle();
    EXPECT_EQ(xs(0), (Numbers{300, 300}));

    // The drag is sent piece by piece so that the error look can be seen while the pointer is
    // still down over the bar.
    Input::pointerPressed(0, onScreen(300, -50));
    settle();
    Input::pointerMoved(0, {960, 60});
    settle();
    EXPECT_EQ(look(0), CardState::Error);
    Input::pointerReleased(0, {960, 60});
    settle();
    EXPECT_EQ(xs(0), (Numbers{300, 300}));
    EXPECT_EQ(ys(0), (Numbers{-50, -30}));
    EXPECT_EQ(stack(0)->card()->view()->getState(), CardState::Selected);
}

TEST_F(CardStackTest, ADropOnABarLeavesAStoredOrMovedStackWhereItLay) {
    const auto dropOnBar = [this](float x, float y) {
        stage.driver().drag(inPicture(x, y), {960, 60}, 0.2);
        settle();
    };
    open(threePairs);
    // Taken before the drop, so the comparison is with the heights the level was stored with.
    const Numbers storedYs = ys(2);
    dropOnBar(240, -60);
    EXPECT_TRUE(selection().checkSelected(*stack(2)));
    EXPECT_EQ(xs(2), (Numbers{240, 240}));
    EXPECT_EQ(ys(2), storedYs);

    // This place was set by code and not by a drag, and must count all the same as the one to go
    // back to.
    stack(2)->setStackPosition(onScreen(400, -60));
    dropOnBar(400, -60);
    EXPECT_EQ(xs(2), (Numbers{400, 400}));
}

TEST_F(CardStackTest, KeysTurnAndSpreadTheSelectedStackWhileTheyAreHeld) {
    open(threePairs);
    select(1);
    Input::pointerMoved(0, onScreen(0, 200));
    // Seen from the stack at (0, -60), the pointer goes from straight above to straight right, a
    // quarter turn clockwise: 360 - 90 = 270.
    Input::keyPressed("R");
    settle();
    Input::pointerMoved(0, onScreen(300, -60));
    settle();
    Input::keyReleased("R");
    settle();
    // The distance from (0, -60) is (40.5, 30.5), which becomes a whole offset of (40, 30).
    Input::pointerMoved(0, onScreen(40.5f, -29.5f));
    perform("key O");
    EXPECT_EQ(each(1, &Card::rotation), (Numbers{270, 270}));
    EXPECT_EQ(stack(1)->offset(), glm::vec2(40, 30));
    EXPECT_EQ(each(0, &Card::rotation), (Numbers{0, 0}));
    EXPECT_EQ(stack(0)->offset(), glm::vec2(0, 120));

    editor().quit();
    perform("wait 0.5; key R");
    EXPECT_EQ(stack(1)->rotation(), 270) << "not behind a dialog";
}

TEST_F(CardStackTest, TheHandleTurnsEverySelectedStack) {
    open(threePairs);
    selectAll();
    settle();
    // A tap on the handle without any movement must turn nothing.
    stage.driver().tap(inPicture(250, 110));
    settle();
    EXPECT_EQ(stack(2)->rotation(), 0);
    // From the stack at (240, -60) the handle goes from straight above to (-200, 200), which is 45
    // degrees to the left.
    stage.driver().drag(inPicture(240, 110), inPicture(40, 140), 0.25);
    settle();
    EXPECT_NEAR(stack(2)->rotation(), 45, 3);
    EXPECT_EQ(stack(0)->rotation(), stack(2)->rotation());
}

} // namespace
