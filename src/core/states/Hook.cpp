/*
 * Walks through a copy of the registered callbacks: `run` fills the list, `resume` calls the next
 * one whose owner exists, and the final callback gets true at the end of the list or false from
 * `halt`.
 */
#include "core/states/Hook.h"

#include <algorithm>

Hook::Hook() : _run(std::make_shared<Run>()) {}

Hook::~Hook() {
    // A callback may still keep the run; a late answer then finds nothing to call.
    _run->_runHooks.clear();
    _run->_callback = nullptr;
}

Hook::Registration Hook::add(engine::Owner owner, Callback hook, int priority) {
    _hooks.push_back(std::make_shared<HookCallback>(HookCallback{std::move(owner), std::move(hook), priority}));
    return _hooks.back();
}

void Hook::remove(const Registration &hook) {
    std::erase(_hooks, hook);
}

void Hook::run(std::function<void(bool)> callback) {
    _run->_runHooks.assign(_hooks.rbegin(), _hooks.rend());
    // The list is used from its back. A(0), B(5), C(0) are reversed to C, B, A and sorted to C, A,
    // B, so B is called first, then A and C in the order they were added.
    std::ranges::stable_sort(_run->_runHooks, {}, &HookCallback::priority);
    _run->_callback = std::move(callback);
    resume();
}

void Hook::run(std::function<void()> onComplete, std::function<void()> onHalt) {
    run([onComplete = std::move(onComplete), onHalt = std::move(onHalt)](bool completed) {
        if (const auto &callback = completed ? onComplete : onHalt)
            callback();
    });
}

void Hook::resume() {
    _run->resume();
}

void Hook::halt() {
    _run->halt();
}

void Hook::Run::resume() {
    while (!_runHooks.empty()) {
        const Registration next = std::move(_runHooks.back());
        _runHooks.pop_back();
        if (next->owner.exists()) {
            const auto held = next->owner.hold();
            next->callback(shared_from_this());
            return;
        }
    }
    if (const auto callback = _callback) // a copy: it may run this hook again
        callback(true);
}

void Hook::Run::halt() {
    if (const auto callback = _callback)
        callback(false);
}
