/*
 * Runs the start of the game as a queue of layers. Begin creates the singleton, whose begin shows
 * the loading screen, fills the queue and calls getStarted, which waits for a connection where one
 * is required. From there doNext starts one layer, and the layer calls doNext again when the next
 * may start. With the queue empty, doNext closes the loading screen and calls _ready. Separately,
 * afterLayerAsync counts the layers that have really ended and raises onComplete after the last.
 */
#include "core/start/BootStrap.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/object/Loop.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "engine/services/HostPage.h"
#include "engine/services/Service.h"
#include "engine/value/Enum.h"
#include "platform/notices/ModalConnectionError.h"
#include "platform/notices/ModalOldVersion.h"
#include "platform/notices/ModalUserBanned.h"
#include "server/requests/ServerRequest.h"
#include "ui/dialogs/SharedLoading.h"

#include <algorithm>

using namespace engine;

namespace {

// The events live here and not in the BootStrap object, so that others can listen before Begin has
// created it. Singleton() in contrast needs Begin to have run, as it dereferences the pointer.
struct State {
    std::unique_ptr<BootStrap> singleton;
    bool complete = false;
    Event<> onBegin;
    Event<> onLayerComplete;
    Event<> onComplete;
    Event<BootStrap::Operations> onOperationsChanged;
};
Static<State> state;

constexpr bool needsInternet = Config::InternetRequirement == BootStrap::InternetRequirement::Required;

void note(const std::string &message) {
    Helpers::Log(message, Helpers::LogBootStrap);
}

// From now on, whatever screen the player is on.
void showFailuresOfCommands() {
    ServerRequest::OnOldVersion().listen(nobody, [] { ModalOldVersion::Make(); });
    ServerRequest::OnUserBanned().listen(
        nobody, [](const std::string &reason, int banTime) { ModalUserBanned::Make(reason, banTime); });
    ServerRequest::OnSocketError().listen(nobody, [](const std::function<void()> &retry) {
        // Where the game can do without a connection, the failure passes without a dialog, and
        // this listener doesn't use the retry.
        if (needsInternet)
            ModalConnectionError::Make(retry);
    });
}

// What the lobby and the table are made of, in the order of need.
constexpr std::string_view firstTemplates[] = {"contexts/contextMain",
                                               "shared/sharedModalStack",
                                               "shared/sharedTopBar",
                                               "modal/modalLobby",
                                               "shared/sharedPuzzleLobby",
                                               "shared/sharedTimePrizes",
                                               "shared/sharedLobbyClub",
                                               "shared/sharedJoinClubRollout",
                                               "shared/sharedChatClient",
                                               "chicklet/chickletChatClientRoom",
                                               "chicklet/chickletChatMessage",
                                               "contexts/contextPlay",
                                               "shared/sharedTopGameStackBar",
                                               "shared/sharedBackground",
                                               "shared/sharedTopGameBar",
                                               "shared/sharedPowerupUI",
                                               "shared/sharedCard",
                                               "shared/sharedPlayPile",
                                               "shared/sharedDeckArea",
                                               "shared/sharedPlayArea",
                                               "modal/modalPhaseOneReward",
                                               "shared/sharedStampedeBegin",
                                               "modal/modalPreGameInfo"};

// One a frame while the player waits for the server: all at once would hold up the frame that shows the screen.
void readAhead(std::size_t next = 0) {
    // The index travels from frame to frame in the callback, so 23 templates take 23 frames and
    // the calls don't pile up on the stack.
    if (next == std::size(firstTemplates))
        return;
    Template::load(firstTemplates[next]);
    nextFrame([next] { readAhead(next + 1); });
}

} // namespace

void BootStrap::Begin(std::function<void()> ready) {
    // The object is stored before begin runs, because code started from there reaches it through
    // the state, such as the retry in getStarted.
    state->singleton.reset(new BootStrap(std::move(ready)));
    state->singleton->begin();
}

BootStrap &BootStrap::Singleton() {
    return *state->singleton;
}
bool BootStrap::Complete() {
    return state->complete;
}
Event<> &BootStrap::OnBegin() {
    return state->onBegin;
}
Event<> &BootStrap::OnLayerComplete() {
    return state->onLayerComplete;
}
Event<> &BootStrap::OnComplete() {
    return state->onComplete;
}
Event<BootStrap::Operations> &BootStrap::OnOperationsChanged() {
    return state->onOperationsChanged;
}

