/*
 * Checks markup expressions, lists of tokens that tell whether a player can afford something, how
 * far along he is, and what is charged or paid. A test sets amounts in the player's rows with
 * hold(), builds an expression from JSON with make() and compares its answers, or the amounts that
 * held() reads afterwards. Tokens find the player and the time by themselves, so the fixture makes
 * user "5" the current one and sets the server's clock to 1000. Later tests call activateEvents()
 * and count the reports that follow changes of rows or of the clock.
 */
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class MarkupTest : public EngineTest {
protected:
    MarkupTest() {
        auto &server = Marrowen::GetAuthority(Marrowen::AuthorityType::Server);
        server.addDef("user", json::decode(R"({"users": [], "currencies": ["type"], "games": ["id"],
                                               "marrowen_ml_relative": ["id"]})")
                                  .map());
        server.addDef("alliance", json::decode(R"({"alliances": [], "currencies": ["type"]})").map());
        me = server.get<User>("5");
        Game::setMe(me);
        ServerTime::set(1000);
    }

    void hold(std::string_view currency, double amount) { row(currency)->set("amount", amount); }
    double held(std::string_view currency) { return row(currency)->getDouble("amount"); }
    // Creates a missing row, so even a look through held() adds one to the player.
    std::shared_ptr<MarrowenRow> row(std::string_view currency) { return (*me)["currencies"]->getOrCreate({currency}); }

    static std::string cell(std::string_view key, std::string_view operation, double amount,
                            std::string_view more = "") {
        // more is raw JSON behind the target and has to begin with a comma. The amount is sent as
        // text, such as "100".
        return R"({"type": "cell", "rowSet": "currencies", "column": "amount", "rowKey": ")" + std::string(key) +
               R"(", "operator": ")" + std::string(operation) + R"(", "target": ")" + convert::toText(amount) + "\"" +
               std::string(more) + "}";
    }
    static std::string coins(std::string_view operation, double amount) { return cell("2", operation, amount); }
    // Adds the brackets, so several tokens may be given with commas between them. level and vars
    // serve targets that are computed from them.
    static MarrowenML::Node make(const std::string &tokens, int level = 1, const ValueList &vars = {}) {
        return MarrowenML::Make("[" + tokens + "]", level, nullptr, vars);
    }
    static std::string targets(const MarrowenML::ML &expression) {
        std::string text;
        for (const auto &token : expression->tokens())
            text += (text.empty() ? "" : " ") + convert::toText(token->target());
        return text;
    }

    std::shared_ptr<User> me;
};

TEST_F(MarkupTest, CellsHoldExpressionsInManyForms) {
    hold("2", 100);
    const std::string price = coins(">=", 100);
    const std::string text = json::encode(price); // the token as a text within JSON
    struct Case {
        Value cell;
        std::size_t tokens;
        double progress;
        double target;
        bool canAfford;
    };
    // Texts with a bare number make no tokens: "5" and " +1 " give their number as progress, and
    // of the two only 1 can be afforded. A token without brackets isn't read as a list. Nested
    // lists are flattened, with null and 7 dropped from them; two prices of 100 ask for 200, and
    // as each token counts the same 100 held, the progress is 200 too.
    const Case cases[] = {
        {"5", 0, 5, 0, false},
        {" +1 ", 0, 1, 0, true},
        {"0", 0, 0, 0, false},
        {"-1", 0, 0, 0, true},
        {"", 0, 0, 0, true},
        {"[]", 0, 0, 0, true},
        {"nonsense", 0, 0, 0, true},
        {nullptr, 0, 0, 0, false},
        {1, 0, 0, 0, false}, // a number that is no text counts as missing
        {price, 0, 0, 0, true},
        {"[" + price + "]", 1, 100, 100, true},
        {json::decode("[" + price + "]"), 1, 100, 100, true},
        {"[[" + price + "], [[" + price + "]], null, 7]", 2, 200, 200, true},
        {"[" + text + ", " + json::encode("[" + price + "]") + "]", 2, 200, 200, true},
    };
    for (const Case &expected : cases) {
        const auto expression = MarrowenML::Make(expected.cell);
        const std::string what = convert::toText(expected.cell);
        EXPECT_EQ(expression->tokens().size(), expected.tokens) << what;
        EXPECT_EQ(expression->progress(), expected.progress) << what;
        EXPECT_EQ(expression->target(), expected.target) << what;
        EXPECT_EQ(expression->canAfford(), expected.canAfford) << what;
    }
    EXPECT_TRUE(complaints.empty());

    (*me)["users"]->create({{"verbose", 1}, {"verbose_all", 1}}, {""});
    // Shared with the listener, which has no owner and might outlast the variables of this test.
    const auto log = std::make_shared<std::string>();
    log::listen([log](const std::string &line, const std::string &, LogLevel) { *log += line; });
    // A token of an unknown type is logged and dropped, and its neighbours stay.
    EXPECT_EQ(make(price + R"(, {"type": "spell"}, )" + price)->tokens().size(), 2u);
    EXPECT_EQ(*log, "Invalid Token Type: spell");

    EXPECT_FALSE(MarrowenML::HasMarrowenMLContent("[]"));
    EXPECT_FALSE(MarrowenML::HasMarrowenMLContent("0"));
    EXPECT_TRUE(MarrowenML::HasMarrowenMLContent("[{}]"));
}

