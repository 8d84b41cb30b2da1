/*
 * Carries out the operations of the start-up: startOperation picks the function for one and hands
 * it `end`, which is called at once or from the answer of a service or the server. Only Halt and
 * SoundInit return without it. The operations pass results on through Game, the tables and
 * `state`, so their order matters: the sign-in comes before what reads the player, the tables
 * before what looks into them. GetMe, CloudLoad and the syncs that find their data missing end at
 * once instead of waiting for it.
 */
#include "core/start/StartOperations.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "core/reporting/ErrorReporting.h"
#include "core/reporting/Logging.h"
#include "core/start/RunParameters.h"
#include "core/time/Scheduler.h"
#include "core/time/TimeLimit.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/rows/MarrowenWrite.h"
#include "data/rows/Reading.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeDataLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/object/FieldType.h"
#include "engine/services/AdvertisingId.h"
#include "engine/services/Attribution.h"
#include "engine/services/SocialNetwork.h"
#include "engine/services/UsageAnalytics.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "platform/ads/AdPlayer.h"
#include "platform/notifications/NotificationChoice.h"
#include "platform/notifications/NotificationWrapper.h"
#include "platform/session/PublishingEngineKeyTracker.h"
#include "platform/session/PublishingLeaderboards.h"
#include "platform/session/PublishingSession.h"
#include "postgame/report/KeptReport.h"
#include "progression/login/LoginRewardGroupsSync.h"
#include "progression/tournaments/TournamentSync.h"
#include "server/bundles/AssetBundleLoader.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "shop/items/ShopPurchase.h"
#include "shop/purchases/PublishingIAP.h"
#include "social/referrals/ReferralCheck.h"
#include "ui/bars/ScreensByName.h"

#include <algorithm>
#include <array>

using namespace engine;

