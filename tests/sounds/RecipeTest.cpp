/*
 * Turns small written recipes into sound and checks the result by calculation. Scores are played
 * and the strongest note of each second is compared with the expected one, the loudness
 * measurement is held against a tone of known level, and faulty recipes must throw an error that
 * names the line. Tracks are interleaved stereo, so a frame takes two places and a second takes
 * rate * 2.
 */
#include "tools/sounds/Recipe.h"

#include "tools/sounds/Harmony.h"

#include <complex>
#include <gtest/gtest.h>
#include <sstream>

using namespace sounds;

namespace {

Track play(const std::string &recipe) {
    std::istringstream lines(recipe);
    // The name given here is what error messages put before the line number, as in "recipe:2:".
    return playRecipe(lines, "recipe");
}

// The note that is strongest in the second half of that second.
int noteAt(const Track &track, std::size_t second) {
    // The map sorts by strength, so its last entry is the strongest note.
    std::map<double, int> notes; // by strength
    for (int note = 36; note < 96; ++note) {
        const double step = fullTurn * frequencyOf(note) / rate;
        std::complex<double> sum;
        // Turns a pointer at the note's speed and adds up the left channel along it: a matching
        // pitch piles up, others cancel out. Skipping the first half avoids the attack and the
        // sound of the note before; every second frame is enough.
        for (std::size_t i = rate / 2; i < rate * 9 / 10; i += 2)
            sum += std::polar(1.0, step * double(i)) * double(track[(second * rate + i) * 2]);
        notes[std::abs(sum)] = note;
    }
    return notes.rbegin()->second;
}

} // namespace

TEST(RecipeTest, AScoreIsPlayedInTimeAndInTune) {
    // At 120 beats a minute a bar of four lasts two seconds, so two parts of two bars make eight.
    // Numbers are steps of the current chord: 3 over Am is C, 7 over G7 is F. The second part
    // borrows the chords of the first and repeats its single bar, so 10 is C over Am, then B over
    // G7.
    const Track track = play("tempo=120 room=0\n"
                             "player one whistle from=C4\n"
                             "part first\n"
                             "chords Am | F G7\n"
                             "one    F#5 - 3 - | > 7\n"
                             "part second like=first\n"
                             "one    ~Bb4 10\n"
                             "play first second");
    ASSERT_EQ(track.size(), 8u * rate * 2);
    const char *heard[] = {"F#5", "C5", "F#4", "F5", "Bb4", "C6", "Bb4", "B5"};
    for (std::size_t second = 0; second < std::size(heard); ++second)
        EXPECT_EQ(noteAt(track, second), readNote(heard[second])) << second;
}

// A full tone of 1,000 Hz on one side is -3 LUFS by definition.
TEST(RecipeTest, LoudnessIsMeasuredAsTheStandardSays) {
    // Ten seconds of silence, of which only the left channel is filled.
    Track track(2 * rate * 10);
    for (std::size_t i = 0; i < track.size(); i += 2)
        track[i] = std::sin(fullTurn * float(i / 2 * 1000 % rate) / rate);
    // A full sine has a mean square of one half, and 10 * log10(0.5) is -3.01.
    EXPECT_NEAR(loudestMoment(track), -3.01, 0.1);
    EXPECT_NEAR(overallLoudness(track), -3.01, 0.2);
}

TEST(RecipeTest, MistakesAreNamedWithTheirLine) {
    const std::string band = "tempo=90\nplayer one banjo\ndrum two noise\npart first\nchords G | C\n";
    const std::pair<std::string, std::string> cases[] = {
        {"# Moo.\ncow", "recipe:2: unknown instrument cow"},
        {"bell pitch=H4", "recipe:1: expected a number instead of H4"},
        {"bell lenght=1", "recipe:1: unknown setting lenght"},
        {"bell\nlevel=12", "recipe:2: at that level it would stand out from the other sounds"},
        {"room=1", "recipe:1: there is nothing to hear"},
        {"sine pitch=120", "recipe:1: a phone's speaker hardly plays it: give it something above 400 Hz"},
        {band + "chords Gmoll", "recipe:6: unknown chord Gmoll"},
        {band + "three G4", "recipe:6: there is no player three"},
        {band + "one G4 H4", "recipe:6: expected a note instead of H4"},
        {band + "two G4", "recipe:6: a drum plays x and X, not G4"},
        {band + "one 1 | 3 | 5", "recipe:6: more bars than the part has"},
        {band + "one 1 | | 5", "recipe:6: an empty bar"},
        {band + "play last", "recipe:6: there is no part last with chords"},
        {band, "recipe:5: no line says which parts to play"},
    };
    for (const auto &[recipe, mistake] : cases)
        try {
            play(recipe);
            // Reached only if the faulty recipe was played without complaint.
            ADD_FAILURE() << mistake;
        } catch (const std::runtime_error &error) {
            EXPECT_EQ(error.what(), mistake);
        }
}
