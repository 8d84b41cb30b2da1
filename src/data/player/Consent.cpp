/*
 * Compares the device's offset from UTC with a fixed range or one from the settings, and reads the
 * player's choices from the personal row.
 */
#include "data/player/Consent.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/Reading.h"
#include "engine/device/Device.h"

using namespace engine;

namespace {

bool isBetween(double lowest, double highest) {
    const double hours = Device::hoursAheadOfUtc();
    return lowest <= hours && hours <= highest;
}

// 0 without a player or row: the terms then count as accepted only if the settings' version is 0
// or less.
int personal(std::string_view column) {
    const auto me = Game::Me();
    const auto row = me ? me->personal() : nullptr;
    return row ? row->getInt(column) : 0;
}

} // namespace

bool Helpers::RequiresPrompt() {
    return isBetween(-1, 2);
}

bool Helpers::TimeZoneWithinRange() {
    const Value range = settingList("timezone_range");
    const auto lowest = reading::number(range[0]);
    const auto highest = reading::number(range[1]);
    // A range that lacks either number matches no time zone.
    return lowest && highest && isBetween(*lowest, *highest);
}

bool Helpers::AcceptedTerms() {
    return personal("tos_accepted") >= settingInt("tos_version");
}

bool Helpers::AdvertisingDisabled() {
    return personal("targeted_ads_opted_out") == 1;
}
