/*
 * Follows a player from the search for a club, or the founding of one, to the club's own screen.
 * Most tests end by counting the screens on the stack: 2 means the lobby with the club on top, so
 * a search left open or a lobby that was replaced shows up in the number. Answers are delayed or
 * refused on purpose, since a welcome may come when the player is already somewhere else.
 */
#include "clubs/joining/ModalAllianceCard.h"
#include "clubs/joining/ModalAllianceJoinRules.h"
#include "clubs/joining/ModalAllianceQuickView.h"
#include "clubs/membership/Alliance.h"
#include "clubs/membership/AllianceSync.h"
#include "contract/Clubs.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "tests/support/StagedGameTest.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

class JoiningTest : public StagedGameTest {
protected:
    void enter(const std::string &player = "regular") {
        perform("options --template contexts/contextMain --player " + player + "; until buttonPlay; wait 1");
    }
    // Pushes the card straight onto the stack, without a search, so that a club can be looked at
    // whether or not the search would list it.
    void openCard(const std::string &club) {
        ModalStack::Show(ModalAllianceCard::Make(club));
        perform("until modalAllianceCard/StateActive; wait 0.5");
    }
    static int screens() { return ModalStack::Current()->stackSize(); } // the lobby is one
};

TEST_F(JoiningTest, APasscodeOpensItsClubAndNothingElseDoes) {
    enter();
    // The club's name finds the club, but knocking doesn't let the player in.
    perform("tap sharedLobbyClub; tap query; type back room; key Return; wait 1; tap knock; until modalMessage");
    perform("expect modalMessage can't join; tap modalMessage/okay; tap buttonBack");
    // The passcode, typed into the same search field, leads to club 2 and lets the player join.
    perform("tap sharedLobbyClub; tap query; type coyote; tap search; wait 1; tap join; tap modalMessage/okay");
    perform("row users alliance = 2; tap accept; until modalClub; gone modalAllianceSearch");
    EXPECT_EQ(screens(), 2);
}

TEST_F(JoiningTest, OnlyAnOpenClubWithASeatOffersToJoinOnItsCard) {
    enter();
    for (const auto &[club, isOffered] : {std::pair{"1", true}, {"2", false}, {"3", false}, {"4", false}}) {
        openCard(club);
        // Waits a tenth of a second at most, as openCard() has already let the card settle.
        // Returns whether the button came.
        EXPECT_EQ(stage.driver().until("joinClub", 0.1), isOffered) << club;
        ModalStack::Current()->pop();
        perform("wait 1");
    }
    // The club's screen must not take the lobby's place.
    openCard("1");
    perform("tap joinClub; tap modalMessage/okay; tap accept; until modalClub");
    EXPECT_EQ(screens(), 2);
    // Asked only now that the player belongs to club 1: a member is offered no other club.
    openCard("5");
    EXPECT_FALSE(stage.driver().until("joinClub", 0.1));
}

TEST_F(JoiningTest, ALateWelcomeFindsThePlayerBackInTheLobby) {
    enter();
    perform("tap sharedLobbyClub; until join; network late; tap chickletAllianceSearch[1]/join");
    // Closes the search before the answer has come, so the welcome finds the lobby on top and has
    // to open the club from there.
    ModalStack::Current()->pop();
    perform("until modalMessage/okay; network good; tap modalMessage/okay; until accept 20");
    EXPECT_EQ(screens(), 2);
}

TEST_F(JoiningTest, ALateWelcomeDoesNotCoverAGameThatHasBegun) {
    enter();
    perform("tap sharedLobbyClub; until join; network late; tap chickletAllianceSearch[1]/join; tap buttonBack");
    perform("tap buttonPlay; until modalMessage/okay 20; network good; tap modalMessage/okay; wait 10");
    // During a game the stack is empty. The welcome may be closed, but the club's screen has to
    // wait, although the server already counts the player in.
    EXPECT_EQ(screens(), 0);
    perform("play 2; row users alliance = 1");
    // Nor does the screen of a club that the player has lost by the end of the game open in the lobby.
    AllianceSync::LeaveClub();
    perform("wait 1; row users alliance = 0; tap buttonLeave; tap callbackOkay; until buttonPlay 20; wait 5");
    EXPECT_EQ(screens(), 1);
}

