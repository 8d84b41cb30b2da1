/*
 * Gathers key/value parameters from deep links, the web page's address and the launch notification
 * into one shared map, and then runs the start-up's callback. On phones the chain is askForLink,
 * askForFirstLink if that link is empty, readNotification and AllDone; on WebGL the page's address
 * is read and AllDone follows directly. What arrives while the game runs stays out of that map: it
 * goes through announce, to the handlers or to a list that waits for TakeEarlyParams.
 */
#include "core/start/RunParameters.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "core/time/TimeLimit.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "engine/services/HostPage.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "platform/notifications/NotificationWrapper.h"
#include "server/commands/catalogue/SessionCommands.h"

#include <ranges>

using namespace engine;

namespace {

struct State {
    ValueMap launchParams;
    bool initialized = false;
    std::function<void()> callback;
    Event<ValueMap> onRealTimeParams;
    std::vector<ValueMap> early; // came before anybody listened
    bool followsNotifications = false;
    bool hasReadNotification = false; // the one that launched the game
};
Static<State> collected;

// askForLink and askForFirstLink each wait this long, so a silent service holds up the launch
// parameters for about 10 seconds.
constexpr float patience = 5; // seconds for the social network to name a link

bool isPhone() {
    const auto hardware = Config::HardwarePlatform();
    return hardware == HardwarePlatform::Android || hardware == HardwarePlatform::iOS;
}

void announce(const ValueMap &parameters) {
    if (parameters.empty())
        return;
    // Kept parameters are not raised again once a handler has been added; whoever listens has to
    // fetch them with TakeEarlyParams.
    if (collected->onRealTimeParams.hasHandlers())
        collected->onRealTimeParams.raise(parameters);
    else
        collected->early.push_back(parameters);
}

// Empty pieces count, also at the end.
std::vector<std::string_view> split(std::string_view text, char separator) {
    // The pieces point into `text`, which must outlive them. An empty text gives no piece at all.
    std::vector<std::string_view> pieces;
    for (const auto piece : std::views::split(text, separator))
        pieces.emplace_back(piece.begin(), piece.end());
    return pieces;
}

// Of "scheme://key/value/key/value"; a key without a value is left out.
void readLink(std::string_view link, ValueMap &into) {
    const std::size_t scheme = link.find("://");
    if (scheme == std::string_view::npos)
        return;
    const auto parts = split(link.substr(scheme + 3), '/');
    for (std::size_t i = 0; i + 1 < parts.size(); i += 2)
        into.set(parts[i], parts[i + 1]);
}

// Of "address?key=value&key=value".
void readPage() {
    // A local copy, because the views below point into it.
    const std::string address = Service<HostPage>::get().address();
    // Without a '?' this is the address's size, so that `substr` gets a valid start and yields an
    // empty text. For "page?a=1&b=2#top" it is 4, the '#' is at 12, and the 8 characters between
    // them become "a=1&b=2" once the '?' is off.
    const std::size_t query = std::min(address.find('?'), address.size());
    std::string_view text = std::string_view(address).substr(query, address.find('#', query) - query);
    text.remove_prefix(std::min(text.find_first_not_of('?'), text.size()));
    // Only a piece with exactly one '=' counts: "a" and "a=b=c" are left out, "a=" gives an empty
    // value.
    for (const std::string_view piece : split(text, '&'))
        if (const auto parts = split(piece, '='); parts.size() == 2)
            collected->launchParams.set(parts[0], parts[1]);
}

void AllDone() {
    if (!collected->launchParams.empty()) {
        const std::string json = json::encode(collected->launchParams);
        Helpers::Log("Launch Params: " + json);
        ServerBase::LogRunParameters(json, nullptr);
    }
    // Moved out before the call, so nothing stays captured in `collected`. A second arrival here
    // would call an empty function, so each way through the sources must end here just once.
    std::exchange(collected->callback, nullptr)();
}

// A notification has the last word.
void readNotification() {
    // From here on the handler in FollowNotifications no longer holds back the launch's
    // notification, since nobody would read it into the launch parameters any more.
    collected->hasReadNotification = true;
    if (const auto *notification = NotificationWrapper::LaunchNotification()) {
        for (const auto &[key, value] : notification->data) {
            Helpers::Log("Setting launch param " + std::string(key) + " to " + convert::toText(value) + " from notif");
            collected->launchParams.set(key, value);
        }
    } else {
        Helpers::Log("No lauch notif found");
    }
    AllDone();
}

// The answer of a service that may never give one; then it counts as empty.
std::function<void(std::string)> inTime(std::function<void(const std::string &)> take) {
    // The answer and the time limit share this string. An answer fills it before `goOn` runs
    // `take`; when the time runs out first, `take` finds it still empty.
    const auto answer = std::make_shared<std::string>();
    return [answer, goOn = withTimeLimit(patience, [answer, take] { take(*answer); })](const std::string &link) {
        *answer = link;
        goOn();
    };
}

void askForFirstLink() {
    Helpers::Log("Getting deferred deep link");
    const auto read = [](const std::string &link) {
        Helpers::Log("Deferred deep link is" + link);
        if (link.empty()) {
            Helpers::Log("Checking for launch notification");
            readPage();
        }
        // An empty link has no "://" and adds nothing, so what readPage found stays.
        readLink(link, collected->launchParams);
        readNotification();
    };
    Service<SocialNetwork>::get().deferredAppLink(nobody, inTime(read));
}

// The link that opened the game, or else the one that led to its installation.
void askForLink() {
    Helpers::Log("Checking for deep links");
    const auto read = [](const std::string &link) {
        Helpers::Log("Deep link is " + link);
        if (link.empty())
            return askForFirstLink();
        readLink(link, collected->launchParams);
        readNotification();
    };
    Service<SocialNetwork>::get().appLink(nobody, inTime(read));
}

} // namespace

