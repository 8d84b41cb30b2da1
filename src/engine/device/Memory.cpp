#include "engine/device/Memory.h"

#include <cstdint>
#include <cstdlib>
#include <sys/mman.h>
#include <thread>

namespace engine {

void fetchMemory() {
    constexpr std::size_t page = 2 << 20, size = 31 << 20;
    void *const memory = std::malloc(size);
    const std::uintptr_t end = std::uintptr_t(memory) + size;
    const std::uintptr_t begin = (std::uintptr_t(memory) + page - 1) / page * page;
    std::free(memory); // so it is what the game gets next
    // Changes nothing in the pages, which the game may use meanwhile. One at a time, so that it never waits for all.
    std::thread([begin, end] {
        for (std::uintptr_t at = begin; at + page <= end; at += page)
            ::madvise(reinterpret_cast<void *>(at), page, MADV_POPULATE_WRITE);
    }).detach();
}

} // namespace engine
