#pragma once

#include <string_view>

namespace stage {

// How the player answers the phone's own questions: the sign-ins, and the permission for notifications.
enum class Consent { Given, Refused, Earlier, Late, Silent, Failing };

// By its name in small letters; throws a Failure if there is none.
Consent consentNamed(std::string_view name);
// Puts services in place that can keep the game waiting. It comes before anything else touches them.
void usePhoneServices();
void setConsent(Consent consent);

} // namespace stage
