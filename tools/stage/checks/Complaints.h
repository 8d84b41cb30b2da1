#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace stage {

// What went wrong since the last line, and what the script has allowed to go wrong.
class Complaints {
public:
    // From now on logged errors and exceptions are complaints, until the process-wide state is reset.
    void listenToLog();
    // Drops the complaint if it contains a text that was allowed.
    void add(const std::string &complaint);
    void allow(const std::string &text) { _allowed.push_back(text); }

    bool hasAny() const { return !_open.empty(); }
    // Throws a Failure with all that were added, if there are any.
    void raise();
    // Prints them instead, each once, and keeps only their number for `raise`.
    void print(std::string_view line);

private:
    std::vector<std::string> _allowed;
    std::vector<std::string> _open;
    std::set<std::string> _printed;
};

} // namespace stage
