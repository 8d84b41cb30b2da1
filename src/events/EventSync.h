#pragma once

#include "engine/object/Component.h"

#include <memory>

// The live events of the current context.
class EventSync : public engine::Component {
public:
    struct Event {
        int id = 0;
        int subType = 0;
        bool running = false;
    };

    // The running event of that type; none when there is none.
    std::shared_ptr<Event> findCurrentEvent(int) const { return nullptr; }
};
