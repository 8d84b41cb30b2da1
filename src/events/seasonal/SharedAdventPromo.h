#pragma once

#include "engine/object/Component.h"

namespace engine {
class Text;
}

// The lobby's way to the advent calendar. Its label changes once the tree is finished.
class SharedAdventPromo : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedAdventPromo> Make();

    void tapLobbyPromo();
    void started() override;

private:
    void changeText();

    engine::Ref<engine::Text> _buttonText;
    int _subType = 0;
    engine::Subscription _changes;
};
