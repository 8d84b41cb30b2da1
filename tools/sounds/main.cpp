// Makes the game's sounds from their recipes: sounds RECIPES OUTPUT. Every text file below RECIPES becomes an Ogg
// Vorbis file of the same name below OUTPUT; only recipes that changed are played again. See README.md for the recipes.

#include "tools/sounds/Layer.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sndfile.h>
#include <stdexcept>

namespace fs = std::filesystem;
using namespace sounds;

// The small room that all sounds share: a few walls that answer one another, softer every time.
static void addRoom(Track &track, float amount) {
    if (amount <= 0)
        return;
    constexpr int walls[] = {1423, 1877, 2213, 2647};
    Track answer(track.size() + std::size_t(rate)); // half a second longer
    for (const int wall : walls) {
        std::vector<float> line(std::size_t(wall) * 2);
        std::size_t place = 0;
        float dull[2] = {};
        for (std::size_t i = 0; i < answer.size(); i += 2, place = (place + 2) % line.size()) {
            const float heard[2] = {line[place], line[place + 1]};
            for (const std::size_t side : {0, 1}) {
                answer[i + side] += heard[side] * amount / 4;
                dull[side] += 0.45f * (heard[side] - dull[side]);
            }
            // Each side hears the other's walls.
            for (const std::size_t side : {0, 1})
                line[place + side] = (i < track.size() ? track[i + side] : 0) + 0.62f * dull[1 - side];
        }
    }
    track.resize(answer.size());
    for (std::size_t i = 0; i < track.size(); ++i)
        track[i] += answer[i];
}

// No louder than the device can play, and nothing inaudible at the end.
static void finish(Track &track) {
    float loudest = 0;
    for (const float sample : track)
        loudest = std::max(loudest, std::abs(sample));
    if (loudest > 0.9f)
        for (float &sample : track)
            sample *= 0.9f / loudest;
    while (track.size() > 2 && std::abs(track.back()) < 0.0005f && std::abs(track[track.size() - 2]) < 0.0005f)
        track.resize(track.size() - 2);
}

static Track playRecipe(const fs::path &recipe) {
    Track track;
    float room = 0.15f;
    std::ifstream lines(recipe);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        if (line.empty() || line[0] == '#')
            continue;
        try {
            if (line.starts_with("room="))
                room = std::stof(line.substr(5));
            else
                Layer(line).addTo(track);
        } catch (const std::exception &error) {
            throw std::runtime_error(recipe.string() + ":" + std::to_string(number) + ": " + error.what());
        }
    }
    addRoom(track, room);
    finish(track);
    return track;
}

static void write(const fs::path &file, const Track &track) {
    fs::create_directories(file.parent_path());
    SF_INFO info = {};
    info.samplerate = rate;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    const fs::path draft = file.string() + ".new"; // an interrupted build leaves no half sound
    SNDFILE *sound = sf_open(draft.c_str(), SFM_WRITE, &info);
    if (!sound)
        throw std::runtime_error("can't write " + file.string());
    double quality = 0.5;
    sf_command(sound, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // In small pieces: the encoder keeps each on its stack.
    for (std::size_t start = 0; start < track.size(); start += 4096)
        sf_write_float(sound, track.data() + start, sf_count_t(std::min<std::size_t>(4096, track.size() - start)));
    sf_close(sound);
    fs::rename(draft, file);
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
        int made = 0;
        for (const fs::directory_entry &entry : fs::recursive_directory_iterator(recipes)) {
            if (entry.path().extension() != ".txt")
                continue;
            const fs::path file = (output / fs::relative(entry.path(), recipes)).replace_extension(".ogg");
            if (fs::exists(file) && fs::last_write_time(file) > std::max(program, entry.last_write_time()))
                continue;
            write(file, playRecipe(entry.path()));
            ++made;
        }
        if (made > 0)
            std::printf("%d sounds\n", made);
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
