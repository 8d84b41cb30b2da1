#pragma once

#include "engine/object/Component.h"

#include <string_view>

class ToggleStateButton;

// Makes radio buttons of the `ToggleStateButton`s below it: one is on, and a tap on that one changes nothing. Unless a
// choice was made before it starts, `_defaultToggle` is chosen.
class ToggleStateGroup : public engine::Component {
    REGISTERED;

public:
    using Toggle = engine::Ref<ToggleStateButton>;

    const Toggle &current() const { return _current; }
    void setToggle(Toggle button);         // null turns all off
    void setToggle(std::string_view name); // of a child, or a path below

    void started() override;

    engine::Event<Toggle> onToggleChanged;

private:
    std::vector<Toggle> buttons() const;

    Toggle _defaultToggle;
    Toggle _current;
    bool _wasSet = false;
};
