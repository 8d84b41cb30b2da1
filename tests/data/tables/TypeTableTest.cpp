/*
 * Checks the type tables: finding rows by id or by other key columns, reading cells, filtering,
 * sorting, drawing by weight, and changing a table while others hold its rows. Tables are built
 * from JSON and registered by name with TypeSelect, which hands them out again. A filter's result
 * is a table too and shares its rows with the one it came from. An append puts new rows in place
 * of old ones, while overrides change cells inside the rows, so whoever holds a row sees them.
 */
#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class TypeTableTest : public EngineTest {
protected:
    using Rows = std::vector<TypeTable::Row>;

    static std::shared_ptr<TypeTable> add(const std::string &name, std::string_view rows) {
        TypeSelect::registerTable(std::make_shared<TypeTable>(name, json::decode(rows).map()));
        return TypeSelect::Select(name);
    }
    static std::string ids(const Rows &rows) {
        std::string text;
        for (const auto &row : rows)
            text += (text.empty() ? "" : " ") + std::to_string(row->id());
        return text;
    }
    static std::string ids(const std::shared_ptr<TypeTable> &table) { return ids(table->rows()); }
};

TEST_F(TypeTableTest, RowsAreFoundByWhateverNamesTheirId) {
    add("levels", R"({"12": {"name": "Canyon"}, "14": {"id": 14, "name": "Ridge"}, "0": {}})");
    const auto row = TypeSelect::Select("levels", 12);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->id(), 12); // from its key
    // 12.5 rounds to 12 and the 13.5 below to 14, because halves go to the even neighbour. Null
    // reads as id 0.
    for (const Value &id : {Value("12"), Value(12.0), Value(12.5), Value(std::int64_t(12))})
        EXPECT_EQ(TypeSelect::Select("levels", id), row);
    EXPECT_EQ(TypeSelect::Select("levels", 13.5)->id(), 14);
    EXPECT_EQ(TypeSelect::Select("levels", nullptr)->id(), 0);
    EXPECT_FALSE(TypeSelect::Select("levels", 13));
    EXPECT_FALSE(TypeSelect::Select("nowhere", 1));
}

TEST_F(TypeTableTest, CellsReadAsWhatIsAskedFor) {
    const auto row = add("things", R"({"7": {"half": 2.5, "odd": 3.5, "text": " 12 ", "yes": true, "none": null,
        "word": "abc", "huge": 99999999999, "thousands": "1,250.5", "list": [1, 2], "map": "{\"a\": 1}"}})")
                         ->first();
    const std::pair<const char *, int> wholes[] = {{"half", 2}, {"odd", 4},  {"text", 12},         {"yes", 1},
                                                   {"none", 0}, {"word", 0}, {"huge", 2147483647}, {"absent", 0}};
    // A missing column reads as 0 without a complaint here, while getString and getJson below do
    // complain.
    for (const auto &[column, value] : wholes)
        EXPECT_EQ(row->getInt(column), value) << column;
    EXPECT_EQ(row->getInt64("huge"), 99999999999);
    EXPECT_EQ(row->getFloat("thousands"), 1250.5f);
    EXPECT_EQ(row->getString("list"), "[1,2]");
    EXPECT_EQ(row->getString("half"), "2.5");
    EXPECT_EQ(row->getString("none"), "");
    EXPECT_EQ(row->getJsonDictionary("map")["a"].integer(), 1);
    EXPECT_TRUE(row->getJsonList("map").isNone());
    EXPECT_EQ(row->get<int>("odd"), 4);
    EXPECT_TRUE(complaints.empty());

    EXPECT_EQ(row->getString("absent"), "");
    EXPECT_TRUE(row->getJson("absent").isNone());
    EXPECT_EQ(complaints, (std::vector<std::string>{"Couldn't find absent in type row (things:7)",
                                                    "absent was not found in this type table (things:7)"}));
}

TEST_F(TypeTableTest, FiltersCompareByTheKindOfTheirValue) {
    const auto table = add("prizes", R"({"3": {"a": 5, "b": 1}, "1": {"a": 6, "b": 2}, "2": {"a": "5", "b": 2},
                                         "4": {"b": 0.5, "a": "x, y"}})");
    // Results keep the table's order, 3 1 2 4, not that of the ids. A number as the filter makes
    // the cell a number too, so the text "5" in row 2 equals 5, and "x, y" passes neither of these
    // two filters.
    EXPECT_EQ(ids(table->where("a", ">", 5)), "1");
    EXPECT_EQ(ids(table->where("a", "=", 5)), "3 2");
    EXPECT_EQ(ids(table->where("a", ">", "5")), "1 4"); // texts only differ
    EXPECT_EQ(ids(table->where("b", "<", 1.0)), "4");
    EXPECT_EQ(ids(table->where("a", "like", 5)), "");
    EXPECT_EQ(ids(table->where("a", MarrowenRowSet::In, "5,6")), "3 1 2");
    EXPECT_EQ(ids(table->where("a", MarrowenRowSet::In, "5, 6")), "3 2"); // a blank counts
    EXPECT_EQ(ids(table->where("a", MarrowenRowSet::NotIn, "5,6")), "4");
    // Rows come filter by filter, each once: b = 2 finds 1 and 2, then a = 5 finds 3 and again 2,
    // which is skipped.
    EXPECT_EQ(ids(table->whereOr({{"b", "=", 2}, {"a", "=", 5}})), "1 2 3");
    EXPECT_EQ(table->where("a", "=", 6)->row("1"), table->row(1)); // the very same row
    EXPECT_EQ(table->listString("a"), (std::vector<std::string>{"5", "6", "5", "x, y"}));
}

