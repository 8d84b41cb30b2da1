#pragma once

#include "events/schedule/EventSync.h"

namespace engine {
class Text;
}

// The lobby's way to the advent calendar. It has a badge while there are ornaments to hang, and another label once the
// tree is finished.
class SharedAdventPromo : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedAdventPromo> Make();

    void tapLobbyPromo();
    void started() override;
    void update() override;

private:
    void changeText();

    engine::Ref<engine::Text> _buttonText;
    engine::Ref<engine::SceneObject> _toHang;
    EventSync::EventRef _event;
    int _checkedAt = 0; // the second of the server's clock
    engine::Subscription _changes;
};