void BootStrap::addActiveOperation(Operation operation) {
    _activeOperations.push_back(operation);
    // Listeners get the whole list as it is now, not the operation that was added.
    state->onOperationsChanged.raise(_activeOperations);
}

void BootStrap::removeActiveOperation(Operation operation) {
    // Removes every equal entry, and the event is raised even if there was none.
    std::erase(_activeOperations, operation);
    state->onOperationsChanged.raise(_activeOperations);
}

void BootStrap::begin() {
    _loading = SharedLoading::Make();
    after(0.15f, nobody, [] { readAhead(); }); // when the loading screen stands and the tables are read
    // A browser ends the game without a word, unless its page passes that on.
    if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
        Service<HostPage>::get().onUnload.listen(nobody, Loop::quit);
    showFailuresOfCommands();
    note("Starting boot strap...");
    note(std::string("Dev Mode: ") + (Config::DevMode ? "True" : "False"));
    note("Distribution Platform: " + std::string(enumName(Config::DistributionPlatform())));

    using enum BootStrapLayer::Operation;
    // Operations in one row are started together, without waiting for each other. One that needs
    // the result of another therefore belongs in a later row. Nothing in the last row holds up the
    // first context.
    const Operations layers[] = {
        {GetTypes},
        {Notifications, ServerAuthorityAuth, DeviceAuthorityAuth},
        {RunParameters},
        {TypeSettings, LogSession, GetMe},
        {AssetBundles, AppServicesInit, NotifConsent, CloudLoad, Localization, VideoAds},
        {EventSync, TournamentSync, LoginRewardGroupsSync, SchedulerSync, AttributionInit},
        {SubmitLeaderBoards, IAPInitialize, KeyTracker, ErrorReporting, ReferralCheck, LogAdvertisingId, ClearCache,
         OffLoadBundles},
    };
    // A reference is needed here: the last row is recognised by its address in the array, which a
    // copy would not have.
    for (const Operations &operations : layers) {
        const bool isLast = &operations == std::end(layers) - 1; // goes on in the background
        // A layer must be owned by a shared_ptr, since its run calls shared_from_this to stay
        // alive for operations that end later.
        _layers.push_back(std::make_shared<BootStrapLayer>(*this, isLast));
        for (const Operation operation : operations)
            _layers.back()->addOperation(operation);
    }
    // Taken while the queue is still full, because doNext shortens it. With seven layers, the
    // seventh call of afterLayerAsync brings it to 0.
    _threads = layerCount();
    state->onBegin.raise();
    getStarted();
}

void BootStrap::getStarted() {
    // The retry of the dialog comes back here, so no layer starts before a check succeeds.
    if (!needsInternet || Helpers::InternetAvailable())
        return doNext();
    // After a start these are the first words on the screen: to read the dialog and to show it fills a frame each.
    Template::load("modal/modalConnectionError");
    after(0.04f, nobody, [] { ModalConnectionError::Make([] { state->singleton->getStarted(); }); });
}

void BootStrap::doNext() {
    // Reached while the last layer may still have operations running, so _ready can't rely on
    // their results, nor on Complete().
    if (_layers.empty()) {
        note("All bootstrap layers complete");
        if (_loading)
            _loading->dispose();
        _ready();
        return;
    }
    state->onLayerComplete.raise();
    // The layer about to start is still in the queue and is counted: the first message says 7.
    note("Starting bootstrap layer (" + std::to_string(layerCount()) + " remaining)");
    // The layer is taken out before it runs, because run can call doNext before it returns, and
    // that call must find the next layer in front. The local pointer keeps this one alive until
    // run is over.
    const auto layer = _layers.front();
    _layers.pop_front();
    layer->run([this] { doNext(); }, [this] { afterLayerAsync(); });
}

void BootStrap::afterLayerAsync() {
    // Each layer calls this once, when its last operation has ended. The last layer calls _ready
    // before it gives up its own count, so onComplete comes after _ready even if every operation
    // ends at once.
    if (--_threads > 0)
        return;
    state->complete = true;
    state->onComplete.raise();
}