TEST_F(MarkupTest, ParsedListsAlwaysSpeakOfThePlayer) {
    const Value list = json::decode(R"([{"type": "cell", "rowSet": "currencies", "rowKey": 2, "column": "amount",
                                         "target": {"type": "func", "func": "linear/0/5"}}])");
    // For the parsed list level 7 has no effect, and linear/0/5 gives 5; the same list as text
    // gives 5 * 7 = 35.
    EXPECT_EQ(MarrowenML::Make(list, 7)->target(), 5);
    EXPECT_EQ(MarrowenML::Make(json::encode(list), 7)->target(), 35);
}

TEST_F(MarkupTest, OperatorsCompareAndPay) {
    struct Case {
        const char *operation;
        bool more, equal, less; // affordable with 10, 7.9 and 5 of 7.9
        double paid;            // to someone who has 10
    };
    // Paying makes a change of the operator: ">" and "+=" add 7.9 to 10, "<" and "-=" take it
    // away, and "=" sets the whole part, 7. "time_extend" adds 7 seconds to the later of the
    // amount and the clock, so 1000 + 7. An unknown operator changes nothing. From "+=" on, none
    // can be afforded at any of the three amounts.
    const Case cases[] = {{">", true, false, false, 17.9},  {">=", true, true, false, 17.9},
                          {"<", false, false, true, 2.1},   {"<=", false, true, true, 2.1},
                          {"=", false, true, false, 7},     {"+=", false, false, false, 17.9},
                          {"-=", false, false, false, 2.1}, {"time_extend", false, false, false, 1007},
                          {"?", false, false, false, 10}};
    for (const Case &expected : cases) {
        const auto expression = make(coins(expected.operation, 7.9));
        hold("2", 5);
        EXPECT_EQ(expression->canAfford(), expected.less) << expected.operation;
        hold("2", 7.9);
        EXPECT_EQ(expression->canAfford(), expected.equal) << expected.operation;
        hold("2", 10);
        EXPECT_EQ(expression->canAfford(), expected.more) << expected.operation;
        expression->pay();
        EXPECT_NEAR(held("2"), expected.paid, 1e-9) << expected.operation;
        hold("2", 10);
        // Charging takes the target away whatever the operator is: 10 - 7.9 = 2.1.
        expression->charge();
        EXPECT_NEAR(held("2"), 2.1, 1e-9) << expected.operation;
    }
    hold("2", 5000); // a time that is still to come
    make(coins("time_extend", 3600))->pay();
    EXPECT_EQ(held("2"), 8600);
    MarrowenML::Make("1")->charge();
    EXPECT_EQ(held("2"), 8600);
}

