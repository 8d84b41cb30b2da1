#include "social/friends/SharedToast.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/Button.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr float shownY = 272, hiddenY = -10;
constexpr float slideSeconds = 1, staySeconds = 3;

} // namespace

REGISTER(SharedToast, MonoStateMachine) {
    field("_container", &SharedToast::_container).required();
    field("_actionButton", &SharedToast::_actionButton).required();
    method("close", &SharedToast::close);
    method("action", &SharedToast::action);
    state<StateAction>("StateAction");
    state<StateActionComplete>("StateActionComplete");
}

Ref<SharedToast> SharedToast::Make(std::string_view userid, std::string_view text, Action closeAction,
                                   Action buttonAction, std::string_view actionIcon, Action callback) {
    const Object made = Helpers::create("shared/sharedToast");
    TransformExtensions::SetCanvasLayer(*made, CanvasManager::Layer::TopMost);
    const auto toast = made->component<SharedToast>();
    toast->_closeAction = std::move(closeAction);
    toast->_buttonAction = std::move(buttonAction);
    toast->_callback = std::move(callback);
    ValueMap data{{"avatar", userid}, {"text", text}};
    toast->_actionButton->setActive(bool(toast->_buttonAction));
    if (toast->_buttonAction) {
        toast->toState<StateAction>();
        data.set("actionItem", actionIcon);
    }
    made->component<TieInDispatcher>()->dispatch(data);
    return toast;
}

void SharedToast::started() {
    SoundPlayer::PlaySound("sfxToastSound");
    moveAnchoredY(_container, shownY, slideSeconds);
    if (const auto button = _actionButton->componentBelow<Button>()) {
        button->setInteractable(false); // it may come up below a finger that was on its way elsewhere
        after(slideSeconds, button.get(), [button] { button->setInteractable(true); });
    }
    after(slideSeconds + staySeconds, this, [this] { slideDown(); });
}

void SharedToast::close() {
    slideDown();
    if (const Action closeAction = std::exchange(_closeAction, nullptr))
        closeAction();
}

void SharedToast::action() {
    toState<StateActionComplete>();
    close();
    if (const Action buttonAction = std::exchange(_buttonAction, nullptr))
        buttonAction();
}

void SharedToast::slideDown() {
    if (std::exchange(_down, true))
        return;
    motion::kill(_container);
    moveAnchoredY(_container, hiddenY, slideSeconds).onComplete(this, [this] { object().destroy(); });
}

void SharedToast::onDestruction() {
    MonoStateMachine::onDestruction();
    if (_callback)
        Game::WaitOneFrame(std::exchange(_callback, nullptr));
}
