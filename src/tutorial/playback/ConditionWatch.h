#pragma once

#include "engine/base/Event.h"

#include <string_view>

class MarrowenML;

// Waits for a condition of the markup language, as long as it lives.
class ConditionWatch {
public:
    ConditionWatch() = default;
    ConditionWatch(const ConditionWatch &) = delete;
    ~ConditionWatch() { stop(); }

    // Calls back once: at once if the condition holds, or else at the change that makes it hold.
    void start(std::string_view condition, engine::Owner owner, std::function<void()> onMet);
    void stop();

private:
    std::shared_ptr<MarrowenML> _condition;
    engine::Subscription _progress;
};
