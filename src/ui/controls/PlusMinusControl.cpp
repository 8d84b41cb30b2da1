/*
 * Keeps a number within bounds and shows it in a counting text and an input. Steps and typed
 * numbers go through `setValue`, which clamps, raises the event and then refreshes texts and
 * buttons. `created` finds the text and the input, which has to happen before the first refresh in
 * `started`.
 */
#include "ui/controls/PlusMinusControl.h"

#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/ui/Button.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

REGISTER(PlusMinusControl, Component) {
    field("value", &PlusMinusControl::_value);
    field("minValue", &PlusMinusControl::_minValue);
    field("maxValue", &PlusMinusControl::_maxValue);
    field("incrementSmall", &PlusMinusControl::incrementSmall);
    field("incrementBig", &PlusMinusControl::incrementBig);
    field("_buttonMinusBig", &PlusMinusControl::_buttonMinusBig);
    field("_buttonMinusSmall", &PlusMinusControl::_buttonMinusSmall);
    field("_buttonPlusSmall", &PlusMinusControl::_buttonPlusSmall);
    field("_buttonPlusBig", &PlusMinusControl::_buttonPlusBig);
    method("tapMinusBig", &PlusMinusControl::tapMinusBig);
    method("tapMinusSmall", &PlusMinusControl::tapMinusSmall);
    method("tapPlusSmall", &PlusMinusControl::tapPlusSmall);
    method("tapPlusBig", &PlusMinusControl::tapPlusBig);
    method("onTextEdited", &PlusMinusControl::onTextEdited);
    method("setActiveState", &PlusMinusControl::setActiveState);
}

void PlusMinusControl::created() {
    _text = object().componentBelow<PolishingTextTween>();
    _input = object().componentBelow<InputField>();
}

void PlusMinusControl::setValue(std::int64_t value) {
    // Compared in 64 bits, so a step beyond the range of int can't wrap around: with the default
    // upper bound, 2147483647 + 10 stays 2147483647.
    _value = value < _minValue ? _minValue : int(std::min<std::int64_t>(value, _maxValue));
    onValueChanged.raise(int(_value));
    valueWasupdated();
}

void PlusMinusControl::setMaxValue(int maxValue) {
    _maxValue = maxValue;
    // Runs the present value through the new bound: 50 becomes 20 when the bound drops to 20. The
    // event is raised even if the value stays the same.
    setValue(_value);
}

void PlusMinusControl::onTextEdited(const std::string &text) {
    const auto typed = convert::parseInteger(text);
    if (typed)
        setValue(*typed);
    // Also done for text that is no number, which puts the old value back in the input.
    showNumber();
    if (typed)
        onValueChanged.raise(int(_value));
}

void PlusMinusControl::setActiveState(bool on) {
    // `Button` is the class's own alias for a reference here, so an entry may be null.
    for (const Button &button : {_buttonMinusBig, _buttonMinusSmall, _buttonPlusSmall, _buttonPlusBig})
        if (button)
            button->object().setActive(on);
    if (_input)
        _input->setInteractable(on);
}

void PlusMinusControl::valueWasupdated() {
    countToNumber();
    // At the lower bound both minus buttons are disabled. Just above it the big one still works,
    // since `setValue` cuts the step short: 3 − 10 gives 0 with a lower bound of 0.
    for (const Button &minus : {_buttonMinusBig, _buttonMinusSmall})
        if (minus)
            minus->setInteractable(_minValue < _value);
    for (const Button &plus : {_buttonPlusSmall, _buttonPlusBig})
        if (plus)
            plus->setInteractable(_value < _maxValue);
}

// The input and the counting text may share a label, so the input learns the number when the count is over.
void PlusMinusControl::countToNumber() {
    // Without a counting text there is no end of a count to wait for, so the input is written at
    // once.
    if (!_text)
        return showNumber();
    // The control may be gone when the count ends, so the callback checks its reference. A focused
    // input is left alone, or the count would overwrite what is being typed.
    _text->setValue(_value, PolishingTextTween::AnimationMode::Default, [control = Ref(this)] {
        if (control && control->_input && !control->_input->isFocused())
            control->showNumber();
    });
}

void PlusMinusControl::showNumber() {
    if (_input)
        _input->setTextSilently(std::to_string(_value));
    if (_text)
        _text->setValue(_value, PolishingTextTween::AnimationMode::Never);
}
