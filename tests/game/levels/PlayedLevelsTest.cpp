#include "tests/support/StagedGameTest.h"

namespace {

// The parameter is a shipped level.
class PlayedLevelsTest : public StagedGameTest, public testing::WithParamInterface<int> {};

// By taps on the real table, so every card that is to be played must be in reach. What follows a game has its own
// tests.
TEST_P(PlayedLevelsTest, ComesToItsEnd) {
    constexpr std::array screens{"1920x1080", "1024x768", "2400x1080 --notch 130 130 60", "2560x1440"};
    const std::string level = std::to_string(GetParam());
    perform("options --level " + level + " --seed " + level + " --size " + screens[std::size_t(GetParam() % 4)]);
    perform("play 1000");
    if (!game()->isDecided())
        perform("tap sharedDeckArea/buttonLeave; tap buttonGiveUp");
    EXPECT_TRUE(stage.driver().stepUntil([] { return game()->isDecided(); }, 5));
}

INSTANTIATE_TEST_SUITE_P(Shipped, PlayedLevelsTest, testing::Range(1, 61));

} // namespace
