/*
 * Checks rows and row sets, from a single cell up to questions about a whole set. A read takes the
 * row's own cell, falls back to the type table's row that the "type" column names, and converts
 * what it finds to the kind asked for. Writes send events in a fixed order to handlers on the row
 * and on its set, and one more at the end of the frame. Handlers and loops may change the very set
 * that they are working on.
 */
#include "tests/data/DataTest.h"

#include "data/rows/MarrowenRowWrapper.h"
#include "engine/value/Convert.h"

using namespace engine;

TEST_F(DataTest, ReadsAnyCellAsWhatIsAskedFor) {
    struct Case {
        Value cell;
        int integer;
        double number;
        std::string text;
    };
    // Halves round to the even neighbour: 2.5 gives 2 and 3.5 gives 4. As an integer, text must be
    // a whole number, so "2.5" gives 0 there but 2.5 as a double. Commas are skipped before the
    // decimal point and spoil the number after it. What is too large for an int stops at
    // 2147483647.
    const Case cases[] = {
        {12, 12, 12, "12"},
        {2.5, 2, 2.5, "2.5"},
        {3.5, 4, 3.5, "3.5"},
        {" 12 ", 12, 12, " 12 "},
        {"2.5", 0, 2.5, "2.5"},
        {"1,000.5", 0, 1000.5, "1,000.5"},
        {"1.5,0", 0, 0, "1.5,0"},
        {"abc", 0, 0, "abc"},
        {true, 1, 1, "True"},
        {nullptr, 0, 0, "0"},
        {std::int64_t(9'000'000'000), 2147483647, 9e9, "9000000000"},
        {ValueList{1, "a"}, 0, 0, R"([1,"a"])"},
    };
    const auto row = rowSet("users")->getOrCreate({""});
    for (const Case &expected : cases) {
        row->set("cell", expected.cell);
        SCOPED_TRACE(expected.text);
        EXPECT_EQ(row->getInt("cell"), expected.integer);
        EXPECT_EQ(row->getDouble("cell"), expected.number);
        EXPECT_EQ(row->getFloat("cell"), float(expected.number));
        // A bool follows the integer, not the double: the text "2.5" is false, the number 2.5 is
        // true.
        EXPECT_EQ(row->getBool("cell"), expected.integer != 0);
        EXPECT_EQ(row->getString("cell"), expected.text);
    }
}

TEST_F(DataTest, FallsBackToTheTypeRowAndFollowsItsChanges) {
    update("currencies", "2", R"({"type": "2", "amount": 7, "start": null})");
    const auto coins = rowSet("currencies")->get({2});
    EXPECT_EQ(coins->getInt("amount"), 7);
    EXPECT_EQ(coins->getString("name"), "coins");
    EXPECT_EQ(coins->getInt("start"), 500) << "null reads like a missing column";
    EXPECT_EQ(coins->getDouble("rate"), 2.5);
    EXPECT_EQ(coins->getString("nothing"), "0");

    apply(R"({"ins": [{"0": "TypeAppend", "table": "currencies", "data": {"2": {"name": "gold"}}}]})");
    EXPECT_EQ(coins->getString("name"), "gold");
    coins->set("type", 3);
    EXPECT_EQ(coins->getString("name"), "experience");
    coins->set("type", 99);
    EXPECT_FALSE(coins->type());
}

TEST_F(DataTest, KeysRowsByTheirParts) {
    // Empty parts at the end are dropped, those in between keep their place.
    EXPECT_EQ(MarrowenRowSet::toKey({"a", ""}), "a");
    EXPECT_EQ(MarrowenRowSet::toKey({"a", "", 7}), "a||7");
    EXPECT_EQ(MarrowenRowSet::toKey({9}), "9");
    EXPECT_EQ(MarrowenRowSet::toKey({}), "");

    const auto row = rowSet("pairs")->create({{"amount", 3}}, {"a", ""});
    EXPECT_EQ(row->getInt("amount"), 3);
    // rowKey() keeps the empty end, so it differs from the "a" that the set files the row under. A
    // removal that went by rowKey() would miss the row.
    EXPECT_EQ(row->rowKey(), "a|");
    EXPECT_EQ(rowSet("pairs")->get({"a"}), row);
    rowSet("pairs")->remove(row);
    EXPECT_EQ(rowSet("pairs")->count(), 0u) << "whatever the key columns say by now";

    EXPECT_EQ((*rowSet("currencies")->getOrCreate({9}))["type"], Value("9"));
    EXPECT_EQ(rowSet("currencies")->getOrCreate({"9"}), rowSet("currencies")->first());
}

TEST_F(DataTest, TellsOfChangesInAFixedOrder) {
    const auto currencies = rowSet("currencies");
    watch(*currencies);
    update("currencies", "2", R"({"type": 2, "amount": 7, "bonus": 1})");
    EXPECT_EQ(takeEvents(), "set.beforeUpdate- set.beforeAdd set.add set.update ");
    frame();
    EXPECT_EQ(takeEvents(), "set.frame ");

    // The first watch met a set without rows, hence no row events so far. It runs again now that
    // row 2 exists, and without this clearing the set's events would be listed twice.
    currencies->onBeforeUpdate.clear();
    currencies->onBeforeAdd.clear();
    currencies->onAdd.clear();
    currencies->onUpdate.clear();
    currencies->onBeforeDelete.clear();
    currencies->onDelete.clear();
    currencies->OnFrameAfterChange.clear();
    watch(*currencies);
    const auto coins = currencies->get({2});
    update("currencies", "2", R"({"type": 2, "amount": 8})");
    EXPECT_EQ(takeEvents(), "set.beforeUpdate row.beforeUpdate row.update set.update ");
    EXPECT_FALSE(coins->nativeData().has("bonus")) << "an update brings the whole row";

    coins->set("amount", 9);
    coins->set("amount", 10);
    EXPECT_EQ(takeEvents(), "row.beforeUpdate row.update row.beforeUpdate row.update ") << "the game's own writes";
    coins->update({{"amount", 1}});
    EXPECT_EQ(coins->getInt("amount"), 10) << "merging is for the device's rows";
    frame();
    EXPECT_EQ(takeEvents(), "row.frame set.frame ") << "once for all changes";
    frame();
    EXPECT_EQ(takeEvents(), "");

    // With SEND_EVENTS off the set's delete events don't come, but the row's own beforeDelete
    // still does.
    MarrowenAuthority::setSEND_EVENTS(false);
    currencies->remove(coins);
    EXPECT_EQ(takeEvents(), "row.beforeDelete ");
    MarrowenAuthority::setSEND_EVENTS(true);
    currencies->remove(ValueMap{{"key", "2"}});
    frame();
    EXPECT_EQ(takeEvents(), "set.frame ") << "also for a row that wasn't there";
}

TEST_F(DataTest, TellsMoreOfTheDevicesRows) {
    const auto notes = MarrowenAuthorityDevice::Singleton().get("A1", "user")->getRowSet("notes");
    const auto note = notes->getOrCreate({2});
    watch(*notes);
    // On the device a write by the game tells the set too; with the server's rows it told the row
    // alone.
    note->set("text", "a");
    EXPECT_EQ(takeEvents(), "set.beforeUpdate row.beforeUpdate row.update set.update ");
    note->update({{"text", "b"}, {"mood", 3}});
    EXPECT_EQ(takeEvents(), "set.beforeUpdate row.beforeUpdate row.update set.update ");
    EXPECT_EQ(note->getString("text") + note->getString("mood") + note->getString("type"), "b32");
}

TEST_F(DataTest, SurvivesHandlersThatChangeWhatTheyWatch) {
    const auto currencies = rowSet("currencies");
    bool isFirst = true;
    // The handler makes row 2 while the update is about to add it. The update must still end with
    // one row 2, holding its amount.
    currencies->onBeforeAdd.listen(nobody, [&](const auto &rows) {
        if (std::exchange(isFirst, false))
            rows->getOrCreate({2});
    });
    update("currencies", "2", R"({"amount": 7})");
    ASSERT_EQ(currencies->count(), 1u);
    EXPECT_EQ(currencies->get({2})->getInt("amount"), 7);

    // The set is emptied in the middle of a removal, so remove has to cope with its row having
    // gone.
    currencies->onBeforeDelete.listen(nobody, [&](const auto &) { currencies->reset(); });
    currencies->remove(currencies->first());
    EXPECT_EQ(currencies->count(), 0u);
}

TEST_F(DataTest, ComparesAsTheFilterIs) {
    struct Case {
        Value row;
        const char *operation;
        Value filter;
        bool passes;
    };
    // The filter's type decides the comparison. An integer filter rounds the cell, so 2.5 equals
    // 2; against a number, "abc" passes neither = nor !=. Texts have no order, so "b" > "a" fails,
    // and neither an unknown operation nor a null filter lets the 2 through.
    const Case cases[] = {
        {"12", "=", 12, true},
        {12, "=", "12", true},
        {"abc", "=", 0, false},
        {"abc", "!=", 0, false},
        {2.5, "=", 2, true},
        {"2.5", ">", 2.25, true},
        {3, "<=", 3, true},
        {"b", ">", "a", false},
        {2, "in", ValueList{1, 2}, true},
        {3, "notin", ValueList{1, 2}, true},
        {"1", "in", ValueList{1, 2}, true},
        {2, "~", 2, false},
        {2, "=", nullptr, false},
        {1, "=", true, true},
        {"False", "=", false, true},
    };
    for (const auto &[row, operation, filter, passes] : cases)
        EXPECT_EQ(MarrowenRowSet::test(row, operation, filter), passes)
            << convert::toText(row) << operation << convert::toText(filter);
    // Single precision, unless the settings ask for more.
    EXPECT_FALSE(MarrowenRowSet::test(16777217, ">", 16777216));
    // 16777217 is 2^24 + 1, which a float rounds to 16777216, so the two were equal above. The
    // setting makes them doubles, which hold both exactly.
    apply(
        R"({"ins": [{"0": "TypeSet", "table": "settings", "data": {"1": {"name": "toDouble_switch", "value": 1}}}]})");
    EXPECT_TRUE(MarrowenRowSet::test(16777217, ">", 16777216));
}

TEST_F(DataTest, AnswersQuestionsAboutAllRows) {
    const auto friends = rowSet("friends");
    EXPECT_EQ(friends->sum("points"), 0);
    EXPECT_EQ(friends->next(nullptr, "points"), nullptr);
    const char *points[] = {"10", "-3", "nothing", "9.5"};
    for (int id = 0; id < 4; ++id)
        friends->create({{"points", points[id]}, {"state", id % 2 ? "Asked" : "Friends"}}, {id});

    // Points count as 10, -3, 0 and 9.5, since "nothing" is no number. That gives 1230 going up
    // and 0321 going down.
    std::string order;
    for (const auto &row : friends->sort("points"))
        order += row->rowKey();
    for (const auto &row : friends->sort("points", true))
        order += row->rowKey();
    EXPECT_EQ(order, "12300321");
    EXPECT_EQ(friends->next(friends->get({0}), "points"), friends->get({1})) << "round the end";
    EXPECT_EQ(friends->prev(friends->get({1}), "points"), friends->get({0}));
    EXPECT_EQ(friends->max("points"), 10);
    EXPECT_EQ(friends->max("nothing"), 0);
    EXPECT_EQ(friends->sum("points"), 16.5f);
    EXPECT_EQ(friends->distinct("state"), 2);

    const auto asked = friends->where("state", "=", "Asked");
    EXPECT_EQ(asked->count(), 2u);
    EXPECT_EQ(asked->get({3}), friends->get({3}));
    EXPECT_EQ(friends->where("state", "~", "Asked")->count(), 0u);
}

TEST_F(DataTest, GetsAColumnAsAnyType) {
    enum class Rarity { Common, Rare };
    update("currencies", "2", R"({"type": 2, "rarity": "Rare", "amount": "12", "seen": "True"})");
    const auto row = (*rowSet("currencies"))[{2}];
    // Without a column name the type's name serves: Rarity reads "rarity", whose text is matched
    // to the enum's names.
    EXPECT_EQ(row->get<Rarity>(), Rarity::Rare);
    EXPECT_EQ(row->get<int>("amount"), 12);
    EXPECT_TRUE(row->get<bool>("seen"));
    EXPECT_EQ(row->get<float>("rate"), 2.5f); // of the type row
    EXPECT_EQ(row->get<std::string>("colour"), "");
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(DataTest, RowsKnowTheirNeighbours) {
    const auto rows = rowSet("currencies");
    const auto three = rows->getOrCreate({3}), two = rows->getOrCreate({2}), nine = rows->getOrCreate({9});
    // Neighbours follow the order in which the rows were made (3, 2, 9), not their keys, and the
    // ends join.
    EXPECT_EQ(three->next(), two);
    EXPECT_EQ(three->prev(), nine);
    EXPECT_EQ(nine->next(), three);
    two->set("start", 1);
    EXPECT_EQ(json::encode(rows->list("start")), "[null,1,null]");
    EXPECT_EQ(rows->wrap<MarrowenRowWrapper>()[0].type()->getString("name"), "experience");
    rows->reset();
    EXPECT_FALSE(two->next());
}

TEST_F(DataTest, AWalkMayChangeItsRowSet) {
    const auto friends = rowSet("friends");
    for (const int id : {1, 2, 3})
        friends->getOrCreate({id});
    std::string seen;
    // The loop walks the rows that were there when it began: 1, 2 and 3 are swapped for 6, 7 and
    // 8. Were the new rows walked too, it would not end.
    for (const auto &row : *friends) {
        friends->remove(row);
        friends->getOrCreate({row->getInt("user_id") + 5});
    }
    for (const auto &row : friends->where("user_id", ">", 0))
        seen += row->getString("user_id");
    EXPECT_EQ(seen, "678");
}
