#pragma once

#include "engine/object/Component.h"

// Pushes an element out of the safe area towards a corner or an edge of the screen, by the margins on that side.
class ScreenAlignment : public engine::Component {
    REGISTERED;

public:
    enum class AlignTo { TopLeft, TopMiddle, TopRight, MiddleLeft, MiddleRight, BottomLeft, BottomMiddle, BottomRight };

    void pin();

    void started() override;

private:
    AlignTo _alignTo = AlignTo::TopMiddle;
};
