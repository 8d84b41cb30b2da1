#include "engine/base/StackTrace.h"

#include <array>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>
#include <typeinfo>
#include <unordered_map>

namespace engine {

namespace {

struct Frames {
    std::array<void *, 48> addresses;
    int count = 0;
};
thread_local Frames thrown;

// Empty for a function that only its own source knows, such as a lambda.
std::string nameOf(const Dl_info &info) {
    if (!info.dli_sname)
        return {};
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), &std::free);
    return status == 0 ? readable.get() : info.dli_sname;
}

// The file and the offset in it, as addr2line takes them: the same in every run, and another for every call.
std::string placeOf(const void *address, const Dl_info &info) {
    const std::string_view file = info.dli_fname;
    char offset[24];
    std::snprintf(offset, sizeof offset, "+%#zx", std::uintptr_t(address) - std::uintptr_t(info.dli_fbase));
    return std::string(file.substr(file.rfind('/') + 1)) + offset;
}

// These only pass on the mistake of their caller, with whom a stack shall begin.
bool isMessenger(std::string_view name) {
    return name.starts_with("engine::Ref<") || name == "engine::NullReference::raise()" || name == "__cxa_throw";
}

struct Call {
    std::string function;
    std::string place; // empty when nothing is known of it
};

// To find the function takes long enough for a whole stack to hold up a frame, and stacks have most calls in common.
const Call &callAt(const void *address) {
    thread_local std::unordered_map<const void *, Call> known;
    const auto [call, isNew] = known.try_emplace(address);
    if (Dl_info info{}; isNew && dladdr(address, &info))
        call->second = {nameOf(info), placeOf(address, info)};
    return call->second;
}

// Ends with the frame's loop: what has called that is alike in every stack.
std::string describe(const Frames &frames, int skipped) {
    std::string text;
    for (int i = skipped; i < frames.count; ++i) {
        const auto &[function, place] = callAt(frames.addresses[i]);
        if (!place.empty() && (!text.empty() || !isMessenger(function)))
            text += "  at " + (function.empty() ? "" : function + " ") + "(" + place + ")\n";
        if (function == "engine::Loop::frame(double)")
            break;
    }
    return text;
}

} // namespace

std::string currentStack() {
    Frames frames;
    frames.count = backtrace(frames.addresses.data(), int(frames.addresses.size()));
    return describe(frames, 1);
}

std::string thrownStack() {
    return describe(thrown, 1);
}

} // namespace engine

// Notes the stack of every exception on its way: where it is caught, the stack of its origin is gone.
extern "C" __attribute__((noreturn, visibility("default"))) void __cxa_throw(void *exception, void *type,
                                                                             void (*destroy)(void *)) {
    using Throw = void (*)(void *, void *, void (*)(void *));
    static const Throw next = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    engine::thrown.count = backtrace(engine::thrown.addresses.data(), int(engine::thrown.addresses.size()));
    next(exception, type, destroy);
    __builtin_unreachable();
}
