#pragma once

#include "ui/modals/MonoModal.h"

class MonoTray;

// The player's achievements, a cell for each row of "achievement_groups". The settings open it.
class ModalAchievements : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalAchievements> Make();

    void scrollToGroup(int groupType); // the groups are numbered from 1, in the order of their table

private:
    engine::Ref<MonoTray> _tray;
};
