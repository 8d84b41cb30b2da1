#include "engine/motion/Motion.h"

#include "engine/base/Time.h"
#include "engine/motion/AnimationController.h"
#include "engine/motion/Movements.h"

namespace engine {

template <class Function> static void eachOn(const Ref<Object> &target, Function &&function) {
    if (target.handle() != Handle())
        Movements::all().each([&](Movement &movement) {
            if (movement.target.handle() == target.handle())
                function(movement);
        });
}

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

void motion::resumeAll() {
    Movements::all().each([](Movement &movement) {
        if (movement.held)
            goOn(movement);
        movement.held = false;
    });
}

void motion::step() {
    Movements::all().step();
    AnimationController::stepAll();
}

void motion::sceneEnds() {
    Movements::all().sceneEnds();
}

} // namespace engine
