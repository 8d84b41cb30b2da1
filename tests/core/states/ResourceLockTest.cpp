/*
 * Hands out a limited number of keys by priority. obtainImmediate() answers at once, with a key or
 * with nothing, and may take a key from another holder. obtain() queues a callback that is served
 * when a key comes free.
 */
#include "core/states/ResourceLock.h"

#include <gtest/gtest.h>

using engine::nobody;

TEST(ResourceLockTest, TheMoreImportantTakeKeysAway) {
    const auto lock = std::make_shared<ResourceLock>(2);
    const auto first = lock->obtainImmediate(5);
    const auto second = lock->obtainImmediate(5);
    int taken = 0;
    first->onInvalidated.listen(nobody, [&] { ++taken; });
    EXPECT_FALSE(lock->obtainImmediate(4));
    // Both keys are out at priority 5. A request at 4 gets nothing, but an equal 5 takes the key
    // that was given first.
    const auto third = lock->obtainImmediate(5);
    EXPECT_EQ(taken, 1);
    EXPECT_FALSE(lock->acceptsKey(first));
    EXPECT_TRUE(lock->acceptsKey(second) && lock->acceptsKey(third));
    // Giving back a key that was already taken away must not free anybody else's.
    first->release();
    EXPECT_TRUE(lock->acceptsKey(second) && lock->acceptsKey(third));
}

TEST(ResourceLockTest, TheOthersWaitForTheirTurn) {
    const auto lock = std::make_shared<ResourceLock>(1);
    const auto holder = lock->obtainImmediate(9);
    std::string served;
    const auto wait = [&](char name, float priority) {
        return lock->obtain(
            nobody,
            [&served, name](const ResourceLock::KeyRef &key) {
                served += name;
                key->release(); // the next one's turn comes within this call
            },
            priority);
    };
    wait('a', 1);
    wait('b', 2);
    wait('c', 2);
    lock->stopWaiting(wait('d', 3));
    EXPECT_EQ(served, "");
    holder->release();
    // d has given up, b and c share priority 2 and keep their order, and a comes last.
    EXPECT_EQ(served, "bca");
    // The lock is free, so the callback runs within the call and there is no wait left to return.
    EXPECT_FALSE(wait('e', 0));
    EXPECT_EQ(served, "bcae");
}
