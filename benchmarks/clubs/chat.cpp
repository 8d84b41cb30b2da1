/*
 * Measures the longest frame of an open chat panel while lines pour in. Each run plays the same
 * 300 frames on a stage of its own, and the figure is the slowest frame once each has been taken
 * at its best of three runs.
 */
#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "core/time/ServerTime.h"
#include "server/chat/ChatRoom.h"
#include "tools/stage/Stage.h"

// Milliseconds of each frame of five seconds in which the open panel gets 50 lines a second. It is full after two.
static std::vector<double> framesOfABusyRoom() {
    stage::Stage stage;
    for (const char *line : {"options --template contexts/contextMain --player puzzler --time 2027-03-01T12:00",
                             "wait 5", "tap chatHandle", "wait 1"})
        stage.perform(line);
    const auto room = SocketManager::ChatRooms().front();
    const char *const texts[] = {"Howdy!", "Who can spare A2, C3 or E4? 🤠",
                                 "That was the longest streak of my life, and wouldn't you know it, nobody saw it."};
    std::vector<double> times;
    for (int frame = 0; frame < 300; ++frame) {
        // Sender and text follow from the frame number alone, so the runs can be compared frame by
        // frame: frame 7 has user 8 and the second text in each of them.
        const engine::ValueMap line{{"user_id", std::to_string(frame % 40 + 1)},
                                    {"from", "Rider " + std::to_string(frame % 40)},
                                    {"message", texts[frame % 3]},
                                    {"time", ServerTime::Now()}};
        times.push_back(1000 * secondsOf([&] {
                            // Five frames of every six add a line, which makes 250 lines in 300
                            // frames.
                            if (frame % 6 != 5)
                                room->addToBuffer(std::make_shared<SocketManager::Quote>(room, line), true);
                            stage.driver().step(Driver::frameLength);
                        }));
    }
    return times;
}

static void longestFrameOfABusyChat(benchmark::State &state) {
    for (auto _ : state)
        state.counters["figure"] = std::ranges::max(bestOfEachFrame(3, framesOfABusyRoom));
}
FIGURE(longestFrameOfABusyChat, 4);
