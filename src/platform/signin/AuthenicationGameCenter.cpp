#include "platform/signin/AuthenicationGameCenter.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/device/Preferences.h"
#include "engine/services/PlatformUser.h"

#include <optional>

using namespace engine;

static constexpr const char *failures = "gcFails"; // starts in a row at which the service didn't answer
static constexpr int mostFailures = 2;
static constexpr float patience = 8;

// The player's id, empty when there is none; nothing as long as the service hasn't answered.
static Static<std::optional<std::string>> player;

PublishingEngine::Authenication::ConnectedState PublishingEngine::AuthenicationGameCenter::State() {
    return player->value_or("").empty() ? ConnectedState::NotConnected : ConnectedState::Connected;
}

void PublishingEngine::AuthenicationGameCenter::authenticate(Done callback) {
    _callback = std::move(callback);
    Helpers::Log("Game Center Authentication Starting...");
    if (*player) {
        Helpers::Log("Game Center Already Initialized, Finishing");
        finish(**player);
    } else if (Preferences::integer(failures) > mostFailures) {
        Helpers::Log("Game Center has a history of timing out, going to move on without it");
        finish("");
    } else {
        ask();
    }
}

void PublishingEngine::AuthenicationGameCenter::ask() {
    Helpers::Log("Sending Game Center Auth Request...");
    _working = true;
    const auto self = std::static_pointer_cast<AuthenicationGameCenter>(shared_from_this());
    Service<PlatformUser>::get().signIn(nobody, [self](bool isSignedIn) {
        Helpers::Log("Game Center Auth Request Complete");
        if (!std::exchange(self->_working, false))
            return;
        Preferences::set(failures, 0);
        self->finish(isSignedIn ? Service<PlatformUser>::get().userId() : "");
    });
    const auto timeOut = [self] {
        Helpers::Log("Game Center Time Out");
        if (!std::exchange(self->_working, false))
            return;
        Preferences::set(failures, Preferences::integer(failures) + 1);
        self->finish("");
    };
    Game::DelayedCallback(timeOut, patience);
}

void PublishingEngine::AuthenicationGameCenter::finish(std::string userId) {
    *player = userId;
    if (!userId.empty())
        connect(userId, userId);
    std::exchange(_callback, nullptr)();
}
