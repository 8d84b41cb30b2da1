/*
 * Counts the tokens of a bound expression, picks the first fitting entry in order of _minTokens,
 * and switches the entries on or off before filling the chosen one.
 */
#include "ui/rewards/MLDisplaySelector.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(MLDisplaySelector::FillDisplay, Registered) {
    field("_minTokens", &FillDisplay::_minTokens);
    field("_maxTokens", &FillDisplay::_maxTokens);
    field("_display", &FillDisplay::_display).required();
    field("_displayParent", &FillDisplay::_displayParent);
}

REGISTER(MLDisplaySelector, Component) {
    field("_displays", &MLDisplaySelector::_displays);
}

void MLDisplaySelector::process(const Value &data) {
    _ml = MLDisplayBase::expressionOf(data);
    const int count = int(_ml->tokens().size());
    std::ranges::stable_sort(_displays, {}, &FillDisplay::_minTokens);
    // In this order, every range that has the number comes before those for more.
    const auto chosen = std::ranges::find_if(
        _displays, [&](const FillDisplay &one) { return count < one._minTokens || count <= one._maxTokens; });
    for (auto one = _displays.begin(); one != _displays.end(); ++one)
        (one->_displayParent ? *one->_displayParent : one->_display->object()).setActive(one == chosen);
    if (chosen != _displays.end())
        chosen->_display->fillDisplay(_ml);
}
