#pragma once

#include "engine/object/Component.h"

#include <optional>

namespace engine {
class Button;
class InputField;
} // namespace engine

// A whole number to type in, between a down and an up button; "editor/numberInput" is one. It keeps no value: its owner
// hears what was typed or stepped, and says what to show. The bounds only grey the buttons.
class IncrementInputArea : public engine::Component {
    REGISTERED;

public:
    void updateInput(int value); // raises nothing
    const std::string &getInput() const;
    std::optional<int> number() const; // none while something else stands in the field, or nothing
    void checkButtons(int value);
    void tapIncrement(int step) { onIncrement.raise(step); }
    // Calls these methods of its owner, one with what was typed, the other with a step.
    template <class T> void tell(T &owner, void (T::*update)(int), void (T::*increment)(int)) {
        onUpdated.listen(&owner, [&owner, update](int typed) { (owner.*update)(typed); });
        onIncrement.listen(&owner, [&owner, increment](int step) { (owner.*increment)(step); });
    }

    void started() override;

    engine::Event<int> onIncrement; // the step
    engine::Event<int> onUpdated;   // at each keystroke that leaves a whole number

private:
    void checkMin(int value);
    void checkMax(int value);
    void inputValueUpdated();

    engine::Ref<engine::InputField> _input;
    engine::Ref<engine::Button> _downButton;
    engine::Ref<engine::Button> _upButton;
    bool _hasMin = false;
    int _min = 0;
    bool _hasMax = false;
    int _max = 0;
};

// Their sum, or the nearest int.
int stepped(int value, int step);
