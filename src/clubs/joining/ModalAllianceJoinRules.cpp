/*
 * Makes a group of toggles behave as a single choice and reports it on saving. Each tap goes
 * through toggle, which updates _current and then redraws the whole group with ShowRule; the
 * founding screen uses ShowRule for its own toggles too.
 */
#include "clubs/joining/ModalAllianceJoinRules.h"

#include "engine/object/Register.h"
#include "ui/controls/ToggleStateButton.h"

using namespace engine;

REGISTER(ModalAllianceJoinRules, MonoModal) {
    field("_toggles", &ModalAllianceJoinRules::_toggles);
    method("toggle0", &ModalAllianceJoinRules::toggle0);
    method("toggle1", &ModalAllianceJoinRules::toggle1);
    method("toggle2", &ModalAllianceJoinRules::toggle2);
    method("tapSave", &ModalAllianceJoinRules::tapSave);
}

Ref<ModalAllianceJoinRules> ModalAllianceJoinRules::Make(int current, std::function<void(int)> choice) {
    const auto picker = open<ModalAllianceJoinRules>("modal/modalAllianceJoinRules");
    if (!picker)
        return nullptr;
    picker->_choice = std::move(choice);
    picker->toggle(current, true);
    return picker;
}

void ModalAllianceJoinRules::ShowRule(const Toggles &toggles, int rule) {
    // Silent, because a normal switch would call toggle again from within itself.
    for (std::size_t place = 0; place < toggles.size(); ++place)
        toggles[place]->toggleStateSilent(int(place) == rule);
}

void ModalAllianceJoinRules::toggle(int rule, bool isOn) {
    if (isOn)
        set(rule);
    // Also needed after switching off: with rule 1 chosen, a tap on its toggle leaves _current at
    // 1 and lights it again.
    ShowRule(_toggles, _current);
}

void ModalAllianceJoinRules::tapSave() {
    if (_choice)
        _choice(_current);
    close();
}
