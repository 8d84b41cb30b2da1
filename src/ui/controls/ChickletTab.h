#pragma once

#include "engine/draw/Graphic.h"
#include "ui/controls/TabControl.h"

// The tab of the kit: shows the object of its state, and writes its label in a colour that can be read on it.
class ChickletTab : public TabControl::Tab {
    REGISTERED;

public:
    struct StateActive : MonoState {};
    struct StateInactive : MonoState {};

    void setActive(bool active) override;

protected:
    void onCreation() override;

private:
    engine::Ref<engine::Graphic> _label;
    engine::Colour _activeColour;
    engine::Colour _inactiveColour;
};
