// What can be told without ears of the sounds as the game has them: packed, and unpacked again.
#include "engine/audio/AudioClip.h"
#include "engine/object/Resources.h"
#include "tests/support/EngineTest.h"
#include "tools/sounds/Recipe.h"

#include <filesystem>

using namespace engine;
using namespace sounds;

namespace {

// Counts samples of both channels, so steps of whole seconds stay on the left one.
constexpr std::size_t second = rate * 2;

Track unpack(const std::string &path) {
    SoundFile file(Resources::load<AudioClip>(path)->origin());
    // Asks for a second more than the stated length, so the file's end decides where the track
    // stops, not a rounded number.
    const std::vector<short> samples = file.read(std::size_t(file.length() * rate) + rate);
    file.rewind(); // as for a repeat
    const std::vector<short> again = file.read(rate);
    // An empty second reading would compare as equal, hence the check before it.
    EXPECT_TRUE(!again.empty() && std::equal(again.begin(), again.end(), samples.begin())) << path;
    Track track(samples.begin(), samples.end());
    for (float &sample : track)
        sample /= 32768;
    return track;
}

// How far a sample lies off the line through its neighbours, round the ends. A click is a large one.
float kinkAt(const Track &track, std::size_t index) {
    // The remainder joins end and beginning, as a repeat does.
    const auto at = [&](std::size_t place) { return track[place % track.size()]; };
    // Neighbours are two places away because the channels alternate. Adding size - 2 steps back
    // without going below zero, which an unsigned index can't. 0.1, 0.5, 0.1 gives 0.4; a straight
    // slope gives 0.
    return std::abs(at(index) - (at(index + track.size() - 2) + at(index + 2)) / 2);
}

using ShippedSoundsTest = EngineTest;
class ShippedMusicTest : public EngineTest, public testing::WithParamInterface<std::string> {};

} // namespace

TEST_F(ShippedSoundsTest, EffectsAreEvenlyLoudAndNeitherClipNorClick) {
    const std::vector<std::string> paths = Resources::paths(ClassInfo::of<AudioClip>());
    // Without any paths the loop would pass having checked nothing.
    ASSERT_FALSE(paths.empty());
    for (const std::string &path : paths) {
        if (path.starts_with("music/"))
            continue;
        const Track track = unpack(path);
        const float level = loudestMoment(track) - effectLoudness;
        EXPECT_GT(level, lowestLevel - 0.5f) << path;
        EXPECT_LT(level, highestLevel + 0.5f) << path;
        EXPECT_LT(peakOf(track), 0.95f) << path;
        // A sound that stops far from zero ends with a click.
        EXPECT_LT(std::abs(track.back()), 0.003f) << path;
    }
}

TEST_P(ShippedMusicTest, IsLongSmallEvenAndRepeatsWithoutASeam) {
    const Track track = unpack(GetParam());
    const std::size_t seconds = track.size() / second;
    EXPECT_GE(seconds, 60u);
    // Bytes per second of music: a piece of 60 s must stay below 720,000.
    EXPECT_LT(std::filesystem::file_size(Resources::load<AudioClip>(GetParam())->origin().path) / seconds, 12'000u);
    EXPECT_LT(peakOf(track), 0.5f); // leaves room for the effects
    EXPECT_NEAR(overallLoudness(track), musicLoudness, 0.5);

    // Only whole stretches of five seconds are measured. Of 62 s the last two are left out, and
    // the iterator never passes the end.
    for (auto from = track.begin(); track.end() - from >= long(5 * second); from += 5 * second)
        EXPECT_NEAR(overallLoudness(Track(from, from + 5 * second)), musicLoudness, 4.5)
            << "at " << (from - track.begin()) / long(second) << " s";

    // The last and the first frame, both channels each: the places where the repeat joins.
    for (const std::size_t index : {track.size() - 2, track.size() - 1, std::size_t(0), std::size_t(1)})
        EXPECT_LT(kinkAt(track, index), 0.006f);
    EXPECT_GT(peakOf(Track(track.end() - second / 20, track.end())), 0.005f) << "a gap before it begins again";
}
// The effects test skips all paths under music/, so a new piece is checked only once it is listed
// here.
INSTANTIATE_TEST_SUITE_P(Each, ShippedMusicTest, testing::Values("music/lobby", "music/table", "music/stampede"));
