/*
 * Signs the player in through Facebook and then, if the step may prompt, asks for further
 * permissions. authenticate() opens the login dialog only when nobody is logged in, takeLogin()
 * copies the id and token from the network into the step and the id into the shared state, and
 * askForMore() asks for reading and then writing. A refused permission doesn't undo the login.
 */
#include "platform/signin/AuthenticationFacebook.h"

#include "core/config/Config.h"
#include "core/time/Dates.h"
#include "engine/base/Log.h"
#include "engine/base/StackTrace.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Preferences.h"
#include "engine/services/SocialNetwork.h"

#include <algorithm>
#include <cmath>
#include <ctime>

using namespace engine;

namespace {

struct State {
    bool connected = false;
    std::string userId;
};
Static<State> state;

SocialNetwork &network() {
    return Service<SocialNetwork>::get();
}

constexpr const char *dateFormat = "%Y-%m-%d %H:%M:%S";

std::string localDate() {
    const std::tm parts = Helpers::unixTimeStampToDateTime(Time::utc());
    char text[32];
    // strftime returns the count of characters written, which becomes the string's length: 19 for
    // a date such as 2024-03-05 07:08:09, well within the 32.
    return {text, std::strftime(text, sizeof text, dateFormat, &parts)};
}

// Text that can't be read as a date counts as not asked. For a question two days ago, 172800
// seconds are less than the week's 604800, so it isn't repeated yet.
bool wasAskedLately(const char *preference) {
    constexpr double week = 7 * 86400;
    std::tm parts{};
    // The text doesn't say whether summer time applied, so mktime has to work it out; a zero would
    // claim that it didn't.
    parts.tm_isdst = -1;
    const std::string date = Preferences::text(preference);
    return strptime(date.c_str(), dateFormat, &parts) && Time::utc() - double(std::mktime(&parts)) < week;
}

// The network's own dialog. One that can't be opened counts as closed.
void logIn(const std::vector<std::string> &permissions, std::function<void()> done) {
    try {
        network().logIn(permissions, nobody, done);
    } catch (const std::exception &error) {
        log::write(LogLevel::Error, std::string("Facebook error ") + error.what(), thrownStack());
        done();
    }
}

// The same, where it is needed and wasn't shown lately.
void askFor(const std::vector<std::string> &permissions, const char *preference, std::function<void()> done) {
    const auto granted = network().permissions();
    const bool hasAll = std::ranges::all_of(permissions, [&](const std::string &permission) {
        return std::ranges::find(granted, permission) != granted.end();
    });
    if (hasAll || wasAskedLately(preference))
        return done();
    logIn(permissions, [preference, done = std::move(done)] {
        // Noted once the dialog has closed or failed to open, whatever the player chose, so a
        // refusal too is left alone for a week.
        Preferences::set(preference, localDate());
        done();
    });
}

} // namespace

bool PublishingEngine::AuthenticationFacebook::Connected() {
    return state->connected;
}
void PublishingEngine::AuthenticationFacebook::setConnected(bool connected) {
    state->connected = connected;
}
std::string PublishingEngine::AuthenticationFacebook::UserId() {
    return state->userId;
}

void PublishingEngine::AuthenticationFacebook::authenticate(Done callback) {
    const auto self = std::static_pointer_cast<AuthenticationFacebook>(shared_from_this());
    const auto afterLogin = [self, callback] {
        if (self->takeLogin() && self->prompt())
            self->askForMore(callback);
        else
            callback();
    };
    if (network().isLoggedIn() || !prompt())
        return afterLogin();
    logIn({"public_profile"}, afterLogin);
}

// Says false when the player isn't logged in, or too late.
bool PublishingEngine::AuthenticationFacebook::takeLogin() {
    if (wasGivenUp() || !network().isLoggedIn())
        return false;
    connect(network().userId(), network().accessToken());
    *state = {true, network().userId()};
    return true;
}

void PublishingEngine::AuthenticationFacebook::askForMore(Done callback) {
    // Each of the two has its own date, so a recent question about reading doesn't hold back the
    // one about writing.
    askFor(Config::FacebookScopeRead, "fb_last_read",
           [callback = std::move(callback)] { askFor(Config::FacebookScopeWrite, "fb_last_write", callback); });
}
