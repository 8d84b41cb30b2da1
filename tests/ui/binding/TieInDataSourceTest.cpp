/*
 * Tests the source from which bound objects read their values, and the dispatcher that passes it
 * on. A source may stand on a table row, a player's row, a wrapper or a plain map, and the tests
 * show which of these answers first, what is shared between copies and what is converted on
 * reading. The last test follows data through an interceptor to a listener.
 */
#include "data/rows/MarrowenRowWrapper.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "tests/ui/binding/BindingTest.h"
#include "ui/binding/IDispatchInterceptor.h"

using namespace engine;
using TieInDataSourceTest = BindingTest;

TEST_F(TieInDataSourceTest, OverridesGoBeforeDisplayContentAndColumns) {
    TieInDataSource source(TypeSelect::Select("prizes", 1));
    EXPECT_EQ(source.getString("k") + source.getString("name") + source.getString("absent"), "XHat");
    // The index operator does not look into display_content, although getString() finds X there.
    EXPECT_TRUE(source["k"].isNone());
    // Set on a temporary copy, yet the source sees the 5: copies share their overrides.
    TieInDataSource(source).set("k", 5);
    EXPECT_EQ(source.getInt("k"), 5);
    // "Hat" is no number, so the given default comes back.
    EXPECT_EQ(source.getInt("name", -1), -1);
    EXPECT_FALSE(source.getMML("absent"));
    source.set("list", ValueList{1, 2});
    source.set("map", ValueMap{{"a", 1}});
    EXPECT_EQ(source.getList("list").list().size() + source.getDictionary("map").map().size(), 3u);
    EXPECT_TRUE(source.getList("map").isNone() && source.getDictionary("list").isNone());
}

TEST_F(TieInDataSourceTest, ARowIsLiveAndFallsBackWhileAWrapperDoesNot) {
    const TieInDataSource source(coins), wrapped{MarrowenRowWrapper(coins)};
    coins->set("amount", 41);
    // The name comes from type 2 of the currencies table, since the row has no such column. A
    // column found nowhere reads as "0" here, whereas a table row gives an empty string.
    EXPECT_EQ(source.getString("amount") + source.getString("name") + source.getString("absent"), "41Coin0");
    EXPECT_EQ(wrapped.getString("amount") + wrapped.getString("name"), "41");
    EXPECT_TRUE(source.hasColumn("amount"));
    EXPECT_FALSE(source.hasColumn("name"));
    EXPECT_EQ(wrapped.type(), coins->type());
}

// The text "2" is false but the number 2 is true.
TEST_F(TieInDataSourceTest, ReadsFlags) {
    for (const auto &[value, flag] : std::vector<std::pair<Value, bool>>{
             {"", false}, {"0", false}, {"false", false}, {"2", false}, {"1", true}, {"True", true}, {2, true}})
        EXPECT_EQ(TieInDataSource(ValueMap{{"k", value}}).getBool("k"), flag) << convert::toText(value);
}

TEST_F(TieInDataSourceTest, MergingChangesACallersMapButNeverAGameTable) {
    const ValueMap mine{{"a", 1}};
    TieInDataSource source;
    // The source takes the caller's map itself, not a copy, so the second merge writes into it
    // even though it is const here. Passing false keeps values already present: a stays 1 and only
    // b is added.
    source.merge(mine, false);
    source.merge(ValueMap{{"a", 2}, {"b", 2}}, false);
    EXPECT_EQ(json::encode(mine), R"({"a":1,"b":2})");

    TieInDataSource prize(TypeSelect::Select("prizes", 1));
    prize.merge(ValueMap{{"k", "Y"}}, true);
    EXPECT_EQ(prize.getString("k"), "Y");
    // A fresh source on the same table row must still read X, or one screen's change would reach
    // all others.
    EXPECT_EQ(TieInDataSource(TypeSelect::Select("prizes", 1)).getString("k"), "X");
}

TEST_F(TieInDataSourceTest, TheLastSourceNamesTheRarity) {
    TieInDataSource source(coins);
    // The coin's "2-4" gives rarity 2, and the prize's "*" gives 1, the lowest in the table.
    // "rare" matches none.
    EXPECT_EQ(source.rarity()->id(), 2);
    source.setTypeRow(TypeSelect::Select("prizes", 1));
    EXPECT_EQ(source.rarity()->id(), 1);
    source.merge(ValueMap{{"rarity", "rare"}}, true);
    EXPECT_FALSE(source.rarity());
}

TEST_F(TieInDataSourceTest, APlayersTextIsNoLookupCell) {
    // Players choose their own names, so a row's text that looks like a lookup cell stays as
    // written. The same text in a map is resolved, unless getPlain() asks for it raw.
    const std::string cell = R"({"lookup_type": "localized", "en": "Sheriff"})";
    row()->set("name", cell);
    EXPECT_EQ(TieInDataSource(row()).getString("name"), cell);
    const TieInDataSource answer(ValueMap{{"name", cell}});
    EXPECT_EQ(answer.getString("name"), "Sheriff");
    EXPECT_EQ(answer.getPlain("name"), Value(cell));
}

class Doubler : public Component, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override { return ValueMap{{"n", data.getInt("n") * 2}}; }
};
REGISTER(Doubler, Component) {}

TEST_F(TieInDataSourceTest, ListenersSeeWhatTheInterceptorMadeAndLateOnesCatchUp) {
    const auto dispatcher = build("<object><TieInDispatcher/><Doubler/></object>")->component<TieInDispatcher>();
    // Nothing has been dispatched yet, so this must pass without effect.
    dispatcher->redispatch();
    dispatcher->dispatch(ValueMap{{"n", 1}});
    std::string seen;
    dispatcher->register_(nobody, [&](const TieInDataSource &data) { seen += data.getString("n") + " "; });
    dispatcher->dispatch(ValueMap{{"n", 5}});
    dispatcher->redispatch();
    // The late listener gets the doubled 1 on registering, then the doubled 5. The redispatch
    // sends the kept 10 through the interceptor once more, which makes 20.
    EXPECT_EQ(seen, "2 10 20 ");
}
