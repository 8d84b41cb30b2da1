/*
 * Drives the editor with scripted taps, drags and keys and then compares its state. Scripts go
 * through perform, the selection is read back as text ("none", "1" or "[0 2]"), and positions come
 * from place. The order within the brackets matters, as does a stack that is named twice. Scripts
 * wait after a gesture where the result appears only some frames later.
 */
#include "editor/selection/Touch.h"
#include "tests/editor/WorkbenchTest.h"

namespace {

class SelectionTest : public WorkbenchTest {
protected:
    // Reads the card anew at each call, so a test has to copy the value before a gesture if it
    // wants to compare.
    static glm::vec2 place(std::size_t index) { return stack(index).card()->localPosition(); }
};

TEST(TouchTest, OnceMovedItStaysADrag) {
    ::Touch touch({10, 10});
    // A shift of 0.05 is still a tap, however large the step of 60 beside it.
    touch.UpdateTouch(60, {10.05f, 10});
    EXPECT_EQ(touch.touchType(), TouchType::Tap);
    touch.UpdateTouch(1, {11, 10});
    // The finger is back where it began, a distance of 0, so the type has to be remembered and
    // can't follow from the present distance.
    touch.UpdateTouch(1, {10, 10});
    EXPECT_EQ(touch.touchType(), TouchType::Drag);
}

TEST_F(SelectionTest, TapsAndBoxesReplaceTheSelection) {
    layThree();
    EXPECT_EQ(selection(), "none");
    tapStack(1);
    EXPECT_EQ(selection(), "1");
    perform("drag 20 160 200 700; wait 0.1; gone sharedSelectionBox 0");
    EXPECT_EQ(selection(), "1") << "a box around nothing";
    perform("drag 20 160 " + pointOf(2) + "; wait 0.1");
    EXPECT_EQ(selection(), "[0 2]");
    perform("tap 1000 1072; wait 0.1");
    EXPECT_EQ(selection(), "[0 2]") << "a press on the toolbar";
    perform("tap help; wait 0.5; tap 10 400; wait 0.1");
    EXPECT_EQ(selection(), "[0 2]") << "a press beside a dialog";
}

TEST_F(SelectionTest, MultiSelectAdds) {
    layThree();
    tapStack(2);
    perform("hold Left Ctrl");
    // With a single stack selected the box adds nothing. Once two taps have made it a
    // multi-selection, the same box appends 0, 1 and 2, even those already in it.
    boxAll();
    EXPECT_EQ(selection(), "2");
    tapStack(0);
    tapStack(0);
    EXPECT_EQ(selection(), "[2 0 0]");
    boxAll();
    EXPECT_EQ(selection(), "[2 0 0 0 1 2]");
    // The six entries name only three stacks, so deleting has to cope with repeats.
    perform("release Left Ctrl; key Delete; tap callbackOkay; wait 0.5; until StateNothingSelected");
    EXPECT_EQ(selection(), "none");
    EXPECT_TRUE(editor()->cardStacks().empty());
}

TEST_F(SelectionTest, ADragMovesTheSelectionOrElseTheStackAlone) {
    layThree();
    perform("drag 20 160 " + pointOf(2) + "; wait 0.1");
    const glm::vec2 between = place(2) - place(0), first = place(0), outsider = place(1);
    perform("drag " + pointOf(0) + " 600 400; wait 0.1");
    EXPECT_GT(place(0).y, first.y);
    EXPECT_NEAR(place(2).y - place(0).y, between.y, 0.01);
    EXPECT_EQ(place(1), outsider);
    // Stack 1 is outside the selection, so dragging it selects it alone, even with multi-select
    // on.
    perform("tap multiSelect; drag " + pointOf(1) + " 1400 400; wait 0.1");
    EXPECT_EQ(selection(), "1");
}

TEST_F(SelectionTest, TheHandleTurnsOnlyWhenItIsDragged) {
    layThree();
    tapStack(0);
    perform("tap buttonRotate; wait 0.1");
    EXPECT_EQ(stack(0).rotation(), 0);
    perform("drag buttonRotate 20 500; wait 0.1");
    EXPECT_NEAR(stack(0).rotation(), 90, 10);
    EXPECT_EQ(selection(), "0");
}

TEST_F(SelectionTest, ARowWaitsForOneOfTheSelectedStacks) {
    layThree();
    const glm::vec2 first = place(0), reference = place(2);
    // The rule now waits for a reference. Stack 1 isn't selected, so the tap on it neither selects
    // nor moves anything; the tap on stack 2 gives the row its y.
    perform("drag 20 160 " + pointOf(2) + "; wait 0.1; key Z; until alignHint 0");
    tapStack(1);
    EXPECT_EQ(selection(), "[0 2]");
    EXPECT_EQ(place(0), first);
    tapStack(2);
    perform("gone alignHint 0");
    EXPECT_NEAR(place(0).x, first.x, 0.01);
    EXPECT_NEAR(place(0).y, reference.y, 0.01);
}

TEST_F(SelectionTest, SpreadingReplacesARuleThatWaits) {
    layThree();
    boxAll();
    // C leaves a rule waiting, and X takes its place and acts without a further tap.
    perform("key C; key X; gone alignHint 0");
    EXPECT_EQ(selection(), "[0 2 1]");
    EXPECT_NEAR(place(2).x, (place(0).x + place(1).x) / 2, 0.01);
}

TEST_F(SelectionTest, AStackThatIsSelectedTwiceIsSpreadOnce) {
    layThree();
    const float left = place(0).x, right = place(1).x;
    boxAll();
    perform("tap multiSelect");
    // Adds stack 0 a second time. Counted twice, it would make four places of three: between 0 and
    // 300 stack 2 would miss its 150.
    tapStack(0);
    perform("key X");
    EXPECT_NEAR(place(0).x, left, 0.01);
    EXPECT_NEAR(place(1).x, right, 0.01);
    EXPECT_NEAR(place(2).x, (left + right) / 2, 0.01);
}

TEST_F(SelectionTest, NoRuleWaitsWithoutAMultiSelection) {
    layThree();
    perform("key Z");
    tapStack(0);
    EXPECT_EQ(selection(), "0");
    boxAll();
    perform("key Z");
    // Clearing the selection has to end the waiting rule too, or the next tap would be taken for
    // its reference.
    tapTable();
    tapStack(1);
    EXPECT_EQ(selection(), "1");
}

} // namespace
