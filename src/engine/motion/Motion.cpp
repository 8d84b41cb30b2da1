/*
 * Steers movements from outside: by target, all together, or once a frame. The calls set flags on
 * the entries of Movements, whose own step then moves them. There are two separate flags for
 * standing still, paused for one target and held for everything, so undoing one leaves the other
 * in force. A report in words is put together from the same entries.
 */
#include "engine/motion/Motion.h"

#include "engine/base/Time.h"
#include "engine/motion/Movements.h"
#include "engine/motion/Playback.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/SceneObject.h"
#include "engine/value/Enum.h"

namespace engine {

// Without this check an empty target would match the movements that have no target, such as plain
// sequences.
template <class Function> static void eachOn(const Ref<Object> &target, Function &&function) {
    if (target.handle() != Handle())
        Movements::all().each([&](Movement &movement) {
            if (movement.target.handle() == target.handle())
                function(movement);
        });
}

// Stamps the present frame on a movement that goes on; the callers do so only if it was really
// stopped.
static void goOn(Movement &movement) {
    movement.since = std::uint32_t(Time::frames());
}

void motion::kill(const Ref<Object> &target) {
    eachOn(target, [](Movement &movement) { movement.kill(); });
}

void motion::pause(const Ref<Object> &target) {
    eachOn(target, [](Movement &movement) { movement.paused = true; });
}

void motion::resume(const Ref<Object> &target) {
    eachOn(target, [](Movement &movement) {
        if (movement.paused)
            goOn(movement);
        movement.paused = false;
    });
}

void motion::pauseAll() {
    Movements::all().each([](Movement &movement) { movement.held = true; });
}

// What was stopped by pause stays stopped, since only held is cleared here.
void motion::resumeAll() {
    Movements::all().each([](Movement &movement) {
        if (movement.held)
            goOn(movement);
        movement.held = false;
    });
}

// A sequence, then its steps below it.
static void describe(const Movement &movement, const std::string &indent, std::vector<std::string> &lines) {
    // Steps that change nothing and hold no steps themselves get no line.
    const bool changes = movement.number || movement.value != MovedValue::Nothing;
    if (!changes && !movement.sequence)
        return;
    // The target may be a component or the scene object itself; either way the object's name is
    // shown.
    const Ref<Component> part = movement.target.as<Component>();
    const Ref<SceneObject> object = part ? Ref<SceneObject>(&part->object()) : movement.target.as<SceneObject>();
    const std::string what(movement.sequence ? "Sequence" : movement.number ? "Number" : enumName(movement.value));
    const int percent = int(std::lround(Playback(movement).elapsed() * 100));
    lines.push_back(indent + (object ? std::string(object->name()) + ": " : "") + what + ", " +
                    std::to_string(percent) + " %");
    for (const Movement *step = movement.firstStep; step; step = step->next)
        describe(*step, indent + "  ", lines);
}

std::vector<std::string> motion::inWords() {
    std::vector<std::string> lines;
    Movements::all().each([&](const Movement &movement) {
        if (movement.runs())
            describe(movement, "", lines);
    });
    return lines;
}

// Tweens and sequences move first, the controllers after them.
void motion::step() {
    Movements::all().step();
    AnimationController::stepAll();
}

void motion::sceneEnds() {
    Movements::all().sceneEnds();
}

} // namespace engine
