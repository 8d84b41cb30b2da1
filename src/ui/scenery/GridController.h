#pragma once

#include "engine/layout/GridGroup.h"

// Gives the grid on its object as many columns as its children need to fill `_numRows` rows, within two bounds.
class GridController : public engine::Component {
    REGISTERED;

public:
    // To be called when children have come or gone.
    void updateGridConstaint();

    void started() override;

private:
    float _contraintMin = 1;
    float _constraintMax = 1;
    float _numRows = 1;

    float _childCount = 0;
    engine::Ref<engine::GridGroup> _layout;
};
