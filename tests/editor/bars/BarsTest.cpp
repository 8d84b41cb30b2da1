#include "editor/bars/IncrementInputArea.h"
#include "editor/bars/SharedLevelEditorTopBar.h"
#include "tests/editor/WorkbenchTest.h"

namespace {

class BarsTest : public WorkbenchTest {
protected:
    void write(const std::string &field, const std::string &text) {
        perform("tap " + field + "; hold Left Ctrl; key A; release Left Ctrl; type " + text + "; wait 0.1");
    }
};

TEST_F(BarsTest, ShortcutsWantExactlyTheirModifiers) {
    perform("tap newStack; wait 0.1; key D; key D; key A; hold Left Ctrl; key D; release Left Ctrl");
    EXPECT_EQ(stack(0).zIndex(), 1);
    perform("hold Left Shift; key D; release Left Shift; expect cardCount 2");
    EXPECT_EQ(stack(0).zIndex(), 1);
}

TEST_F(BarsTest, NoShortcutActsInAFieldOrBehindADialog) {
    perform("tap newStack; wait 0.1; tap cardName; key D; type d; key Delete; key F; key Return");
    EXPECT_EQ(stack(0).cardName(), "d");
    perform("key Delete; key Delete; key D; tap callbackCancel; gone modalConfirm 1");
    EXPECT_EQ(stack(0).zIndex(), 0);
    EXPECT_FALSE(stack(0).card()->flipped());
}

TEST_F(BarsTest, ShowingAStackWritesNothingIntoTheOthers) {
    layThree();
    tapStack(0);
    write("xOffset/field", "-12");
    perform("tap trap; tap trapKey");
    tapStack(1);
    perform("expect xOffset 0; expect trapKey off");
    boxAll();
    perform("expect xOffset -12");
    EXPECT_EQ(stack(0).trap(), 3);
    EXPECT_EQ(stack(1).trap(), 0);
    EXPECT_EQ(stack(1).offset().x, 0);
}

TEST_F(BarsTest, EachNumberCanBeTypedAndStepped) {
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
    writeInto({"deck", "minStreak", "phaseOne", "phaseTwo", "snappingX", "snappingY"});
    perform("expect deck 11; expect minStreak 21; expect phaseOne 31; expect phaseTwo 41");
    EXPECT_EQ(editor()->snappingX(), 55);
    EXPECT_EQ(editor()->snappingY(), 65);
}

TEST_F(BarsTest, TheStatusGoesRound) {
    std::string heard;
    editor()->topbar()->onStatusUpdated.listen(engine::nobody, [&](const std::string &text) { heard += text + " "; });
    editor()->topbar()->setStatusState("Forced");
    perform("expect status Building; tap status; tap status; tap status; tap status; tap status");
    EXPECT_EQ(heard, "Pending Approved Descheduled Filler Building ");
}

TEST_F(BarsTest, ADeckThatIsTooLargeOrNoNumberIsNotSaved) {
    perform("tap values");
    for (const char *deck : {"101", "-"}) {
        write("deck/field", deck);
        perform("tap save; wait 0.5; expect modalMessage Warning; tap modalMessage/okay; wait 0.5");
    }
    write("deck/field", "100");
    perform("wait 0.5; expect deck/up disabled; tap save; until modalConfirm");
}

} // namespace
