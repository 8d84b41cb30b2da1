/*
 * Leads the player through the rescue, from opening the dialog to the finished page. make()
 * chooses the page from the player's saved progress, and setupStage() fills all that depends on
 * `_iteration`. A mission's claim only refreshes the cells that are there. The claim of a stage's
 * reward goes a longer way: the server's answer, the reward dialog, Cupid's transition, then
 * afterAnimation(), which sets up the next stage or ends the event. Texts and reward are gathered
 * in `_tieInData` and handed on together by processAndDispatch().
 */
#include "events/seasonal/ModalCupidEvent.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/creation/Content.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "events/seasonal/ChickletCupidTab.h"
#include "events/seasonal/ChickletMissionsCheckpoint.h"
#include "events/seasonal/ChickletMissionsCupid.h"
#include "events/seasonal/ModalCupidEducation.h"
#include "events/seasonal/SharedAnimatedCupid.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/commands/catalogue/GameCommands.h"
#include "social/lobby/ModalLobby.h"
#include "ui/dialogs/Asking.h"
#include "ui/effects/SharedConfetti.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

// Fills the finished page each time it is entered, be it from make(), from the answer to
// sendDone() or after the last transition. It uses `_animatedCupid` unchecked, so Cupid has to be
// made before this state is entered.
struct ModalCupidEvent::StateDone : ParentState<ModalCupidEvent> {
    void enter(const ValueMap &) override {
        const std::string host = Helpers::settingString("content_host");
        // The file name is appended as it stands, so the host or the art folder has to bring its
        // own closing slash.
        Helpers::SetContent(_m->_doneImage,
                            (host.empty() ? Config::ArtFolder() : host) + "saveCupid_ornament_complete.png");
        _m->_titleText->setKey("RESCUE_AMAZING");
        _m->_subText->setKey("RESCUE_DONE");
        _m->_animatedCupid->standOn(_m->_cupidSpawnDone, 0.7f);
        // standOn() sets only parent and scale, so the half turn has to be made here.
        _m->_animatedCupid->object().transform().setLocalAngles({0, 180, 0});

        std::vector<std::string> pieces;
        for (const char *kind : {"blue", "red", "yellow", "purple", "red", "star"})
            pieces.push_back(std::string("sprites/confetti/confetti_") + kind);
        _m->_sharedConfetti = SharedConfetti::Make(_m->_confettiSpawn, pieces, 0.5f, 4, 12, 12, -1, 0.25f);
    }
};

REGISTER(ModalCupidEvent, MonoModal) {
    field("_missionsTray", &ModalCupidEvent::_missionsTray).required();
    field("_checkpointsTray", &ModalCupidEvent::_checkpointsTray).required();
    field("_tabsTray", &ModalCupidEvent::_tabsTray).required();
    field("_progressBar", &ModalCupidEvent::_progressBar).required();
    field("_cupidSpawn", &ModalCupidEvent::_cupidSpawn).required();
    field("_cupidSpawnDone", &ModalCupidEvent::_cupidSpawnDone).required();
    field("_confettiSpawn", &ModalCupidEvent::_confettiSpawn).required();
    field("_claimButton", &ModalCupidEvent::_claimButton).required();
    field("_helpButton", &ModalCupidEvent::_helpButton).required();
    field("_doneImage", &ModalCupidEvent::_doneImage).required();
    field("_titleText", &ModalCupidEvent::_titleText).required();
    field("_subText", &ModalCupidEvent::_subText).required();
    field("_rewardState", &ModalCupidEvent::_rewardState).required();
    method("tapClaimReward", &ModalCupidEvent::tapClaimReward);
    method("tapHelp", &ModalCupidEvent::tapHelp);
    method("tapPlay", &ModalCupidEvent::tapPlay);
    state<StateMissions>("StateMissions");
    state<StateDone>("StateDone");
    state<StateUnlock>("StateUnlock");
    state<StateClaim>("StateClaim");
}

Ref<ModalCupidEvent> ModalCupidEvent::Make() {
    const auto event = EventSync::Current(EventType::Rescue);
    const auto modal = event ? open<ModalCupidEvent>("modal/modalCupidEvent") : nullptr;
    if (modal)
        modal->make(event);
    return modal;
}

// The event is stored first because progress() reads its subtype from `_cupidEvent`. Cupid comes
// before any change of state, since StateDone moves him.
void ModalCupidEvent::make(const EventSync::EventRef &event) {
    _cupidEvent = event;
    _iteration = progress().level();
    _animatedCupid = SharedAnimatedCupid::Make(this);
    _animatedCupid->standOn(_cupidSpawn, 0.5f);
    // Both conditions count. With three stages, level 3 with the end mark goes straight to the
    // finished page. Level 3 without it means that the server has not yet recorded the end, so the
    // missions' page shows until sendDone() is answered.
    if (_iteration >= _numberOfStages && progress().hasEnded()) {
        setupText();
        toState<StateDone>();
        setupCupid();
        processAndDispatch(_tieInData);
        return;
    }
    toState<StateMissions>();
    // Tabs are added once, here, because setupStage() runs again for each stage and would pile
    // them up. They have to exist before it, as it ends by updating them.
    setupTabs();
    setupStage();
    // The game was left between the last reward and the end.
    if (_iteration >= _numberOfStages)
        sendDone([this] { toState<StateDone>(); });
}

