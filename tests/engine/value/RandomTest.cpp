#include "engine/value/Random.h"

using engine::Random;

TEST(Random, drawsWithinItsBoundsAndRepeatsWithItsSeed) {
    Random random(5);
    std::map<std::int64_t, int> drawn;
    for (int i = 0; i < 3000; ++i) {
        ++drawn[random.whole(-1, 2)];
        const double decimal = random.decimal(2, 3);
        EXPECT_TRUE(decimal >= 2 && decimal <= 3);
    }
    EXPECT_EQ(drawn.size(), 3u);
    EXPECT_GT(drawn[1], 800);
    EXPECT_EQ(random.whole(4, 4), 4);
    EXPECT_EQ(random.whole(4, 1), 4);
    random.whole(std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max());

    std::vector<int> first{1, 2, 3, 4, 5, 6, 7, 8};
    std::vector<int> second = first;
    Random::global() = Random(9);
    Random::global().shuffle(first);
    Random(9).shuffle(second);
    EXPECT_EQ(first, second);
    EXPECT_NE(first, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8}));
    std::sort(first.begin(), first.end());
    EXPECT_EQ(first, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8}));
}