void RunParameters::Initialize(std::function<void()> callback) {
    // Set on entry, so that the sources are asked once and a later call can't replace the stored
    // callback.
    if (std::exchange(collected->initialized, true))
        return callback();
    FollowNotifications();
    SceneObject::make("Run Parameter Listener")->add<RunParameterListener>();
    // Stored before a source is asked, since AllDone runs it, and off the phones does so within
    // this very call.
    collected->callback = std::move(callback);
    if (isPhone())
        return askForLink();
    if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
        readPage();
    AllDone();
}

std::string RunParameters::LaunchParam(std::string_view key) {
    return convert::toText(collected->launchParams[key]);
}

Event<ValueMap> &RunParameters::OnRealTimeParams() {
    return collected->onRealTimeParams;
}

std::vector<ValueMap> RunParameters::TakeEarlyParams() {
    // Emptied as it is handed over, so the same parameters are not given out twice.
    return std::exchange(collected->early, {});
}

void RunParameters::FollowNotifications() {
    // The start-up's Notifications operation and Initialize both call this; a second handler would
    // announce each notification twice.
    if (std::exchange(collected->followsNotifications, true))
        return;
    NotificationWrapper::OnNotificationOpened().listen(
        nobody, [isFirst = true](const NotificationPayload &notification) mutable {
            // The one that launched the game is still to be read with the launch's parameters.
            const bool isOfLaunch = std::exchange(isFirst, false) && NotificationWrapper::LaunchNotification();
            // A launch notification is held back only until readNotification has run, which puts
            // it among the launch parameters.
            if (!isOfLaunch || collected->hasReadNotification)
                announce(notification.data);
        });
}

REGISTER(RunParameters::RunParameterListener, Component) {}

void RunParameters::RunParameterListener::started() {
    // Remembers the link that opened the game, so that the next focus doesn't announce it as a new
    // one.
    Service<SocialNetwork>::get().appLink(this, [this](const std::string &link) { _url = link; });
}

void RunParameters::RunParameterListener::applicationFocused(bool focused) {
    if (!focused || !isPhone())
        return;
    Service<SocialNetwork>::get().appLink(this, [this](const std::string &link) {
        // The exchange stores the new link and yields the old one; equal links mean that the
        // player came back without a new one. An empty link may pass here, but it leaves
        // `parameters` empty and announce drops those.
        if (std::exchange(_url, link) == link)
            return;
        ValueMap parameters;
        readLink(link, parameters);
        announce(parameters);
    });
}
