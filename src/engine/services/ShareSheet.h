#pragma once

#include <string>
#include <vector>

namespace engine {

// The phone's own way of handing a text to another program.
class ShareSheet {
public:
    virtual ~ShareSheet() = default;
    virtual void share(const std::string &text, const std::string &, const std::string &) { shared.push_back(text); }

    std::vector<std::string> shared; // what the stand-in was asked
};

} // namespace engine
