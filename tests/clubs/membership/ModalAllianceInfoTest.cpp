#include "clubs/membership/ModalAllianceInfo.h"

#include "tests/game/StagedGameTest.h"
#include "ui/modals/ModalStack.h"

namespace {

class ModalAllianceInfoTest : public StagedGameTest {
protected:
    void open(const std::string &network) {
        perform("options --template contexts/contextMain --player boss; until buttonPlay; wait 1; network " + network);
        ModalStack::Current()->push(ModalAllianceInfo::Make());
    }
    static int screens() { return ModalStack::Current()->stackSize(); } // the lobby is one
};

TEST_F(ModalAllianceInfoTest, WhatIsRefusedIsToldAndChangesNothing) {
    open("good");
    const std::string refused = "; expect modalMessage Something went wrong; tap modalMessage/okay; gone modalMessage";
    const auto refuse = [&](const std::string &lines) { perform(lines + "; until modalMessage/okay" + refused); };
    perform("until editNews; network refusing");
    refuse("tap editNews; tap inputMulti; type Hay; tap modalSetField/save");
    perform("expect descriptionPrivateAuthor Doc Harlan");
    refuse("tap resetPasscode; tap callbackOkay");
    perform("expect passcode COYOTE; tap membersTab");
    for (const std::string button : {"kick", "demote", "promote"})
        refuse("tap members/" + button + "[1]; tap callbackOkay");
    perform("expect memberCount 9/15; expect chickletAllianceInfo[2] Foreman; tap infoTab");
    refuse("tap StateInfo/leave; tap callbackOkay");
    EXPECT_EQ(screens(), 1);
    EXPECT_TRUE(Game::Me()->alliance());
}

TEST_F(ModalAllianceInfoTest, CanBeLeftWhileAnAnswerIsLate) {
    open("late");
    perform("wait 1; tap back; until buttonPlay 2");
    ModalStack::Current()->push(ModalAllianceInfo::Make());
    perform("until editName 12; tap editName; tap inputSingle; type s; tap modalSetField/save; wait 1");
    ModalStack::Current()->pop();
    perform("wait 8; until buttonPlay");
    EXPECT_EQ(screens(), 1);
}

} // namespace
