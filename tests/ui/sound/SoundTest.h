#pragma once

#include "engine/audio/AudioSource.h"
#include "tests/support/AssetTest.h"

// The scene's three players, and assets that the test puts in place.
class SoundTest : public AssetTest {
protected:
    SoundTest() { addPlayers(); }

    static void addPlayers() {
        build(
            R"(<object><object><AudioSource loop="true"/><SoundPlayer/><MusicPlayer/><VoicePlayer/></object></object>)");
    }

    // A sound file of that length, with nothing to hear in it.
    static std::string silence(float seconds) {
        constexpr int rate = 1000;
        const auto size = std::uint32_t(seconds * rate) * 2;
        const auto bytes = [](std::initializer_list<std::uint32_t> numbers) {
            return std::string(reinterpret_cast<const char *>(numbers.begin()), numbers.size() * 4);
        };
        return "RIFF" + bytes({36 + size}) + "WAVEfmt " + bytes({16, 0x10001, rate, rate * 2, 0x100002}) + "data" +
               bytes({size}) + std::string(size, '\0');
    }
    static void sound(const std::string &path, float seconds) { put("audio/" + path + ".wav", silence(seconds)); }

    // The lengths of the clips that are playing, by which tests tell them apart.
    static std::vector<float> heard() {
        std::vector<float> lengths;
        for (const auto &source : engine::Scene::all<engine::AudioSource>())
            if (source->isPlaying())
                lengths.push_back(source->clip->length());
        return lengths;
    }
    using Heard = std::vector<float>;
};
