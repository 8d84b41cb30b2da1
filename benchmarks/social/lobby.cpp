#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "tools/stage/Stage.h"

// The usual frame of a regular's lobby, with all that moves in the street.
static void lobbyAtRest(benchmark::State &state) {
    stage::Stage stage;
    stage.perform("options --template contexts/contextMain --player regular");
    stage.perform("wait 10");
    std::vector<double> milliseconds;
    for (auto _ : state)
        milliseconds.push_back(1000 * secondsOf([&] { stage.driver().step(Driver::frameLength); }));
    state.counters["figure"] = median(std::move(milliseconds));
}
FIGURE(lobbyAtRest, 0.2);
