#pragma once

#include <chrono>
#include <malloc.h>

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