namespace {

using Operation = BootStrapLayer::Operation;
using End = std::function<void()>;

// Limits the wait for ads and for the shop; once it has run out, the start-up goes on without
// their answer.
constexpr float patience = 15; // seconds for a service that may never answer

struct State {
    // Measured for the server's sign-in alone. It stays 0 when that was skipped, and LogSession
    // then reports 0.
    double authTime = 0;     // how long the sign-in took
    bool adidLogged = false; // the id under which the attribution service knows this installation was told
};
Static<State> state;

// Of the signed-in player's personal row; none before the sign-in and where the row lacks it.
Value personal(std::string_view column) {
    const auto me = Game::Me();
    const auto row = me ? me->personal() : nullptr;
    return row ? (*row)[column] : Value();
}
int personalNumber(std::string_view column) {
    return reading::integer(personal(column));
}

// Whether the game has something of that kind to ask the server about.
bool hasRows(std::string_view table) {
    // A missing table, one without rows and a missing network all give false, and the sync that
    // asked is skipped.
    const auto rows = TypeSelect::Select(table);
    return rows && rows->count() > 0 && Helpers::InternetAvailable();
}

// Without any tables there is no game: the player may try again.
void getTypes(const End &end, bool again = false) {
    // Success is judged by the tables themselves. After a failure `end` travels on inside the
    // retry that goes with the socket error, so the operation stays open until an attempt has
    // filled the tables.
    const auto loaded = [end] {
        if (TypeSelect::loaded())
            end();
        else
            ServerRequest::OnSocketError().raise([end] { getTypes(end, true); });
    };
    TypeDataLoader{loaded, again};
}

// --- Signing in ---

std::shared_ptr<User> signedIn(Marrowen::AuthorityType kind, const PublishingSession &session) {
    // The session names the user by id only; the object comes from the authority that made the
    // session, so each sign-in has to pass its own kind.
    return Marrowen::GetAuthority(kind).get<User>(session.userId);
}

// Where the game needs the network, a sign-in without one asks the player for another try.
void authenticateWithServer(const End &end) {
    constexpr bool mayGoWithout = Config::InternetRequirement == Config::Requirement::Optional;
    // This way out sets no player and leaves authTime at 0, which is why later operations have to
    // cope with a missing Game::Me, as `personal` does.
    if (Config::ServerAuthorityState == Config::AuthorityState::Disabled ||
        (mayGoWithout && !Helpers::InternetAvailable()))
        return end();
    const auto kind = Marrowen::AuthorityType::Server;
    // `begin` is taken while the handler is being made, before the request starts.
    Marrowen::GetAuthority(kind).authenticate(
        [kind, end, begin = Time::sinceStart()](const std::shared_ptr<PublishingSession> &session) {
            state->authTime = Time::sinceStart() - begin;
            // Set before `end`, because that may start a layer that already reads Game::Me.
            Game::setMe(signedIn(kind, *session));
            end();
        });
}

// The result goes to Game::DeviceMe, apart from the server's player; loadFromCloud compares the
// two. The network is not asked about here.
void authenticateWithDevice(const End &end) {
    if (Config::DeviceAuthorityState == Config::AuthorityState::Disabled)
        return end();
    const auto kind = Marrowen::AuthorityType::Device;
    Marrowen::GetAuthority(kind).authenticate([kind, end](const std::shared_ptr<PublishingSession> &session) {
        Game::setDeviceMe(signedIn(kind, *session));
        end();
    });
}

// --- The player ---

void readSettings(const End &end) {
    // Without a settings table the batching of requests stays as it was configured.
    if (TypeSelect::Exists("settings"))
        Config::setBatchServerRequests(Helpers::settingBool("batch_server_requests"));
    end();
}

void getMe(const End &end) {
    // Without `auth` there is no player to fetch. Otherwise the player is fetched first and
    // KeptReport then gets `end`, so the layer waits for both.
    if (Marrowen::GetAuthority(Marrowen::AuthorityType::Server).auth.empty())
        return end();
    ServerBase::fetchPlayer([end] { KeptReport::send(end); });
}

void loadFromCloud(const End &end) {
    const auto device = Game::DeviceMe();
    // Only a lower number on the device counts as a conflict: 4 against the server's 5 opens the
    // dialog, 4 against 4 or 3 ends at once. The null check has to stand before the comparison,
    // which reads `device`. With the dialog open, `end` waits until it closes; without one in the
    // game, the conflict is logged and the start-up goes on.
    if (!MarrowenWrite::CloudSaveEnabled() || !Game::Me() || !device ||
        device->getInt("cloud_save_sequence") >= personalNumber("cloud_save_sequence"))
        return end();
    // In it the player chooses between this device's data and the server's.
    if (const auto dialog = makeDialog("ModalCloudConflict"))
        return dialog->onClose.listen(nobody, end);
    Helpers::LogError("There is a conflict with cloud save, import the Cloud Save client package to add the modal "
                      "required to resolve this conflict",
                      Helpers::LogBootStrap);
    end();
}

// --- Services ---

void startAds(const End &end) {
    Helpers::BigDataLog(BigData::Log_type::QA, "bootstrap", "videoads_1");
    // The handler ends its own subscription, which exists only after `add` has returned; the
    // shared holder lets the handler reach it. Once it has ended, later loads don't come here any
    // more.
    const auto loaded = std::make_shared<Subscription>();
    const End goOn = withTimeLimit(patience, end);
    *loaded = AdPlayer::OnLoaded().add(nobody, [loaded, goOn] {
        loaded->end();
        goOn();
    });
    // Comes last, so that an ad that loads at once still finds the handler.
    AdPlayer::Initialize();
}

void logAttributionId() {
    const std::string id = Service<Attribution>::get().id();
    // Called both when the session was tracked and after a delay; the first call that finds an id
    // reports it. The empty id is tested first, so that such a call leaves the flag alone and a
    // later one can still report.
    if (id.empty() || std::exchange(state->adidLogged, true))
        return;
    ServerBase::InstallAttributionMap(id, nullptr);
}

void startAttribution(const End &end) {
    const std::string token(Helpers::AttributionToken());
    // The handlers are in place before `start`, so that its outcome can't be missed. `end` waits
    // for none of this.
    if (!token.empty() && Config::HardwarePlatform() != HardwarePlatform::WebGL) {
        Attribution &service = Service<Attribution>::get();
        service.onTracked.listen(nobody, logAttributionId);
        service.onFailed.listen(nobody, [](const Attribution::Failure &failure) {
            for (const std::string &line :
                 {std::string("The attribution session was not tracked"), "Adid: " + failure.deviceId,
                  "Message: " + failure.message, "Response: " + failure.response})
                Helpers::LogError(line, Helpers::LogBootStrap);
        });
        service.start(token);
        Service<SocialNetwork>::get().allowAdvertiserTracking(true);
        Game::DelayedCallback(logAttributionId, 5);
    }
    end();
}

void logAdvertisingId(const End &end) {
    // The id is reported whenever the service answers; the start-up doesn't wait for it.
    Service<AdvertisingId>::get().ask(nobody, [](const std::string &id) { ServerBase::LogAdvertisingId(id, nullptr); });
    end();
}

// --- The cache of pictures ---

// Whether one of the version's parts is below the one of this build.
bool isOlder(const std::string &version) {
    const std::array<int, 3> now{Config::Version, Config::SubVersion, Config::Build};
    const auto parts = splitFieldText(version, '.');
    // A missing part makes the version older outright, and one that gives no number counts as 0.
    // Against a build 2.3.10, "2.3" is older and "2.3.10" is not.
    for (std::size_t i = 0; i < now.size(); ++i)
        if (i >= parts.size() || convert::parseInteger(parts[i]).value_or(0) < now[i])
            return true;
    return false;
}

void clearCache(const End &end) {
    // Either reason is enough: an older version, or a last clearing before the time in the
    // settings. With a setting of 200, a player at 100 is cleared and one at 200 is not. The
    // folder is removed only with the server's answer, which may come after `end`.
    if (isOlder(convert::toText(personal("version"))) ||
        personalNumber("last_cleared_cache") < Helpers::settingInt("cache_clear_time"))
        ServerBase::ClearCache(Helpers::Version(), [](const auto &) {
            Folder::persistent().remove("imageCache");
            Helpers::Log("Users cache was cleared.", Helpers::LogBootStrap);
        });
    end();
}

} // namespace

