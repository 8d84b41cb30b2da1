#pragma once

#include "ui/modals/StackableModal.h"

class MonoTray;
namespace engine {
class Text;
}

// The board with today's missions, those that can be claimed first, and the time until the next ones at midnight UTC.
class ModalMissions : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMissions> Make();

private:
    void tick();
    void populateTray();

    engine::Ref<engine::Text> _timeLeftText;
    engine::Ref<MonoTray> _tray;
};
