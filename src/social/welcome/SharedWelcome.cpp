/*
 * Drives the welcome screen from its creation to the change of scene. `started` picks the look by
 * the Facebook connection; the play and sign-in buttons then pass through a terms check, which
 * takes the step to follow as a member pointer, and the way ends in `toContext`. The state in
 * `process` outlives the component, so that the setup for the first run happens once, and a
 * Facebook sign-in that loads the scene anew is carried on by the next instance. Callbacks that
 * may come after the screen is gone hold a `Ref` and test it first.
 */
#include "social/welcome/SharedWelcome.h"

#include "core/config/Config.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/device/DeviceActions.h"
#include "core/reporting/Logging.h"
#include "core/start/RunParameters.h"
#include "data/player/Consent.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/device/Device.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "platform/notifications/NotificationChoice.h"
#include "platform/notifications/SharedIOSNotificationIncent.h"
#include "platform/settings/ModalBonusCode.h"
#include "platform/settings/ModalTermsAccept.h"
#include "platform/signin/AuthenticationApple.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/dialogs/SharedRequestSpinner.h"

using namespace engine;

namespace {

// What outlives each welcome.
struct Process {
    // Cleared by the first `started`, so that the spinner and the listener for run parameters are
    // set up once per process and not once per welcome.
    bool _FirstRun = true;
    bool _FacebookConnection = false; // a sign-in that a welcome began is under way; the next welcome goes on by itself
};
Static<Process> process;

// Gives 0 when the player, the row set or the row is absent, which `showExtras` then treats like a
// first session.
int sessionsPlayed() {
    const auto me = Game::Me();
    const auto stats = me ? me->getRowSet("stats") : nullptr;
    const auto sessions = stats ? stats->get({"sessions"}) : nullptr;
    return sessions ? sessions->getInt("c") : 0;
}

// Needs a player. `showExtras` asks only after `sessionsPlayed` gave more than 0, which it can't
// do without one.
bool mayOfferNotifications() {
    const auto personal = Game::Me()->personal();
    return Config::DistributionPlatform() == DistributionPlatform::AppleAppStore && personal &&
           personal->getInt("optout_notif") == 0 && personal->getInt("tos_accepted") > 0;
}

} // namespace

struct SharedWelcome::StateFacebookConnected : MonoState {};
struct SharedWelcome::StateFacebookNotConnected : MonoState {};
struct SharedWelcome::StateIdle : MonoState {};
struct SharedWelcome::StateQuorvane : MonoState {};

REGISTER(SharedWelcome, MonoStateMachine) {
    field("_devMode", &SharedWelcome::_devMode).required();
    field("_facebookLikeUs", &SharedWelcome::_facebookLikeUs).required();
    field("_iosButton", &SharedWelcome::_iosButton).required();
    field("_guestButton", &SharedWelcome::_guestButton).required();
    method("tapPlay", &SharedWelcome::tapPlay);
    method("tapGuest", &SharedWelcome::tapGuest);
    method("tapFacebook", &SharedWelcome::tapFacebook);
    method("tapApple", &SharedWelcome::tapApple);
    method("tapLikeUs", &SharedWelcome::tapLikeUs);
    method("listPowerupsByRarity", &SharedWelcome::listPowerupsByRarity);
    state<StateFacebookConnected>("StateFacebookConnected");
    state<StateFacebookNotConnected>("StateFacebookNotConnected");
    state<StateIdle>("StateIdle");
    state<StateQuorvane>("StateQuorvane");
}

// --- Coming up ---

void SharedWelcome::onCreation() {
    Device::setVerticalSync(Helpers::settingInt(SettingId::VerticalSync));
    const HardwarePlatform hardware = Config::HardwarePlatform();
    if (hardware == HardwarePlatform::iOS || hardware == HardwarePlatform::Android)
        Device::setTargetFrameRate(Helpers::settingInt(SettingId::FrameRateOfPhones));
    MonoStateMachine::onCreation();
    _devMode->setActive(false);
}

void SharedWelcome::started() {
    if (std::exchange(process->_FirstRun, false)) {
        SharedRequestSpinner::Make();
        // The handler is static and tied to no instance, as it has to go on working after this
        // welcome is gone. Listening starts before the early parameters are taken, so that none
        // falls between the two.
        RunParameters::OnRealTimeParams().listen(nobody, &OnRunParameters);
        for (const ValueMap &early : RunParameters::TakeEarlyParams())
            OnRunParameters(early);
    }
    if (PublishingEngine::AuthenticationFacebook::Connected())
        toState<StateFacebookConnected>();
    else
        toState<StateFacebookNotConnected>();
    showAppleButton();
    showExtras();
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    // Still set only if an earlier welcome began a Facebook sign-in and its callback has not
    // cleared the flag, as when the scene was loaded anew in between. This comes last because
    // `tapPlay` may open the terms dialog and enter `StateIdle`, which the choice of state above
    // would otherwise replace.
    if (std::exchange(process->_FacebookConnection, false))
        tapPlay();
}

