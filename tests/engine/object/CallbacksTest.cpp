/*
 * Checks once, afterAll and inTurn, which wrap callbacks, by letting each callback append its
 * letter to a string.
 */
#include "engine/object/Callbacks.h"

#include "tests/support/EngineTest.h"

using namespace engine;

class CallbacksTest : public EngineTest {
protected:
    std::function<void()> write(char letter) {
        return [this, letter] { order += letter; };
    }

    std::string order;
};

TEST_F(CallbacksTest, AReleaseWorksOnce) {
    const auto early = once(write('a'), 1), never = once(write('b'), 1), byHand = once(write('c'));
    early();
    early();
    EXPECT_EQ(order, "a");
    // After its second is up b has run by itself, so the call below adds nothing.
    play(1.1);
    never();
    EXPECT_EQ(order, "ab");
    byHand();
    EXPECT_EQ(order, "abc");
}

TEST_F(CallbacksTest, TheLastBranchGoesOn) {
    const auto branch = afterAll(3, write('a'));
    branch();
    branch();
    EXPECT_EQ(order, "");
    branch();
    branch();
    EXPECT_EQ(order, "a");
    // With no branch to wait for, the callback runs at once.
    afterAll(0, write('b'));
    EXPECT_EQ(order, "ab");
}

TEST_F(CallbacksTest, TheSecondRunsWhateverTheFirstDoes) {
    inTurn(write('a'), write('b'))();
    inTurn([] { throw std::runtime_error("broken"); }, write('c'))();
    // An empty first is skipped without a complaint.
    inTurn(nullptr, write('d'))();
    EXPECT_EQ(order, "abcd");
    EXPECT_EQ(complaints.size(), 1u);
}
