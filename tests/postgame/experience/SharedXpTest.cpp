/*
 * Lets an icon fly between two places and counts its callbacks, for each way its arrival can end
 * and for a flight that replaces another. Both tests first put a move time of half a second into
 * the animations table, then step the game by hand, so that each check falls on a known side of
 * the arrival.
 */
#include "postgame/experience/SharedXp.h"

#include "data/tables/TypeSelect.h"
#include "engine/value/Json.h"
#include "tests/support/GameTest.h"

using namespace engine;

namespace {

class SharedXpTest : public GameTest {};

TEST_F(SharedXpTest, CallsBackOnceAsItsArrivalAsks) {
    enter();
    TypeSelect::append("animations", json::decode(R"({"1": {"name": "xp_move_time", "length": 0.5}})").map());
    using enum PostXPAnimation;
    struct Case {
        PostXPAnimation post;
        int callsOnArrival, callsInTheEnd;
    };
    for (const Case &each : {Case{Destroy, 1, 1}, Case{Animate, 0, 1}, Case{AnimateRemain, 0, 1}, Case{Remain, 0, 0}}) {
        SCOPED_TRACE(int(each.post));
        int calls = 0;
        const auto icon = SharedXp::Make(
            {100, 100, 0}, glm::vec3(700, 400, 0), true, 0.2f, [&] { ++calls; }, each.post, CanvasManager::Layer::UI,
            60);
        // A delay of 0.2 and a flight of 0.5 seconds end at 0.7: nothing may be called at 0.6, and
        // at 0.9 the icon has arrived.
        player.step(0.6);
        EXPECT_EQ(calls, 0);
        player.step(0.3);
        EXPECT_EQ(calls, each.callsOnArrival);
        player.step(2);
        EXPECT_EQ(calls, each.callsInTheEnd);
        ASSERT_EQ(bool(icon), each.post != Destroy);
        if (icon) {
            EXPECT_NEAR(icon->object().transform().worldPosition().x, 700, 0.5);
        }
    }
}

TEST_F(SharedXpTest, ASecondFlightReplacesTheFirstAndEndsUpright) {
    enter();
    TypeSelect::append("animations", json::decode(R"({"1": {"name": "xp_move_time", "length": 0.5}})").map());
    int first = 0, second = 0;
    const auto icon = SharedXp::Make(
        {100, 100, 0}, glm::vec3(700, 400, 0), true, 0, [&] { ++first; }, PostXPAnimation::Destroy,
        CanvasManager::Layer::UI, 60);
    // The first flight is still in the air here, so its callback must be dropped, not called
    // early.
    player.step(0.2);
    icon->setMoveAnimation(
        {300, 300, 0}, glm::vec3(50, 900, 0), 0, PostXPAnimation::AnimateRemain, [&] { ++second; }, nullptr, 40);
    player.step(2);
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    const Transform &place = icon->object().transform();
    EXPECT_NEAR(place.worldPosition().y, 900, 0.5);
    EXPECT_NEAR(place.rect().width, 40, 0.5);
    // Brings the angle to the nearest full turn: 359.8 counts as -0.2, which is upright too.
    EXPECT_NEAR(std::remainder(place.angle(), 360), 0, 0.5);
}

} // namespace
