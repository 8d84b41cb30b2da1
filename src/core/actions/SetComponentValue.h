#pragma once

#include "core/actions/ActionItem.h"

// Sets a field of a component from a text.
class SetComponentValue : public ActionItem {
    REGISTERED;

public:
    void run(std::function<void()> callback) override;

private:
    engine::Ref<engine::Component> component;
    std::string propertyName;
    std::string _value;
};
