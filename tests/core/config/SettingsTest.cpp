/*
 * Checks how settings are read from a table of rows, by name or by row id, and turned into the
 * type asked for. A test loads rows written as JSON, which replace the settings table, and then
 * asks the helpers. Since a lookup may follow any change of the table, overrides, appended rows
 * and a new table must show at once.
 */
#include "core/config/Settings.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class SettingsTest : public EngineTest {
protected:
    static void load(std::string_view rows) {
        TypeSelect::registerTable(std::make_shared<TypeTable>("settings", json::decode(rows).map()));
    }
};

TEST_F(SettingsTest, AreReadByName) {
    EXPECT_EQ(Helpers::settingInt("hint_time", 3), 3); // before the tables came
    load(R"({"1": {"name": "two", "value": 2}, "2": {"name": "two", "value": 9}, "3": {"name": "off", "value": -1},
             "4": {"name": "text", "value": "12"}, "5": {"name": "list", "value": "[1,\"2\"]"},
             "6": {"name": "map", "value": {"a": 1}}, "7": {"name": "empty", "value": ""}})");
    EXPECT_EQ(Helpers::settingInt("two"), 2); // the first of that name
    EXPECT_TRUE(Helpers::settingBool("two"));
    // The default stands in only for a missing setting: -1 is there and counts as off, although
    // the default is true.
    EXPECT_FALSE(Helpers::settingBool("off", true));
    EXPECT_TRUE(Helpers::settingBool("absent", true));
    EXPECT_EQ(Helpers::settingInt("text"), 12);
    EXPECT_EQ(Helpers::settingFloat("absent", 0.5f), 0.5f);
    EXPECT_EQ(Helpers::settingString("absent", "none"), "none");
    // The list is stored as text, and its elements may be numbers or texts of numbers.
    EXPECT_EQ(Helpers::settingListInt("list"), (std::vector<int>{1, 2}));
    EXPECT_EQ(Helpers::settingDictionary("map")["a"].integer(), 1);
    // A value of another kind gives none instead of being wrapped in a list.
    EXPECT_TRUE(Helpers::settingList("map").isNone());
    // A row with an empty value still exists; names are compared with their case.
    EXPECT_TRUE(Helpers::SettingExists("empty"));
    EXPECT_FALSE(Helpers::SettingExists("Two"));
    EXPECT_TRUE(complaints.empty());
}

TEST_F(SettingsTest, ShowEveryChangeAtOnce) {
    load(R"({"1": {"name": "a", "value": 1}})");
    EXPECT_EQ(Helpers::settingInt("a"), 1);
    TypeSelect::SetOverrides(json::decode(R"({"settings": {"1": {"value": 2}}})"));
    EXPECT_EQ(Helpers::settingInt("a"), 2);
    TypeSelect::append("settings", json::decode(R"({"2": {"name": "b", "value": 3}})").map());
    EXPECT_EQ(Helpers::settingInt("b"), 3);
    load(R"({"1": {"name": "b", "value": 4}})");
    // Row 1 was overridden with 2 and another "b" was appended with 3, yet 4 is read: a newly
    // registered table starts without either.
    EXPECT_EQ(Helpers::settingInt("b"), 4);
    EXPECT_FALSE(Helpers::SettingExists("a"));
}

TEST_F(SettingsTest, AreReadByIdToo) {
    load(R"json({"136": {"value": "(3,4)"}, "137": {"value": "3, 4.5"}, "138": {"value": "a"},
                  "139": {"value": "(1,2.5,-3)"}})json");
    // The brackets may be left out, and a vector of two gets 0 as its third part.
    EXPECT_EQ(Helpers::settingVector2(136), glm::vec3(3, 4, 0));
    EXPECT_EQ(Helpers::settingVector2(137), glm::vec3(3, 4.5, 0));
    EXPECT_EQ(Helpers::settingVector3(139), glm::vec3(1, 2.5f, -3));
    EXPECT_EQ(Helpers::settingInt(138), 0);
    EXPECT_TRUE(Helpers::settingBool(1, true));
    EXPECT_TRUE(complaints.empty());
    EXPECT_EQ(Helpers::settingString(1), "");
    // The missing id was silent while a default was given; asked for without one, it gives an
    // empty text and one complaint.
    EXPECT_EQ(complaints.size(), 1u);
}
