#pragma once

#include "core/time/ServerTime.h"

namespace Helpers {

// Whether something that lasts so many seconds at most lasts until that moment of the server's clock. False for a
// moment that lies further ahead: it was noted before the device's clock was put back.
inline bool IsStillAhead(int moment, int longest) {
    const int left = moment - ServerTime::Now();
    return left > 0 && left <= longest;
}

} // namespace Helpers
