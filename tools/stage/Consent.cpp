/*
 * Puts the player's answer to the phone's questions into the social network, the Apple sign-in and
 * the push messages, so that the game meets the same answer in all three. The name comes from an
 * option or a script line.
 */
#include "tools/stage/Consent.h"

#include "engine/services/AppleSignIn.h"
#include "engine/services/PlatformUser.h"
#include "engine/services/PushMessages.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Enum.h"
#include "tools/stage/Words.h"

using namespace engine;

namespace stage {

Consent consentNamed(std::string_view name) {
    if (const auto consent = parseAuthoredEnum<Consent>(name))
        return *consent;
    throw Failure("consent is given, refused or earlier");
}

void setConsent(Consent consent) {
    // Everything but Refused counts as allowed here, Late, Silent and Failing too.
    const bool allows = consent != Consent::Refused;
    SocialNetwork &network = Service<SocialNetwork>::get();
    network.allows = allows;
    // Without an "id", for which the game would ask the real network for a picture.
    network.answers["/me?fields=name,first_name,last_name,email"] = {
        {"first_name", "Rosie"}, {"last_name", "Calloway"}, {"email", "rosie@ranch.example"}};
    Service<AppleSignIn>::get().credential = {allows ? AppleSignIn::State::Authorized : AppleSignIn::State::NotFound,
                                              "rosie", "identity"};
    Service<PushMessages>::get().allows = allows;
    // Earlier also means that the player is signed in before the game asks. The other answers
    // leave both flags as they are.
    if (consent == Consent::Earlier)
        network.loggedIn = Service<PlatformUser>::get().available = true;
}

} // namespace stage