// On iOS the Apple button shows only until the player has signed in with it; after that the guest
// button gets the label for plain play. On other platforms the Apple button is hidden and the
// label stays as it is.
void SharedWelcome::showAppleButton() {
    const bool isApple = Config::HardwarePlatform() == HardwarePlatform::iOS;
    const bool isSignedIn = isApple && PublishingEngine::AuthenticationApple::Connected();
    _iosButton->setActive(isApple && !isSignedIn);
    if (isSignedIn)
        _guestButton->setKey("WELCOME_PLAY");
}

// A player's first session is kept free of them.
void SharedWelcome::showExtras() {
    if (sessionsPlayed() <= 0) {
        _facebookLikeUs->setActive(false);
    } else if (mayOfferNotifications()) {
        _iosNotifs = SharedIOSNotificationIncent::Make();
        _iosNotifs->object().setParent(&object(), false);
    }
}

void SharedWelcome::OnRunParameters(const ValueMap &parameters) {
    if (const Value code = parameters["bonusCode"]; !code.isNone())
        Helpers::ApplyBonusCode(convert::toText(code), nullptr); // a code of digits may come as a number
}

// --- Buttons ---

void SharedWelcome::tapPlay() {
    checkTOS(&SharedWelcome::toContext);
}

// Unlike `tapPlay`, this opens the dialog whenever the terms are not accepted yet, and never
// accepts them silently.
void SharedWelcome::tapGuest() {
    if (Helpers::AcceptedTerms())
        toContext();
    else
        askForTerms(&SharedWelcome::toContext);
}

void SharedWelcome::tapFacebook() {
    checkTOS(&SharedWelcome::connectToFacebook);
}

void SharedWelcome::tapApple() {
    // The lock is set by the first tap and stays set, so one welcome begins at most one sign-in
    // with Apple.
    if (!std::exchange(_iosLock, true))
        checkTOS(&SharedWelcome::connectToApple);
}

void SharedWelcome::tapLikeUs() {
    Helpers::OpenUrl(Helpers::settingString(SettingId::LikeUsAddress));
}

void SharedWelcome::listPowerupsByRarity(int rarity) {
    for (const auto &powerUp : *TypeSelect::Select("power_ups"))
        if (powerUp->getInt("rarity") == rarity)
            log::plain(powerUp->getString("name"));
}

// --- The way in ---

void SharedWelcome::checkTOS(Step next) {
    // There are three ways on. Terms accepted before: `next` runs at once. A prompt required, or
    // `AcceptTermsSilently` at 0: the dialog takes over and runs `next` later. Otherwise the
    // acceptance goes to the server, and `next` runs in this same call, not from the callback of
    // the answer.
    if (!Helpers::AcceptedTerms()) {
        if (Helpers::RequiresPrompt() || Helpers::settingInt(SettingId::AcceptTermsSilently) == 0)
            return askForTerms(next);
        ServerBase::TermsAccept{[](const auto &) { NotificationChoice::passConsent(); }};
    }
    (this->*next)();
}

void SharedWelcome::askForTerms(Step next) {
    if (isIn<StateIdle>())
        return; // a second finger, in the same frame
    ModalTermsAccept::Make([self = Ref(this), next] {
        if (self)
            (self.get()->*next)();
    });
    // This state is also what the test at the top looks for: while it holds, another call opens no
    // second dialog.
    toState<StateIdle>();
}

void SharedWelcome::connectToFacebook() {
    if (std::exchange(_facebooking, true))
        return;
    // Set before the call, so that the next welcome finds it even if the scene is loaded anew
    // before the callback runs.
    process->_FacebookConnection = true;
    PublishingEngine::FacebookConnect("contextWelcome", [self = Ref(this)](bool connected) {
        // Cleared before `self` is tested: the flag belongs to the process and has to be reset
        // even when this welcome is gone, or a later one would start to play by itself.
        process->_FacebookConnection = false;
        if (self)
            self->afterFacebook(connected);
    });
}

// After a success the scene is loaded anew, and the next welcome goes on by itself.
void SharedWelcome::afterFacebook(bool connected) {
    // After a failure the player goes on without Facebook, by the same way as a tap on play.
    if (!connected)
        tapPlay();
}

void SharedWelcome::connectToApple() {
    // Only a failed sign-in is carried on from here, to the next scene; a success is just logged.
    const auto answered = [self = Ref(this)](bool connected) {
        if (connected)
            Helpers::Log("We were successful in signing in to apple!");
        else if (self)
            self->toContext();
    };
    PublishingEngine::ForcePromptConnect(PublishingEngine::AuthenticationPlatform::Apple, "contextMain", answered);
}

void SharedWelcome::toContext() {
    // Taps are shut off first, so that no other button starts something while the scene changes.
    object().component<CanvasGroup>()->setInteractable(false);
    Game::Singleton()->reloadScene(Helpers::GamesWon() != 0 ? "contextMain" : "contextPlay");
}
