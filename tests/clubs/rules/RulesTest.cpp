/*
 * Checks two club event dialogs on a staged game whose clock is set by the test. One must mark the
 * current day and the next collection from the member's claim count and schedule; the other must
 * survive a refused trade and let it be repeated.
 */
#include "clubs/membership/Alliance.h"
#include "clubs/rules/ModalClubEventHelp.h"
#include "clubs/rules/ModalClubExpired.h"
#include "events/schedule/EventSync.h"
#include "tests/support/StagedGameTest.h"
#include "ui/modals/StackableModal.h"

namespace {

class RulesTest : public StagedGameTest {
protected:
    void enter(const std::string &time) {
        perform("options --template contexts/contextMain --player member --time " + time +
                "; until buttonPlay; wait 1");
    }
    void expectMarked(int claims, bool areOfThisWeek, const std::string &day, const std::string &points) {
        const auto member = Game::Me()->alliance()->getRowSet("members")->get({Game::Me()->id()});
        member->set("claim_count", claims);
        // The flag is subtracted as 0 or 1: false gives the id before the current schedule, so the
        // claims belong to an earlier one and the count starts again at Set 1.
        member->set("schedule_id", EventSync::Current(EventType::ClubCollection)->schedulerId() - !areOfThisWeek);
        ModalClubEventHelp::Make();
        perform("wait 1; expect styleDay " + day + "; expect StateStyled " + points);
        perform("tap modalClubEventHelp/close; wait 1");
    }
};

TEST_F(RulesTest, MarksTodayAndTheNextCollection) {
    enter("2027-03-05T21:00"); // six days and three hours are left
    expectMarked(1, true, "Day 1", "Set 2: 180");
    expectMarked(5, true, "Day 1", "Set 3: 200");
    expectMarked(5, false, "Day 1", "Set 1: 160");
    // Of the 147 hours left, 142 are skipped; the remaining five fall on the last day, Day 7.
    perform("skip 142h; restart; until sharedLobbyClub");
    // Closes dialogs from the top down until a StackableModal, or nothing, is on top.
    while (!MonoModal::OpenModals().empty() && !MonoModal::OpenModals().back().as<StackableModal>())
        MonoModal::OpenModals().back()->close();
    expectMarked(0, true, "Day 7", "Set 1: 100");
}

TEST_F(RulesTest, ARefusedTradeCanBeTriedAgain) {
    enter("2027-03-05T21:00");
    // Two are owned of one item and none of the other, which must not be listed as x0.
    perform("own club_collection_items 1|5 2; own club_collection_items 2|5 0");
    ModalClubExpired::Make();
    perform("until scrap; expect items x2");
    EXPECT_FALSE(stage.driver().shows("items", "x0"));
    // The dialog has to stay usable after the refusal, because the same button is tapped again
    // once the network is good.
    perform("network refusing; tap scrap; until modalMessage; expect modalMessage Something went wrong");
    perform("tap modalMessage/okay; gone modalMessage; network good; tap scrap; until modalMessage");
    perform("expect modalMessage traded; tap modalMessage/okay; gone modalClubExpired");
    perform("row club_collection_items 1|5 amount = none");
}

} // namespace
