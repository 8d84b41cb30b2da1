// What a payout costs in each frame while a hundred coins are in the air.
#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"

#include "engine/base/Static.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "ui/animation/ABAnimation.h"

using namespace engine;
using namespace ABAnimation;

namespace {

constexpr double frameSeconds = 1.0 / 60;

Sequence throwCoins() {
    return Burst_Sprite(Sequence::make(), Anim_BurstSuck, "icons/coin", glm::vec3(960, 300, 0),
                        glm::vec3(1700, 1000, 0), 100, 1, 0);
}

// Whole frames, with all that is drawn. Flies the same burst again and again, for as long as the coins are seen.
void flyCoins(benchmark::State &state, bool countAllocations) {
    Sequence burst = throwCoins();
    const auto step = [&] {
        if (burst.elapsed() > 0.7f)
            burst.restart();
        Loop::frame(frameSeconds);
    };
    for (int i = 0; i < 60; ++i)
        step();
    const std::uint64_t before = allocations();
    for (auto _ : state)
        step();
    if (countAllocations)
        state.counters["figure"] = double(allocations() - before) / double(state.iterations());
    Scene::clear();
    StaticState::resetAll();
}

void burstOf100Coins(benchmark::State &state) {
    flyCoins(state, false);
}
FIGURE(burstOf100Coins, 0.2);

void allocationsOfABurst(benchmark::State &state) {
    flyCoins(state, true);
}
FIGURE(allocationsOfABurst, 0);

// The one frame in which the coins are made, and that in which they go.
void startingABurst(benchmark::State &state) {
    for (auto _ : state) {
        throwCoins().complete();
        Loop::frame(frameSeconds);
    }
    Scene::clear();
    StaticState::resetAll();
}
FIGURE(startingABurst, 1);

} // namespace
