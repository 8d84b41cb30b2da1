/*
 * Runs queued work on one thread, with a single mutex and condition variable for the queue, the
 * busy flag and the end. `run` adds at the back and `work` takes from the front, unlocked while a
 * piece runs; `settle` waits until the queue is empty and nothing is running.
 */
#include "engine/device/Worker.h"

#include "engine/base/Log.h"
#include "engine/base/StackTrace.h"
#include "engine/object/Waiting.h"

namespace engine {

// The log and those who listen to it belong to the main thread.
static void runGuarded(const std::function<void()> &work) {
    const auto report = [](std::string text) {
        // The stack is fetched here, while the exception is still being handled, and not later in
        // the frame.
        nextFrame([text = std::move(text), stack = thrownStack()] { log::write(LogLevel::Exception, text, stack); });
    };
    try {
        work();
    } catch (const std::exception &exception) {
        report(exception.what());
    } catch (...) {
        report("unknown exception");
    }
}

Worker::Worker() : _thread([this] { work(); }) {}

Worker::~Worker() {
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    // Both the worker and callers of `settle` sleep on this one condition, so waking a single
    // thread could wake the wrong one.
    _changed.notify_all();
    _thread.join();
}

void Worker::run(std::function<void()> work) {
    {
        const std::lock_guard lock(_mutex);
        _waiting.push_back(std::move(work));
    }
    _changed.notify_all();
}

void Worker::settle() {
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _waiting.empty() && !_isBusy; });
}

void Worker::work() {
    std::unique_lock lock(_mutex);
    for (;;) {
        _changed.wait(lock, [this] { return !_waiting.empty() || _isEnding; });
        // Woken with nothing waiting means the end has come; what was still queued has been done
        // by then.
        if (_waiting.empty())
            return;
        auto next = std::move(_waiting.front());
        _waiting.pop_front();
        _isBusy = true;
        lock.unlock();
        runGuarded(next);
        next = nullptr; // what it held goes before the work counts as done
        lock.lock();
        _isBusy = false;
        _changed.notify_all();
    }
}

} // namespace engine
