#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>

// The live events of the current context.
// Stand-in: it asks for nothing, and no event runs.
class EventSync : public engine::Component {
public:
    struct Event {
        int id = 0;
        int subType = 0;
        bool running = false;
    };

    // Asks the game server for the events.
    static void BootStrap(const std::function<void()> &callback) { callback(); }

    // The running event of that type; none when there is none.
    std::shared_ptr<Event> findCurrentEvent(int) const { return nullptr; }
};
