/*
 * Carries a value from a test to the screen and back: bind() puts up an object below a dispatcher,
 * give() sends a value through that dispatcher, and shown() reads the text that came out. bind()
 * must come first, as it sets the dispatcher and the object that the other two use.
 */
#pragma once

#include "engine/text/Text.h"
#include "tests/support/ServerTest.h"
#include "ui/binding/TieInDispatcher.h"

// A signed-in player with coins, a few game tables, and screens of one bound object.
class BindingTest : public ServerTest {
protected:
    BindingTest() {
        table("currencies", R"({"2": {"id": 2, "name": "Coin", "rarity": "2-4"}})");
        table("rarities", R"({"1": {"id": 1}, "2": {"id": 2}, "3": {"id": 3}})");
        table("prizes", R"({"1": {"id": 1, "name": "Hat", "rarity": "*", "display_content": {"k": "X"}}})");
        coins = user("7")->getRowSet("currencies")->create({{"type", 2}, {"amount", 40}}, {2});
    }

    // The rows are a JSON object keyed by id and are pasted in unquoted, so they must be valid
    // JSON themselves.
    static void table(const std::string &name, const std::string &rows) {
        apply(R"({"ins": [{"0": "TypeSet", "table": ")" + name + R"(", "data": )" + rows + "}]}");
    }

    // The object "v" with these components, below a dispatcher.
    engine::Ref<engine::SceneObject> bind(const std::string &components) {
        const auto root =
            build(R"(<object name="root"><TieInDispatcher/><object name="v">)" + components + "</object></object>");
        dispatcher = root->component<TieInDispatcher>();
        // A further bind() replaces both members, so later values go to the newest object only.
        return bound = root->child("v");
    }
    template <class T> void give(T value) {
        TieInDataSource source;
        // The key equals the object's name, which is where a receiver without steps looks for its
        // value.
        source.set("v", std::move(value));
        dispatcher->dispatch(source);
    }
    std::string shown() const { return bound->component<engine::Text>()->inWords(); }

    std::shared_ptr<MarrowenRow> coins;
    engine::Ref<TieInDispatcher> dispatcher;
    engine::Ref<engine::SceneObject> bound;
};
