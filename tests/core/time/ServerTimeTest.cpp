/*
 * Checks that server time and local time, once set, run on with the test's clock, which is stepped
 * by hand.
 */
#include "core/time/ServerTime.h"
#include "core/time/LocalTime.h"
#include "tests/support/EngineTest.h"

using namespace engine;

TEST_F(EngineTest, TheServersClockRunsBetweenItsAnswers) {
    EXPECT_EQ(ServerTime::Now(), int(clock.utc()));
    ServerTime::set(1'700'000'000);
    EXPECT_EQ(ServerTime::get(), 1'700'000'000);
    clock.step(2.5);
    EXPECT_EQ(ServerTime::Now(), 1'700'000'002);
    EXPECT_EQ(ServerTime::NowAccurate(), 1'700'000'002.5);
    // Exactly midnight: the day that begins has all its 86,400 seconds left, not 0.
    ServerTime::set(86'400 * 3);
    EXPECT_EQ(ServerTime::getDay(), 3);
    EXPECT_EQ(ServerTime::TimeToEndOfDay(), 86'400);
    clock.step(1);
    EXPECT_EQ(ServerTime::TimeToEndOfDay(), 86'399);
}

TEST_F(EngineTest, TheLocalClockIgnoresTheDevicesClock) {
    LocalTime::set(1'000);
    // Moves the device's time of day; LocalTime has to count just the ten seconds stepped.
    clock.setUtc(5);
    clock.step(10);
    EXPECT_EQ(LocalTime::Now(), 1'010);
}
