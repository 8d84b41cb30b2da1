#pragma once

#include "core/states/MonoStateMachine.h"

// A word from another player that slides up over the lobby for a few seconds: a face, a text, and perhaps one button.
// `P2PListener` shows one at a time.
class SharedToast : public MonoStateMachine {
    REGISTERED;

public:
    using Action = std::function<void()>;

    // Any action may be null. `closeAction` runs at a tap on the toast or its button; `callback` runs exactly once,
    // when the toast has gone, also with its scene.
    static engine::Ref<SharedToast> Make(std::string_view userid, std::string_view text, Action closeAction,
                                         Action buttonAction, std::string_view actionIcon, Action callback);

    void close();
    void action();

    void started() override;

protected:
    void onDestruction() override;

private:
    struct StateAction : MonoState {};
    struct StateActionComplete : MonoState {};

    void slideDown();

    Object _container;
    Object _actionButton;
    Action _closeAction;
    Action _buttonAction;
    Action _callback;
    bool _down = false;
};
