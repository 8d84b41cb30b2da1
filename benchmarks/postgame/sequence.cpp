#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "core/contexts/Game.h"
#include "engine/object/Scene.h"
#include "game/round/PlayState.h"
#include "postgame/report/ChestManager.h"
#include "postgame/sequence/ModalPostGameAdPlacement.h"
#include "postgame/sequence/PostGameChoice.h"
#include "tools/stage/Stage.h"

using namespace engine;

namespace {

// Every frame from the last card of a win, with a chest and on a day of double points, to the lobby at rest.
std::vector<double> millisecondsOfFrames() {
    constexpr int framesToRead = 120, framesOfLobby = 600;
    stage::Stage stage;
    for (const char *line : {"options --level 901 --player regular --time 2027-03-06T12:00",
                             "setting post_game_show_tier_progress 1", "play 6"})
        stage.perform(line);
    Game::Context<ChestManager>()->giveChest();

    std::vector<double> frames;
    const auto frame = [&](const std::function<void()> &tap = [] {}) {
        if (frames.size() > 180 * 60)
            throw std::runtime_error("what follows the game doesn't end");
        frames.push_back(1000 * secondsOf([&] {
                             tap();
                             stage.driver().step(Driver::frameLength);
                         }));
    };
    const auto read = [&](const auto &find) {
        while (!find())
            frame();
        for (int i = 0; i < framesToRead; ++i)
            frame();
        return find();
    };
    const auto offer = read(Scene::first<ModalPostGameAdPlacement>);
    frame([&] { offer->tapCancel(); });
    const auto choice = read(Scene::first<PostGameChoice>);
    frame([&] { choice->tapLobbyWon(); });
    for (int i = 0; i < framesOfLobby; ++i)
        frame();
    return frames;
}

void sequenceLongestFrame(benchmark::State &state) {
    static double longest = std::ranges::max(bestOfEachFrame(3, millisecondsOfFrames));
    for (auto _ : state)
        benchmark::DoNotOptimize(longest);
    state.counters["figure"] = longest;
}
FIGURE(sequenceLongestFrame, 8);

// In percent, from the 20th game of one run to the 200th. Every fourth is lost, and every tenth ends in the lobby.
void memoryGrowthOverGames(benchmark::State &state) {
    static double growth = [] {
        stage::Stage stage;
        stage.perform("options --level 901 --player regular");
        double afterTwenty = 0;
        for (int game = 1; game <= 200; ++game) {
            stage.perform(game % 4 == 0 ? "play 3" : "play 6");
            if (game % 4 == 0)
                Game::Context<PlayState>()->toPostGame();
            stage.perform("result");
            stage.run().server().chooseLevel(901);
            stage.perform(game % 10 == 0 ? "tap buttonLobby" : "tap buttonNext");
            if (game % 10 == 0) {
                stage.perform("wait 10");
                Game::Singleton()->reloadScene("contextPlay");
            } else if (stage.driver().until("modalSaleMainQueue/close", 2)) {
                stage.perform("tap modalSaleMainQueue/close");
            }
            stage.perform("wait 1");
            if (game == 20)
                afterTwenty = memoryInUse();
        }
        return 100 * (memoryInUse() / afterTwenty - 1);
    }();
    for (auto _ : state)
        benchmark::DoNotOptimize(growth);
    state.counters["figure"] = growth;
}
FIGURE(memoryGrowthOverGames, 5);

} // namespace