TEST_F(MarkupTest, TokensCountOnlyWhileTheirRequirementIsMet) {
    hold("2", 50);
    const std::string requirement = R"(, "req": [)" + cell("7", ">=", 1) + "]";
    const auto price = make(cell("2", ">=", 100, requirement));
    // An unmet requirement takes the token out of tokens(), canAfford() and charge(), yet progress
    // and target still tell 50 and 100.
    EXPECT_TRUE(price->canAfford());
    EXPECT_EQ(price->progress(), 50);
    EXPECT_EQ(price->target(), 100);
    EXPECT_TRUE(price->tokens().empty());
    price->charge();
    EXPECT_EQ(held("2"), 50);
    hold("7", 1);
    EXPECT_FALSE(price->canAfford());
    // A requirement that is no list never hides its token.
    EXPECT_FALSE(make(cell("2", ">=", 100, R"(, "req": "0")"))->canAfford());
    // What is charged is settled before the first coin goes.
    hold("7", 1);
    // The first token uses up currency 7, which the second one requires; the second is charged all
    // the same, 50 - 10 = 40.
    make(cell("7", ">=", 1) + "," + cell("2", ">=", 10, requirement))->charge();
    EXPECT_EQ(held("7"), 0);
    EXPECT_EQ(held("2"), 40);
}

TEST_F(MarkupTest, TargetsMayBeFoundAtEachLook) {
    TypeSelect::registerTable(std::make_shared<TypeTable>(
        "cards", json::decode(R"({"3": {"weight": 1, "rank": 5}, "4": {"weight": 9, "rank": 6}})").map()));
    hold("2", 3);
    // Looked at with level 3 and the variables 7 and "8". linear/10/5 is 10 + 5 * 3 = 25, and
    // index 1, counted from zero, finds 8. The condition on rank leaves weightedRandom a single
    // row, so its result is certain. The first lookup finds the currency of which 3 are held and
    // returns its type, 2. What can't be resolved gives 0.
    const std::pair<const char *, double> cases[] = {
        {R"("12.5")", 12.5},
        {R"("word")", 0},
        {R"({"type": "var", "index": 1})", 8},
        {R"({"type": "var", "index": 5})", 0},
        {R"({"type": "func", "func": "linear/10/5"})", 25},
        {R"({"type": "function", "func": "linear/1/1"})", 4},
        {R"({"type": "time"})", 1000},
        {R"({"type": "time", "offset": "60"})", 1060},
        {R"({"type": "weightedRandom", "table": "cards", "column": "weight", "where": [["rank", "=", 5]]})", 3},
        {R"({"type": "lookup", "rowSet": "currencies", "lookupColumn": "amount", "value": 3,
             "returnColumn": "type"})",
         2},
        {R"({"type": "lookup", "rowSet": "currencies", "lookupColumn": "amount", "value": 4,
             "returnColumn": "type"})",
         0},
        {R"({"type": "riddle"})", 0},
        {R"({"a": 1})", 0},
    };
    for (const auto &[target, expected] : cases)
        EXPECT_EQ(make(R"({"type": "method", "target": )" + std::string(target) + "}", 3, {7, "8"})->target(), expected)
            << target;

    const auto progress = [&](const std::string &more) {
        const std::string ml = json::encode("[" + coins(">=", 0) + "]");
        return make(R"({"type": "method", "target": {"type": "mlProgress", "ml": )" + ml + more + "}}")->target();
    };
    EXPECT_EQ(progress(""), 3);
    // The progress of 3 takes the place of the level: 3 * 0.5 = 1.5, rounded to 2.
    EXPECT_EQ(progress(R"(, "func": "linear/0/0.5")"), 2); // halves to even
    hold("2", 0);
    // A progress of 0 gives a target of 1, not 0.
    EXPECT_EQ(progress(""), 1);
}

