#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "core/contexts/Game.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/object/Scene.h"
#include "game/round/PlayState.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedPlayCard.h"
#include "tools/stage/Stage.h"

using namespace engine;

namespace {

// The whole game with its server. A player with all features stands in the lobby, before the largest level: sixty
// cards that go in one streak.
class LargestLevel {
public:
    LargestLevel() {
        _stage.perform("options --template contexts/contextMain --level 916 --player regular");
        _stage.perform("wait 2");
    }

    void perform(const std::string &line) { _stage.perform(line); }
    void frame() { _stage.driver().step(Driver::frameLength); }

    // From the tap until the table and its bars are drawn.
    void start() {
        perform("tap buttonPlay");
        if (!_stage.driver().stepUntil([] { return Scene::find("sharedDeckArea").exists(); }, 10))
            throw std::runtime_error("the game doesn't start");
    }

private:
    stage::Stage _stage;
};

struct Frames {
    std::vector<double> milliseconds;
    int mostDrawCalls = 0;
};

// Every frame from the table's first to the last card, with a quick player's four taps a second.
Frames playOnce() {
    constexpr std::size_t framesPerTap = 15, mostFrames = 120 * 60;
    LargestLevel level;
    level.start();
    const auto game = Game::Context<PlayState>();
    Frames frames;
    int played = 0;
    bool sawStampede = false;
    while (!game->isDecided() && frames.milliseconds.size() < mostFrames) {
        const bool taps =
            frames.milliseconds.size() % framesPerTap == 0 && game->isRoundActive() && game->playArea()->takesTaps();
        const auto card = taps ? Scene::find("run" + std::to_string(++played)) : nullptr;
        frames.milliseconds.push_back(1000 * secondsOf([&] {
                                          if (card)
                                              card->component<SharedPlayCard>()->tapCard();
                                          level.frame();
                                      }));
        frames.mostDrawCalls = std::max(frames.mostDrawCalls, Renderer::drawCalls());
        sawStampede = sawStampede || Scene::find("sharedStampedeBegin");
    }
    if (!game->won() || !sawStampede)
        throw std::runtime_error("the level wasn't won with a stampede");
    return frames;
}

const Frames &measured() {
    static const Frames all = [] {
        Frames frames;
        frames.milliseconds = bestOfEachFrame(3, [&] {
            const Frames once = playOnce();
            frames.mostDrawCalls = std::max(frames.mostDrawCalls, once.mostDrawCalls);
            return once.milliseconds;
        });
        return frames;
    }();
    return all;
}

template <class Function> void report(benchmark::State &state, Function figure) {
    double value = figure();
    for (auto _ : state)
        benchmark::DoNotOptimize(value);
    state.counters["figure"] = value;
}

void tableUsualFrame(benchmark::State &state) {
    report(state, [] { return median(measured().milliseconds); });
}
FIGURE(tableUsualFrame, 0.25);

void tableLongestFrame(benchmark::State &state) {
    report(state, [] { return std::ranges::max(measured().milliseconds); });
}
FIGURE(tableLongestFrame, 4);

void tableDrawCalls(benchmark::State &state) {
    report(state, [] { return measured().mostDrawCalls; });
}
FIGURE(tableDrawCalls, 10);

// In a second in which all sixty cards lie there and the player thinks.
void tableAtRestAllocations(benchmark::State &state) {
    static const double counted = [] {
        LargestLevel level;
        level.start();
        level.perform("play 0");
        level.perform("wait 3");
        const std::uint64_t before = allocations();
        for (int frame = 0; frame < 60; ++frame)
            level.frame();
        return double(allocations() - before);
    }();
    report(state, [] { return counted; });
}
FIGURE(tableAtRestAllocations, 0);

// The first game of a process, for which nothing is loaded yet. The server's share is in it.
void tableFirstFrame(benchmark::State &state) {
    static const double quickest = [] {
        double least = 1e9;
        for (int attempt = 0; attempt < 3; ++attempt) {
            LargestLevel level;
            least = std::min(least, 1000 * secondsOf([&] { level.start(); }));
        }
        return least;
    }();
    report(state, [] { return quickest; });
}
FIGURE(tableFirstFrame, 50);

} // namespace
