#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A program, started the way its users start it. It ends with this object at the latest.
class Process {
public:
    using Environment =
        std::map<std::string, std::string>; // beside what this process has; an empty value takes it away

    // The first word names the program: one of this build, or one of the system.
    explicit Process(const std::vector<std::string> &words, const Environment &environment = {});
    Process(const Process &) = delete;
    ~Process();

    // Waits until the program has printed that. False when it ends before, or takes longer than a minute.
    bool prints(std::string_view text);
    // Waits for its end, and tells its status; -1 when it was killed, or takes longer than a minute.
    int end();
    bool isRunning();
    const std::string &printed() const { return _printed; }

private:
    bool readMore(); // false at the end of its output, or after a minute

    int _id = -1;
    int _output = -1;
    bool _isSilent = false; // for ever
    std::string _printed;
};
