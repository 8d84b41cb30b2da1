#pragma once

#include "engine/object/Component.h"

class MarrowenML;
class TypeRow;
namespace engine {
class Text;
}

// A text that names the first mission of the whole table, by "priority", whose goal isn't met, and moves on when it is.
class MissionDisplay : public engine::Component {
    REGISTERED;

public:
    void refresh();
    std::shared_ptr<TypeRow> next(); // null when every goal is met
    static bool iClaimed(int missionId);

    void started() override;
    void destroyed() override;

private:
    void currentOnProgress(MarrowenML &goal);
    void stopWatching();

    engine::Ref<engine::Text> _missionText;
    std::vector<std::shared_ptr<TypeRow>> _Missions; // without the claimed ones at its head
    std::shared_ptr<TypeRow> _current;
    std::shared_ptr<MarrowenML> _currentMML;
};
