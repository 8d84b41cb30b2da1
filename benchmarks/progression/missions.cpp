#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "progression/achievements/ModalAchievements.h"
#include "progression/missions/ModalMissions.h"
#include "tools/stage/Stage.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

// Milliseconds of the longest frame in the second in which a screen is first opened over the lobby.
static void measureOverLobby(benchmark::State &state, const std::function<void()> &open) {
    std::vector<double> longest;
    for (auto _ : state) {
        stage::Stage stage;
        stage.perform("options --template contexts/contextMain --player diligent --time 2027-03-03T12:00");
        stage.perform("wait 10");
        const auto frame = [&] { stage.driver().step(Driver::frameLength); };
        double seconds = secondsOf([&] {
            open();
            frame();
        });
        for (int i = 0; i < 60; ++i)
            seconds = std::max(seconds, secondsOf(frame));
        longest.push_back(1000 * seconds);
    }
    std::ranges::sort(longest);
    state.counters["figure"] = longest[longest.size() / 2];
}

static void missionsOpen(benchmark::State &state) {
    measureOverLobby(state, [] { ModalStack::Current()->push(ModalMissions::Make()); });
}
FIGURE(missionsOpen, 8);

static void achievementsOpen(benchmark::State &state) {
    measureOverLobby(state, [] { ModalAchievements::Make(); });
}
FIGURE(achievementsOpen, 8);
