#pragma once

#include "core/time/AnchoredClock.h"
#include "engine/base/Time.h"

// The game's clock: every time that the server names is compared with it, never with the device's. Each answer of the
// server sets it; before the first it is the device's own.
class ServerTime : public AnchoredClock<engine::Time::utc> {
public:
    static double SystemEpoch() { return engine::Time::utc(); }
    static double NowAccurate() { return getAccurate(); }
};
