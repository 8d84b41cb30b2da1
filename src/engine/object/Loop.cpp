/*
 * Runs one frame as a fixed sequence of stages and passes application-wide events on to the
 * components. The clock is set first, since the number of fixed steps is worked out from it.
 * Layout is finished before drawing, and a scene that was asked for is loaded last. The time left
 * over between fixed steps and the wish to quit live in one shared state that outlasts the frame.
 */
#include "engine/object/Loop.h"

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/input/Input.h"
#include "engine/layout/Layout.h"
#include "engine/motion/Motion.h"
#include "engine/net/Transfers.h"
#include "engine/object/Routine.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"

namespace engine {

namespace {

constexpr float fixedStep = 1.0f / 50;

struct State {
    float untilFixedStep = 0;
    bool wantsToQuit = false;
};
Static<State> state;

// Adds the frame's time to what earlier frames left, takes out the whole steps and keeps the rest.
// A frame of 0.05 s gives 2 steps and leaves 0.01 s; another of 0.015 s then gives 1. A short
// frame may give none.
int dueFixedSteps() {
    state->untilFixedStep += Time::frame();
    const int count = int(state->untilFixedStep / fixedStep);
    state->untilFixedStep -= float(count) * fixedStep;
    return count;
}

} // namespace

void Loop::frame(double seconds) {
    Time::beginFrame(seconds);
    Scene::startComponents();
    waiting::runNextFrame();
    Input::dispatch();
    Scene::startComponents();
    Scene::fixedSteps(dueFixedSteps());
    Scene::updates();
    waiting::runDue();
    routines::step();
    Transfers::finish();
    motion::step();
    Audio::step();
    Scene::startComponents();
    Scene::lateUpdates();
    Scene::destructions();
    Layout::finish();
    Renderer::draw();
    routines::endFrame();
    Scene::loadIfAsked();
}

template <class Callback> static void tellAll(Callback callback) {
    // The reference is checked at each turn, since a callback may have destroyed a component
    // further on.
    for (const Ref<Component> &component : Scene::all<Component>())
        if (component)
            guarded([&] { callback(*component); });
}

// Who has turned to another window may lift the finger there, and this one never hears of it.
void Loop::focus(bool focused) {
    if (!focused)
        Input::allPointersCanceled();
    tellAll([&](Component &component) { component.applicationFocused(focused); });
}

void Loop::pause(bool paused) {
    Audio::pause(paused);
    tellAll([&](Component &component) { component.applicationPaused(paused); });
}

void Loop::quit() {
    tellAll([](Component &component) { component.applicationQuits(); });
}

void Loop::askToQuit() {
    state->wantsToQuit = true;
}

bool Loop::wantsToQuit() {
    return state->wantsToQuit;
}

} // namespace engine
