#pragma once

#include "engine/base/Event.h"

#include <string>
#include <vector>

namespace engine {

// The web page that a web build runs in. Elsewhere it has no address, and scripts do nothing.
class HostPage {
public:
    virtual ~HostPage() = default;
    virtual std::string address() const { return where; }
    virtual void run(const std::string &script) { scripts.push_back(script); }
    // A text as a quoted value of a script, whatever stands in it.
    static std::string quote(const std::string &text);

    Event<> onUnload; // the player closes the page or leaves it

    std::string where;                // the stand-in's answer
    std::vector<std::string> scripts; // what it was asked
};

} // namespace engine