TEST_F(TypeTableTest, SortingKeepsTheOrderOfWhatIsNearlyEqual) {
    const auto table = add("offers", R"({"1": {"v": 1.002}, "2": {"v": 1.0004}, "3": {"v": 1.0}, "4": {"v": 30},
                                         "5": {"v": -3e38}, "6": {"v": 3e38}, "7": {}})");
    // 1.0004 and 1.0 count as equal, so row 2 stays before row 3 in both directions, while 1.002
    // is far enough away to move. Row 7 has no v and counts as 0. Rows 5 and 6 are 6e38 apart,
    // more than a float can hold, and must still sort.
    EXPECT_EQ(ids(table->sort("v")), "5 7 2 3 1 4 6");
    EXPECT_EQ(ids(table->sort("v", true)), "6 4 1 2 3 7 5");
    EXPECT_EQ(table->next(table->row(6), "v")->id(), 5);
    EXPECT_EQ(table->row(1)->prev()->id(), 7);

    // Each value nearly equals its neighbours but not theirs: no order that a standard sort may be given.
    ValueMap rows;
    // 617 and 1000 share no factor, so the remainders are the numbers 0 to 999, each once and well
    // mixed.
    for (int id = 0; id < 1000; ++id)
        rows.set(std::to_string(id), ValueMap{{"v", double(id * 617 % 1000) * 0.0006}});
    EXPECT_EQ(TypeTable("near", rows).sort("v").size(), 1000u);
}

TEST_F(TypeTableTest, PicksByWeight) {
    const auto table = add("drops", R"({"1": {"w": 1, "none": 0}, "2": {"w": 3, "none": 0}})");
    int second = 0;
    // Row 2 has 3 of the 4 parts of the weight, so about 3000 of 4000 draws. The standard
    // deviation is about 27, which makes a miss by 200 all but impossible.
    for (int draw = 0; draw < 4000; ++draw)
        second += table->weightedRandom("w")->id() == 2;
    EXPECT_NEAR(second, 3000, 200);
    EXPECT_FALSE(table->weightedRandom("none"));

    const TypeTable empty("empty", {});
    EXPECT_FALSE(empty.first() || empty.last() || empty.random() || empty.weightedRandom("w") || empty.next({}, "w"));
    EXPECT_EQ(empty.max("w"), -9999);
}

TEST_F(TypeTableTest, GrowsRowByRow) {
    TypeSelect::append("levels", json::decode(R"({"1": {"a": 1}})").map());
    EXPECT_FALSE(TypeSelect::Exists("levels")); // no table has come yet
    const auto table = add("levels", R"({"1": {"a": 1}, "2": {"a": 2}})");
    const auto held = table->row(1);
    TypeSelect::append("levels", json::decode(R"({"3": {"a": 3}, "1": {"a": 4}})").map());
    EXPECT_EQ(ids(table), "1 2 3");
    EXPECT_EQ(table->row(1)->getInt("a"), 4);
    EXPECT_EQ(held->getInt("a"), 1); // whoever holds a row keeps what it was
    EXPECT_EQ(json::encode(table->data()), R"({"1":{"a":4,"id":"1"},"2":{"a":2,"id":"2"},"3":{"a":3,"id":"3"}})");
    // Now that tables have come, an unknown name gets a table of its own, unlike in the first
    // append above.
    TypeSelect::append("new", json::decode(R"({"1": {}})").map());
    EXPECT_EQ(TypeSelect::Select("new")->hash(), "");
}

