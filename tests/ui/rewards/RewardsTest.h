#pragma once

#include "data/markup/MarrowenMLNode.h"
#include "engine/text/Text.h"
#include "tests/ui/binding/BindingTest.h"

// A player with 40 coins, tables of things to win, and short ways to write amounts of them.
class RewardsTest : public BindingTest {
protected:
    RewardsTest() {
        apply(R"({"ins": [{"0": "ObjDef", "object": "user", "rowSets": {"users": [], "currencies": ["type"],
            "power_ups": ["type"], "collection_pieces": ["type"], "club_collection_items": ["type"]}}]})");
        Game::setMe(user("8"));
        coins = user("8")->getRowSet("currencies")->create({{"type", 2}, {"amount", 40}}, {2});
        std::string rows;
        for (int id = 1; id <= 14; ++id)
            rows += (id > 1 ? ", \"" : "{\"") + std::to_string(id) + R"(": {"id": )" + std::to_string(id) +
                    R"(, "name": "Coin", "sprite": "icons/coin", "description": "Round."})";
        table("currencies", rows + "}");
        table("power_ups", R"({"1": {"id": 1, "name": "Wild", "sprite": "icons/star"}})");
    }

    // A token's text; `more` are further entries, each after a comma.
    static std::string token(const std::string &key, double amount, const std::string &more = "",
                             const std::string &rowSet = "currencies") {
        return R"({"type": "cell", "column": "amount", "operator": ">=", "rowSet": ")" + rowSet + R"(", "rowKey": ")" +
               key + R"(", "target": )" + std::to_string(amount) + more + "}";
    }
    static MarrowenML::Node ml(const std::string &tokens) { return MarrowenML::Make("[" + tokens + "]"); }
    // 1 of the first currency, 2 of the second, and so on.
    static MarrowenML::Node kinds(int count) {
        std::string tokens;
        for (int id = 1; id <= count; ++id)
            tokens += (id > 1 ? "," : "") + token(std::to_string(id), id);
        return ml(tokens);
    }

    // All texts that are shown at and below the object, between blanks.
    static std::string words(const engine::Ref<engine::SceneObject> &object) {
        std::string all;
        for (const auto &text : object->componentsBelow<engine::Text>())
            all += (all.empty() ? "" : " ") + text->inWords();
        return all;
    }
    std::function<void()> counting() {
        return [this] { ++calls; };
    }

    int calls = 0;
};