TEST_F(JoiningTest, AFailedSearchCanBeRepeatedAndLongDescriptionsAreCut) {
    enter();
    perform("network refusing; tap sharedLobbyClub; until results/retry; network good; tap retry; until join");
    const auto results = Scene::find("results")->component<MonoTray>();
    // The cut comes at 70 characters: 69 stay as they are, while exactly 70 already get the dots,
    // and 200 become 70 and the dots.
    for (const auto &[length, ending] : {std::pair{69, ""}, {70, "..."}, {200, "..."}}) {
        const auto cell = results->addDefaultChicklet(ValueMap{{"id", 9}, {"description", std::string(length, 'a')}});
        EXPECT_EQ(cell->child("face/middle/description")->component<Text>()->text(),
                  std::string(std::min(length, 70), 'a') + ending);
    }
}

TEST_F(JoiningTest, FoundingCanBeTriedAgainAfterEveryFailure) {
    enter();
    const std::string tapCreate = "tap modalAllianceCreate/create";
    perform("own currencies 2 10; tap sharedLobbyClub; tap create; gone modalAllianceSearch; tap clubName; type Abc");
    // Ten coins are too few, so the shop's offer comes up first; then there is enough money, but
    // the server refuses.
    perform(tapCreate + "; tap modalQuickBuy/close; gone modalQuickBuy; own currencies 2 1200; network refusing");
    perform(tapCreate + "; until modalMessage; expect modalMessage Something went wrong; tap modalMessage/okay");
    // Two taps on a slow connection must found one club and be paid once: 1200 - 500 = 700.
    perform("network late; " + tapCreate + "; " + tapCreate + "; network good; until modalMessage 20");
    perform("expect modalMessage Welcome; tap modalMessage/okay; until modalClub; row currencies 2 amount = 700");
    EXPECT_EQ(screens(), 2);

    ModalStack::Current()->pop();
    AllianceSync::LeaveClub();
    perform("until sharedJoinClubRollout; skip 90m; wait 2; tap sharedLobbyClub; tap create; gone modalAllianceSearch");
    // The wait runs for a day from the founding: 24h less the 90 minutes skipped is 22h 30m, and
    // the seconds spent since bring it to 22h 29m.
    perform("tap clubName; type Def; " + tapCreate + "; until modalMessage; expect modalMessage in 22h 29m");
}

TEST_F(JoiningTest, ThePickerTellsItsRuleOnlyWhenSaved) {
    enter();
    std::vector<int> chosen;
    const auto pick = [&](const std::string &lines) {
        ModalAllianceJoinRules::Make(JoinRule::Closed, [&](int rule) { chosen.push_back(rule); });
        perform("until save; expect rules/closed StateOn; " + lines + "; gone modalAllianceJoinRules; wait 1");
    };
    pick("tap save");
    pick("tap rules/open; tap modalAllianceJoinRules/close");
    // A second tap on the chosen rule must not take the choice back.
    pick("tap rules/passcode; tap rules/passcode; expect rules/closed StateOff; wait 0.5; look; tap save");
    // Saving without a change tells the rule as it stands, here 2 for Closed. Closing tells
    // nothing, and the passcode rule arrives as 1.
    EXPECT_EQ(chosen, (std::vector{2, 1}));
}

TEST_F(JoiningTest, TheQuickViewShowsAClubAndItsMembers) {
    enter();
    ModalAllianceQuickView::Make("2");
    perform("until chickletClubMembers; wait 1; expect modalAllianceQuickView The Back Room; look");
}

} // namespace
