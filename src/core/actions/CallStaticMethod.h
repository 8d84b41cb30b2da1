#pragma once

#include "core/actions/ActionItem.h"

// Calls a static method of a class, such as those of CommonActions.
class CallStaticMethod : public ActionItem {
    REGISTERED;

public:
    void run(std::function<void()> callback) override;

private:
    std::string _className;
};
