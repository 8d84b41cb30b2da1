#include "ui/input/InputManager.h"

#include "core/config/Config.h"
#include "engine/base/Static.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"

#include <algorithm>

using namespace engine;

static Static<Event<>> escapeEvent, pauseEvent, focusEvent;
static Static<std::vector<Ref<Component>>> ignoringBackKey;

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

void InputManager::IgnoreBackKeyWhileActive(const Ref<Component> &component) {
    std::erase_if(*ignoringBackKey, [](const Ref<Component> &each) { return !each; });
    ignoringBackKey->push_back(component);
}

void InputManager::update() {
    const auto isActive = [](const Ref<Component> &each) { return each && each->isActive(); };
    if (Input::wentDown("Escape") && Config::HardwarePlatform() == HardwarePlatform::Android &&
        std::ranges::none_of(*ignoringBackKey, isActive))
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
