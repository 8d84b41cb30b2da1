#pragma once

#include <benchmark/benchmark.h>

// A figure that the game must reach. Its function is an ordinary benchmark; what counts is the time of one iteration in
// milliseconds, or the counter "figure" where the function sets one. `./bench` prints it with its limit and ends with
// status 1 when one is over it.
//
//     static void busyTable(benchmark::State &state) { … }
//     FIGURE(busyTable, 0.3);
#define FIGURE(function, limit)                                                                                        \
    BENCHMARK(function)->Unit(benchmark::kMillisecond);                                                                \
    static const figures::Limit function##Limit(#function, limit)

namespace figures {

struct Limit {
    Limit(const char *name, double most);
};

// Ends the process here when it was started by a figure, to be measured.
void beChild();

} // namespace figures
