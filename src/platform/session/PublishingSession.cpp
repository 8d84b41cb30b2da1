/*
 * Splits the sign-in answer into fields, and packs a copy without the credentials for support.
 */
#include "platform/session/PublishingSession.h"

#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"

using namespace engine;

// Members are initialised in the order of their declaration, so both texts are read before
// `answer` is moved from.
PublishingSession::PublishingSession(ValueMap answer)
    : userId(convert::toText(answer["userId"])),
      auth(convert::toText(answer["auth"])),
      data(std::move(answer)),
      platforms(data["platforms"].map()) {}

std::string PublishingSession::supportInfo() const {
    // Deep, because nested entries are pared down too and `data` must keep them.
    ValueMap told = data.deepCopy();
    told.remove("auth");
    for (const auto &[name, platform] : told["platforms"].map()) {
        ValueMap entry = platform.map();
        entry.remove("foreignAuth");
        entry.remove("auth");
        if (name == "DeviceID") // its name is all that a device shows to sign in
            entry.remove("foreignId");
    }
    return digest::base64Encode(json::encode(told));
}