void ModalCupidEvent::close() {
    // Catches a player who leaves after the last claim but before afterAnimation(), for example
    // during Cupid's transition. The level is read afresh because `_iteration` is still the old
    // one until the reward dialog is through.
    if (_cupidEvent && progress().level() >= _numberOfStages && !progress().hasEnded())
        sendDone();
    if (_sharedConfetti)
        _sharedConfetti->object().destroy();
    removeListeners();
    MonoModal::close();
}

// Sends the end at most once for each dialog. The exchange gives back the old flag, so the first
// call finds false and goes on, and later ones return. The callback of such a later call is
// dropped. When make() has sent the end and close() follows before the answer, no second request
// goes out.
void ModalCupidEvent::sendDone(std::function<void()> answered) {
    if (std::exchange(_doneSent, true))
        return;
    Server::AdventDone(_cupidEvent->subType(), {this, [answered = std::move(answered)](const auto &) {
                                                    // afterAnimation() and close() pass no callback, as
                                                    // neither waits for the answer.
                                                    if (answered)
                                                        answered();
                                                }});
}

// --- The stage ---

void ModalCupidEvent::setupStage() {
    setupCupid();
    setupText();
    setupRewardsTray();
    // The two setups before this only write into `_tieInData`, so dispatching earlier would show
    // the former stage's texts and reward.
    processAndDispatch(_tieInData);
    // The missions are counted here, and progressBarFill() divides by that count, so the bar comes
    // later.
    setupMissionsAndCheckpoints();
    updateTabs();
    detectRewardState();
    progressBarFill();
}

void ModalCupidEvent::setupCupid() {
    _animatedCupid->setIdleOfStage(_iteration);
}

void ModalCupidEvent::setupText() {
    // Each pair holds the key in `_tieInData` and the column of "event_text" that fills it. If the
    // table has no row for the stage, the values set before remain.
    constexpr std::pair<const char *, const char *> keysOfColumns[]{{"titleText", "title_text"},
                                                                    {"subText", "subtitle_text"},
                                                                    {"instructionText", "instruction_text"},
                                                                    {"rightDescriptionText", "description_text_right"},
                                                                    {"leftDescriptionText", "description_text_left"},
                                                                    {"rewardsTitleText", "rewards_title_text"},
                                                                    {"rewardsButtonText", "rewards_button_text"}};
    if (const auto texts = TypeSelect::Select("event_text")
                               ->where("event_id", "=", EventType::Rescue)
                               ->where("stage", "=", _iteration)
                               ->first())
        for (const auto &[key, column] : keysOfColumns)
            _tieInData.set(key, texts->getString(column));
}

void ModalCupidEvent::setupRewardsTray() {
    _tieInData.set("reward", Value()); // nothing is left to get after the last stage
    if (const auto reward = TypeSelect::Select("advent_payouts")
                                ->where("iteration", "=", _iteration)
                                ->where("group", "=", _cupidEvent->subType())
                                ->first())
        _tieInData.set("reward", reward->getMML("payout"));
}

void ModalCupidEvent::setupMissionsAndCheckpoints() {
    // The stages' mission groups follow one another from the subtype on: with subtype 2, stage 0
    // has group 2 and stage 2 has group 4. SharedCupidPromo::setupNotif() forms the same sum for
    // its badge, so the two must change together.
    _missionGroupId = _iteration + _cupidEvent->subType();
    // This runs for each stage, so the former subscriptions and cells go first. The vectors are
    // emptied along with the trays, or later refreshes would reach cells that no longer stand in
    // them.
    removeListeners();
    _missionsTray->clear();
    _checkpointsTray->clear();
    _missionChicklets.clear();
    _checkpointChicklets.clear();
    _numberOfMissions = 0;
    if (_iteration >= _numberOfStages)
        return;
    for (const auto &mission : TypeSelect::Select("missions")->where("group", "=", _missionGroupId)->rows()) {
        // Counting up before use numbers the missions from 1 and leaves the number of rows in
        // `_numberOfMissions`.
        TieInDataSource data(
            ValueMap{{"missionNumber", ++_numberOfMissions}, {"typeId", mission->id()}, {"spriteId", _iteration}});
        data.set("cupidEvent", _cupidEvent);
        const auto cell = _missionsTray->addDefaultChicklet(data)->component<ChickletMissionsCupid>();
        _claims.push_back(cell->onClaim.add(this, [this](const auto &payout) { afterSmallClaim(payout); }));
        _missionChicklets.push_back(cell);
        _checkpointChicklets.push_back(
            _checkpointsTray->addDefaultChicklet(data)->component<ChickletMissionsCheckpoint>());
    }
}

