#pragma once

#include "core/actions/ActionItem.h"

// Constructs an object of a class and lets it go: constructing it is what counts, as for commands.
class InstantiateClass : public ActionItem {
    REGISTERED;

public:
    void run(std::function<void()> callback) override;

private:
    std::string _className;
};
