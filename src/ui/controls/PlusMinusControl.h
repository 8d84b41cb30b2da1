#pragma once

#include "engine/object/Component.h"

#include <limits>

namespace engine {
class Button;
class InputField;
} // namespace engine
class PolishingTextTween;

// A whole number between two bounds, changed by buttons in small and big steps or typed in; `ui/plusMinus` is one. The
// counting text and the input are found below it. Any of them, and any button, may be missing.
class PlusMinusControl : public engine::Component {
    REGISTERED;

public:
    int value() const { return _value; }
    // Both hold the value within the bounds and raise the event.
    void setValue(std::int64_t value);
    void setMaxValue(int maxValue);

    void tapMinusBig() { setValue(std::int64_t(_value) - incrementBig); }
    void tapMinusSmall() { setValue(std::int64_t(_value) - incrementSmall); }
    void tapPlusSmall() { setValue(std::int64_t(_value) + incrementSmall); }
    void tapPlusBig() { setValue(std::int64_t(_value) + incrementBig); }
    // What is no whole number leaves the value as it is.
    void onTextEdited(const std::string &text);

    void setActiveState(bool on); // off: only the number shows
    void valueWasupdated();       // refreshes the text and the buttons

    void created() override;
    void started() override { valueWasupdated(); }

    int incrementSmall = 1;
    int incrementBig = 10;
    engine::Event<int> onValueChanged;

private:
    using Button = engine::Ref<engine::Button>;

    void countToNumber();
    void showNumber();

    int _value = 0;
    int _minValue = 0;
    int _maxValue = std::numeric_limits<int>::max();
    Button _buttonMinusBig;
    Button _buttonMinusSmall;
    Button _buttonPlusSmall;
    Button _buttonPlusBig;
    engine::Ref<PolishingTextTween> _text;
    engine::Ref<engine::InputField> _input;
};