void startOperation(Operation operation, End end) {
    // There is no default, so that the compiler can warn when a new operation has no case.
    switch (operation) {
    case Operation::GetTypes:
        return getTypes(end);
    case Operation::Notifications:
        // Listening starts first, so that a notification that comes during Initialize finds its
        // handler.
        RunParameters::FollowNotifications();
        return NotificationWrapper::Initialize(end);
    case Operation::ServerAuthorityAuth:
        return authenticateWithServer(end);
    case Operation::DeviceAuthorityAuth:
        return authenticateWithDevice(end);
    case Operation::RunParameters:
        return RunParameters::Initialize(end);
    case Operation::TypeSettings:
        return readSettings(end);
    case Operation::LogSession:
        // Reads authTime, so the server's sign-in must have ended in an earlier layer. The
        // answer's content doesn't matter for `end`.
        ServerBase::LogSession(float(state->authTime), [end](const auto &) { end(); });
        return;
    case Operation::GetMe:
        return getMe(end);
    case Operation::AssetBundles:
        return AssetBundleLoader::LoadForBootstrap(end);
    case Operation::AppServicesInit:
        Service<UsageAnalytics>::get();
        return end();
    case Operation::NotifConsent:
        NotificationChoice::passConsent();
        return end();
    case Operation::CloudLoad:
        return loadFromCloud(end);
    case Operation::Localization:
        // The braces make a temporary from `end`; with parentheses the line would declare a
        // variable of that name and load nothing.
        LocalizationLoader{end};
        return;
    case Operation::VideoAds:
        return startAds(end);
    case Operation::EventSync:
        return hasRows("events") ? EventSync::BootStrap(end) : end();
    case Operation::TournamentSync:
        return hasRows("tournaments") ? TournamentSync::BootStrap(end) : end();
    case Operation::LoginRewardGroupsSync:
        return hasRows("login_reward_groups") ? LoginRewardGroupsSync::Sync(end) : end();
    case Operation::SchedulerSync:
        // Unlike the syncs above, this one asks only for the table, not for rows or a network.
        return TypeSelect::Exists("scheduler_threads") ? Scheduler::Bootstrap(end) : end();
    case Operation::AttributionInit:
        return startAttribution(end);
    case Operation::SubmitLeaderBoards:
        PublishingLeaderboards::Submit();
        return end();
    case Operation::IAPInitialize:
        ShopPurchase::ClaimOwedItem();
        // The start-up goes on after 15 seconds even if the shop stays silent.
        return PublishingIAP::Initialize(withTimeLimit(patience, end));
    case Operation::KeyTracker:
        PublishingEngineKeyTracker{end};
        return;
    case Operation::ErrorReporting:
        ErrorReporting::Initialize();
        return end();
    case Operation::ReferralCheck:
        return ReferralCheck::Run(end);
    case Operation::LogAdvertisingId:
        return logAdvertisingId(end);
    case Operation::ClearCache:
        return clearCache(end);
    case Operation::OffLoadBundles:
        AssetBundleLoader::CleanCache();
        return end();
    case Operation::Halt:
        return Helpers::LogWarning("WARNING --- EXECUTION IS HALTING", Helpers::LogBootStrap);
    case Operation::SoundInit:
        return; // never scheduled
    }
}
