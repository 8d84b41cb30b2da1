/*
 * Checks how a filler turns a payload or a row set into cells of the tray on the same object, and
 * how the cells follow later changes of the rows. The fixture defines the row sets and the hats
 * table first and then sets the player's own user. showWith() builds tray and filler without
 * filling, so a test can prepare its rows before it calls fill() or process(). Later calls of
 * setBoots() reach the list through the filler's listeners.
 */
#include "ui/lists/MonoTrayFiller.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/TypeSelect.h"
#include "tests/ui/lists/ListTest.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

class MonoTrayFillerTest : public ListTest {
protected:
    MonoTrayFillerTest() {
        // The sizes 5, 6 and 10 tell number order from text order: as text, "10" would come before
        // "5".
        serverSays(R"({"0": "ObjDef", "object": "user", "rowSets": {"users": [], "boots": ["type"]}},
            {"0": "ObjDef", "object": "alliance", "rowSets": {"boots": ["type"]}},
            {"0": "TypeSet", "table": "hats", "data": {
                "1": {"title": "a", "size": 5, "display_content": {"band": "red"}},
                "2": {"title": "b", "size": 6}, "3": {"title": "c", "size": 10}}})");
        Game::setMe(MarrowenAuthorityServer::Singleton().get<User>("5"));
    }

    void showWith(const std::string &fields = "", const std::string &filters = "") {
        screen = build("<object><VerticalGroup/><MonoTray ChickletTemplateDefault='chicklet/chickletHeader'/>"
                       "<MonoTrayFiller playOnAwake='false' " +
                       fields + "><_whereFilters>" + filters + "</_whereFilters></MonoTrayFiller></object>");
        tray = screen->component<MonoTray>();
        filler = screen->component<MonoTrayFiller>();
    }
    // The first map finds the row by its key and the second holds what is written, so a repeated
    // title changes its row instead of adding another.
    static void setBoots(const std::string &title, int amount, const char *owner = "user", const char *id = "5") {
        MarrowenAuthorityServer::Singleton().get(id, owner)->getRowSet("boots")->update(
            {{"key", title}}, {{"title", title}, {"amount", amount}});
    }

    Ref<MonoTrayFiller> filler;
};

TEST_F(MonoTrayFillerTest, APayloadsConditionsNarrowTheTable) {
    // Conditions in one list must all hold: a size above 5 leaves b and c, and the title rule then
    // leaves c. The text "5" matches the number 5. In the last two cases the conditions are
    // incomplete or no list at all, and the whole table stays.
    for (const auto &[wheres, expected] : std::vector<std::pair<std::string, std::string>>{
             {R"([["size", "=", "5"]])", "a"},
             {R"([["size", "GreaterThan", 5], ["title", "!=", "b"]])", "c"},
             {R"([["size", ">=", 6]])", "b c"},
             {R"([["size", "in", 5]])", "a"},
             {R"([["size", "in", "5,6"]])", "a b"},
             {R"([["size", "notin", "5,6"]])", "c"},
             {R"([["size", "like", 6]])", "b"},
             {R"([["size", "="], 3])", "a b c"},
             {"7", "a b c"}}) {
        showWith();
        filler->process(
            json::decode(R"({"_fill_type": "typetable", "_type_table": "hats", "_wheres": )" + wheres + "}"));
        EXPECT_EQ(titles(), expected) << wheres;
    }
}

TEST_F(MonoTrayFillerTest, CellsReadThePayloadButChangeNeitherItNorTheTable) {
    showWith("_sortColumn='size' _sortDescending='true'");
    const Value payload =
        json::decode(R"({"_type_table": "hats", "band": "blue", "_chicklets": [{"title": "x", "_index": 1}]})");
    // The next process() replaces this fill, so "never" must not turn up among the titles.
    filler->process(json::decode(R"({"_chicklets": [{"title": "never"}]})"));
    filler->process(payload);
    // Sorted by falling size the table gives c b a, and the payload's own cell x then goes in at
    // index 1.
    EXPECT_EQ(titles(), "c x b a");
    // Places 0 and 3 hold the table's rows c and a. The payload's blue wins in the cell of a
    // although that row has a red band of its own, and what is merged into a cell's data must not
    // show up in the payload.
    for (const std::size_t place : {0, 3}) {
        TieInDataSource data = *tray->chicklets()->child(place)->component<TieInDispatcher>()->lastDataSource();
        EXPECT_EQ(data.getString("band"), "blue");
        data.merge(ValueMap{{"own", 1}}, true);
    }
    EXPECT_FALSE(payload.map().has("own"));
    EXPECT_EQ(TieInDataSource(TypeSelect::Select("hats", 1)).getString("band"), "red");
}

