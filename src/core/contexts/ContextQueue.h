#pragma once

#include "core/states/Hook.h"
#include "engine/object/Component.h"

#include <map>
#include <queue>

// What a screen context shows one after another when it opens: offers, notices, rewards. A step's hook holds it up or
// skips it.
class ContextQueue : public engine::Component {
    REGISTERED;

public:
    struct StepDefinition {
        std::string step; // its name
        std::function<void(std::function<void()> done)> action;
    };

    Hook &getHook(const std::string &step);
    bool completed() const { return _completed; }

    engine::Event<> onQueueStart;
    engine::Event<> onQueueComplete;

    void started() override;

protected:
    engine::Event<std::string> onQueueAfterStep; // with the name of one that wasn't skipped

    virtual void addSteps() = 0;
    void addStep(StepDefinition definition) { _queue.push(std::move(definition)); }

private:
    void goOn();

    std::queue<StepDefinition> _queue;
    std::map<std::string, Hook> _hooks;
    bool _completed = false;
};
