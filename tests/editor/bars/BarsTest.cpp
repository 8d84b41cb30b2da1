/*
 * Works the level editor's bars with scripted taps, keys and drags, then compares the stacks, the
 * editor and the shown fields with what was entered. Each test begins with the empty level that
 * WorkbenchTest opens, so those about stacks lay some first. What a field writes goes to the
 * selection, which makes the order of selecting and typing matter. The short waits let the editor
 * take in one step before the next.
 */
#include "editor/bars/IncrementInputArea.h"
#include "editor/bars/SharedLevelEditorTopBar.h"
#include "editor/levels/LevelSaver.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "tests/editor/WorkbenchTest.h"

namespace {

class BarsTest : public WorkbenchTest {
protected:
    // Ctrl+A marks the old text so that the new text replaces it. The field is left without
    // Return; a test that needs the key presses it itself.
    void write(const std::string &field, const std::string &text) {
        perform("tap " + field + "; hold Left Ctrl; key A; release Left Ctrl; type " + text + "; wait 0.1");
    }
};

TEST_F(BarsTest, ShortcutsWantExactlyTheirModifiers) {
    // Two D raise the stack from 0 to 2 and A lowers it to 1. D with Ctrl must not count as a
    // third.
    perform("tap newStack; wait 0.1; key D; key D; key A; hold Left Ctrl; key D; release Left Ctrl");
    EXPECT_EQ(stack(0).zIndex(), 1);
    // With Shift the same key adds a card instead, and the height stays at 1.
    perform("hold Left Shift; key D; release Left Shift; expect cardCount 2");
    EXPECT_EQ(stack(0).zIndex(), 1);
}

TEST_F(BarsTest, NoShortcutActsInAFieldOrBehindADialog) {
    // While the field has the focus, D, Delete and F must not raise, delete or flip the stack.
    // Return leaves the field.
    perform("tap newStack; wait 0.1; tap cardName; key D; type d; key Delete; key F; key Return");
    EXPECT_EQ(stack(0).cardName(), "d");
    // Now Delete does ask whether to delete. The second Delete and the D fall behind that dialog,
    // so one cancel closes it and the height is still 0.
    perform("key Delete; key Delete; key D; tap callbackCancel; gone modalConfirm 1");
    EXPECT_EQ(stack(0).zIndex(), 0);
    EXPECT_FALSE(stack(0).card()->flipped());
}

TEST_F(BarsTest, MarkingAFieldLeavesMultiSelectOn) {
    layThree();
    perform("tap multiSelect");
    tapStack(0);
    tapStack(1);
    // Marking the text presses and releases Ctrl, which must not end the mode that the button
    // switched on. Both selected stacks have to get the -12.
    write("xOffset/field", "-12");
    perform("key Return; expect multiSelect on");
    EXPECT_EQ(stack(0).offset().x, -12);
    EXPECT_EQ(stack(1).offset().x, -12);
}

TEST_F(BarsTest, ShowingAStackWritesNothingIntoTheOthers) {
    layThree();
    tapStack(0);
    write("xOffset/field", "-12");
    perform("tap trap; tap trapKey");
    // Selecting another stack changes the field to 0 and the key to off. Those changes are display
    // only: written back, they would wipe the values of stack 0.
    tapStack(1);
    perform("expect xOffset 0; expect trapKey off");
    // For a list the bar shows the first stack's -12, yet stack 1 has to keep its own 0.
    boxAll();
    perform("expect xOffset -12");
    EXPECT_EQ(stack(0).trap(), 3);
    EXPECT_EQ(stack(1).trap(), 0);
    EXPECT_EQ(stack(1).offset().x, 0);
}

TEST_F(BarsTest, EachNumberCanBeTypedAndStepped) {
    // Field number n gets 10n and one step up, so the first ends at 11 and the second at 21. As
    // the values differ, a field tied to the wrong property shows.
    const auto writeInto = [this](std::vector<std::string> inputs) {
        for (int tens = 10; const std::string &input : inputs) {
            write(input + "/field", std::to_string(tens));
            perform("tap " + input + "/up; wait 0.1");
            tens += 10;
        }
    };
    perform("tap newStack; wait 0.1");
    writeInto({"xOffset", "yOffset", "xJerk", "yJerk", "rotation", "rotationOffset", "rotationAcceleration"});
    EXPECT_EQ(stack(0).offset(), glm::vec2(11, 21));
    EXPECT_EQ(stack(0).acceleration(), glm::vec2(31, 41));
    EXPECT_EQ(stack(0).rotation(), 51);
    EXPECT_EQ(stack(0).rotationOffset(), 61);
    EXPECT_EQ(stack(0).rotationAcceleration(), 71);

    perform("tap values");
    // The count starts at 10 again. The snapping fields step by five and not by one: 50 becomes 55
    // and 60 becomes 65.
    writeInto({"deck", "minStreak", "phaseOne", "phaseTwo", "snappingX", "snappingY"});
    perform("expect deck 11; expect minStreak 21; expect phaseOne 31; expect phaseTwo 41");
    EXPECT_EQ(editor()->snappingX(), 55);
    EXPECT_EQ(editor()->snappingY(), 65);
}

TEST_F(BarsTest, TheButtonsArrangeASelection) {
    layThree();
    // layThree drops this stack at 480, midway between 520 and 440. Left there it would pass the
    // check below even if the button did nothing.
    stack(2).setStackPosition({900, 625});
    boxAll();
    perform("tap spreadDown; wait 0.1");
    EXPECT_NEAR(stack(2).stackPosition().y, (stack(0).stackPosition().y + stack(1).stackPosition().y) / 2, 0.01);
    const float column = stack(2).stackPosition().x;
    // The button alone aligns nothing: it shows a hint and waits for a tap on the stack whose
    // column the others shall take.
    perform("tap alignColumn; until alignHint 0");
    tapStack(2);
    perform("gone alignHint 0");
    for (const std::size_t each : {0, 1, 2})
        EXPECT_NEAR(stack(each).stackPosition().x, column, 0.01);
}

TEST_F(BarsTest, TheButtonsChangeAStack) {
    perform("tap newStack; wait 0.1; tap addCard; tap addCard; expect cardCount 3; tap removeCard; expect cardCount 2");
    // Five taps go once round the suits and end at Random.
    for (const char *suit : {"Diamonds", "Clubs", "Hearts", "Spades", "Random"})
        perform("tap suit; wait 0.1; expect suit State" + std::string(suit));
    perform("tap trap; tap trapKey; wait 0.1");
    EXPECT_EQ(stack(0).trap(), 3);
    perform("tap trapNone; gone trapSelect 0");
    EXPECT_EQ(stack(0).trap(), 0);
    perform("tap trap; wait 0.1; expect trapKey off; tap trap; tap fan; gone offsetArea 0; tap fan; until xOffset 0");

    perform("hold Left Shift; key R; release Left Shift");
    // Asks for some angle on some card, since the test fixes neither which card turns nor how far.
    const auto isTurned = [](const auto &card) { return card->transform().angle() != 0; };
    EXPECT_TRUE(std::ranges::any_of(stack(0).cards(), isTurned));
}

TEST_F(BarsTest, ARoundThatIsDeletedGivesWayToTheFirst) {
    // The last round can't be deleted: a message comes up in place of the question.
    perform("tap newStack; wait 0.1; tap rounds; tap deleteRound; tap modalMessage/okay; gone modalMessage");
    // The second round gets two cards and the first has one, so cardCount 1 after the deletion
    // proves that the first is shown.
    perform("tap rounds; tap newRound; tap callbackOkay; gone modalConfirm; tap newStack; wait 0.1; tap addCard");
    perform("tap rounds; tap deleteRound; tap callbackOkay; gone modalConfirm; expect round 1/1; expect cardCount 1");
    perform(
        "tap values; until saveAll; tap saveAll; tap callbackCancel; gone modalConfirm; tap closeValues; gone saveAll");
    perform("tap quit; tap callbackOkay; until buttonPlay 20");
}

TEST_F(BarsTest, TheBrowserListsLevelsByTheirStatus) {
    const std::pair<int, std::string> levels[] = {{31, "Pending"}, {32, "Descheduled"}, {33, "Filler"}};
    // The statuses go straight to the server's command, along with the version made from each
    // row's present cells.
    for (const auto &[id, status] : levels)
        Server::EditorUpdateLevelValues(id, 20, 0, 0, 0, status,
                                        versionOfLevel(TypeSelect::Select("levels", id)->cells()), nullptr);
    perform("tap sharedLevelEditorTopBar/open; until modalLevelEditorSave; wait 0.5; gone saveOpenLevel 0");
    for (const auto &[id, status] : levels)
        perform("tap filters/" + status + "; wait 0.5; expect level" + std::to_string(id) + " State" + status);
    perform("tap level33; tap callbackOkay; gone modalLevelEditorSave; expect levelId 33");
    // saveOpenLevel was absent while the table was empty and unsaved; with level 33 open it can be
    // tapped.
    perform("tap sharedLevelEditorTopBar/open; tap saveOpenLevel; tap callbackCancel; gone modalLevelEditorSave");
    perform("tap sharedLevelEditorTopBar/open; tap newLevel; tap callbackOkay; gone modalLevelEditorSave");
    perform("expect levelId Unsaved; expect cardCount 0");
}

TEST_F(BarsTest, TheStatusGoesRound) {
    std::string heard;
    // Listens before the status is set. As exactly five names are expected, setting a status by
    // code must not be announced, only the taps.
    editor()->topbar()->onStatusUpdated.listen(engine::nobody, [&](const std::string &text) { heard += text + " "; });
    editor()->topbar()->setStatusState("Forced");
    perform("expect status Building; tap status; tap status; tap status; tap status; tap status");
    EXPECT_EQ(heard, "Pending Approved Descheduled Filler Building ");
}

TEST_F(BarsTest, ADeckThatIsTooLargeOrAValueThatIsNoNumberIsNotSaved) {
    perform("tap values");
    // 101 is one above the largest deck; a lone "-" can be typed but is no number.
    for (const auto &[field, text] :
         {std::pair{"deck", "101"}, {"deck", "-"}, {"minStreak", "-"}, {"phaseOne", "-"}, {"phaseTwo", "-"}}) {
        SCOPED_TRACE(field);
        write(field + std::string("/field"), text);
        perform("tap save; wait 0.5; expect modalMessage Warning; tap modalMessage/okay; wait 0.5");
        // A valid 1 goes back in, or this field would also stop the save in the next turn and hide
        // whether that field is checked.
        write(field + std::string("/field"), "1");
    }
    // 100 is still allowed: the step up is disabled, and saving gets as far as its question.
    write("deck/field", "100");
    perform("wait 0.5; expect deck/up disabled; tap save; until modalConfirm");
}

} // namespace
