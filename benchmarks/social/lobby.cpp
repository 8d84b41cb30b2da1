#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "tools/stage/Stage.h"

#include <algorithm>

// The usual frame of a regular's lobby, with all that moves in the street.
static void lobbyAtRest(benchmark::State &state) {
    stage::Stage stage;
    stage.perform("options --template contexts/contextMain --player regular");
    stage.perform("wait 10");
    std::vector<double> milliseconds;
    for (auto _ : state)
        milliseconds.push_back(1000 * secondsOf([&] { stage.driver().step(Driver::frameLength); }));
    std::ranges::sort(milliseconds);
    state.counters["figure"] = milliseconds[milliseconds.size() / 2];
}
FIGURE(lobbyAtRest, 0.2);