TEST_F(MonoTrayFillerTest, FollowsItsRowSetWithOneCellForEachRowThatComesToPass) {
    setBoots("a", 1);
    setBoots("b", 0);
    showWith("_fillType='RowSet' _tableName='boots' _listenForRecords='true' _listenForUpdates='true' "
             "_SetUpdateAsFirst='true'",
             "<WhereFilter _column='amount' _operator='GreaterThan' _value='0'/>");
    // Filling again after a clear must not lead to a second cell for the rows that arrive later.
    filler->fill();
    tray->clear();
    filler->fill();
    // With amount 2 the row b passes the filter for the first time and goes to the front; amount 3
    // changes a row that already has its cell. Then c goes in front of b, d fails the filter, and
    // a keeps its cell although its amount falls to 0.
    setBoots("b", 2);
    setBoots("b", 3);
    setBoots("c", 1);
    setBoots("d", 0);
    setBoots("a", 0);
    EXPECT_EQ(titles(), "c b a");
    screen->destroy();
    // The row set outlives the list, so a handler left on it would be called for a filler that is
    // gone.
    EXPECT_FALSE(Game::Me()->getRowSet("boots")->onAdd.hasHandlers());
    EXPECT_TRUE(complaints.empty());
}

TEST_F(MonoTrayFillerTest, CellsShowWhatChangesAndGoWithTheirRows) {
    for (const char *title : {"a", "b", "c"})
        setBoots(title, 1);
    const auto boots = Game::Me()->getRowSet("boots");
    showWith(
        "_fillType='RowSet' _tableName='boots' _listenForRecords='true' _listenForUpdates='true' _lazyFill='true'");
    filler->fill();
    boots->remove(boots->find("a")); // before it has a cell
    frame();
    EXPECT_EQ(titles(), "b c");
    // Both ways of changing a row must reach its cell: an update by key and a direct set on the
    // row.
    boots->update({{"key", "b"}}, {{"title", "mended"}});
    boots->find("c")->set("title", "guessed");
    EXPECT_EQ(titles(), "mended guessed");
    // The cell goes with its row, and a new row under the same key gets a new cell at the end.
    boots->remove(boots->find("b"));
    setBoots("b", 1);
    EXPECT_EQ(titles(), "guessed b");
    EXPECT_TRUE(complaints.empty());
}

TEST_F(MonoTrayFillerTest, AnEmptiedListForgetsWhichRowsHadACell) {
    setBoots("a", 1);
    showWith("_fillType='RowSet' _tableName='boots' _listenForUpdates='true'",
             "<WhereFilter _column='amount' _operator='GreaterThan' _value='0'/>");
    filler->fill();
    // The row no longer passes, so the second fill makes no cell for it. If the filler still
    // remembered the cell from the first fill, the last update would be taken for a change of a
    // shown row and the list would stay empty.
    setBoots("a", 0);
    tray->clear();
    filler->fill();
    setBoots("a", 1);
    EXPECT_EQ(titles(), "a");
}

TEST_F(MonoTrayFillerTest, RowsAreLookedForInAListOfValuesToo) {
    setBoots("a", 1);
    setBoots("b", 2);
    showWith("_fillType='RowSet' _tableName='boots' _listenForRecords='true'",
             "<WhereFilter _column='amount' _operator='In' _value='2,3'/>");
    filler->fill();
    // A row that arrives later is held against the same list of values as those of the first fill.
    setBoots("c", 3);
    EXPECT_EQ(titles(), "b c");
}

TEST_F(MonoTrayFillerTest, TheClubsRowsNeedAClub) {
    setBoots("ours", 1, "alliance", "3");
    showWith("_tableName='boots' _lazyFill='true'");
    // The fill type comes as a number and the owner in capitals, and both must still lead to the
    // alliance's rows.
    const ValueMap payload{{"_fill_type", 1}, {"_rowset_object", "ALLIANCE"}};
    filler->process(payload);
    EXPECT_EQ(complaints, std::vector<std::string>{"You are not member of alliance"});
    // Once the player's users row names alliance 3, the same payload finds the boots of that
    // alliance. The frame is needed because the fill is lazy.
    Game::Me()->getRowSet("users")->update({{"key", ""}}, {{"alliance", 3}});
    filler->process(payload);
    frame();
    EXPECT_EQ(titles(), "ours");
}
