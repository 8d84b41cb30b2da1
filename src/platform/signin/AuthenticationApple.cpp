/*
 * Signs the player in with an Apple account. authenticate() looks for an id kept from an earlier
 * sign-in and lets the service judge it; only when that fails, and the step may prompt, does
 * logIn() ask the player. Both ways meet in finish() when they succeed, which keeps the id and
 * token for the next start and connects the step.
 */
#include "platform/signin/AuthenticationApple.h"

#include "core/contexts/Game.h"
#include "engine/base/Static.h"
#include "engine/device/Preferences.h"
#include "engine/services/AppleSignIn.h"

using namespace engine;

// Preferences lie in a file that only the player's own account can read.
static constexpr const char *userPreference = "appleUserId";
static constexpr const char *tokenPreference = "appleIdToken";
static constexpr const char *nobodyYet = "NONE";

// Of the player who has signed in; empty before.
static Static<std::string> connectedUser;

bool PublishingEngine::AuthenticationApple::Connected() {
    return !connectedUser->empty();
}
std::string PublishingEngine::AuthenticationApple::UserId() {
    return *connectedUser;
}

void PublishingEngine::AuthenticationApple::authenticate(Done callback) {
    const std::string user = Preferences::text(userPreference, nobodyYet);
    const auto self = std::static_pointer_cast<AuthenticationApple>(shared_from_this());
    // Serves both when no id was kept and when the service no longer accepts it. It holds self, so
    // the step outlives the wait for an answer.
    const auto withoutCredential = [self, callback] {
        if (self->prompt())
            self->logIn(callback);
        else
            Game::WaitOneFrame(callback);
    };
    if (user == nobodyYet)
        return withoutCredential();
    Service<AppleSignIn>::get().state(user, nobody, [=](AppleSignIn::State state) {
        if (state == AppleSignIn::State::Authorized)
            self->finish(user, Preferences::text(tokenPreference), callback);
        else
            withoutCredential();
    });
}

void PublishingEngine::AuthenticationApple::logIn(Done callback) {
    const auto self = std::static_pointer_cast<AuthenticationApple>(shared_from_this());
    Service<AppleSignIn>::get().logIn(nobody, [self, callback](const AppleSignIn::Credential &credential) {
        if (credential.state == AppleSignIn::State::Authorized)
            self->finish(credential.userId, credential.identityToken, callback);
        else
            Game::WaitOneFrame(callback);
    });
}

void PublishingEngine::AuthenticationApple::finish(const std::string &userId, const std::string &identityToken,
                                                   const Done &callback) {
    // An answer that comes after the run went on must leave no trace, or Connected() would say
    // true for an account that the run had passed over. The callback is left out too, since giving
    // up has moved the run along already.
    if (wasGivenUp())
        return;
    Preferences::set(userPreference, userId);
    Preferences::set(tokenPreference, identityToken);
    *connectedUser = userId;
    connect(userId, identityToken);
    Game::WaitOneFrame(callback);
}
