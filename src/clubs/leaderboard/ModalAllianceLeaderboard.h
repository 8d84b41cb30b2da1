#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class Text;
}
class ListLoader;
class MonoTray;

// The standings of the weekly club event, week by week, beside what the player's club mates have scored in this one.
class ModalAllianceLeaderboard : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<StackableModal> Make();

    void tapLeftClubs();  // the week before
    void tapRightClubs(); // the week after

protected:
    void onMake() override;

private:
    void fillClubs();
    void gotClubLeaders(const engine::Value &answer);
    void enableClubButtons(const engine::Value &answer);
    void fillContribs();

    engine::Ref<ListLoader> _gridClubs;
    engine::Ref<MonoTray> _gridContribs;
    Object _buttonLeftClubs;
    Object _buttonRightClubs;
    engine::Ref<engine::Text> _currentText;

    int _clubOffset = 0; // weeks back
};
