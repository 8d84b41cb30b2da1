/*
 * Saves levels from the editor and checks what reaches the levels table, which status and id
 * remain, and what the player is told when a save or a test is refused. Layouts are compared as
 * asPlayed text, so a different way of writing the same cards makes no difference. Most tests run
 * through save, which answers the dialogs on the way. It has to be followed by a fresh look at the
 * table, since a saved level gets a new row object.
 */
#include "editor/levels/LevelSaver.h"

#include "editor/cards/CardStack.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/value/Json.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int oneRound = 901;

// All that the game takes from a layout, a line for each card from the lowest up.
std::string asPlayed(const std::string &layout) {
    std::string text;
    for (const Value &round : json::decode(layout)["rounds"].list()) {
        const ValueList written = round.list();
        std::vector<Value> cards(written.begin(), written.end());
        // Stable, so cards of equal height keep the order in which they were written, and a swap
        // between them shows as a difference.
        std::ranges::stable_sort(cards, {}, [](const Value &card) { return card["z"].integer(); });
        for (const Value &card : cards) {
            for (const char *key : {"x", "y", "rot", "cardNum", "face_down", "trap"})
                text += std::to_string(card[key].integer()) + " ";
            // A missing suit becomes -1 to keep it apart from suit 0. A chest counts by its key
            // alone, so "chest": 0 is still a chest.
            text += std::to_string(card["suit"].isNone() ? -1 : card["suit"].integer()) + " " + card["name"].text() +
                    (card.map().has("chest") ? " chest\n" : "\n");
        }
        // The empty line ends a round, so a card that slips into the next round changes the text.
        text += "\n";
    }
    return text;
}

class LevelSaverTest : public StagedGameTest {
protected:
    void SetUp() override {
        perform("options --player staff --template contexts/contextMain --size 1366x768; tap buttonHamburger; "
                "tap levelEditorButton; wait 1");
    }

    static Ref<LevelEditorManager> editor() { return Game::Context<LevelEditorManager>(); }
    static std::string cell(int level, const std::string &column) {
        return TypeSelect::Select("levels", level)->getString(column);
    }
    static std::size_t levelCount() { return TypeSelect::Select("levels")->count(); }
    // Overwrites the layout of level 901 in the table before opening it, as the editor reads the
    // level from there.
    void openLayout(const std::string &layout) {
        setCell("levels", oneRound, "layout", layout);
        editor()->afterOpenSelected(oneRound);
    }
    void save(bool test = false) {
        editor()->saveLevel(test);
        perform("wait 0.1");
        // Each Return answers one dialog, so the optional ones are looked for first. An unanswered
        // question would hold up the save, and a Return too many could hit whatever comes next.
        if (stage.driver().shows("modalConfirm", "mismatched"))
            perform("key Return; wait 0.1");
        perform("key Return; wait 0.2");
        if (stage.driver().shows("modalConfirm", "Somebody else")) // the server doesn't know that layout
            perform("key Return; wait 0.2");
    }
};

TEST_F(LevelSaverTest, EachShippedLevelIsTheSameAfterItWasOpenedAndSaved) {
    for (const auto &shipped : TypeSelect::Select("levels")->rows()) {
        SCOPED_TRACE(shipped->id());
        // Kept as a copy, to be compared after the save.
        const std::string layout = shipped->getString("layout");
        editor()->afterOpenSelected(shipped->id());
        // Goes through all the rounds, because a round that is never shown is saved just as it was
        // read and would prove nothing about the table.
        for (int round = LevelSaver(layout).roundCount(); round > 0; --round)
            editor()->incrementRound(1);
        save();

        const auto saved = TypeSelect::Select("levels", shipped->id());
        // The same object would mean that nothing was saved, and the checks below would compare
        // the row with itself.
        ASSERT_NE(saved, shipped) << stage.screen();
        EXPECT_EQ(asPlayed(saved->getString("layout")), asPlayed(layout));
        for (const auto [column, value] : shipped->cells())
            EXPECT_TRUE(column == "layout" || saved->cells()[column] == value) << column;
    }
}

