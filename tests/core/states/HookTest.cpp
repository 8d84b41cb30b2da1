/*
 * Runs callbacks in turn and writes each as a letter into calls, so that one string shows who was
 * called and in which order. A callback gets the run and must resume it before the next one is
 * called; one that doesn't leaves the run waiting for hook.resume() or hook.halt(). A plus marks a
 * finished run, a minus a halted one.
 */
#include "core/states/Hook.h"

#include <gtest/gtest.h>

using engine::nobody;

class HookTest : public testing::Test {
protected:
    Hook::Callback note(char name, bool resumes = true) {
        return [=, this](const Hook::Ref &run) {
            calls += name;
            if (resumes)
                run->resume();
        };
    }
    void run() {
        hook.run([this] { calls += '+'; }, [this] { calls += '-'; });
    }
    std::string take() { return std::exchange(calls, {}); }

    std::string calls;
    Hook hook;
};

TEST_F(HookTest, CallsOneAfterTheOtherByPriority) {
    run();
    EXPECT_EQ(take(), "+");
    // Added first but with the lowest priority, c comes after a and b, which share the default
    // priority and keep their order.
    hook.add(nobody, note('c', false), -1);
    const auto a = hook.add(nobody, note('a'));
    hook.add(nobody, note('b'));
    hook.add(std::shared_ptr<int>(std::make_shared<int>()), note('x', false), 5); // its owner has gone
    run();
    EXPECT_EQ(take(), "abc");
    hook.remove(a);
    hook.add(nobody, note('d'), -2); // for later runs
    hook.resume();
    EXPECT_EQ(take(), "+");
    run();
    EXPECT_EQ(take(), "bc");
    hook.halt();
    EXPECT_EQ(take(), "-");
    run();
    run(); // the run before is given up
    hook.resume();
    // The first run stops at c, the second starts over and stops there too, and the one resume
    // carries only the second on to d and its end.
    EXPECT_EQ(take(), "bcbcd+");
}

TEST_F(HookTest, ARunEndsWithItsHook) {
    Hook::Ref waiting;
    {
        Hook passing;
        // Keeps the run beyond the life of its hook. Resuming it afterwards must reach neither the
        // next callback nor the end.
        passing.add(nobody, [&](const Hook::Ref &run) { waiting = run; });
        passing.add(nobody, note('a'));
        passing.run([this](bool) { calls += '+'; });
    }
    waiting->resume();
    EXPECT_EQ(take(), "");
}
