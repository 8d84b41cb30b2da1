/*
 * Turns the text of a field into whole numbers for an owner that holds the value. Typing raises
 * onUpdated only when the text is an int, and a button raises a step. The owner answers with
 * updateInput(), which sets the buttons and rewrites the text silently, so no second event
 * follows.
 */
#include "editor/bars/IncrementInputArea.h"

#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/ui/Button.h"
#include "engine/value/Convert.h"

#include <algorithm>
#include <climits>
#include <utility>

using namespace engine;

REGISTER(IncrementInputArea, Component) {
    field("_input", &IncrementInputArea::_input).required();
    field("_downButton", &IncrementInputArea::_downButton).required();
    field("_upButton", &IncrementInputArea::_upButton).required();
    field("_hasMin", &IncrementInputArea::_hasMin);
    field("_min", &IncrementInputArea::_min);
    field("_hasMax", &IncrementInputArea::_hasMax);
    field("_max", &IncrementInputArea::_max);
    method("tapIncrement", &IncrementInputArea::tapIncrement);
}

void IncrementInputArea::started() {
    listen(_input->change, [this](const std::string &) { inputValueUpdated(); });
}

void IncrementInputArea::updateInput(int value) {
    checkButtons(value);
    // Writing the same number again would move the caret of whoever is typing it.
    if (!_input->isFocused() || number() != value)
        _input->setTextSilently(std::to_string(value));
}

const std::string &IncrementInputArea::getInput() const {
    return _input->text();
}

std::optional<int> IncrementInputArea::number() const {
    const auto number = convert::parseInteger(getInput());
    // The parsed number can be wider than an int: 3000000000 counts as no number instead of being
    // cut down.
    return number && std::in_range<int>(*number) ? std::optional(int(*number)) : std::nullopt;
}

int stepped(int value, int step) {
    // Adding in 64 bits keeps the sum from overflowing before it is clamped: INT_MAX and 1 give
    // INT_MAX.
    return int(std::clamp<std::int64_t>(std::int64_t(value) + step, INT_MIN, INT_MAX));
}

void IncrementInputArea::checkButtons(int value) {
    checkMin(value);
    checkMax(value);
}

void IncrementInputArea::checkMin(int value) {
    // Without a bound the button is left as it is. With _min at 1, a value of 1 greys it and 2
    // frees it.
    if (_hasMin)
        _downButton->setInteractable(value > _min);
}

void IncrementInputArea::checkMax(int value) {
    if (_hasMax)
        _upButton->setInteractable(value < _max);
}

void IncrementInputArea::inputValueUpdated() {
    // An empty field or a lone "-" raises nothing, so the owner keeps its last number.
    if (const auto typed = number())
        onUpdated.raise(*typed);
}
