/*
 * Dresses one piece of the bar from its row: sprites by its place, then the fill by its progress.
 */
#include "progression/milestones/ChickletFillBar.h"

#include "engine/draw/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletFillBar, MonoChicklet) {
    field("_topContainer", &ChickletFillBar::_topContainer).required();
    field("_bottomContainer", &ChickletFillBar::_bottomContainer).required();
    field("_topFill", &ChickletFillBar::_topFill).required();
    field("_bottomFill", &ChickletFillBar::_bottomFill).required();
    field("_fillbar", &ChickletFillBar::_fillbar).required();
    field("_containerImage", &ChickletFillBar::_containerImage).required();
    field("_fillContainer", &ChickletFillBar::_fillContainer).required();
}

TieInDataSource ChickletFillBar::process(TieInDataSource d) {
    // Halves the height only once, though a cell may be processed again: 80 becomes 40 and stays
    // 40.
    if (d.getBool("last") && !std::exchange(_last, true)) {
        _fillContainer->setPreferredHeight(_fillContainer->preferredHeight() / 2);
        _fillbar->setSprite(_bottomFill);
        _containerImage->setSprite(_bottomContainer);
    }
    // Runs after the "last" case, so a piece that is both gets the top's sprites at half height.
    if (d.getBool("first")) {
        _fillbar->setSprite(_topFill);
        _containerImage->setSprite(_topContainer);
    }
    const float goal = d.getFloat("goal"), current = d.getFloat("current");
    // Divides only when 0 < current < goal, so a goal of 0 is harmless; 5 of 20 gives 0.25.
    _fillbar->setFillAmount(d.getBool("claimed") || goal <= current ? 1 : current > 0 ? current / goal : 0);
    return d;
}
