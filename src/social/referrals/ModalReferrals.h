#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class InputField;
}
class MLDisplay;
class MonoTray;

// The screen for bringing friends: the player's own link and the ways to pass it on, what a friend can be worth, and
// those who have come, each with a prize for every goal.
class ModalReferrals : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalReferrals> Make();

    void tapShare();
    void tapInvite();
    void tapRewardInfo();

private:
    void showButtons();
    void determineReferralURL();
    void showLink();
    void fillPlayers();

    Object _buttonShare;
    Object _buttonInvite;     // through the social network
    Object _buttonInviteQuor; // through the web portal; never shown, and a template may leave it out
    engine::Ref<engine::InputField> _myURL;
    engine::Ref<MonoTray> _playerTray;
    engine::Ref<MLDisplay> _maxPayout;
};
