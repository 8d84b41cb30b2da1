#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/object/BoundEvent.h"

// An on/off button that shows its child `StateOn` or `StateOff`; `ui/switch`, `ui/checkbox` and `ui/radio` are such.
// One that nobody has set is silently off when it starts.
//
//     _music->toggleStateSilent(isMusicOn);
//     listen(_music->onToggleStateChanged, [this](bool isOn, const auto &) { switchMusic(isOn); });
//
// A template can listen too: `<use template="ui/switch" change="#settings.switchMusic($)"/>`.
class ToggleStateButton : public MonoStateMachine {
    REGISTERED;

public:
    struct StateOn;
    struct StateOff;

    bool toggleState() const;
    // These raise the event, also when the state stays the same.
    void setToggleState(bool on);
    void toggle() { setToggleState(!toggleState()); }
    void toggleStateOn() { setToggleState(true); }
    void toggleStateOff() { setToggleState(false); }
    void toggleStateSilent(bool on);

    void started() override;

    engine::BoundEvent<bool, engine::Ref<ToggleStateButton>> onToggleStateChanged;

private:
    struct ParentState;

    void change(bool on, const engine::ValueMap &parameters);
};

struct ToggleStateButton::ParentState : MonoStateMachine::ParentState<ToggleStateButton> {
    void enter(const engine::ValueMap &parameters) override;
};
struct ToggleStateButton::StateOn : ToggleStateButton::ParentState {};
struct ToggleStateButton::StateOff : ToggleStateButton::ParentState {};