TEST_F(TypeTableTest, TestGroupsReplaceCells) {
    const auto table = add("prices", R"({"1": {"coins": 10, "gold": 1}, "2": {"coins": 20}})");
    const auto row = table->row(1);
    const unsigned before = TypeSelect::version();
    TypeSelect::SetOverrides(json::decode(
        R"({"prices": {"1": {"coins": 11, "new": 5}, "9": {"coins": 1}}, "nowhere": {"1": {"coins": 1}}})"));
    EXPECT_EQ(row->getInt("coins"), 11);
    EXPECT_GT(TypeSelect::version(), before);
    EXPECT_EQ(table->data()["1"]["coins"].integer(), 10); // the cache is written from it

    // New overrides first undo the old ones: coins goes back to 10 although it isn't named here.
    TypeSelect::SetOverrides(json::decode(R"({"prices": {"1": {"gold": 2}}})"));
    EXPECT_EQ(row->getInt("coins"), 10);
    EXPECT_EQ(row->getInt("gold"), 2);
    EXPECT_EQ(row->getInt("new"), 5); // only what existed is put back

    const Value first = json::decode(R"({"prices": {"1": {"coins": 12}}})");
    const Value second = json::decode(R"({"prices": {"1": {"coins": 13}, "2": {"coins": 23}}})");
    // The first set that names a table takes it whole: row 2 stays at 20, although the second set
    // names that row and the first doesn't.
    TypeSelect::SetMultiOverrides({first, second});
    EXPECT_EQ(row->getInt("coins"), 12);
    EXPECT_EQ(table->row(2)->getInt("coins"), 20);
    TypeSelect::SetMultiOverrides({second});
    EXPECT_EQ(row->getInt("coins"), 13);
    // SetOverrides undoes its own changes, here gold from 2 back to 1, and leaves those of
    // SetMultiOverrides.
    TypeSelect::SetOverrides(nullptr);
    EXPECT_EQ(row->getInt("coins"), 13); // stays
    EXPECT_EQ(row->getInt("gold"), 1);
}

TEST_F(TypeTableTest, TranslationsReplaceSingleCells) {
    const auto table = add("texts", R"({"1": {"title": "Play", "body": "Now"}})");
    // A name is made of table, row and column. Too few parts, a missing row or a missing table are
    // passed over; a value that isn't text, such as the 5, turns the cell to null.
    TypeSelect::loadTranslations({{"texts.1.title", "Spielen"},
                                  {"texts.1", "x"},
                                  {"texts.2.title", "x"},
                                  {"none.1.a", "x"},
                                  {"texts.1.body", 5}});
    EXPECT_EQ(json::encode(table->row(1)->cells()), R"({"title":"Spielen","body":null,"id":"1"})");
}

TEST_F(TypeTableTest, RowsAreFoundByTheirOtherKey) {
    const auto cards = add("cards", R"({"1": {"suit": "hearts", "rank": 2}, "2": {"suit": "clubs", "rank": "2"},
        "3": {"suit": "clubs", "rank": 2}})");
    EXPECT_FALSE(cards->alt({"clubs", 2}));
    Config::MarrowenTypeAlts()["cards"] = {"suit", "rank"};
    // Rows 2 and 3 both match, as the text "2" equals the number; the first is taken.
    EXPECT_EQ(cards->alt({"clubs", 2}), (*cards)[2]);
    EXPECT_FALSE(cards->alt({"clubs", 3}));
}

TEST_F(TypeTableTest, TheResultOfAFilterOutlivesItsLoop) {
    add("levels", R"({"1": {"open": 1}, "2": {"open": 0}, "3": {"open": 1}})");
    Rows seen;
    // Before C++23 the table from where() is gone when the first turn of this loop begins, so
    // rows() must not give a reference into it. In the second loop the result itself is the range
    // and lives as long as the loop.
    for (const auto &row : TypeSelect::Select("levels")->where("open", "=", 1)->rows())
        seen.push_back(row);
    for (const auto &row : TypeSelect::Select("levels")->where("open", "=", 0))
        seen.push_back(row);
    EXPECT_EQ(ids(seen), "1 3 2");
}

TEST_F(TypeTableTest, ReadersFollowAChangedTable) {
    const auto settings = add("settings", R"({"1": {"name": "pace", "value": 1}})");
    EXPECT_EQ(Helpers::settingInt("pace"), 1);
    settings->append(json::decode(R"({"1": {"name": "pace", "value": 2}})").map());
    EXPECT_EQ(Helpers::settingInt("pace"), 2);

    const char *levels = R"({"1": {}, "2": {}, "3": {}, "4": {}})";
    const auto kept = add("levels", levels)->row(2);
    // The second add puts a new table in place of the one that the held row came from; the row
    // must find its neighbours all the same.
    add("levels", levels);
    EXPECT_EQ(ids(Rows{kept->prev(), kept->next()}), "1 3");
}

TEST_F(TypeTableTest, DecimalsReadWithFifteenDigitsButAreStoredWhole) {
    const auto table = add("sums", R"({"1": {"sum": 0.30000000000000004}})");
    EXPECT_EQ(table->first()->getString("sum"), "0.3");
    // getString cuts to 15 digits, while the JSON keeps all 17, so that a stored table gives back
    // the same double.
    EXPECT_EQ(json::encode((*table->first())["sum"]), "0.30000000000000004");
}
