#pragma once

#include <string_view>

namespace stage {

// How the player answers the phone's own questions: the sign-ins, and the permission for notifications.
enum class Consent { Given, Refused, Earlier, Late, Silent, Failing };

// What becomes of questions to the social network, of requests and posts there, and of the share sheet.
enum class Social { Good, Cancelled, Failing, Late, Silent };

// By its name in small letters; throws a Failure if there is none.
Consent consentNamed(std::string_view name);
// Puts services in place that can keep the game waiting. It comes before anything else touches them.
void usePhoneServices();
void setConsent(Consent consent);
void setSocial(std::string_view name); // throws a Failure if there is none

} // namespace stage
