#pragma once

#include "engine/object/Component.h"

#include <coroutine>
#include <exception>

namespace engine {

// Work of a component that goes on over many frames:
//
//     Routine Fuse::burn() {
//         co_await seconds(0.5f);
//         explode();
//     }
//     …
//     run(burn());
//
// It ends silently with its component and pauses while the component's object is hidden.
class Routine {
public:
    struct promise_type {
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { logCurrentException(); }

        // When it wants to go on.
        std::function<bool()> ready;
        bool atEndOfFrame = false;
    };
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : _handle(handle) {}
    Routine(Routine &&other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    ~Routine() {
        if (_handle)
            _handle.destroy();
    }

    Handle release() { return std::exchange(_handle, nullptr); }

private:
    Handle _handle;
};

// A running routine, for those who stop it early. Letting it go changes nothing.
class RoutineRun {
public:
    RoutineRun() = default;
    void stop();
    bool isRunning() const { return !_run.expired(); }

private:
    friend class Component;
    std::weak_ptr<bool> _run;
};

// What a routine can wait for.
struct RoutineWait {
    std::function<bool()> ready;
    bool atEndOfFrame = false;

    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle routine) {
        routine.promise().ready = std::move(ready);
        routine.promise().atEndOfFrame = atEndOfFrame;
    }
    void await_resume() const {}
};

inline RoutineWait frame() {
    return {[] { return true; }};
}
inline RoutineWait endOfFrame() {
    return {[] { return true; }, true};
}
RoutineWait seconds(float duration); // of game time
// Until the condition holds, asked once a frame: the end of a transfer, a loaded picture.
inline RoutineWait until(std::function<bool()> condition) {
    return {std::move(condition)};
}

namespace routines {
// The steps of a frame, for the loop alone.
void step();
void endFrame();
// Ends those of components that were destroyed, while the components' memory is still there.
void endGone();
} // namespace routines

} // namespace engine
