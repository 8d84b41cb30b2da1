/*
 * Times the frames of a newly started game one by one and keeps the longest. measureLongest starts
 * a game for each iteration, lets the caller drive it through run, and reports the median of those
 * longest frames.
 */
#include "benchmarks/LobbyFrames.h"

#include "benchmarks/Measure.h"

LobbyFrames::LobbyFrames(const std::string &options) {
    _stage.perform("options --template contexts/contextMain " + options);
    _stage.perform("wait 10");
}

void LobbyFrames::run(const std::function<void()> &action, int frames) {
    for (int frame = 0; frame < frames; ++frame)
        _longest = std::max(_longest, secondsOf([&] {
                                // The action is timed together with the step after it, so its cost
                                // counts in the first frame.
                                if (frame == 0)
                                    action();
                                _stage.driver().step(Driver::frameLength);
                            }));
}

void LobbyFrames::measureLongest(benchmark::State &state, const std::string &options,
                                 const std::function<void(LobbyFrames &)> &show) {
    std::vector<double> milliseconds;
    for (auto _ : state) {
        LobbyFrames lobby(options);
        show(lobby);
        milliseconds.push_back(1000 * lobby._longest);
    }
    state.counters["figure"] = median(std::move(milliseconds));
}