TEST_F(LevelSaverTest, KeepsLooseCardsRoundsThatWereNotShownAndUnknownKeys) {
    // The unknown key "mood" and the 0.5 would be easy to lose if this round were rebuilt from the
    // table.
    const std::string second = R"([{"mood":"odd","stack":1,"x":0.5,"y":0,"z":0,"cardNum":2,"face_down":0}])";
    const std::string loose =
        R"({"by":"Ann","rounds":[[{"stack":1,"x":9,"y":8,"z":3,"rot":330,"cardNum":5,"face_down":1},)"
        R"({"stack":1,"x":300,"y":8,"z":3,"rot":12,"cardNum":6,"face_down":0},)"
        R"({"x":-300,"y":0,"z":1,"cardNum":0,"face_down":0,"chest":0,"name":"gold","trap":5}],)" +
        second + "]}";
    openLayout(loose);
    // Two cards share stack number 1 but lie far apart with unlike angles, and the third has no
    // number: each becomes a stack of its own.
    EXPECT_EQ(editor()->cardStacks().size(), 3u);
    save();
    const Value saved = json::decode(cell(oneRound, "layout"));
    EXPECT_EQ(saved["stacks"].list().size(), 3u);
    EXPECT_EQ(asPlayed(cell(oneRound, "layout")), asPlayed(loose));
    // The second round was not shown, so it has to come back character for character.
    EXPECT_EQ(json::encode(saved["rounds"][1]), second);
    EXPECT_EQ(saved["by"].text(), "Ann");

    // No text, a list and a level without rounds all give one empty round, so there is one to work
    // on.
    for (const char *broken : {"", "[1]", R"({"rounds":[]})"}) {
        EXPECT_EQ(LevelSaver(broken).getLayout(), R"({"rounds":[[]],"stacks":[]})");
    }
}

TEST_F(LevelSaverTest, ARefusedSaveSaysWhyAndLeavesTheTable) {
    editor()->addCardStack();
    // The new round stays empty, which is what the server refuses for an approved level.
    editor()->newRound();
    perform("tap callbackOkay; wait 0.5");
    editor()->updateStatus("Approved");
    save();
    perform(
        "wait 0.5; expect modalMessage The level was not saved (code 0). The server says: a level with an empty round; "
        "tap modalMessage/okay");
    // A refused save must not hand out an id.
    EXPECT_EQ(editor()->saveId(), unsavedLevel);

    // A pending level may have an empty round, so the save succeeds and gives an id; it is the
    // test that is then refused.
    editor()->updateStatus("Pending");
    save(true);
    perform("wait 0.5; expect modalMessage a round has no cards");
    EXPECT_NE(editor()->saveId(), unsavedLevel);
    EXPECT_EQ(editor()->cardStacks().size(), 1u);
}

TEST_F(LevelSaverTest, ANewLevelIsMadeOnceAlsoWhenTheAnswerIsLateAndItsTestIsCalledOff) {
    // Counted before the first save: the two saves below may add just one level between them.
    const std::size_t before = levelCount();
    editor()->addCardStack();
    perform("network late");
    save(true);
    perform("key F1; wait 1; until modalLevelEditorWaiting/note");
    EXPECT_EQ(editor()->cardStacks()[0]->cardsRemaining(), 1);
    perform("until modalConfirm 15; expect modalConfirm The level is not marked as Pending.; tap callbackCancel; "
            "network good; wait 0.5");
    // The second save has to go to the level made by the first, though that answer came late and
    // its test was called off.
    save();
    EXPECT_EQ(levelCount(), before + 1);
}

TEST_F(LevelSaverTest, ATestThatIsGivenUpKeepsTheStatusAndLeadsBackToTheLevel) {
    editor()->afterOpenSelected(oneRound);
    editor()->updateStatus("Filler");
    save(true);
    perform("tap callbackOkay; wait 1; play 0");
    // Quitting the test still leads to the approval dialog, where the deck goes up by one and is
    // saved. The status has to stay Filler throughout.
    game()->onQuit();
    perform("tap callbackOkay; until modalPostGameApproval; tap deck/up; tap saveValues; until saveValues/saved; "
            "expect statusButton Filler; tap toEditor; tap callbackOkay; wait 1");
    EXPECT_EQ(cell(oneRound, "status") + " " + cell(oneRound, "face_down_stack"), "Filler 11");
    EXPECT_EQ(editor()->saveId(), oneRound);
}

TEST_F(LevelSaverTest, TheBrowserNamesForcedLevelsAndCountsThemAsApproved) {
    // Level 901 stands third in this list and is called "Forced #2" below, so the places count
    // from 0.
    setCell("settings", 5, "value", "[940, 1, 901]");
    editor()->afterOpenSelected(902);
    editor()->updateStatus("Forced");
    save();
    // Counts the rows whose own status is Approved; the browser has to show one more than that.
    const std::size_t approved = TypeSelect::Select("levels")->where("status", "=", "Approved")->count();
    editor()->open();
    perform("wait 1; expect level940 StateBuilding; expect Approved " + std::to_string(approved + 1));
    perform("tap filters/Building; wait 0.5");
    // Scrolls the list down far enough to bring level 901 into view.
    for (int page = 0; page < 12; ++page)
        perform("drag 60% 65% 60% 25% 0.2; wait 0.5");
    perform("expect level901 901 (Forced #2); expect level901 StateActive");
}

} // namespace
