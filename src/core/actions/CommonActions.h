#pragma once

#include "engine/object/Component.h"

// Static methods that templates and tutorials call by name; see `CallStaticMethod`.
class CommonActions : public engine::Component {
    REGISTERED;

public:
    static void UseBonusCode(std::string code);
    static void PlaySound(std::string sound);
    // Finds objects that are shown; others it leaves alone.
    static void SetSceneObjectActive(std::string targetName, bool active);
};