void ModalCupidEvent::setupTabs() {
    for (int stage = 0; stage < _numberOfStages; ++stage) {
        const TieInDataSource data(ValueMap{{"spriteId", stage}, {"groupId", _cupidEvent->subType()}});
        _tabChicklets.push_back(_tabsTray->addDefaultChicklet(data)->component<ChickletCupidTab>());
    }
}

void ModalCupidEvent::detectRewardState() {
    // The reward can be claimed only when the whole stage is collected. The button is enabled
    // again here because tapClaimReward() left it disabled after the former stage's claim.
    if (SeasonProgress::Collected() < SeasonStages::missions) {
        _rewardState->toState<StateUnlock>();
        return;
    }
    _claimButton->setInteractable(true);
    _rewardState->toState<StateClaim>();
}

// The bar runs from the first checkpoint to the last, and reaches up to the mission that the player is at.
void ModalCupidEvent::progressBarFill() {
    // Five missions have four gaps between them, so 2 collected give 2/4 = 0.5, and 5 give 1.25,
    // which is cut to 1. The lower limit of 1 keeps the divisor from being 0 with a single mission
    // or -1 with none.
    const float share = float(SeasonProgress::Collected()) / float(std::max(_numberOfMissions - 1, 1));
    _progressBar->setFillAmount(std::clamp(share, 0.0f, 1.0f));
}

void ModalCupidEvent::refreshMissionStates() {
    progressBarFill();
    detectRewardState();
    updateCheckpoints();
    for (const auto &mission : _missionChicklets)
        mission->detectState();
}

void ModalCupidEvent::updateCheckpoints() {
    for (const auto &checkpoint : _checkpointChicklets)
        checkpoint->detectState();
}

void ModalCupidEvent::updateTabs() {
    for (const auto &tab : _tabChicklets)
        tab->detectState();
}

// --- Rewards ---

void ModalCupidEvent::afterSmallClaim(const std::shared_ptr<MarrowenML> &payout) {
    // The missions change their look only once the reward dialog is through. The cells stay, since
    // the stage is still the same.
    ModalItemReceived::Make(payout)->then(this, [this] { refreshMissionStates(); });
}

void ModalCupidEvent::tapClaimReward() {
    // Disabled before the request goes out, so that a second tap cannot claim again while the
    // answer is awaited. A failure enables it again.
    _claimButton->setInteractable(false);
    Server::AdventPayout(_cupidEvent->subType(), Asking::successOrMessage(
                                                     *this, [this](const auto &request) { afterBigClaim(*request); },
                                                     [this](const auto &) { _claimButton->setInteractable(true); },
                                                     "Source.RESCUE_CLAIM_FAILED"));
}

void ModalCupidEvent::afterBigClaim(const ServerRequest &request) {
    ModalItemReceived::Make(Helpers::GetMML(request.parsed()["payout"]))->then(this, [this] { afterItemsReceived(); });
}

void ModalCupidEvent::afterItemsReceived() {
    // The new level tells which stage was just finished: at 1 it was the caged one, so the caged
    // transition plays. The transition's end calls afterAnimation(), and nothing of the next stage
    // is set up before that.
    _iteration = progress().level();
    if (_iteration == 1)
        _animatedCupid->setCagedTransition();
    else if (_iteration == 2)
        _animatedCupid->setWrappedTransition();
    else if (_iteration == 3)
        _animatedCupid->setFreeTransition();
}

// Called by SharedAnimatedCupid at the end of a transition. After the last stage the finished page
// appears at once, without waiting for the server as make() does.
void ModalCupidEvent::afterAnimation() {
    if (_iteration < _numberOfStages)
        return setupStage();
    sendDone();
    toState<StateDone>();
}

// --- The other buttons ---

void ModalCupidEvent::tapHelp() {
    // There may be no help to open, and then the button stays as it is. Otherwise it is disabled
    // until the help is gone, so that only one can be opened.
    if (const auto help = ModalCupidEducation::Make(_cupidEvent->subType(), this)) {
        _helpButton->setInteractable(false);
        help->then(this, [this] { _helpButton->setInteractable(true); });
    }
}

void ModalCupidEvent::tapPlay() {
    // Without a lobby the tap does nothing and the dialog stays open.
    if (const auto lobby = Scene::first<ModalLobby>()) {
        close(); // the lobby may have something to show before the game
        lobby->tapPlay();
    }
}
