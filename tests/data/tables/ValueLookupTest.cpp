/*
 * Resolves JSON cells that describe a lookup and compares what comes back with the expected JSON,
 * text or verdict. The tests register small tables through add, then go through
 * ValueLookup::Lookup, the getters of a TypeSelect row or a MarrowenML expression. They share
 * global state: the registered tables, the list of complaints, the current player and the device's
 * language, so a step often depends on what was set just before it.
 */
#include "data/tables/ValueLookup.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/device/Device.h"
#include "tests/data/DataTest.h"

using namespace engine;

class ValueLookupTest : public DataTest {
protected:
    // The rows are a JSON object from row id to cells. Tests call this again with the same name
    // and count on the new rows replacing the old ones.
    static void add(const std::string &name, std::string_view rows) {
        TypeSelect::registerTable(std::make_shared<TypeTable>(name, json::decode(rows).map()));
    }
};

TEST_F(ValueLookupTest, FindsValuesByTheirRule) {
    // Two rows are called "coins" and the first must win, hence "Gold" and not "No". Row 3 holds a
    // lookup itself, so asking for "again" takes two steps to the same "Gold".
    add("naming_service", R"({"1": {"name": "coins", "value": "Gold"}, "2": {"name": "coins", "value": "No"},
        "3": {"name": "again", "value": {"lookup_type": "naming_service", "name": "coins"}}})");
    add("levels", R"({"7": {"title": "Canyon", "boss": "Rex"}})");
    // Each pair is a cell and its encoded result, so a string keeps its quotes and null means
    // nothing was found. Replacements run one after the other: "N of N" becomes "5 of 5", in which
    // "5 of" is then found and gives "M 5". Text just put in is not searched again for the same
    // key, so "aa" with a -> aa ends as "aaaa".
    const std::pair<const char *, const char *> cases[] = {
        // What is no lookup cell stays as it is.
        {R"("a name")", R"("a name")"},
        {R"("{\"a\": 1}")", R"("{\"a\": 1}")"},
        {R"("{lookup_type")", R"("{lookup_type")"},
        {R"({"lookup_type": "unknown"})", R"({"lookup_type":"unknown"})"},
        {R"([1])", "[1]"},
        {"null", "null"},

        {R"({"lookup_type": "str_replace", "value": "N of N", "vars": {"N": 5, "5 of": "M"}})", R"("M 5")"},
        {R"("{\"lookup_type\": \"str_replace\", \"value\": \"aa\", \"vars\": {\"a\": \"aa\"}}")", R"("aaaa")"},
        {R"({"lookup_type": "str_replace"})", R"("")"},
        {R"({"lookup_type": "naming_service", "name": "coins"})", R"("Gold")"},
        {R"({"lookup_type": "naming_service", "name": "again"})", R"("Gold")"},
        {R"({"lookup_type": "naming_service", "name": "none"})", "null"},
        {R"({"lookup_type": "naming_service", "lookup": "Canyon", "table": "levels", "lookup_column": "title",
             "column": "boss"})",
         R"("Rex")"},
        {R"({"lookup_type":"naming_service","name":"x","table":"levels"})",
         R"({"lookup_type":"naming_service","name":"x","table":"levels"})"},
        {R"({"lookup_type": "typeSelect", "id": "7", "table": "levels", "column": "title"})", R"("Canyon")"},
        {R"({"lookup_type": "typeSelect", "id": "8", "table": "levels", "column": "title"})", "null"},
        {R"({"lookup_type": "localized", "de": "Gold", "en": "Coins"})", R"("Coins")"},

        {R"({"lookup_type": "ml_progress_func", "ml": "3", "func": "linear/0/1.5"})", "4"},
        {R"({"lookup_type": "ml_can_afford", "ml": "1"})", "1"},
        {R"({"lookup_type": "ml_can_afford", "ml": 1})", "1"},
        {R"({"lookup_type": "ml_can_afford", "ml": "0"})", "0"},
        {R"({"lookup_type": "ml_can_afford_value", "mls": {"0": "a", "1": "b"}})", R"("b")"},
        {R"({"lookup_type": "ml_can_afford_value", "mls": {"0": "a"}})", R"("")"},
        {R"({"lookup_type": "expression", "expression_type": "or", "values": [{"_req_ml": "0", "a": 1}, {"a": 2}]})",
         R"({"a":2})"},
    };
    for (const auto &[given, found] : cases)
        EXPECT_EQ(json::encode(ValueLookup::Lookup(json::decode(given))), found) << given;
    // A miss that gives null and a cell that is left alone must both pass without a complaint.
    EXPECT_TRUE(complaints.empty());
}

TEST_F(ValueLookupTest, EndsWhereLookupsGoRoundInACircle) {
    add("naming_service", R"({"1": {"name": "me", "value": {"lookup_type": "naming_service", "name": "me"}}})");
    // The row's value asks for the row itself. The lookup has to end with no value and one
    // complaint, not one for each time round.
    EXPECT_TRUE(TypeSelect::Select("naming_service", 1)->getRaw("value").isNone());
    EXPECT_EQ(complaints.size(), 1u);
}

TEST_F(ValueLookupTest, AnExpressionThatLeadsBackToItselfEndsAndIsNotMet) {
    const std::string me = R"({"lookup_type": "naming_service", "name": "me"})";
    const std::string drop = R"({"type": "chanceDrop", "group": 1})";
    // The first five circles come back through the row "me", the last through the cost of drop
    // group 1. Some name themselves two or three times: with a mere limit on depth, two branches
    // would double the work at each level, over a billion visits at depth 30.
    const std::string circles[] = {
        "[" + me + "," + me + "]",
        R"([{"type": "cell", "req": [)" + me + "]}]",
        R"([{"type": "expression", "operator": "or", "ml": [[)" + me + "]]}]",
        R"([{"type": "cell", "rowSet": "currencies", "rowKey": {"type": "mlProgress", "ml": )" + me + "}}]",
        R"({"lookup_type": "ml_progress_func", "ml": [)" + me + "," + me + "]}",
        "[" + drop + "," + drop + "," + drop + "]",
    };
    Game::setMe(MarrowenAuthorityServer::Singleton().get<User>("5"));
    for (const std::string &circle : circles) {
        add("naming_service", R"({"1": {"name": "me", "value": )" + circle + "}}");
        add("chance_drop_groups", R"({"1": {"cost": )" + circle + "}}");
        // Emptied for each circle, so that a complaint about an earlier one can't stand in for a
        // missing one.
        complaints.clear();
        const auto expression = MarrowenML::Make(me);
        EXPECT_FALSE(expression->canAfford()) << circle;
        EXPECT_EQ(expression->progress(), 0) << circle;
        EXPECT_FALSE(complaints.empty()) << circle;
    }
}

TEST_F(ValueLookupTest, TextsMayHoldSeveralLanguages) {
    add("texts", R"({"1": {"a": "{\"en\": \"Play\", \"m_de\": \"Spielen\"}", "b": "{\"fr\": \"Jouer\"}"}})");
    // Fetched once and kept: the later changes of settings and language must show through this
    // same row, so texts are chosen when they are read.
    const auto row = TypeSelect::Select("texts", 1);
    const auto allow = [](int parse, int localise) {
        add("settings", R"({"1": {"name": "parse_type_localizations", "value": )" + std::to_string(parse) +
                            R"(}, "2": {"name": "localize_type_localizations", "value": )" + std::to_string(localise) +
                            "}}");
    };
    // French is left out of the table on purpose of the case below: "b" has French text alone.
    add("languages", R"({"1": {"code": "en"}, "2": {"code": "de"}})");
    update("users", "", R"({"lang": "de"})");
    Game::setMe(MarrowenAuthorityServer::Singleton().get<User>("5"));
    Device::setLanguage("German");
    EXPECT_EQ(row->getString("a"), R"({"en": "Play", "m_de": "Spielen"})");
    allow(1, 0);
    // With parsing on and localising off the English text is taken, though both player and device
    // are set to German.
    EXPECT_EQ(row->getString("a"), "Play");
    allow(1, 1);
    // The player's "de" finds the text under the key "m_de".
    EXPECT_EQ(row->getString("a"), "Spielen");
    // Neither the player's language nor English is in this cell, so the raw JSON comes back.
    EXPECT_EQ(row->getString("b"), R"({"fr": "Jouer"})");
    EXPECT_EQ(row->get<std::string>("a"), "Play"); // knows the device's language alone
    Device::setLanguage("French");
    EXPECT_EQ(row->getString("a"), "Spielen");
    EXPECT_EQ(row->get<std::string>("b"), "Jouer");
    Device::setLanguage("Klingon");
    EXPECT_EQ(row->getString("a"), "Spielen"); // what the player chose counts on any device
    EXPECT_EQ(ValueLookup::Lookup(json::decode(R"({"lookup_type": "localized", "de": "Gold"})")).text(), "Gold");
    // A code that the languages table lacks falls back to English.
    update("users", "", R"({"lang": "none of ours"})");
    EXPECT_EQ(LocalizationLoader::MyLanguageCode(), "en");
}
