/*
 * Keeps the player's choices in the device's preferences, under keys that begin with the player's
 * id, and passes them on to the game server and the push service.
 */
#include "platform/notifications/NotificationChoice.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/device/Preferences.h"
#include "platform/notifications/NotificationWrapper.h"
#include "server/commands/catalogue/SocialCommands.h"

using namespace engine;

static std::string switchPreference() {
    return Game::Me()->id() + "_notifs";
}

bool NotificationChoice::isSwitchedOn() {
    return Preferences::integer(switchPreference()) == 1;
}

void NotificationChoice::switchTo(bool on, ServerRequest::Callback answered) {
    // The key is built when the request is sent, so a late answer is stored for the player who
    // asked, even if another has signed in since.
    const auto keep = [=, preference = switchPreference()](const ServerRequest::Ref &request) {
        if (request->succeeded())
            Preferences::set(preference, int(on));
        if (answered)
            answered(request);
    };
    ServerBase::NotifToggle(on, keep); // its flag is named "disable", but is set for on
}

void NotificationChoice::passConsent() {
    // Without a player or personal data, consent counts as refused.
    const auto me = Game::Me();
    const auto personal = me ? me->personal() : nullptr;
    NotificationWrapper::UserDidProvideConsent(personal && personal->getInt("tos_accepted") > 0 &&
                                               personal->getInt("optout_notif") == 0);
}

void NotificationChoice::setAccepted(bool accepted) {
    Preferences::set(Game::Me()->id() + "_accepted_notifs", int(accepted));
}
