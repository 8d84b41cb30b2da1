#pragma once

#include "core/actions/ActionItem.h"

// Calls a method of a component.
class CallComponentMethod : public ActionItem {
    REGISTERED;

public:
    void run(std::function<void()> callback) override;

private:
    engine::Ref<engine::Component> _component;
};
