/*
 * Small screens are built from inline XML and then operated as a player would: tabs are selected,
 * toggle buttons pressed and a number stepped or typed. Listeners append a short mark per event to
 * the shared string `told`, so one comparison checks which events came, how often and in what
 * order. Since `told` is not emptied within a test, later expectations repeat the earlier marks
 * and add the new ones.
 */
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/text/InputField.h"
#include "engine/ui/Button.h"
#include "tests/ui/lists/ListTest.h"
#include "ui/controls/PlusMinusControl.h"
#include "ui/controls/TabControl.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/controls/ToggleStateGroup.h"

using namespace engine;

class ControlsTest : public ListTest {
protected:
    // Listeners are attached before the first frame because a tab picked at the start is announced
    // in that frame; attached later, they would miss the opening "+2" of the state test.
    Ref<TabControl> showTabs(const std::string &xml) {
        screen = build(xml);
        const auto tabs = screen->componentBelow<TabControl>();
        tabs->onTabSelected.listen(nobody, [this](int id) { told += "+" + std::to_string(id); });
        tabs->onTabDeselected.listen(nobody, [this](int id) { told += "-" + std::to_string(id); });
        frame();
        return tabs;
    }

    std::string told;
};

TEST_F(ControlsTest, TabsOfATableLeaveOutWhatCannotBeAffordedAndAWishWaitsForItsTab) {
    // The user owns no currencies, so page 3, which asks for at least 5 of currency 2, gets no
    // tab. The others are sorted by place: page 2 (place 1) is index 0 and page 1 (place 2) is
    // index 1.
    serverSays(R"({"0": "ObjDef", "object": "user", "rowSets": {"users": [], "currencies": ["type"]}},
        {"0": "TypeSet", "table": "pages", "data": {"1": {"id": 1, "name": "", "place": 2},
            "2": {"id": 2, "name": "", "place": 1, "req_ml": ""},
            "3": {"id": 3, "name": "", "place": 0, "req_ml": [{"type": "cell", "rowSet": "currencies",
                "column": "amount", "rowKey": "2", "operator": ">=", "target": "5"}]}}})");
    Game::setMe(MarrowenAuthorityServer::Singleton().get<User>("5"));
    const auto tabs = showTabs(R"(<use template="ui/tabs" fill="TypeTable" first="3">
        <TabControl _fillTypeTable="pages" _sortColumn="place"/></use>)");
    EXPECT_FALSE(tabs->containsTabWithId(3));
    EXPECT_EQ(told, "");
    // Index 0 comes twice to show that selecting the current tab again tells nothing. With two
    // tabs, 2 and -1 lie outside the range and must select nothing.
    for (const int index : {0, 0, 1, 2, -1})
        tabs->selectTab(index);
    // The wish for tab 3 from first="3" could not be met at the start; it is kept and met as soon
    // as a tab with that id is filled in.
    tabs->fillWith({ValueMap{{"id", 3}, {"name", ""}}});
    EXPECT_EQ(told, "+2-2+1-1+3");

    // Clearing the tray takes tab 3 away without a "-3", so the refill announces it with a second
    // "+3".
    screen->component<MonoTray>()->clear();
    tabs->fillWith({ValueMap{{"id", 3}, {"name", ""}}, ValueMap{{"id", 4}, {"name", ""}}});
    tabs->selectTab(1);
    EXPECT_EQ(told, "+2-2+1-1+3+3-3+4");
    EXPECT_TRUE(complaints.empty());
}

TEST_F(ControlsTest, ATabThatNamesAStateTakesTheScreenThere) {
    showTabs(R"(<object><ToggleStateButton/><use template="ui/tabs" switchesState="true" first="2">
        <use template="ui/tab" id="1"/><use template="ui/tab" id="2" state="StateOn"/></use></object>)");
    EXPECT_TRUE(screen->component<ToggleStateButton>()->toggleState());
    // The tab found first is the one with id 1. It names no state, so the button stays as tab 2
    // left it.
    screen->componentBelow<TabControl::Tab>()->request();
    EXPECT_TRUE(screen->component<ToggleStateButton>()->toggleState());
    EXPECT_EQ(told, "+2-2+1");
    EXPECT_TRUE(complaints.empty());
}

TEST_F(ControlsTest, OneButtonOfAGroupIsOn) {
    screen = build(R"(<object><ToggleStateGroup _defaultToggle="#a"/>
        <use template="ui/radio" name="a"/><use template="ui/radio" name="b"/></object>)");
    const auto group = screen->component<ToggleStateGroup>();
    const auto a = screen->child("a")->component<ToggleStateButton>(),
               b = screen->child("b")->component<ToggleStateButton>();
    group->onToggleChanged.listen(nobody, [&](const auto &button) { told += button->object().name(); });
    b->onToggleStateChanged.listen(nobody, [&](bool on, const auto &) { told += on ? "+" : "-"; });
    // Chosen before the first frame, "b" must win over the default "#a", which would otherwise be
    // applied at the start.
    group->setToggle("b");
    frame();
    b->toggle();
    EXPECT_TRUE(b->toggleState() && b->object().child("mark/StateOn")->isShown());
    a->toggle();
    EXPECT_TRUE(a->toggleState() && !b->toggleState());
    // Setting "b" is told by the group alone, without a "+" from the button. Toggling b while it
    // is on adds nothing. Toggling a switches b off first ("-") and then reports "a".
    EXPECT_EQ(told, "b-a");
}

TEST_F(ControlsTest, ANumberStaysWithinItsBoundsHoweverItIsEntered) {
    screen = build(R"(<use template="ui/plusMinus" value="4" max="5"/>)");
    const auto number = screen->component<PlusMinusControl>();
    const auto shown = [&] { return screen->child("field/view/number")->component<Text>()->text(); };
    const auto works = [&](const char *button) { return screen->child(button)->component<Button>()->interactable(); };
    number->onValueChanged.listen(nobody, [&](int value) { told += std::to_string(value) + " "; });
    frame();
    EXPECT_EQ(shown(), "4");
    number->tapPlusBig();
    EXPECT_TRUE(!works("plus") && !works("plusBig") && works("minus"));

    const auto input = screen->componentBelow<InputField>();
    // Below zero becomes 0, text that is no number keeps the previous 2, and too much becomes the
    // maximum of 5. What is shown must be right at once and still be so half a second later.
    for (const auto &[typed, expected] : {std::pair{"-3", "0"}, {"2", "2"}, {"many", "2"}, {"999999999", "5"}}) {
        input->setTextSilently(typed);
        number->onTextEdited(typed);
        EXPECT_EQ(shown(), expected);
        play(0.5);
        EXPECT_EQ(shown(), expected);
    }
    // The first 5 is the big step from 4, cut at the maximum. An accepted entry is told twice,
    // "many" not at all.
    EXPECT_EQ(told, "5 0 0 2 2 5 5 ");

    number->setMaxValue(std::numeric_limits<int>::max());
    // One below the largest int, a step of more than 1 would overflow if it were added before the
    // bound is checked.
    number->setValue(std::numeric_limits<int>::max() - 1);
    number->tapPlusBig();
    EXPECT_EQ(number->value(), std::numeric_limits<int>::max());
}
