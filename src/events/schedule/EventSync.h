#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>
#include <vector>

// The live events of the current context.
// Stand-in: it asks for nothing, and no event runs.
class EventSync : public engine::Component {
public:
    struct Event {
        int id = 0;
        int subType = 0;
        bool running = false;
        int theme = 0; // a row of "event_themes"
    };

    // Asks the game server for the events.
    static void BootStrap(const std::function<void()> &callback) { callback(); }

    std::vector<std::shared_ptr<Event>> events() const { return {}; }
    // The running event of that type; none when there is none.
    std::shared_ptr<Event> findCurrentEvent(int) const { return nullptr; }
};
