#include "engine/base/StackTrace.h"

#include <array>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <memory>
#include <typeinfo>

namespace engine {

namespace {

struct Frames {
    std::array<void *, 48> addresses;
    int count = 0;
};
thread_local Frames thrown;

std::string describe(const Frames &frames, int skipped) {
    std::string text;
    for (int i = skipped; i < frames.count; ++i) {
        Dl_info info{};
        if (!dladdr(frames.addresses[i], &info) || !info.dli_sname)
            continue;
        int status = 0;
        const std::unique_ptr<char, decltype(&std::free)> readable(
            abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), &std::free);
        text.append("  at ").append(status == 0 ? readable.get() : info.dli_sname).append("\n");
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
