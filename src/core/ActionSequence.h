#pragma once

#include "core/ActionItem.h"

// Runs authored steps one after another, each when the one before is done.
class ActionSequence : public engine::Component {
    REGISTERED;

public:
    void run(); // from the first
    void doNext();

    void started() override;

private:
    void runItem();

    bool _playOnStart = false;
    std::vector<engine::Ref<ActionItem>> sequence;
    std::size_t _index = 0;
};
