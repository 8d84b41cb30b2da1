/*
 * Runs requirement lists that user 5 can't meet through ResolveML and records which callback
 * fires. The fixture makes that user the current one and loads the currency types, price() builds
 * one requirement as JSON, and resolve() turns the callbacks into a string of signs. The test
 * expects a single minus for each list, so a second failure call shows up as well as a missing
 * one.
 */
#include "data/markup/ResolveML.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/services/UsageAnalytics.h"
#include "tests/data/DataTest.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

class ResolveMLTest : public DataTest {
protected:
    ResolveMLTest() {
        Game::setMe(MarrowenAuthorityServer::Singleton().get<User>("5"));
        apply(R"({"ins": [{"0": "TypeSet", "table": "currencies", "data": {
            "1": {"name": "gold"}, "2": {"name": "coins"}, "7": {"top_up_cost": "[]"}, "8": {"top_up_cost":
                [{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount", "operator": ">=",
                  "target": {"type": "func", "func": "linear/0/10"}}]}}}]})");
    }

    static std::string price(std::string_view currency, std::string_view rowSet = "currencies") {
        return R"({"type": "cell", "column": "amount", "operator": ">=", "target": "100", "rowSet": ")" +
               std::string(rowSet) + R"(", "rowKey": ")" + std::string(currency) + "\"}";
    }
    // "+" for each success, "-" for each failure.
    static std::string resolve(const std::string &tokens) {
        // The callbacks write to this local by reference, so they have to run before the return;
        // closing the modals answers what is still open.
        std::string calls;
        ResolveML(
            MarrowenML::Make(tokens), [&] { calls += '+'; }, [&] { calls += '-'; });
        MonoModal::CloseAll(); // a question counts as answered with no
        return calls;
    }
};

TEST_F(ResolveMLTest, FailsOnceWhereNothingHelps) {
    const std::string prices[] = {"[" + price("2") + "]",
                                  "[" + price("1") + "]",
                                  "[" + price("7") + "]",
                                  "[" + price("8") + "," + price("8") + "]",
                                  "[" + price("2") + "," + price("1") + "]",
                                  "[" + price("1", "missions") + "]",
                                  "0"};
    for (const std::string &tokens : prices)
        EXPECT_EQ(resolve(tokens), "-") << tokens;
    EXPECT_EQ(Service<UsageAnalytics>::get().events.size(), 2u); // for coins and gold alone a shop opens
    // The list "0" failed above, so this takes the failure path with no callback to call, and must
    // not crash.
    ResolveML(MarrowenML::Make("0"), nullptr, nullptr);
}
