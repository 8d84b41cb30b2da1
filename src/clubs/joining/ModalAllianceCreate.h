#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class InputField;
}
class MarrowenMLNode;
class MLDisplay;
class ToggleStateButton;

// Founds a club: asks for its name, its description and who may join, and shows the price. The new club's screen takes
// its place.
class ModalAllianceCreate : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<StackableModal> Make();

    void toggle0(bool isOn) { toggle(0, isOn); }
    void toggle1(bool isOn) { toggle(1, isOn); }
    void toggle2(bool isOn) { toggle(2, isOn); }
    void tapCreate();

protected:
    void onMake() override;

private:
    void toggle(int rule, bool isOn);
    void showCost();

    engine::Ref<engine::InputField> _name;
    engine::Ref<engine::InputField> _description;
    std::vector<engine::Ref<ToggleStateButton>> _toggles;
    engine::Ref<MLDisplay> _costDisplay;

    std::shared_ptr<MarrowenMLNode> _cost;
    int _joinRules = 0;
    bool _pressedCreate = false; // from the tap until the answer, or until the player won't pay
};
