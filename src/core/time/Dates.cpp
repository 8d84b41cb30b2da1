/*
 * Turns Unix seconds into local calendar fields, rounding down so that -0.5 becomes -1, and fields
 * read as UTC into seconds.
 */
#include "core/time/Dates.h"

#include <cmath>

std::tm Helpers::unixTimeStampToDateTime(double unixTime) {
    const auto seconds = std::time_t(std::floor(unixTime));
    std::tm local{};
    localtime_r(&seconds, &local);
    return local;
}

std::int64_t Helpers::convertDateToUnixTimestamp(const std::tm &time) {
    std::tm normalised = time; // `timegm` puts its fields in order
    return timegm(&normalised);
}
