/*
 * Turns the number of children into a column count for the grid, once at the start and again at
 * each call of updateGridConstaint().
 */
#include "ui/scenery/GridController.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(GridController, Component) {
    field("_contraintMin", &GridController::_contraintMin);
    field("_constraintMax", &GridController::_constraintMax);
    field("_numRows", &GridController::_numRows);
    method("updateGridConstaint", &GridController::updateGridConstaint);
}

void GridController::started() {
    _layout = object().component<GridGroup>();
    updateGridConstaint();
}

void GridController::updateGridConstaint() {
    if (!_layout)
        return;
    _childCount = float(object().childCount());
    // Seven children in 3 rows need 2.33 columns, which is rounded up to 3 so that no fourth row
    // begins. Without rows the upper bound is used, which also avoids a division by zero.
    const float needed = _numRows > 0 ? _childCount / _numRows : _constraintMax;
    const float columns = needed < _contraintMin    ? _contraintMin
                          : needed > _constraintMax ? _constraintMax
                                                    : std::ceil(needed);
    _layout->setConstraintCount(int(columns));
}
