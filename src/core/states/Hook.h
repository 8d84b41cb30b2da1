#pragma once

#include "engine/base/Owner.h"

#include <functional>
#include <memory>
#include <vector>

// A point at which others may hold up or stop what the hook's owner is about to do. They are called one at a time, the
// highest priority first; each takes as long as it likes and then calls `resume` or `halt`, exactly once.
//
//     Hook hookBeforePlay;                                                        // a member of its owner
//     hookBeforePlay.add(this, [](const Hook::Ref &run) { run->resume(); });
//
// A run that still waits ends with the hook: nobody is called any more.
class Hook {
public:
    class Run;
    using Ref = std::shared_ptr<Run>; // may be kept for longer than the hook lives
    using Callback = std::function<void(const Ref &)>;
    struct HookCallback {
        engine::Owner owner;
        Callback callback;
        int priority;
    };
    using Registration = std::shared_ptr<const HookCallback>;

    Hook();
    Hook(const Hook &) = delete;
    Hook &operator=(const Hook &) = delete;
    ~Hook();

    // Somebody who has gone holds nothing up.
    Registration add(engine::Owner owner, Callback hook, int priority = 0);
    // A run in progress still reaches it.
    void remove(const Registration &hook);

    // Tells whether everybody resumed. A run that still waits is given up for the new one.
    void run(std::function<void(bool)> callback);
    void run(std::function<void()> onComplete, std::function<void()> onHalt);
    void resume();
    void halt();

private:
    std::vector<Registration> _hooks;
    Ref _run;
};

// One run of a hook. Each callback gets it, and answers with `resume` or `halt`.
class Hook::Run : public std::enable_shared_from_this<Run> {
public:
    void resume();
    void halt();

private:
    friend class Hook;

    std::vector<Registration> _runHooks; // still to be called, the next one last
    std::function<void(bool)> _callback;
};
