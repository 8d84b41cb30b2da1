#include "engine/object/Routine.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/SceneObject.h"

#include <list>

namespace engine {

namespace {

struct Run {
    Ref<Component> owner;
    Routine routine;
    Routine::Handle handle;
    std::shared_ptr<bool> wanted;
    std::uint64_t waitsSince; // frame
};
Static<std::list<Run>> runs;

// True when it has come to its end.
bool advance(Run &run) {
    run.waitsSince = Time::frames();
    run.handle.resume();
    return run.handle.done();
}

// Whoever can't tell whether it is ready ends like a routine that fails.
bool isReady(Run &run) {
    bool ready = false;
    if (!guarded([&] { ready = run.handle.promise().ready(); }))
        *run.wanted = false;
    return ready;
}

void stepAll(bool endOfFrame) {
    // Routines begun meanwhile stand at the end of the list and wait for their next frame.
    for (auto run = runs->begin(); run != runs->end();) {
        const auto &promise = run->handle.promise();
        const bool dropped = !*run->wanted || !run->owner.exists();
        const bool due = !dropped && promise.atEndOfFrame == endOfFrame && run->owner->object().isActive() &&
                         (endOfFrame || run->waitsSince < Time::frames()) && isReady(*run);
        if (dropped || (due && advance(*run)))
            run = runs->erase(run);
        else
            ++run;
    }
}

} // namespace

RoutineRun Component::run(Routine routine) {
    RoutineRun token;
    const auto wanted = std::make_shared<bool>(true);
    token._run = wanted;
    const Routine::Handle handle = routine.release();
    Run &run = runs->emplace_back(Run{this, Routine(handle), handle, wanted, 0});
    const auto place = std::prev(runs->end());
    if (advance(run))
        runs->erase(place);
    return token;
}

void RoutineRun::stop() {
    if (const auto run = _run.lock())
        *run = false;
}

RoutineWait seconds(float duration) {
    return {[due = Time::game() + double(duration)] { return Time::game() >= due; }};
}

void routines::step() {
    stepAll(false);
}

void routines::endFrame() {
    stepAll(true);
}

void routines::endGone() {
    runs->remove_if([](const Run &run) { return !run.owner.exists(); });
}

} // namespace engine
