/*
 * Writes a log line to the standard error output first and then hands it, with a stack, to the
 * listeners. Exceptions caught by `guarded` take the same path through `logCurrentException`, with
 * the stack that was noted when they were thrown.
 */
#include "engine/base/Log.h"

#include "engine/base/StackTrace.h"
#include "engine/base/Static.h"

#include <cstdio>
#include <vector>

namespace engine {

namespace {
Static<std::vector<log::Listener>> listeners;

const char *label(LogLevel level) {
    switch (level) {
    case LogLevel::Error:
        return "error: ";
    case LogLevel::Assertion:
        return "assertion: ";
    case LogLevel::Warning:
        return "warning: ";
    case LogLevel::Plain:
        return "";
    case LogLevel::Exception:
        return "exception: ";
    }
    return "";
}
} // namespace

void log::write(LogLevel level, std::string_view text, std::string_view stack) {
    std::fprintf(stderr, "%s%.*s\n", label(level), int(text.size()), text.data());
    if (level == LogLevel::Exception && !stack.empty())
        std::fprintf(stderr, "%.*s", int(stack.size()), stack.data());
    // Without listeners, neither the text is copied nor the stack walked.
    if (listeners->empty())
        return;
    const std::string message(text);
    const std::string trace(stack.empty() ? currentStack() : std::string(stack));
    // A copy: a listener may log, or make another one listen.
    const auto all = *listeners;
    for (const auto &listener : all)
        listener(message, trace, level);
}

void log::listen(Listener listener) {
    listeners->push_back(std::move(listener));
}

// May be called only while an exception is being handled: a bare `throw` without one ends the
// process.
void logCurrentException() {
    try {
        // Throwing again lets the handlers below sort the exception by type. It doesn't pass
        // through `__cxa_throw`, so the noted stack is still that of the origin.
        throw;
    } catch (const std::exception &exception) {
        log::write(LogLevel::Exception, exception.what(), thrownStack());
    } catch (...) {
        log::write(LogLevel::Exception, "unknown exception", thrownStack());
    }
}

} // namespace engine
