#include "benchmarks/Figure.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "gameserver/hosting/LocalPlay.h"

#include <chrono>
#include <thread>

using namespace engine;

// Real milliseconds from the first line of the program until the player is signed in, with the game server inside.
static void signIn(benchmark::State &state) {
    using Clock = std::chrono::steady_clock;
    double total = 0;
    for (auto _ : state) {
        const auto begin = Clock::now();
        gameserver::servePlayersOfThisDevice(Config::HostName);
        Scene::setContent([] { Template::load("scene")->make(); });
        Scene::load();
        while (!Game::Me()) {
            Loop::frame(Time::measureFrame());
            std::this_thread::sleep_for(std::chrono::milliseconds(5)); // as the display makes it wait
        }
        total += std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
        Scene::clear();
        StaticState::resetAll();
    }
    state.counters["figure"] = benchmark::Counter(total, benchmark::Counter::kAvgIterations);
}
FIGURE(signIn, 1000);
