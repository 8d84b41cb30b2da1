#pragma once

#include <algorithm>
#include <chrono>
#include <malloc.h>
#include <vector>

// For figures that compare two pieces of work, or weigh what one leaves behind.
inline double memoryInUse() {
    const auto memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd);
}

template <class Function> double secondsOf(Function &&function) {
    const auto begin = std::chrono::steady_clock::now();
    function();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

inline double median(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

// The times of all frames of a show that goes the same way each time, each frame at its best of so many runs: what else
// the machine does only ever adds.
template <class Show> std::vector<double> bestOfEachFrame(int runs, Show &&show) {
    std::vector<double> best = show();
    for (int run = 1; run < runs; ++run) {
        const std::vector<double> times = show();
        best.resize(std::min(best.size(), times.size()));
        std::ranges::transform(best, times, best.begin(), std::ranges::min);
    }
    return best;
}
