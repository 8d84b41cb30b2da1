#include "ui/input/InputManager.h"

#include "core/config/Config.h"
#include "engine/base/Static.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"

using namespace engine;

static Static<Event<>> escapeEvent, pauseEvent, focusEvent;

REGISTER(InputManager, Component) {}

Event<> &InputManager::InputEscapeEvent() {
    return *escapeEvent;
}
Event<> &InputManager::InputApplicationPause() {
    return *pauseEvent;
}
Event<> &InputManager::InputApplicationFocus() {
    return *focusEvent;
}

void InputManager::update() {
    if (Input::wentDown("Escape") && Config::HardwarePlatform() == HardwarePlatform::Android)
        escapeEvent->raise();
}

void InputManager::applicationFocused(bool focus) {
    _focus = focus;
    if (_pause)
        focusEvent->raise();
}

void InputManager::applicationPaused(bool pause) {
    _pause = pause;
    if (!_focus)
        pauseEvent->raise();
}
