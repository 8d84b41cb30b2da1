#pragma once

#include "core/time/ServerTime.h"

namespace Helpers {

// Whether something that lasts so many seconds at most lasts until that moment of the server's clock. False for a
// moment that lies further ahead: it was noted before the device's clock was put back.
inline bool IsStillAhead(int moment, int longest) {
    const int left = moment - ServerTime::Now();
    return left > 0 && left <= longest;
}

// Whether less than so many seconds have passed since that moment. False for one that lies ahead, for the same reason.
inline bool IsRecent(int moment, int seconds) {
    const int passed = ServerTime::Now() - moment;
    return passed >= 0 && passed < seconds;
}

} // namespace Helpers
