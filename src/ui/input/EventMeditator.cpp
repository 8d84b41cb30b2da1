#include "ui/input/EventMeditator.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "ui/input/InputManager.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

Static<bool> escapePaused;

// Null when there is none, or while it is paused.
Ref<IBackReceiver> receiverInFront() {
    using enum CanvasManager::Layer;
    for (const auto layer : {DoNotDestroy, TopMost, Modal, UI, BottomMost}) {
        const auto receivers = CanvasManager::GetLayer(layer)->componentsBelow<IBackReceiver>();
        if (receivers.empty())
            continue;
        const auto modal = receivers.back().as<MonoModal>();
        return modal && modal->isPaused() ? nullptr : receivers.back();
    }
    return nullptr;
}

} // namespace

REGISTER(EventMeditator, Component) {}

void EventMeditator::escapeSetPaused() {
    *escapePaused = true;
}

void EventMeditator::escapeSetUnpaused() {
    *escapePaused = false;
}

void EventMeditator::created() {
    listen(InputManager::InputEscapeEvent(), [this] { escapePressed(); });
}

void EventMeditator::escapePressed() {
    const auto receiver = *escapePaused ? nullptr : receiverInFront();
    if (!receiver)
        return;
    if (const auto stack = ModalStack::Current(); stack && stack->holds(receiver.as<StackableModal>()))
        stack->onBackKey.raise();
    else
        receiver->processBackInput();
}

void EventMeditator::keyDown(const KeyEvent &event) {
    if ((event.is("Return") || event.is("Keypad Enter")) && !event.repeated)
        if (const auto modal = receiverInFront().as<MonoModal>())
            modal->processReturnInput();
}
