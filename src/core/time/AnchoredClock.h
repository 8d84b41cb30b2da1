#pragma once

#include "engine/base/Static.h"

#include <cstdint>

// A clock in Unix seconds that was set to a known time once and goes on with another one since.
template <double (*source)()> class AnchoredClock {
public:
    static void set(std::int64_t time) { *_anchor = {time, source()}; }

    static int get() { return int(std::uint32_t(_anchor->setTo + std::int64_t(source() - _anchor->setAt))); }
    static int Now() { return get(); }
    static double getAccurate() { return source() - _anchor->setAt + double(_anchor->setTo); }

    static int getDay() { return get() / secondsOfDay; }
    static int TimeToEndOfDay() { return secondsOfDay - get() % secondsOfDay; } // never 0

private:
    static constexpr int secondsOfDay = 86400;

    struct Anchor {
        std::int64_t setTo = 0;
        double setAt = 0;
    };
    static inline engine::Static<Anchor> _anchor;
};
