/*
 * Signs the player in through the platform's games service and keeps the answer for the whole
 * process. Once an answer is in player, authenticate() goes straight to finish, which connects the
 * step if there is an id and calls back either way.
 */
#include "platform/signin/AuthenticationGPGS.h"

#include "engine/base/Static.h"
#include "engine/services/PlatformUser.h"

#include <optional>

using namespace engine;

// The player's id, empty when there is none; nothing as long as the service hasn't answered.
static Static<std::optional<std::string>> player;

PublishingEngine::Authenication::ConnectedState PublishingEngine::AuthenticationGPGS::State() {
    return player->value_or("").empty() ? ConnectedState::NotConnected : ConnectedState::Connected;
}

void PublishingEngine::AuthenticationGPGS::authenticate(Done callback) {
    const auto finish = [self = std::static_pointer_cast<AuthenticationGPGS>(shared_from_this()), callback] {
        if (State() == ConnectedState::Connected)
            self->connect(**player, **player);
        callback();
    };
    PlatformUser &service = Service<PlatformUser>::get();
    if (!*player && service.isAvailable()) {
        service.signIn(nobody, [&service, finish](bool isSignedIn) {
            *player = isSignedIn ? service.userId() : "";
            finish();
        });
        return;
    }
    // An unavailable service counts as an answer without a player, so later runs don't try it
    // again.
    if (!*player)
        *player = "";
    finish();
}
