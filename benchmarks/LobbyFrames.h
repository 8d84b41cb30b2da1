#pragma once

#include "benchmarks/Figure.h"
#include "tools/stage/Stage.h"

// The frames of a game that has just started and stands in its lobby, for all that is slowest when it first opens:
//
//     static void missionsOpen(benchmark::State &state) {
//         LobbyFrames::measureLongest(state, "--player diligent", [](LobbyFrames &lobby) {
//             lobby.run([] { ModalStack::Current()->push(ModalMissions::Make()); });
//         });
//     }
class LobbyFrames {
public:
    // The figure is the longest frame in milliseconds: the median over the iterations, each with a game of its own.
    static void measureLongest(benchmark::State &state, const std::string &options,
                               const std::function<void(LobbyFrames &)> &show);

    // A line of the stage whose frames don't count, such as one that closes a pop-up.
    void prepare(const char *line) { _stage.perform(line); }
    // The action belongs to the first of these frames.
    void run(const std::function<void()> &action, int frames = 60);

private:
    explicit LobbyFrames(const std::string &options);

    stage::Stage _stage;
    double _longest = 0; // in seconds
};
