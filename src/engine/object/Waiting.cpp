#include "engine/object/Waiting.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Repeating.h"

#include <deque>
#include <mutex>
#include <vector>

namespace engine {

namespace {

struct NextFrame {
    std::mutex mutex; // held to append and to take, never while a callback runs
    std::deque<std::function<void()>> callbacks;
};
Static<NextFrame> next;

struct Due {
    float seconds;
    Owner owner;
    std::function<void()> once; // either this, for as long as it is wanted,
    std::shared_ptr<bool> wanted;
    std::function<bool()> repeated; // or this
    double time = 0;
    std::uint64_t order = 0;
    std::uint64_t notBefore = 0; // frame

    friend bool operator<(const Due &a, const Due &b) {
        return a.time != b.time ? a.time > b.time : a.order > b.order; // the heap's top is the earliest
    }
};

struct Delays {
    std::vector<Due> heap;
    std::uint64_t order = 0;
};
Static<Delays> delays;

void schedule(Due due) {
    due.time = Time::game() + std::max(0.0f, due.seconds);
    due.order = ++delays->order;
    due.notBefore = Time::frames() + 1;
    delays->heap.push_back(std::move(due));
    std::push_heap(delays->heap.begin(), delays->heap.end());
}

void run(Due due) {
    if (!due.owner.exists())
        return;
    const auto held = due.owner.hold();
    if (due.repeated) {
        bool again = false;
        guarded([&] { again = due.repeated(); });
        if (again)
            schedule(std::move(due));
    } else if (*due.wanted) {
        due.wanted.reset();
        guarded(due.once);
    }
}

} // namespace

void nextFrame(std::function<void()> callback) {
    if (!callback)
        return;
    const std::lock_guard lock(next->mutex);
    next->callbacks.push_back(std::move(callback));
}

void waiting::runNextFrame() {
    const auto take = [] {
        const std::lock_guard lock(next->mutex);
        auto callback = std::move(next->callbacks.front());
        next->callbacks.pop_front();
        return callback;
    };
    std::size_t count;
    {
        const std::lock_guard lock(next->mutex);
        count = next->callbacks.size();
    }
    while (count-- > 0)
        if (!guarded(take()))
            return;
}

Delay after(float seconds, Owner owner, std::function<void()> callback) {
    Delay delay;
    if (!callback) {
        log::error("Trying to schedule a null callback!");
        return delay;
    }
    auto wanted = std::make_shared<bool>(true);
    delay._wanted = wanted;
    schedule({seconds, std::move(owner), std::move(callback), std::move(wanted), nullptr});
    return delay;
}

void every(float seconds, Owner owner, std::function<bool()> callback) {
    schedule({seconds, std::move(owner), nullptr, nullptr, std::move(callback)});
}

void waiting::runDue() {
    std::vector<Due> tooEarly; // asked for in this very frame
    auto &heap = delays->heap;
    while (!heap.empty() && heap.front().time <= Time::game()) {
        std::pop_heap(heap.begin(), heap.end());
        Due due = std::move(heap.back());
        heap.pop_back();
        if (due.notBefore > Time::frames())
            tooEarly.push_back(std::move(due));
        else
            run(std::move(due));
    }
    for (Due &due : tooEarly) {
        heap.push_back(std::move(due));
        std::push_heap(heap.begin(), heap.end());
    }
}

void Delay::cancel() {
    if (const auto wanted = _wanted.lock())
        *wanted = false;
}

bool Delay::isPending() const {
    const auto wanted = _wanted.lock();
    return wanted && *wanted;
}

} // namespace engine
