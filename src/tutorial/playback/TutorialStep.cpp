/*
 * Holds what the kinds of steps share: init ties a step to its run and to the run's pausing, play
 * stores the callback and makes the step active, and playCallback ends it.
 */
#include "tutorial/playback/TutorialStep.h"

#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "tutorial/playback/Tutorial.h"

using namespace engine;

REGISTER(TutorialStep, Component) {
    field("displayName", &TutorialStep::_displayName);
    field("version", &TutorialStep::version);
}

void TutorialStep::init(Tutorial &tutorial) {
    // A step that is played again listens already; a second round of listeners would call it
    // twice.
    if (std::exchange(parent, &tutorial))
        return;
    isPaused = tutorial.isPaused;
    listen(tutorial.onTutorialPaused, [this] { onTutorialPaused(); });
    listen(tutorial.onTutorialResumed, [this] { onTutorialResumed(); });
}

void TutorialStep::play(Callback callback, int step) {
    _step = step;
    _playCallback = std::move(callback);
    active = true;
}

void TutorialStep::playCallback() {
    if (!std::exchange(active, false))
        return;
    // The callback is taken out before the call, because it may lead to this same step being
    // played again, which stores a new one.
    if (const Callback callback = std::exchange(_playCallback, nullptr))
        callback();
}

Value TutorialStep::stepData() const {
    const Value data = parent ? parent->displayContent()["_steps"][displayName()] : Value();
    return data.isMap() ? data : Value();
}

Ref<Component> TutorialStep::findModuleByName(std::string_view name) {
    if (const Ref<SceneObject> context = Game::Context())
        for (const Ref<Component> &component : context->components<Component>())
            if (component->classInfo().shortName() == name)
                return component;
    return nullptr;
}