TEST_F(MarkupTest, MultipliersBaselinesAndRoundingShapeTheTarget) {
    using enum MarrowenML::Rounding;
    const std::tuple<double, MarrowenML::Rounding, double> cases[] = {
        {2.5, Near, 2}, {3.5, Near, 4}, {-2.5, Near, -2}, {2.5, Floor, 2}, {2.1, Ceil, 3}, {2.5, None, 2.5}};
    for (const auto &[target, rounding, expected] : cases) {
        const auto expression = make(coins(">=", target));
        expression->setRounding(rounding);
        EXPECT_EQ(expression->target(), expected) << target;
    }
    (*me)["marrowen_ml_relative"]->getOrCreate({"trip"})->set("value", 40);
    hold("2", 45);
    const auto expression = make(cell("2", ">=", 5, R"(, "relative": "trip")"));
    // The second call replaces the first multiplier: 5 * 2 = 10, and the baseline of 40 makes it
    // 50. The human figures leave the baseline out, 45 - 40 = 5 of 10, while progressPercent is 45
    // / 50.
    expression->multiplyBy(2);
    expression->multiplyBy(2);
    EXPECT_EQ(expression->target(), 50);
    EXPECT_EQ(expression->progressHuman(), 5);
    EXPECT_EQ(expression->targetHuman(), 10);
    EXPECT_EQ(expression->progressPercentHuman(), 0.5f);
    EXPECT_EQ(expression->progressPercent(), 0.9f);
    hold("2", 60);
    // 60 - 40 = 20 of 10 is 2; the human share may pass 1, and progressPercent stops there.
    EXPECT_EQ(expression->progressPercentHuman(), 2);
    EXPECT_EQ(expression->progressPercent(), 1);
    EXPECT_EQ(make("")->progressPercent(), 1); // nothing is asked for
}

TEST_F(MarkupTest, RowSetsAreCountedAndSummed) {
    const auto games = (*me)["games"];
    for (const auto &[id, level, score] : {std::tuple(1, 3, 100), {2, 3, 250}, {3, 4, 50}}) {
        const auto game = games->getOrCreate({id});
        game->set("level", level);
        game->set("score", score);
    }
    // Two games are at level 3 and one at level 4, with scores of 100, 250 and 50. An unknown test
    // such as "median" gives 0. Several conditions have to hold together, which leaves one game in
    // the last case.
    const std::pair<const char *, double> cases[] = {
        {R"("test": "count")", 3},
        {R"("test": "sum", "column": "score")", 400},
        {R"("test": "max", "column": "score")", 250},
        {R"("test": "distinct", "column": "level")", 2},
        {R"("test": "median", "column": "level")", 0},
        {R"("test": "count", "where": [{"column": "level", "operator": "=", "value": 3}])", 2},
        {R"("test": "count", "where": [{"column": "level", "operator": "=", "value": 3},
                                       {"column": "score", "operator": ">", "value": "200"}])",
         1},
    };
    for (const auto &[test, expected] : cases)
        EXPECT_EQ(make(R"({"type": "rowSet", "rowSet": "games", )" + std::string(test) + "}")->progress(), expected)
            << test;
}

TEST_F(MarkupTest, OtherKindsAnswerForThemselves) {
    TypeSelect::registerTable(std::make_shared<TypeTable>(
        "chance_drop_groups", ValueMap{{"4", ValueMap{{"cost", "[" + coins(">=", 10) + "]"}}},
                                       {"6", ValueMap{{"cost", R"([{"type": "chanceDrop", "group": 6}])"}}}}));
    hold("2", 5);
    struct Case {
        const char *token;
        double progress;
        bool canAfford;
    };
    // The variable 950 is the start for timeUnlock, whose progress is the seconds left: 950 + 100
    // - 1000 = 50. The start of "between" is exclusive, so 1000 doesn't lie between 1000 and 1005.
    // A chanceDrop answers with the cost of its group; group 6 costs itself and has to end with 0
    // instead of an endless recursion.
    const Case cases[] = {
        {R"({"type": "row", "amount": "3"})", 1, true},
        {R"({"type": "time", "operator": ">", "target": 999})", 1, true},
        {R"({"type": "time", "operator": ">", "target": 1000})", 0, false},
        {R"({"type": "time", "operator": "between", "start_time": 995, "end_time": "1005"})", 1, true},
        {R"({"type": "time", "operator": "between", "start_time": 1000, "end_time": 1005})", 0, false},
        {R"({"type": "time", "target": 5})", 0, false},
        {R"({"type": "time", "operator": "=", "target": 1000})", 0, false},
        {R"({"type": "timeUnlock", "time": 100})", 50, false}, // since 950
        {R"({"type": "timeUnlock", "time": 50})", 0, true},
        {R"({"type": "chanceDrop", "group": "4"})", 5, false},
        {R"({"type": "chanceDrop", "group": 5})", 0, false},
        {R"({"type": "chanceDrop", "group": 6})", 0, false}, // costs itself
        {R"({"type": "method", "method": "unknown", "operator": "<", "target": 1})", 0, false},
        {R"({"type": "abstract", "class": "Game"})", 0, false},
        {R"({"type": "cell", "rowSet": "nowhere", "operator": "<", "target": 1})", 0, true},
    };
    for (const Case &expected : cases) {
        const auto expression = make(expected.token, 1, {950});
        EXPECT_EQ(expression->progress(), expected.progress) << expected.token;
        EXPECT_EQ(expression->canAfford(), expected.canAfford) << expected.token;
    }
    EXPECT_FALSE(make(R"({"type": "timeUnlock", "time": 0})")->canAfford());
    // A row without an amount counts as one: 3 + 1.
    EXPECT_EQ(make(R"({"type": "row", "amount": "3"}, {"type": "row"})")->target(), 4);
}

