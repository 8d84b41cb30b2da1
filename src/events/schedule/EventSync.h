#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>
#include <vector>

// The live events of the current context.
// Stand-in: it asks for nothing, and no event runs unless one is added.
class EventSync : public engine::Component {
    REGISTERED;

public:
    struct Event {
        int id = 0;
        int type = 0;
        int subType = 0;
        bool running = false;
        int theme = 0; // a row of "event_themes"
    };

    // Asks the game server for the events.
    static void BootStrap(const std::function<void()> &callback) { callback(); }

    void add(const Event &event) { _events.push_back(std::make_shared<Event>(event)); }
    std::vector<std::shared_ptr<Event>> events() const { return _events; }
    // The running event of that type; none when there is none.
    std::shared_ptr<Event> findCurrentEvent(int type) const;

private:
    std::vector<std::shared_ptr<Event>> _events;
};
