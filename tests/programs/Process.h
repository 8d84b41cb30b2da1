#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A program, started the way its users start it. It ends with this object at the latest. Waiting has an end after three
// minutes, which a busy machine may need.
class Process {
public:
    static constexpr std::chrono::minutes patience{3};
    using Environment =
        std::map<std::string, std::string>; // beside what this process has; an empty value takes it away

    // The first word names the program: one of this build, or one of the system.
    explicit Process(const std::vector<std::string> &words, const Environment &environment = {});
    Process(const Process &) = delete;
    ~Process();

    // Waits until the program has printed that. False when it ends before, or takes too long.
    bool prints(std::string_view text);
    // Waits for the next whole line; nothing when it ends before, or takes too long.
    std::optional<std::string> nextLine();
    // Waits for its end, and tells its status; -1 when it was killed, or takes too long.
    int end();
    bool isRunning();
    void send(int signal);
    std::string printed(); // all until now

private:
    using Moment = std::chrono::steady_clock::time_point;
    bool readMore(Moment end); // false at the end of its output, or when that moment has passed

    int _id = -1;
    int _output = -1;
    bool _isSilent = false; // for ever
    std::string _printed;
    std::size_t _lines = 0; // where the next line begins
};
