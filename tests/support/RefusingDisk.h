#pragma once

#include <atomic>
#include <cerrno>
#include <chrono>
#include <thread>
#include <unistd.h>

// For as long as it lives, the disk takes everything and refuses it only at the end, as over a network or with a quota.
class RefusingDisk {
public:
    RefusingDisk() { isRefusing = true; }
    RefusingDisk(const RefusingDisk &) = delete;
    ~RefusingDisk() { isRefusing = false; }

    static inline std::atomic<bool> isRefusing = false;
};

// In place of the system's, by which the game waits for the disk. Weak, so that several sources can include it.
extern "C" [[gnu::weak]] int fdatasync(int file) {
    if (!RefusingDisk::isRefusing)
        return ::fsync(file);
    std::this_thread::sleep_for(std::chrono::milliseconds(20)); // as long as a disk takes
    errno = EDQUOT;
    return -1;
}