TEST_F(MarkupTest, ClubTokensLookAtTheClub) {
    (*me)["users"]->create({{"alliance", 31}}, {""});
    const auto club = Marrowen::GetAuthority(Marrowen::AuthorityType::Server).get("31", "alliance");
    (*club)["currencies"]->getOrCreate({"2"})->set("amount", 500);
    hold("2", 1);
    // The user's alliance column leads the token to club 31 and its 500, past the 1 that the
    // player holds.
    EXPECT_EQ(make(cell("2", ">=", 100, R"(, "object": "alliance")"))->progress(), 500);
}

TEST_F(MarkupTest, OneOfSeveralAlternativesIsEnough) {
    const auto choice = [&](const std::string &alternatives) {
        return make(R"({"type": "expression", "operator": "or", "ml": [)" + alternatives + "]}");
    };
    hold("1", 5);
    hold("2", 10);
    // Five of the six needed of currency 1 are held, and all ten of currency 2. The second
    // alternative is enough, and it is the one charged; the progress adds up both, 5 + 10.
    const auto price = choice("[" + cell("1", ">=", 6) + "], [" + coins(">=", 10) + "]");
    EXPECT_TRUE(price->canAfford());
    EXPECT_EQ(price->progress(), 15);
    price->charge();
    EXPECT_EQ(held("2"), 0);
    EXPECT_FALSE(price->canAfford());
    // With nothing affordable the charge falls on the first alternative, 5 - 6 = -1. Paying goes
    // to the first as well and brings it back to 5.
    price->charge(); // the first
    EXPECT_EQ(held("1"), -1);
    price->pay();
    EXPECT_EQ(held("1"), 5);
    // Currency 2 is used up by now, so it is the 5 that makes this affordable. Without any
    // alternative, or with another operator than "or", nothing is.
    EXPECT_TRUE(choice("[" + coins(">=", 10) + "], 5")->canAfford());
    EXPECT_FALSE(choice("")->canAfford());
    EXPECT_FALSE(make(R"({"type": "expression", "operator": "and", "ml": [[]]})")->canAfford());
}

