/*
 * Checks the data of the levels that the game server hands out, without playing them. A helper
 * reads the `levels` table from the resource folder and decodes the `layout` of each row, and the
 * tests walk through its rounds and cards. One test works out the cards of each stack again from
 * the stack's record, the other holds the corners of each card against the bounds of the field.
 */
#include "contract/CardOutline.h"
#include "engine/value/Json.h"
#include "gameserver/rules/Tables.h"
#include "tests/support/EngineTest.h"

#include <map>

using namespace engine;

namespace {

// Calls `check` with the layout of every level that the game server hands out.
void forEachLayout(const std::function<void(const Value &layout)> &check) {
    const gameserver::Tables tables(Folder(Folder::resources().path("gameserver")), "");
    // With an empty table both tests would pass without having checked a single level.
    ASSERT_FALSE(tables.rows("levels").empty());
    for (const auto [id, level] : tables.rows("levels")) {
        SCOPED_TRACE("level " + std::string(id));
        check(json::decode(level["layout"].text()));
    }
}

glm::vec2 pair(const Value &record, const char *x, const char *y) {
    return {record[x].number(), record[y].number()};
}

// The cards are those of one stack, top card first.
void expectLaidOutBy(const Value &stack, const std::vector<Value> &cards) {
    SCOPED_TRACE("stack " + std::to_string(stack["id"].integer()));
    const Value &top = cards.front();
    const auto turn = stack["rotOffset"].integer() + stack["rotAcceleration"].integer();
    for (int i = 0; i < int(cards.size()); ++i) {
        const Value &card = cards[std::size_t(i)];
        // Card i lies i offsets and i(i+1)/2 accelerations away from the top card: offset 10 with
        // acceleration 2 puts the cards at 0, 12 and 26.
        EXPECT_EQ(pair(card, "x", "y"), pair(top, "x", "y") + pair(stack, "offsetX", "offsetY") * float(i) +
                                            pair(stack, "accelerationX", "accelerationY") * float(i * (i + 1) / 2));
        // `%` keeps the sign of its left side, so 360 is added and the rest taken again: a top
        // card at 10 with a turn of -20 gives 10, 350, 330.
        EXPECT_EQ(card["rot"].integer(), ((top["rot"].integer() + turn * i) % 360 + 360) % 360);
    }
}

using ShippedLevels = EngineTest;

TEST_F(ShippedLevels, AreWrittenAsTheEditorWritesThem) {
    forEachLayout([](const Value &layout) {
        std::map<std::int64_t, Value> unusedRecords;
        for (const Value &stack : layout["stacks"].list())
            EXPECT_TRUE(unusedRecords.emplace(stack["id"].integer(), stack).second);

        for (const Value &round : layout["rounds"].list()) {
            std::map<std::int64_t, std::vector<Value>> stacks;
            std::vector<std::int64_t> order;
            for (const Value &card : round.list()) {
                stacks[card["stack"].integer()].push_back(card);
                order.push_back(card["z"].integer());
            }
            // Falling `z` also means that the first card of each vector in `stacks` is the top
            // one, which `expectLaidOutBy` relies on. Equal values pass.
            EXPECT_TRUE(std::ranges::is_sorted(order, std::greater()));
            for (const auto &[id, cards] : stacks) {
                const auto record = unusedRecords.extract(id);
                ASSERT_TRUE(record) << "stack " << id << " has no record, or stands in two rounds";
                expectLaidOutBy(record.mapped(), cards);
            }
        }
    });
}

TEST_F(ShippedLevels, KeepEveryCornerInsideTheField) {
    forEachLayout([](const Value &layout) {
        for (const Value &round : layout["rounds"].list())
            for (const Value &card : round.list()) {
                const CardOutline outline(card);
                for (const glm::vec2 corner : outline.corners()) {
                    // Coordinates count from the middle, so a corner may stand up to 1280 to
                    // either side and 480 above or below.
                    EXPECT_LE(std::abs(corner.x), 1280);
                    EXPECT_LE(std::abs(corner.y), 480);
                }
            }
    });
}

} // namespace
