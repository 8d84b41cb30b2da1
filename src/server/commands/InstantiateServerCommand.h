#pragma once

#include "core/actions/ActionItem.h"

// A step that sends a command without arguments of its own, and may call a component when the answer is there. A
// sequence doesn't go on after it.
class InstantiateServerCommand : public ActionItem {
    REGISTERED;

public:
    void run(std::function<void()> callback) override;

private:
    std::string _className; // such as "ServerBase.EventSync"
    engine::Ref<engine::Component> _callbackComponent;
    std::string _callbackMethod; // takes no arguments
};