TEST_F(MarkupTest, MergingAddsUpAndLeavesItsSourcesAlone) {
    const Value tableCell = json::decode("[" + coins("+=", 5) + "," + cell("7", "+=", 1) + "]");
    const std::string before = json::encode(tableCell);
    const auto reward = MarrowenML::Make(tableCell);
    // The second round would show more than 15 if merging had changed the tokens of reward.
    for (int shown = 0; shown < 2; ++shown) {
        const auto sum = MarrowenML::Make("[]");
        sum->merge(reward);
        sum->merge(make(coins("+=", 10)));
        // Tokens are joined only if their operators agree too: "+=" 5 and 10 become 15, while ">="
        // 10 stays on its own. The whole then asks for 15 + 1 + 10 = 26.
        sum->merge(make(coins(">=", 10)));
        EXPECT_EQ(targets(sum), "15 1 10");
        EXPECT_EQ(MarrowenML::Make(json::encode(sum->asArray()))->target(), 26);
    }
    // Merged with itself, each target doubles once, and the parsed list behind it stays as it was.
    reward->merge(reward);
    EXPECT_EQ(targets(reward), "10 2");
    EXPECT_EQ(json::encode(tableCell), before);

    // A token keeps the multiplier of the expression that it comes from.
    const auto doubled = make(coins("+=", 5));
    doubled->multiplyBy(2);
    const auto sum = MarrowenML::Make("[]");
    sum->merge(doubled);
    sum->multiplyBy(100);
    // 5 * 2 = 10: the factor of 100 doesn't reach a token that came with its own multiplier.
    EXPECT_EQ(sum->target(), 10);

    const auto closed = make(R"({"type": "time"})");
    EXPECT_THROW(closed->asArray(), std::logic_error);
    const auto hats = make(R"({"type": "cell", "rowSet": "hats", "rowKey": "1", "operator": "+=", "target": 1})");
    hats->merge(make(R"({"type": "cell", "rowSet": "hats", "rowKey": "2", "operator": "+=", "target": 1})"));
    EXPECT_EQ(hats->tokens().size(), 2u); // though the player has no row set for them
    EXPECT_THROW(make(R"({"type": "chanceDrop"})")->merge(reward), std::logic_error);
}

TEST_F(MarkupTest, HiddenTokensCanBeShown) {
    const Value list = json::decode("[" + cell("2", "+=", 5, R"(, "display": "0")") + "," + coins("+=", 1) + "]");
    const auto reward = MarrowenML::Make(list);
    // Replaces display where a token has one and adds it nowhere else; the list that the tokens
    // were read from keeps its "0".
    reward->setDisplayFlags(1);
    EXPECT_EQ(reward->asArray()[0]["display"], Value(1));
    EXPECT_FALSE(reward->asArray()[1].map().has("display"));
    EXPECT_EQ(list[0]["display"], Value("0"));
}

TEST_F(MarkupTest, GrantsResolveWhatTheyCover) {
    hold("2", 40);
    const auto price = make(coins(">=", 100));
    // 40 held and 60 granted reach the 100, while 59 leave one short.
    EXPECT_TRUE(price->wouldBeResolvedBy(make(coins("+=", 60))));
    EXPECT_FALSE(price->wouldBeResolvedBy(make(coins("+=", 59))));
    EXPECT_TRUE(price->wouldBeResolvedBy(make(cell("7", "+=", 1)))); // can't tell
}

TEST_F(MarkupTest, ReportsAreHeldBackWhileValuesChangeQuickly) {
    const auto expression = make(coins(">=", 10));
    std::vector<double> seen;
    expression->onProgress.listen(nobody, [&](const MarrowenML::ML &ml) { seen.push_back(ml->progress()); });
    // The first change is reported at once and opens a pause of two seconds. The values 2 and 3
    // fall into it, at 0.3 and 0.6 seconds, and just the last is reported when it ends: 0.9 + 1.2
    // = 2.1 seconds after the start.
    expression->activateEvents(2);
    expression->activateEvents(0); // too late
    for (const double amount : {1, 2, 3}) {
        hold("2", amount);
        play(0.3);
    }
    EXPECT_EQ(seen, std::vector<double>{1});
    play(1.2);
    EXPECT_EQ(seen, (std::vector<double>{1, 3}));
    play(2.1);
    hold("2", 4); // listening again
    EXPECT_EQ(seen, (std::vector<double>{1, 3, 4}));
    // This falls into the next pause, and dispose() drops the waiting report. Activating again
    // afterwards doesn't bring the events back.
    hold("2", 5);
    expression->dispose();
    play(10);
    hold("2", 6);
    expression->activateEvents(0);
    hold("2", 7);
    EXPECT_EQ(seen.size(), 3u);
}

