#pragma once

// What the player has agreed to, and where a player must be asked.
namespace Helpers {

// Whether the device's time zone is one of those where the terms must be accepted.
bool RequiresPrompt();
// The same, with the time zones that the settings name.
bool TimeZoneWithinRange();
bool AcceptedTerms(); // the newest ones
bool AdvertisingDisabled();

} // namespace Helpers
