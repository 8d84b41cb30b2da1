#pragma once

#include "engine/object/SceneObject.h"

// Shows and hides several objects together, such as the parts of a shade.
class DimLayer : public engine::Component {
    REGISTERED;

public:
    void dimLayerSet(bool set);

private:
    std::vector<engine::Ref<engine::SceneObject>> _display;
};
