#pragma once

#include "engine/object/SceneObject.h"

// The objects of one theme of a screen, which are shown and hidden together. A screen keeps a list of these:
//
//     <_themes><ThemeObjects _themeObjects="#pumpkins, #bats"/><ThemeObjects _themeObjects="#snow"/></_themes>
class ThemeObjects : public engine::Registered {
    REGISTERED;

public:
    void setActive(bool active) const;

private:
    std::vector<engine::Ref<engine::SceneObject>> _themeObjects;
};
