/*
 * Plays the club information dialog by scripted steps on a staged game and compares the screen,
 * the dialog stack and stored rows with what should follow. Three tests reach the dialog through
 * one helper, which brings up the lobby and then shows the dialog under a named network behaviour.
 * The last test goes through the lobby itself with two devices, whose steps alternate because one
 * player's step builds on what the other has just done.
 */
#include "clubs/membership/ModalAllianceInfo.h"

#include "server/commands/catalogue/ClubCommands.h"
#include "tests/support/StagedGameTest.h"
#include "ui/modals/ModalStack.h"

namespace {

class ModalAllianceInfoTest : public StagedGameTest {
protected:
    void open(const std::string &network) {
        // The network is switched after the lobby has come up, so a late or refusing one meets the
        // dialog's requests and not the start-up.
        perform("options --template contexts/contextMain --player boss; until buttonPlay; wait 1; network " + network);
        ModalStack::Show(ModalAllianceInfo::Make());
    }
    static int screens() { return ModalStack::Current()->stackSize(); } // the lobby is one
};

TEST_F(ModalAllianceInfoTest, WhatIsRefusedIsToldAndChangesNothing) {
    open("good");
    const std::string refused = "; expect modalMessage Something went wrong; tap modalMessage/okay; gone modalMessage";
    // Closing the message is part of the check: the next taps need the screen behind it.
    const auto refuse = [&](const std::string &lines) { perform(lines + "; until modalMessage/okay" + refused); };
    perform("until editNews; network refusing");
    refuse("tap editNews; tap inputMulti; type Hay; tap modalSetField/save");
    perform("expect descriptionPrivateAuthor Doc Harlan");
    refuse("tap resetPasscode; tap callbackOkay");
    perform("expect passcode COYOTE; tap membersTab");
    // The three buttons share index 1, which works only while a refused kick leaves that row in
    // place.
    for (const std::string button : {"kick", "demote", "promote"})
        refuse("tap members/" + button + "[1]; tap callbackOkay");
    // One look covers the three refusals: a kick would lower the 9, a change of rank would replace
    // the title.
    perform("expect memberCount 9/15; expect chickletAllianceInfo[2] Foreman; tap infoTab");
    refuse("tap StateInfo/leave; tap callbackOkay");
    EXPECT_EQ(screens(), 1);
    EXPECT_TRUE(Game::Me()->alliance());
}

TEST_F(ModalAllianceInfoTest, CanBeLeftWhileAnAnswerIsLate) {
    open("late");
    perform("wait 1; tap back; until buttonPlay 2");
    ModalStack::Show(ModalAllianceInfo::Make());
    perform("until editName 12; tap editName; tap inputSingle; type s; tap modalSetField/save; wait 1");
    ModalStack::Current()->pop();
    // The long wait gives answers time to arrive after their dialog has gone; they must not bring
    // it back or disturb the lobby.
    perform("wait 8; until buttonPlay");
    EXPECT_EQ(screens(), 1);
}

TEST_F(ModalAllianceInfoTest, ShowsWhateverPlayersWroteAsPlainTextInItsBox) {
    open("good");
    std::string endless;
    for (int i = 0; i < 1000; ++i)
        endless += "שלום Wide\n";
    // The texts look like JSON, like markup with a byte that is not valid UTF-8, and like a
    // thousand lines mixing two writing directions.
    for (const std::string &text : {std::string(R"({"text": "Hi"})"), std::string("[Oats] \xff{0}"), endless}) {
        for (const char *edited : {"name", "description", "descriptionPrivate"})
            ServerBase::AllianceUpdateInfo(text, text, text, 1, edited, nullptr);
        perform("wait 1; tap back; wait 1");
        ModalStack::Show(ModalAllianceInfo::Make());
        perform("until editName; wait 1; look");
        // A short piece of the text is looked for: the one beginning with "{" must show "text",
        // the one beginning with "[" must show "Oats".
        for (const std::string box : {"StateInfo/name", "description", "descriptionPrivate"})
            perform("expect " + box + (text == endless ? " Wide" : text[0] == '{' ? " text" : " Oats"));
    }
}

TEST_F(ModalAllianceInfoTest, OneFoundsAClubAndAnotherJoinsByPasscodeIsPromotedAndKicked) {
    const std::string options = " --player regular --template contexts/contextMain";
    perform("device Ann" + options + "; tap sharedLobbyClub; tap create; tap clubName; type Night Owls");
    perform("tap rules/passcode; tap modalAllianceCreate/create; tap modalMessage/okay; wait 4; tap chatHandle");
    perform("tap buttonMembers; until passcodeArea; wait 1");
    // The passcode is read off the screen as the six characters after the last label, so the label
    // must be showing by now.
    const std::string screen = stage.screen(), label = " passcode  ";
    const std::string passcode = screen.substr(screen.rfind(label) + label.size(), 6);
    perform("tap back");

    perform("device Bob" + options + "; tap sharedLobbyClub; tap query; type " + passcode + "; tap search; wait 1");
    perform("expect chickletAllianceSearch[1] Night Owls; tap chickletAllianceSearch[1]/join; tap modalMessage/okay");
    perform("row users alliance = 1001; wait 5");

    perform("device Ann; tap buttonMembers; tap membersTab; tap promote; until callbackOkay; expect modalConfirm Bob");
    perform("tap callbackOkay; wait 1");
    perform("device Bob; restart; tap sharedLobbyClub; tap buttonMembers; tap membersTab; wait 1");
    perform("expect chickletAllianceInfo[2] Ranch Hand");

    // Ann's member list is still open from the promotion, so kick can be tapped at once; 1/15 is
    // the founder alone.
    perform("device Ann; tap kick; tap callbackOkay; wait 1; expect memberCount 1/15");
    perform("device Bob; until modalMessage/okay; expect modalMessage no longer a member; tap modalMessage/okay");
    perform("gone modalAllianceInfo; gone modalClub; row users alliance = 0; until buttonPlay");
    stage.end();
}

} // namespace
