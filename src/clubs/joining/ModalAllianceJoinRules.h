#pragma once

#include "ui/modals/MonoModal.h"

class ToggleStateButton;

// Lets a club's leaders choose who may join: anybody, those who know the passcode, or nobody.
class ModalAllianceJoinRules : public MonoModal {
    REGISTERED;

public:
    using Toggles = std::vector<engine::Ref<ToggleStateButton>>; // one for each rule, in their order

    // `choice` gets the rule when the player saves, and is never called otherwise.
    static engine::Ref<ModalAllianceJoinRules> Make(int current, std::function<void(int)> choice);
    // Switches that rule's toggle on and the others off, silently.
    static void ShowRule(const Toggles &toggles, int rule);

    void toggle0(bool isOn) { toggle(0, isOn); }
    void toggle1(bool isOn) { toggle(1, isOn); }
    void toggle2(bool isOn) { toggle(2, isOn); }
    void set(int rule) { _current = rule; }
    void tapSave();

private:
    void toggle(int rule, bool isOn);

    Toggles _toggles;
    int _current = 0;
    std::function<void(int)> _choice;
};
