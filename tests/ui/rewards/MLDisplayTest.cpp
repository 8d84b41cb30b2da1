/*
 * Checks how the tokens of a payout become cells in an MLDisplay, fly out of it, and are shared
 * among several displays by a filler or a selector. Most results are read back as text: kinds(n)
 * has the amounts 1 to n, so the words show which token landed where and in what order.
 */
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "tests/ui/rewards/RewardsTest.h"
#include "ui/rewards/MLDisplayFiller.h"
#include "ui/rewards/MLDisplaySelector.h"

using namespace engine;

class MLDisplayTest : public RewardsTest {
protected:
    // The component, with the displays "a", "b" and "c" below it.
    void withDisplays(const std::string &component) {
        bind(component + R"(<object name="a"><MLDisplay/></object><object name="b"><MLDisplay/></object>
                            <object name="c"><MLDisplay/></object>)");
    }
    // Hands the payout to the bound component as a bound value and joins what the three displays
    // show. "1||" means that only "a" has a cell.
    std::string spread(const MarrowenML::Node &payout) {
        bound->component<ITieInReceiver>()->process(Value::of(payout));
        return words(bound->child("a")) + "|" + words(bound->child("b")) + "|" + words(bound->child("c"));
    }
};

TEST_F(MLDisplayTest, ShowsVisibleAmountsInTheCellsThatItsFiltersChoose) {
    table("settings", R"({"1": {"id": 1, "name": "use_generic_powerups", "value": "1"}})");
    const auto root = build(R"(<object name="root"><object name="empty"/><object name="row">
        <MLDisplay _emptyState="#empty"><_filters><Filter _templateOverride="ui/priceTag">
            <_pairs><Pair _key="rowSet" _value="power_ups"/></_pairs>
        </Filter></_filters></MLDisplay></object></object>)");
    const auto display = root->componentBelow<MLDisplay>();
    display->show(kinds(3));
    // This replaces the first three cells. The token whose display is "0" and the entry of type
    // row get no cell, which leaves 1,500 and 2.
    display->show(ml(token("2", 1500) + "," + token("1", 9, R"(, "display": "0")") + "," +
                     token("1", 2, "", "power_ups") + R"(, {"type": "row", "rowSet": "currencies"})"));
    // With false the cells are added to those already there, hence the 1 at the end.
    display->show(kinds(1), false);
    EXPECT_EQ(words(root), "1,500 2 1");
    EXPECT_EQ(display->chicklets()[0]->name(), "rewardCell");
    // The filter matches the power_ups row set, so this cell alone uses the other template.
    EXPECT_EQ(display->chicklets()[1]->name(), "priceTag");
    EXPECT_FALSE(root->child("empty")->isShown());
    display->show(ml(""));
    EXPECT_TRUE(root->child("empty")->isShown());

    display->show(kinds(2));
    display->removeChicklet(display->chicklets()[0]);
    EXPECT_EQ(display->chicklets().size(), 1u);
    EXPECT_EQ(words(root), "1 2") << "who takes a cell out keeps it";
    EXPECT_TRUE(complaints.empty());
}

TEST_F(MLDisplayTest, OwnSpriteOfATokenCanBeRefusedWhereItNamesARow) {
    const auto display = bind(R"(<MLDisplay _disableSpriteOverrides="true"/>)")->component<MLDisplay>();
    // With key "2" there is a row, and show() takes the sprite out of the payout's own data. An
    // empty key names no row, so the token keeps its sprite.
    for (const auto &[key, keeps] : {std::pair("2", false), {"", true}}) {
        const auto payout = ml(token(key, 1, R"(, "sprite": "icons/star")"));
        display->show(payout);
        EXPECT_EQ(Helpers::FirstToken(payout)->data().has("sprite"), keeps);
    }
}

TEST_F(MLDisplayTest, FlightCallsBackOnceWhateverThereIsToFly) {
    const auto display = bind("<MLDisplay/>")->component<MLDisplay>();
    // Besides an ordinary payout: one without tokens, one of half a coin, and one whose row 99
    // isn't in the table, which ends at 14.
    for (const auto &payout : {kinds(3), kinds(0), ml(token("2", 0.5)), ml(token("99", 1))}) {
        display->show(payout);
        display->aToB(counting(), 0.5f);
        // Clearing the display during the flight must neither lose the callback nor bring it
        // forward.
        display->clear();
        EXPECT_EQ(calls, 0);
        play(2);
        EXPECT_EQ(std::exchange(calls, 0), 1);
    }
}

TEST_F(MLDisplayTest, FillerPoursFromTrayToTrayAndStartsAfresh) {
    withDisplays(R"(<MLDisplayFiller><_trays><FillTray display="#a" _preferredTokens="1"/>
        <FillTray display="#b" _preferredTokens="1"/><FillTray display="#c" _priority="1" _maxTokens="1"/>
        </_trays></MLDisplayFiller>)");
    // "c" has the highest priority and takes token 1, its limit. "a" and "b" then get their
    // preferred one each, 2 and 3, and the rest, 4 and 5, goes to "a".
    EXPECT_EQ(spread(kinds(5)), "2 4 5|3|1");
    // Two tokens of the same row are merged, 100 + 50 = 150, and count as one. Nothing of the
    // earlier payout remains.
    EXPECT_EQ(spread(ml(token("2", 100) + "," + token("2", 50))), "||150");
}

TEST_F(MLDisplayTest, FillerGivesAllToTheFirstTrayWithRoom) {
    withDisplays(R"(<MLDisplayFiller _fillMode="First"><_trays><FillTray display="#a" _priority="1" _maxTokens="1"/>
        <FillTray display="#b" _maxTokens="2"/><FillTray display="#c" _maxTokens="1"/></_trays></MLDisplayFiller>)");
    // No tray has room for three, so the last one takes them all in spite of its limit.
    EXPECT_EQ(spread(kinds(3)), "||1 2 3");
    EXPECT_EQ(spread(kinds(2)), "|1 2|");
    EXPECT_EQ(spread(kinds(1)), "1||");
    EXPECT_FALSE(bound->child("b")->isShown());
}

TEST_F(MLDisplayTest, SelectorTakesTheRangeOrElseTheNextLarger) {
    withDisplays(R"(<MLDisplaySelector><_displays><FillDisplay _display="#c" _minTokens="5"/>
        <FillDisplay _display="#a" _minTokens="1" _maxTokens="1"/>
        <FillDisplay _display="#b" _minTokens="2" _maxTokens="3"/></_displays></MLDisplaySelector>)");
    EXPECT_EQ(spread(kinds(1)), "1||");
    EXPECT_EQ(spread(kinds(3)), "|1 2 3|");
    // Four lies in no range, between 3 and 5, so the display with the next larger minimum is
    // taken.
    EXPECT_EQ(spread(kinds(4)), "||1 2 3 4");
    EXPECT_EQ(spread(kinds(5)), "||");
}
