/*
 * Checks a timer of one second through a text to which each tick adds "t" and the completion "!",
 * and a runner for routines that have no owner.
 */
#include "core/time/TickingTimer.h"
#include "core/time/WaitRunner.h"
#include "engine/object/Routine.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class TickingTimerTest : public EngineTest {
protected:
    // With 0 repeats the timer goes on without end.
    std::shared_ptr<TickingTimer> make(int repeats) {
        return TickingTimer::Make(
            nobody, 1, [this] { heard += "t"; }, repeats, [this] { heard += "!"; });
    }

    std::string heard;
};

TEST_F(TickingTimerTest, TicksSoOftenAndCompletes) {
    make(3); // nobody needs to keep it
    play(0.9);
    EXPECT_EQ(heard, "");
    play(10);
    EXPECT_EQ(heard, "ttt!");
}

TEST_F(TickingTimerTest, APauseSkipsTicks) {
    const auto timer = make(2);
    play(1.5);
    // Ticks that fall into the pause are lost, not made up for: in the second after unpause() just
    // one comes.
    timer->pause();
    play(2);
    timer->unpause();
    EXPECT_EQ(heard, "t");
    play(1);
    EXPECT_EQ(heard, "tt!");
}

TEST_F(TickingTimerTest, DisposingEndsItButForItsLastWord) {
    const auto endless = make(0);
    play(2.5);
    endless->dispose();
    endless->unpause();
    play(3);
    EXPECT_EQ(heard, "tt");

    heard.clear();
    std::shared_ptr<TickingTimer> last;
    // The tick that disposes of the timer is also its last, so the completion still comes; the
    // endless timer above ended without one.
    last = TickingTimer::Make(
        nobody, 1, [&] { last->dispose(); }, 1, [&] { heard += "!"; });
    play(2);
    EXPECT_EQ(heard, "!");
}

TEST_F(TickingTimerTest, EndsWithItsOwnerAndSurvivesAFailingTick) {
    auto owner = std::make_shared<int>();
    int ticks = 0;
    TickingTimer::Make(owner, 1, [&] {
        // The failure of one tick doesn't stop the next; the timer ends once its owner is freed.
        ++ticks;
        throw std::runtime_error("no label");
    });
    play(2.5);
    EXPECT_EQ(ticks, 2);
    owner.reset();
    play(3);
    EXPECT_EQ(ticks, 2);
}

TEST_F(TickingTimerTest, ARoutineWithoutAnOwnerEndsWithTheScene) {
    // The text is a parameter and not a capture, because a coroutine doesn't keep the captures of
    // its lambda alive.
    const auto tick = [](std::string &heard) -> Routine {
        for (;;) {
            co_await seconds(1);
            heard += "t";
        }
    };
    WaitRunner::Make()->run(tick(heard));
    EXPECT_EQ(WaitRunner::Make(), WaitRunner::Make());
    play(2.5);
    EXPECT_EQ(heard, "tt");
    Scene::clear();
    play(2);
    EXPECT_EQ(heard, "tt");
    EXPECT_TRUE(WaitRunner::Make()) << "the next scene has one again";
}
