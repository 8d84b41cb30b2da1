#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>

// The live events of the current context.
class EventSync : public engine::Component {
public:
    struct Event {
        int id = 0;
        int subType = 0;
        bool running = false;
    };

    // Asks the game server for the events. There are none so far.
    static void BootStrap(const std::function<void()> &callback) { callback(); }

    // The running event of that type; none when there is none.
    std::shared_ptr<Event> findCurrentEvent(int) const { return nullptr; }
};
