#include "benchmarks/LobbyFrames.h"
#include "progression/achievements/ModalAchievements.h"
#include "progression/missions/ModalMissions.h"
#include "ui/modals/ModalStack.h"

static void measureOpening(benchmark::State &state, const std::function<void()> &open) {
    LobbyFrames::measureLongest(state, "--player diligent --time 2027-03-03T12:00",
                                [&](LobbyFrames &lobby) { lobby.run(open); });
}

static void missionsOpen(benchmark::State &state) {
    measureOpening(state, [] { ModalStack::Current()->push(ModalMissions::Make()); });
}
FIGURE(missionsOpen, 8);

static void achievementsOpen(benchmark::State &state) {
    measureOpening(state, [] { ModalAchievements::Make(); });
}
FIGURE(achievementsOpen, 8);
