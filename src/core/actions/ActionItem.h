#pragma once

#include "engine/object/Component.h"
#include "engine/value/Value.h"

#include <span>
#include <vector>

// One authored argument: a flag, a text or a number. It becomes what the parameter takes when the call is made.
using Primitive = engine::Value;

// One step of behaviour that a template authors instead of code. It says when it is done; one that can't do its work
// logs why and ends its sequence.
class ActionItem : public engine::Component {
    REGISTERED;

public:
    virtual void run(std::function<void()> /*callback*/) {}

protected:
    bool isChosen() const { return _choiceIndex >= 0 && std::size_t(_choiceIndex) < _choices.size(); }
    // Calls the chosen method with the authored arguments. Without an object it must be a static one.
    bool call(const engine::ClassInfo &kind, engine::Registered *object) const;
    void complain(std::string_view reason) const;

    std::vector<Primitive> args;
    std::vector<std::string> _choices;
    int _choiceIndex = 0;
};
