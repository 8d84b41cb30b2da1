#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Error = 0, Assertion = 1, Warning = 2, Plain = 3, Exception = 4 };

// The program's log: every line goes to the standard error output and to whoever listens, with its stack.
namespace log {

void write(LogLevel level, std::string_view text, std::string_view stack = {});
inline void error(std::string_view text) {
    write(LogLevel::Error, text);
}
inline void warning(std::string_view text) {
    write(LogLevel::Warning, text);
}
inline void plain(std::string_view text) {
    write(LogLevel::Plain, text);
}

// Called for every line, also for those that a listener writes itself. It stays for the life of the process, or until
// the statics are reset.
using Listener = std::function<void(const std::string &text, const std::string &stack, LogLevel level)>;
void listen(Listener listener);

} // namespace log

// Runs a piece of the game. An exception ends that piece alone: it is logged with its stack, and the caller goes on.
// Every entry from the engine into game code runs through here.
template <class Function> bool guarded(Function &&function);

// Logs the exception that is being handled.
void logCurrentException();

template <class Function> bool guarded(Function &&function) {
    try {
        function();
        return true;
    } catch (...) {
        logCurrentException();
        return false;
    }
}

} // namespace engine
