/*
 * Calls the level editor directly, answers its dialogs through agree or scripted taps, and checks
 * rounds, saving, stacks and the look of the table. A test first opens one of the prepared levels.
 * Many actions only ask a question at first and take effect after agree, and layout or loading has
 * to settle before it is compared.
 */
#include "contract/Levels.h"
#include "contract/Trap.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Scene.h"
#include "server/commands/Encoding.h"
#include "tests/editor/EditorTableTest.h"

namespace {

class LevelEditorManagerTest : public EditorTableTest {
protected:
    static constexpr int threeRounds = 902, keyWithoutLock = 906;

    void watchRounds() {
        // Nothing is sent on listening, so round stays empty until the next change of round.
        editor().onRoundUpdated.listen(engine::nobody, [this](const std::string &text) { round = text; });
    }
    static float tableScale() { return editor().playArea()->object().transform().localScale().x; }

    std::string round;
};

TEST_F(LevelEditorManagerTest, RoundsWrapAndKeepTheirEdits) {
    open(threeRounds);
    watchRounds();
    stack(0)->updateCardNum(12);
    // From the first of three rounds one step back leads to the last, and the step forward from
    // there to the first. The rank 12 was never saved, so the editor itself has to keep it.
    editor().incrementRound(-1);
    EXPECT_EQ(round, "3/3");
    EXPECT_EQ(stack(0)->cardNum(), 8);
    editor().incrementRound(+1);
    EXPECT_EQ(round, "1/3");
    EXPECT_EQ(stack(0)->cardNum(), 12);

    // The new round is the fourth, but it isn't counted yet: the text is "4/3". Once it has a
    // stack and is left, the count becomes 4.
    editor().newRound();
    agree();
    EXPECT_EQ(round, "4/3");
    editor().addCardStack();
    editor().incrementRound(+1);
    EXPECT_EQ(round, "1/4");
    // Deletes the round with the 12. The rank 5 tells that another round has moved up, and that it
    // isn't the one with the 8.
    editor().deleteRound();
    agree();
    EXPECT_EQ(round, "1/3");
    EXPECT_EQ(stack(0)->cardNum(), 5);
}

TEST_F(LevelEditorManagerTest, TheOnlyRoundStaysButANewOneCanGo) {
    open(threePairs);
    watchRounds();
    editor().newRound();
    agree();
    editor().deleteRound();
    agree();
    EXPECT_EQ(round, "1/1");
    // No agree follows, because the editor refuses with a message instead of asking.
    editor().deleteRound();
    perform("wait 0.5; expect modalMessage You cannot delete the only round in the level");
    EXPECT_EQ(editor().cardStacks().size(), 3u);
}

TEST_F(LevelEditorManagerTest, AMissingLevelOpensAsANewOne) {
    open(threePairs);
    // No level has this id, so the editor falls back to an empty table with the id of an unsaved
    // level.
    editor().init(777);
    settle();
    EXPECT_EQ(editor().saveId(), unsavedLevel);
    EXPECT_TRUE(editor().cardStacks().empty());
}

TEST_F(LevelEditorManagerTest, WarnsOfAKeyWithoutALock) {
    open(keyWithoutLock);
    // Two questions come in turn: agreeing to the mismatch leads to the one about saving over the
    // level.
    editor().saveLevel(false);
    perform("wait 0.5; expect modalConfirm mismatched");
    agree();
    perform("expect modalConfirm This will save over level 906");
}

TEST_F(LevelEditorManagerTest, WarnsOfALockAboveAKeyInTheRoundOnTheTable) {
    // Puts the two traps on the cards of stack 1, tries to save and tells whether the warning
    // came. The traps are changed only on the table, so the check can't rely on the saved level.
    const auto asksFirst = [this](Trap top, Trap below) {
        stack(1)->cards()[0]->setTrapId(int(top));
        stack(1)->cards()[1]->setTrapId(int(below));
        editor().saveLevel(false);
        perform("wait 0.5");
        const bool asks = stage.driver().shows("modalConfirm", "A key lies below a lock");
        // Closes whichever dialog is open, so that the next call starts without one. The answer
        // has to be read before this.
        perform("key Escape; wait 0.5");
        return asks;
    };
    open(threePairs);
    EXPECT_TRUE(asksFirst(Trap::Lock, Trap::Key));
    EXPECT_FALSE(asksFirst(Trap::Key, Trap::Lock));
}

TEST_F(LevelEditorManagerTest, SavesAllLevelsInTurnUntilAnotherIsOpened) {
    open(threePairs);
    std::vector<int> opened;
    // Listens only after the first level is open, so just the levels that saveAll opens are noted.
    editor().onLevelIdUpdated.listen(engine::nobody, [&](int id) { opened.push_back(id); });
    editor().saveAll();
    agree();
    perform("wait 6");
    ASSERT_EQ(opened.size(), 3u);
    // Levels up to 72 are left out of the run.
    EXPECT_GT(std::ranges::min(opened), 72);
    editor().afterOpenSelected(1);
    // The run opened three levels in 6 seconds, so after 7 seconds a run that went on would have
    // changed the id.
    perform("wait 7");
    EXPECT_EQ(editor().saveId(), 1);
}

TEST_F(LevelEditorManagerTest, SavingAllWaitsUntilARefusalWasRead) {
    open(threePairs);
    perform("network refusing");
    editor().saveAll();
    agree();
    const int first = editor().saveId();
    // In this time a run without a refusal would be several levels further. Here the message holds
    // it until okay is tapped.
    perform("wait 10");
    EXPECT_EQ(editor().saveId(), first);
    perform("network good; tap modalMessage/okay; wait 2");
    EXPECT_NE(editor().saveId(), first);
}

TEST_F(LevelEditorManagerTest, SavingAllLeavesAloneWhatSomebodyElseHasChangedAndNamesIt) {
    open(threePairs);
    // The run covers the levels above 72, so the first two rows are among those it reaches early.
    const auto levels = TypeSelect::Select("levels")->where("id", ">", 72);
    const std::vector<int> outdated{levels->rows()[0]->id(), levels->rows()[1]->id()};
    for (const int level : outdated)
        setCell("levels", level, "face_down_stack", 3); // the server has another number
    editor().saveAll();
    agree();
    perform("wait 7");
    // Opening another level ends the run, and then the message names the levels it passed over.
    editor().afterOpenSelected(threePairs);
    perform("until modalMessage; expect modalMessage left alone: " + command::joined(outdated));
}

TEST_F(LevelEditorManagerTest, NewStacksGetUnusedIds) {
    open(threePairs); // whose cards name the stacks 2, 1, 0
    editor().addCardStack();
    EXPECT_EQ(stack(3)->id(), 3);
    // Takes away the stack with the id 3. The next one stands at the same index but gets 4, so an
    // id that was used isn't given out again.
    editor().removeCardFromStack();
    editor().addCardStack();
    EXPECT_EQ(stack(3)->id(), 4);
}

TEST_F(LevelEditorManagerTest, CopiesAreSelectedAndDeletedTogether) {
    open(threePairs);
    selection().multiCardSelected({stack(0), stack(2)});
    editor().duplicateSelected();
    // The copies are appended behind the three stacks, at 3 and 4, and the selection passes from
    // the originals to them.
    EXPECT_EQ(*selection().getSelectedCards(), (LevelEditorManager::Stacks{stack(3), stack(4)}));
    EXPECT_EQ(each(4, &Card::zIndex), (Numbers{6, 5}));

    // Stack 3 is named twice but may be deleted only once. The count of six cards in the scene
    // shows that the cards went with their stacks.
    selection().multiCardSelected({stack(3), stack(4), stack(3)});
    editor().deleteCardStack();
    agree();
    EXPECT_EQ(editor().cardStacks().size(), 3u);
    EXPECT_EQ(engine::Scene::all<SharedLevelEditorCard>().size(), 6u);
    EXPECT_FALSE(selection().getSelectedCards());
}

TEST_F(LevelEditorManagerTest, MassChangeGivesAllTheValueOfTheFirst) {
    const auto ranks = [] { return Numbers{stack(0)->cardNum(), stack(1)->cardNum(), stack(2)->cardNum()}; };
    open(threePairs);
    selectAll();
    editor().incrementSelectedCardNum(+1);
    EXPECT_EQ(ranks(), (Numbers{3, 4, 5}));

    // Makes stack 1 differ from the others, so that the flip below can tell a common value from a
    // toggle of each.
    stack(1)->flipSelected();
    perform("tap massChange");
    // The first goes from 3 to 4 and the others take its 4. Counting each for itself would give 4,
    // 5, 6.
    editor().incrementSelectedCardNum(+1);
    editor().flipSelectedCard();
    EXPECT_EQ(ranks(), (Numbers{4, 4, 4}));
    EXPECT_TRUE(stack(1)->card()->flipped() && stack(2)->card()->flipped());
}

TEST_F(LevelEditorManagerTest, TheChestMovesAlsoFromADeletedStack) {
    open(threePairs);
    // The second pass has to take the chest from stack 0.
    for (const std::size_t place : {0, 1}) {
        select(place);
        editor().setChestCard();
    }
    EXPECT_FALSE(stack(0)->chest());
    const auto deleted = stack(1);
    // The stack with the chest is gone, so marking stack 0 must not depend on finding the former
    // one.
    editor().deleteCardStack(deleted);
    select(0);
    editor().setChestCard();
    EXPECT_TRUE(stack(0)->chest());
    selectAll();
    editor().setChestCard();
    perform("wait 0.5; expect modalMessage You cannot have multiple chest cards");
}

TEST_F(LevelEditorManagerTest, MarksCardsThatTouchWithTheSameZIndex) {
    open(threePairs);
    select(0);
    // Brings the card to the same z index as its neighbour, as only equal ones count as a
    // conflict.
    stack(0)->incrementCardzIndex(2);
    stack(0)->setStackPosition(onScreen(-180, -60));
    settle();
    EXPECT_EQ(look(0), CardState::Error);
    EXPECT_EQ(look(1), CardState::Error);
    EXPECT_EQ(look(2), CardState::Idle);
    // One unit further left the cards no longer touch. Stack 0 returns to Selected and not to
    // Idle: the error only covers its state.
    stack(0)->setStackPosition(onScreen(-181, -60));
    settle();
    EXPECT_EQ(look(0), CardState::Selected);
    EXPECT_EQ(look(1), CardState::Idle);
}

TEST_F(LevelEditorManagerTest, TheTableDrawsBackOnlyForCardsOutOfView) {
    open(threePairs);
    const float scale = tableScale();
    const glm::vec2 middle = onScreen(0, 0);
    stack(2)->setStackPosition(onScreen(700, -60));
    settle();
    // A card at 700 is still in view, so the table must not have moved or shrunk at all.
    EXPECT_EQ(onScreen(0, 0), middle);

    select(1);
    editor().yOffsetUpdated(900);
    settle();
    EXPECT_LT(tableScale(), 0.6f);
    editor().yOffsetUpdated(90);
    settle();
    // Compared exactly: the table has to return to its full scale, not just come near it.
    EXPECT_EQ(tableScale(), scale);
}

} // namespace