TEST_F(MarkupTest, WatchedTokensReportWhateverChangesThem) {
    (*me)["games"]->getOrCreate({1});
    // Counts the reports during change. The listener refers to the local count, so the expression
    // is disposed of before the function returns.
    const auto reports = [&](const std::string &token, const std::function<void()> &change) {
        const auto expression = make(token);
        int count = 0;
        expression->onProgress.listen(nobody, [&](const MarrowenML::ML &) { ++count; });
        expression->activateEvents(0);
        change();
        expression->dispose();
        return count;
    };
    const auto relative = [&] { (*me)["marrowen_ml_relative"]->getOrCreate({"trip"})->set("value", 1); };
    const auto lost = [&] { (*me)["games"]->remove((*me)["games"]->first()); };
    EXPECT_EQ(reports(cell("2", ">=", 5, R"(, "relative": "trip")"), relative), 1);
    EXPECT_EQ(reports(R"({"type": "rowSet", "rowSet": "games", "test": "count"})", lost), 1);
    const char *later = R"({"type": "time", "operator": ">", "target": 1010})";
    // After 10.9 seconds the clock, in whole seconds, shows 1010, which isn't later than 1010;
    // after 11.1 it shows 1011.
    EXPECT_EQ(reports(later, [&] { play(10.9); }), 0);
    ServerTime::set(1000);
    EXPECT_EQ(reports(later, [&] { play(11.1); }), 1);
    ServerTime::set(1000);
    const char *between = R"({"type": "time", "operator": "between", "start_time": 1002, "end_time": 1005})";
    // One report for the beginning of the span and one for its end.
    EXPECT_EQ(reports(between, [&] { play(5.1); }), 2);
    ServerTime::set(1000);
    // Set back after five seconds, the clock reaches 1011 only 16 seconds after the start instead
    // of 11; the last step goes just past that.
    const auto putBack = [&] {
        play(5);
        ServerTime::set(1000);
        play(12);
    };
    EXPECT_EQ(reports(later, putBack), 2) << "too early, and then at its moment";

    // The watched row is removed and made anew, so the token has to find the new row by its key
    // and not cling to the old one.
    const auto replaced = [&] {
        (*me)["currencies"]->remove(row("2"));
        hold("7", 1);
        hold("2", 1); // in a new row
        hold("2", 2);
    };
    EXPECT_EQ(reports(coins(">=", 5), replaced), 3);
}

TEST_F(MarkupTest, TargetsThatFollowAnotherExpressionTellOfTheirChange) {
    const std::string ml = json::encode("[" + coins(">=", 0) + "]");
    const auto expression = make(R"({"type": "method", "target": {"type": "mlProgress", "ml": )" + ml + "}}");
    int changes = 0;
    expression->onTargetChanged = [&] { ++changes; };
    hold("2", 4);
    EXPECT_EQ(changes, 0); // nobody has asked for the target yet
    // Asking for the target starts the watch on the inner expression, and dispose() ends it.
    EXPECT_EQ(expression->target(), 4);
    hold("2", 5);
    EXPECT_EQ(changes, 1);
    expression->dispose();
    hold("2", 6);
    EXPECT_EQ(changes, 1);
}

TEST_F(MarkupTest, AListOfTokensMayBeMissingAndKeepsItsLevel) {
    const TypeRow mission(Name("missions"), {{"requires", ""}});
    EXPECT_TRUE(MarrowenML::Make(mission.getJsonList("requires"))->canAfford());
    // Given as a ValueList, the tokens keep their level, unlike the parsed Value further up, for
    // which 7 had no effect.
    EXPECT_EQ(MarrowenML::Make(ValueList(), 7)->funcLevel(), 7);
}

TEST_F(MarkupTest, WhatUnlocksAtTheEndOfTimeStaysLocked) {
    // The number is the largest that 64 bits with a sign can hold. Adding it to the start of 5000
    // would overflow, and a sum wrapped to below zero would lie in the past and unlock at once.
    EXPECT_FALSE(make(R"({"type": "timeUnlock", "time": 9223372036854775807})", 1, {5000})->canAfford());
}
