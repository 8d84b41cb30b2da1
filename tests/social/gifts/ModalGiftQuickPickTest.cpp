/*
 * Tests the dialog for giving spare puzzle pieces or club items to another player. A test enters
 * the lobby as a certain player, adjusts tables or possessions, and only then opens the dialog,
 * which is read back as a line of cell names with "!" after the featured one. Giving is checked by
 * what the player holds afterwards.
 */
#include "social/gifts/ModalGiftQuickPick.h"

#include "events/puzzles/Puzzle.h"
#include "social/gifts/ChickletGiftQuickPick.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class ModalGiftQuickPickTest : public StagedGameTest {
protected:
    // The date is fixed, so that the running event and the expected pieces don't depend on the day
    // of the run.
    void enter(const std::string &player = "puzzler") {
        perform("options --template contexts/contextMain --time 2027-03-01T12:00 --player " + player + "; wait 3");
    }
    // For Lucky Lou, of whom the game knows nothing yet. Gives the names of the cells.
    std::string open(int featured = ModalGiftQuickPick::NoPiece) {
        const auto dialog = ModalGiftQuickPick::Make("12", featured);
        perform("wait 2; expect receiver Lucky Lou");
        std::string names;
        for (const auto &cell : dialog->object().componentsBelow<ChickletGiftQuickPick>())
            names += std::string(cell->object().name()) + (cell->find("face/top/featured")->isShown() ? "! " : " ");
        return names;
    }
};

} // namespace

// Pieces are numbered row by row, five to a row, but listed by column. 12 is 2 * 5 + 2, the third
// column in the third row: C3.
TEST_F(ModalGiftQuickPickTest, OffersTheSparePiecesByColumnAndFeaturesOne) {
    enter();
    EXPECT_EQ(open(12), "A2 B1 C3! E4 ");
    // The player holds three of A2, and one is kept for the unfinished puzzle.
    perform("expect gifts/A2 x2; expect gifts/B1 x1; look");
}

TEST_F(ModalGiftQuickPickTest, AFinishedPuzzleSparesEveryPieceAndTheFeaturedOneComesIntoView) {
    enter();
    // The puzzle counts as finished when its collection names the running event. Then nothing is
    // kept back, so a single E3 is on offer as well.
    const auto event = Puzzle::RunningEvent();
    (*Game::Me())["collections"]->getOrCreate({event->subType()})->set("last_completion_event", event->id());
    EXPECT_EQ(open(14), "A1 A2 A3 B1 B2 B3 B4 C1 C3 C4 D1 D2 D4 E1 E2 E3! E4 ");
    perform("expect gifts/E3 x1; until gifts/E3/give 0.1");
}

TEST_F(ModalGiftQuickPickTest, GivesAnItemOfThisWeeksClubCollection) {
    enter("member");
    const int week = EventSync::Current(EventType::ClubCollection)->schedulerId();
    // The key is the item and its week. Item 1 has run out and item 3 is last week's, so one cell
    // remains, offering both fiddles.
    const std::string fiddle = "2|" + std::to_string(week);
    perform("own club_collection_items " + fiddle + " 2; own club_collection_items 1|" + std::to_string(week) + " 0");
    perform("own club_collection_items 3|" + std::to_string(week - 1) + " 5");
    EXPECT_EQ(open(), "chickletGiftQuickPick ");
    perform("expect gifts x2; look; tap gifts/give; wait 1; expect modalMessage Your gift for Lucky Lou is on its way: "
            "Fiddle!");
    EXPECT_EQ(held("club_collection_items", fiddle), 1);
    EXPECT_EQ(held("stats", "collection_items_gifted", "c"), 1);
}

TEST_F(ModalGiftQuickPickTest, SendsNothingThatTheTableDoesNotKnow) {
    enter();
    // The gifting table no longer has an entry for these pieces, so the gift is refused and the
    // three of A2, piece 5, remain.
    setCell("gifting", 306, "type_id", 0);
    open();
    perform("tap gifts/A2/give; wait 1; expect modalMessage could not be sent");
    EXPECT_EQ(held("collection_pieces", "306|5|0"), 3);
}

TEST_F(ModalGiftQuickPickTest, ClosesForAPlayerWhoDoesNotExist) {
    enter();
    const auto dialog = ModalGiftQuickPick::Make("77777");
    perform("wait 1; expect modalMessage Something went wrong");
    // The dialog has closed itself, which turns the reference false.
    EXPECT_FALSE(dialog);
}
