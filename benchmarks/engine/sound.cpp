// What music takes from the frames: it is unpacked on the audio thread, and only opened and handed on here.
#include "benchmarks/Figure.h"

#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Resources.h"
#include "engine/object/Scene.h"

#include <thread>

using namespace engine;

namespace {

void openMusic(benchmark::State &state) {
    const std::string file = Resources::file("audio/music/lobby.ogg");
    for (auto _ : state)
        AudioClip::ofFile(file)->destroy();
    StaticState::resetAll();
}
FIGURE(openMusic, 4);

// Each frame waits as long as a real one, so that the device uses up what it was given.
void frameOfMusic(benchmark::State &state) {
    constexpr std::chrono::duration<double> frame(1.0 / 60);
    const Ref<AudioSource> source = SceneObject::make("music")->add<AudioSource>();
    source->clip = Resources::load<AudioClip>("music/lobby");
    source->volume = 0;
    source->play();
    std::chrono::duration<double, std::milli> longest(0);
    for (auto _ : state)
        for (int i = 0; i < 120; ++i) {
            std::this_thread::sleep_for(frame);
            Time::beginFrame(frame.count());
            const auto start = std::chrono::steady_clock::now();
            Audio::step();
            longest = std::max<decltype(longest)>(longest, std::chrono::steady_clock::now() - start);
        }
    state.counters["figure"] = longest.count();
    Scene::clear();
    StaticState::resetAll();
}

} // namespace

BENCHMARK(frameOfMusic)->Iterations(1);
static const figures::Limit longestFrameOfMusic("frameOfMusic", 2);
