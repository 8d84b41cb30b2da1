/*
 * Tries checkGameTables on a small set of game tables, together with the sources and JSON files
 * that give their columns and ids a meaning. sound() returns texts in which everything fits, with
 * the missions built by missionsOfRescue(); slips holds single changes and the complaints that
 * each must bring. expectNamed runs the check on the untouched texts first, then on a fresh copy
 * for each slip. Since the tables refer to each other, one change can bring complaints about two
 * files, and a new row in sound() may need partners elsewhere.
 */
#include "tests/checker/SlipsTest.h"
#include "tools/checker/Checks.h"

namespace {

// Three stages of five.
std::string missionsOfRescue() {
    // The "|" turns into a tab only when the file is written, after a slip has been put in, so
    // slips for tables are written with "|" too.
    std::string table = "id|group|auto_trigger|payout\n";
    // The ids run from 9 to 23, which is the range that the rescue needs. The integer division
    // gives five missions to each group: the first five make 2 + 0 = 2, the next five 3 and the
    // last five 4. The mission with the id 14 is the sixth, so mission / 5 is 1 and its group 3.
    // The first group, 2, must equal the subtype of the rescue in the calendar.
    for (int mission = 0; mission < 15; ++mission)
        table += std::to_string(9 + mission) + '|' + std::to_string(2 + mission / 5) + "|[]|gives 1 win\n";
    return table;
}

// All that the code reads of the tables, and tables with which all is well.
std::map<std::string, std::string> sound() {
    return {
        {"src/Goods.cpp", R"(
const Names tables{"rarities", "power_ups", "calendar", "events", "levels", "settings", "languages", "items",
                   "shop_items", "message_templates", "education", "currencies", "achievements", "achievement_groups",
                   "advent_payouts", "missions", "iaps"};
const Names ofItems{"rowSet", "rowKey", "column", "stats", "stat"};
void read(const TypeRow &row) {
    row.getInt("id"), row.getInt("active"), row.getInt("rarity"), row["code"], row.getString("name"), row.getString("value");
    row.getString("from"), row.getString("every"), row.getString("lasts"), row.getInt("type");
    row.getMML("req_ml"), row.getMML("payout"), row.getString("sprite"), row.getString("layout"), row.getInt("face_down_stack");
    row.getString("status") == "Approved" && settingInt("hint_time");
    row.getString("pricing"), row.getMML("cost"), row.getInt("max_buys"), row.getString("body"), row.getString("panel_info");
    row.getInt("group"), row.getInt("group_sequence"), row.getMML("requires");
    row.getInt("subtype"), row.getMML("auto_trigger");
    letter.fill("rank");
}
)"},
        {"src/core/config/SettingId.h", "inline constexpr int ForcedLevels = 5; // \"hint\"\n"},
        {"src/contract/Rarity.h", "namespace Rarity { enum Id : int { None = -1, Any = 0, Rare = 1 }; }\n"},
        {"assets/templates/lobby.xml",
         "<object><!-- it's \"huge\" --><Text text='{level}'><_text>It's a streak</_text></Text></object>"},
        {"assets/gameserver/objects.json", R"({"user": {"stats": ["stat"], "power_ups": ["type"]}})"},
        {"assets/gameserver/newPlayer.json", "{\"stats\": {\"wins\": {\"level\": 0}},\n\"power_ups\": {\"1\": {}}}"},
        {"assets/gameserver/items.tsv", "name|rowSet|rowKey|column\nwins|stats|wins|level\n"},
        {"assets/gameserver/tables/languages.tsv", "id|code\n1|en\n2|de\n"},
        {"assets/gameserver/tables/rarities.tsv", "id|name|name.de|remark\n1|Rare|Selten|{none}\n"},
        {"assets/gameserver/tables/power_ups.tsv", "id|rarity|active|req_ml\n1|1|0|needs 3 wins\n2|0||[]\n"},
        {"assets/gameserver/tables/events.tsv", "id|streak\n4|1\n15|0\n16|0\n"},
        {"assets/gameserver/tables/calendar.tsv", "id|type|from|every|lasts|subtype\n1|4|2027-01-01|1 week|1 day|\n"
                                                  "2|16|2028-12-31|2 years|1 week|2\n"},
        {"assets/gameserver/tables/advent_payouts.tsv", "id|group|payout\n1|2|gives 1 win\n"},
        {"assets/gameserver/tables/missions.tsv", missionsOfRescue()},
        {"assets/gameserver/tables/achievement_groups.tsv", "id\n1\n"},
        {"assets/gameserver/tables/achievements.tsv",
         "id|group|group_sequence|requires|payout\n1|1|1|needs 5 wins|gives 1 win\n2|1|2|needs 9 wins|gives 2 wins\n"},
        {"assets/gameserver/tables/levels.tsv",
         "id|status|face_down_stack|layout\n"
         R"(1|Approved|9|{"rounds":[[{"x":0,"y":0,"z":1,"cardNum":0,"face_down":0,"rot":0}]]})"
         "\n"},
        {"assets/gameserver/tables/shop_items.tsv",
         "id|pricing|max_buys|cost|payout\n1|MML|-1|needs 3 wins|gives 2 wins\n"},
        {"assets/gameserver/tables/iaps.tsv", "id|payout\n7|gives 1 win, 2 wins\n"},
        {"assets/gameserver/tables/message_templates.tsv", "id|body|body.de\n1|Place %rank%|Platz %rank%\n"},
        {"assets/gameserver/tables/education.tsv", "id|panel_info|panel_info.de\n1|[{\"panel1Info\":\"\"}]|[{}]\n"},
        {"assets/gameserver/tables/settings.tsv", "id|name|value\n5|forced_levels|[]\n6|hint_time|3\n"},
    };
}

// An empty list of complaints marks a change that must pass, such as switching on power-up 14.
// Added rows go right below the header or another row and move later ones down, which the line
// numbers reflect. Two calendar slips need dates worked out: the yearly day from 2027-01-02 misses
// the weekly event at first, but 2032-01-02 is 1827 days, or 261 weeks, after 2027-01-01. December
// 2028 of event 15 takes in the 31st, when the rescue starts. For iaps, "gives 1 win, 2 wins" adds
// up to 3, so shop row 3 passes and row 2 doesn't.
const Slip slips[] = {
    {"rarities.tsv", "name|", "nmae|", {"rarities.tsv:1: nmae: nothing reads this column; is it name?"}},
    {"rarities.tsv",
     "remark",
     "huge",
     {"rarities.tsv:1: huge: nothing reads this column; one for people is called \"remark\""}},
    {"rarities.tsv",
     "name.de",
     "name.ed",
     {"rarities.tsv:1: name.ed: what stands behind the dot is no code of \"languages\"; there is de, en"}},
    {"rarities.tsv", "\n1|", "\n1|Common\n1|", {"rarities.tsv:3: the id 1 is taken by rarities.tsv:2"}},
    {"power_ups.tsv", "1|1|0", "1|7|0", {"power_ups.tsv:2: rarity: no row of \"rarities\" has the id 7; there is 1"}},
    {"power_ups.tsv", "1|1|0", "1|1|yes", {"power_ups.tsv:2: active: \"yes\" is no number"}},
    {"power_ups.tsv",
     "needs 3 wins",
     "needs 3 wns",
     {"power_ups.tsv:2: req_ml: no item is called \"wns\"; items.tsv lists them all"}},
    {"power_ups.tsv",
     "needs 3 wins",
     "need 3 wins",
     {"power_ups.tsv:2: req_ml: this is neither words such as \"needs 3 wins\" or \"gives 40 coins\" nor a list of "
      "tokens"}},
    {"power_ups.tsv",
     "needs 3 wins",
     R"([{"type":"cell","rowSet":"stats","rowKey":"losses","column":"level","operator":">=","target":3}])",
     {"power_ups.tsv:2: req_ml: newPlayer.json has no statistic losses; there is wins"}},
    {"power_ups.tsv",
     "req_ml\n",
     "req_ml|sprite\n3|0|0||icons/wild\n",
     {"power_ups.tsv:2: sprite: there is no picture icons/wild"}},
    {"power_ups.tsv",
     "req_ml\n",
     "req_ml|sprite\n3|0|0||[\"fair\",\"tent\"]\n",
     {"power_ups.tsv:2: sprite: there is no bundle fair"}},
    {"power_ups.tsv",
     "req_ml\n",
     "req_ml|payout\n3|0|0||needs 3 wins\n",
     {"power_ups.tsv:2: payout: a reward begins with \"gives\""}},
    {"power_ups.tsv",
     "1|1|0",
     "1|1|1",
     {"power_ups.tsv:2: active: the bar can't carry out this power-up, and would take it for nothing"}},
    {"power_ups.tsv", "\n2|0|", "\n14|0|1", {}},
    {"achievements.tsv",
     "2|1|2",
     "2|1|1",
     {"achievements.tsv:3: group_sequence: of this step and that of achievements.tsv:2, the later one must ask for "
      "more"}},
    {"achievements.tsv",
     "needs 9",
     "needs 4",
     {"achievements.tsv:3: group_sequence: of this step and that of achievements.tsv:2, the later one must ask for "
      "more"}},
    {"achievements.tsv", "gives 2 wins", "", {"achievements.tsv:3: payout: a step must pay something"}},
    {"achievements.tsv", "2|1|2|needs 9 wins|gives 2 wins", "2|0|1|needs 5 wins|", {}}, // stands alone
    {"calendar.tsv",
     "1 day|\n",
     "1 day|\n3|4|2027-01-02|1 year|1 day|\n",
     {"calendar.tsv:3: from: its runs meet those of calendar.tsv:2, and only one can be on"}},
    {"calendar.tsv",
     "1 day|\n",
     "1 day|\n3|15|2027-12-01|1 year|1 month|2\n",
     {"calendar.tsv:4: from: its runs meet those of calendar.tsv:3, and only one can be on"}},
    {"calendar.tsv",
     "1 week|2",
     "1 week|",
     {"calendar.tsv:3: subtype: must be 2, the group of the rescue's first mission",
      "advent_payouts.tsv:2: group: no row of \"calendar\" has the subtype 2"}},
    {"missions.tsv", "\n14|3|", "\n14|2|", {"missions.tsv:7: group: the rescue has this mission in the group 3"}},
    {"missions.tsv",
     "\n23|",
     "\n24|",
     {"missions.tsv:16: group: this group belongs to the rescue of calendar.tsv:3",
      "calendar.tsv:3: type: a rescue needs the missions 9 to 23"}},
    {"calendar.tsv", "1|4", "1|5", {"calendar.tsv:2: type: \"events\" has no row 5"}},
    {"calendar.tsv",
     "1 week",
     "weekly",
     {"calendar.tsv:2: \"weekly\" is no length of time such as 4 hours, 3 days, 2 weeks, 1 month or 1 year"}},
    {"levels.tsv", "Approved", "Aproved", {"levels.tsv:2: status: nothing in the game knows the word \"Aproved\""}},
    {"levels.tsv", "\"x\":0", "\"x\":\"0\"", {"levels.tsv:2: a card has no usable \"x\""}},
    {"levels.tsv",
     "\"x\":0",
     "\"x\":1200",
     {"levels.tsv:2: layout: in round 1 the card at 1200, 0 reaches out of the field; see tools/levels/README.md"}},
    {"levels.tsv", "\"rot\":0", "\"trap\":6", {"levels.tsv:2: layout: in round 1 a card has the unknown trap 6"}},
    {"settings.tsv", "hint_time", "hint_tiem", {"settings.tsv:3: name: nothing reads a setting hint_tiem"}},
    {"settings.tsv", "forced_levels", "force_levels", {"settings.tsv:2: name: nothing reads a setting force_levels"}},
    {"settings.tsv",
     "\n5|",
     "\n7|",
     {"SettingId.h:1: no row of \"settings\" has the id 5; there is 6, 7",
      "settings.tsv:2: name: the game reads this setting by the id 5"}},
    {"settings.tsv", "hint_time|3", "hint_time|three", {"settings.tsv:3: name: \"three\" is no number"}},
    {"shop_items.tsv",
     "needs 3 wins",
     "3",
     {"shop_items.tsv:2: cost: a number alone doesn't say of what; write \"needs 3 coins\" or \"gives 3 coins\""}},
    {"shop_items.tsv",
     "needs 3 wins",
     "3 wins",
     {"shop_items.tsv:2: cost: this is neither words such as \"needs 3 wins\" or \"gives 40 coins\" nor a list of "
      "tokens"}},
    {"shop_items.tsv", "|cost|", "|remark|", {"shop_items.tsv:2: cost: must not be empty"}},
    {"shop_items.tsv",
     "gives 2",
     "gives 2.5",
     {"shop_items.tsv:2: payout: the server doesn't understand the amount \"2.5\""}},
    {"shop_items.tsv",
     "payout\n",
     "payout\n2|IAP|-1|7|gives 2 wins\n3|IAP|-1|7|gives 3 wins\n",
     {"shop_items.tsv:2: payout: the player gets what the row 7 of \"iaps\" pays, and that is something else"}},
    {"message_templates.tsv",
     "%rank%|Platz %rank%",
     "%rnak%|Platz %rnak%",
     {"message_templates.tsv:2: body: nothing fills the place %rnak%"}},
    {"education.tsv", "[{}]", "[{}", {"education.tsv:2: panel_info: the text ends too early in line 1"}},
    {"education.tsv",
     "panel1Info\":\"\"",
     "panel1Img\":\"cupid\"",
     {"education.tsv:2: panel_info: there is no picture cupid"}},
    {"rarities.tsv", "Selten", "[1] Selten", {}}, // a text, not JSON
    {"rarities.tsv", "Selten", "Gew\xF6hnlich", {"rarities.tsv:2: not UTF-8; save the table in that encoding"}},
    {"Rarity.h", "Rare = 1", "Rare", {"Rarity.h:1: give Rare the number of its row"}},
    {"Rarity.h", "Rare = 1", "Rare = 2", {"Rarity.h:1: no row of \"rarities\" has the id 2; there is 1"}},
    {"Rarity.h",
     "namespace Rarity { enum Id : int { None = -1, Any = 0,",
     "namespace Rareness { enum Id : int {",
     {"Rarity.h:1: TableIds.cpp doesn't say which table has the ids of Rareness"}},
    {"Rarity.h",
     "enum Id",
     "enum Kind",
     {"src/contract/ has no ids of game tables any more, so TableIds.cpp checks nothing"}},
    {"objects.json", "[\"stat\"]", "[\"sttat\"]", {"objects.json:1: nothing in the game knows the name sttat"}},
    {"newPlayer.json", "{}}}", "{\"levle\": 1}}}", {"newPlayer.json:2: nothing in the game knows the name levle"}},
    {"items.tsv", "|level", "|id", {"items.tsv:2: wins: a statistic has no column id; there is level"}},
    {"items.tsv", "stats|", "stat|", {"items.tsv:2: wins: objects.json has no row set stat for user; is it stats?"}},
    {"newPlayer.json", "\"1\"", "\"9\"", {"newPlayer.json:2: no row of \"power_ups\" has the id 9; there is 1, 2"}},
};

using TableChecksTest = SlipsTest;

} // namespace

// One mistake must bring one complaint even if it stands in two languages: %rnak% is in body and
// body.de, yet only body is named. A slip for "items.tsv" would also fit the path of
// shop_items.tsv; it reaches the right file because the map is sorted and
// "assets/gameserver/items.tsv" comes before the folder "tables". If the right text of a slip
// isn't found, the assertion ends the loop and the slips after it aren't tried, whereas a wrong
// complaint lets the rest go on.
TEST_F(TableChecksTest, NameEachSlipOnce) {
    expectNamed(sound(), slips, checkGameTables);
}
