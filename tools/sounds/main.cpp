// Makes the game's sounds from their recipes: sounds RECIPES OUTPUT. Every text file below RECIPES becomes an Ogg
// Vorbis file of the same name below OUTPUT; only recipes that changed are played again. See README.md for the recipes.

#include "tools/sounds/Recipe.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <sndfile.h>
#include <stdexcept>

namespace fs = std::filesystem;
using namespace sounds;

static void write(const fs::path &file, const Track &track) {
    SF_INFO info = {};
    info.samplerate = rate;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    const fs::path draft = file.string() + ".new"; // an interrupted build leaves no half sound
    SNDFILE *sound = sf_open(draft.c_str(), SFM_WRITE, &info);
    if (!sound)
        throw std::runtime_error("can't write " + file.string());
    const bool isLong = track.size() > 20 * rate * 2;
    double quality = isLong ? 0.2 : 0.5;
    sf_command(sound, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // In small pieces: the encoder keeps each on its stack.
    for (std::size_t start = 0; start < track.size(); start += 4096)
        sf_write_float(sound, track.data() + start, sf_count_t(std::min<std::size_t>(4096, track.size() - start)));
    sf_close(sound);
    fs::rename(draft, file);
}

static void make(const fs::path &recipe, const fs::path &file) {
    std::ifstream lines(recipe);
    write(file, playRecipe(lines, recipe));
}

// The sound of a recipe that is gone goes too.
static void removeOthers(const fs::path &recipes, const fs::path &output) {
    std::vector<fs::path> gone;
    for (const fs::directory_entry &entry : fs::recursive_directory_iterator(output))
        if (entry.is_regular_file() &&
            !fs::exists((recipes / fs::relative(entry.path(), output)).replace_extension(".txt")))
            gone.push_back(entry.path());
    for (const fs::path &file : gone)
        fs::remove(file);
}

int main(int count, char **arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: sounds RECIPES OUTPUT\n");
        return 2;
    }
    const fs::path recipes = arguments[1], output = arguments[2];
    try {
        fs::create_directories(output);
        removeOthers(recipes, output);
        const auto program = fs::last_write_time(fs::canonical("/proc/self/exe"));
        std::vector<std::future<void>> made; // side by side
        for (const fs::directory_entry &entry : fs::recursive_directory_iterator(recipes)) {
            if (entry.path().extension() != ".txt")
                continue;
            const fs::path file = (output / fs::relative(entry.path(), recipes)).replace_extension(".ogg");
            if (fs::exists(file) && fs::last_write_time(file) > std::max(program, entry.last_write_time()))
                continue;
            fs::create_directories(file.parent_path());
            made.push_back(std::async(std::launch::async, make, entry.path(), file));
        }
        for (std::future<void> &sound : made)
            sound.get();
        if (!made.empty())
            std::printf("%zu sounds\n", made.size());
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
