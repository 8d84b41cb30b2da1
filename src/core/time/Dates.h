#pragma once

#include "engine/base/Time.h"

#include <cstdint>
#include <ctime>

// Moments as the server and the device's files have them, in seconds since 1970-01-01 00:00:00 UTC, and as the calendar
// shows them. Formatting.h puts them into words.
namespace Helpers {

inline double UnixSystemTime() {
    return engine::Time::utc();
}

// On the player's clock.
std::tm unixTimeStampToDateTime(double unixTime);
// Takes the date and time as they stand, whatever the time zone.
std::int64_t convertDateToUnixTimestamp(const std::tm &time);

} // namespace Helpers
