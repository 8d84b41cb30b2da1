#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// A thread for work that would hold up a frame, such as waiting for the disk or unpacking sounds. It does one piece
// after another, in the order of asking. What it finds out reaches the game through `nextFrame` alone. An
// exception ends only its piece of work, and is logged in the next frame.
class Worker {
public:
    Worker();
    // Everything that was asked for is still done.
    ~Worker();

    void run(std::function<void()> work);
    // Waits until all work is done.
    void settle();

private:
    void work();

    std::mutex _mutex; // for all that follows
    std::condition_variable _changed;
    std::deque<std::function<void()>> _waiting;
    bool _isBusy = false;
    bool _isEnding = false;
    std::thread _thread; // begins when all else is there
};

} // namespace engine
