/*
 * Connects the level editor's top bar to `LevelEditorManager` in both directions. Values come in
 * through the listeners that `make` sets up, which write them to the texts and inputs. Taps go out
 * in two ways: save all, quit and open call the manager directly, while save, round and status
 * changes are raised as events. Two state machines run side by side: the bar's own switches
 * between idle and edit, and `_levelStateMachine` shows the level's status, whose place in
 * `statuses` is kept in `_status`. `make` has to run before any tap, because it sets `lm`.
 */
#include "editor/bars/SharedLevelEditorTopBar.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/tables/LocalizationLoader.h"
#include "editor/bars/IncrementInputArea.h"
#include "editor/levels/ModalLevelEditorHelp.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

// In the order of the status button. Each has a state of its name.
static constexpr std::array statuses{"Building", "Pending", "Approved", "Descheduled", "Filler"};

// These carry no behaviour. The bar itself enters the first two; the other five are entered on
// `_levelStateMachine` by `showStatus`.
struct SharedLevelEditorTopBar::StateIdle : MonoState {};
struct SharedLevelEditorTopBar::StateEdit : MonoState {};
struct SharedLevelEditorTopBar::StateBuilding : MonoState {};
struct SharedLevelEditorTopBar::StatePending : MonoState {};
struct SharedLevelEditorTopBar::StateApproved : MonoState {};
struct SharedLevelEditorTopBar::StateDescheduled : MonoState {};
struct SharedLevelEditorTopBar::StateFiller : MonoState {};

REGISTER(SharedLevelEditorTopBar, MonoStateMachine) {
    field("_roundCount", &SharedLevelEditorTopBar::_roundCount).required();
    field("_cardCount", &SharedLevelEditorTopBar::_cardCount).required();
    field("_levelId", &SharedLevelEditorTopBar::_levelId).required();
    field("_facedownInput", &SharedLevelEditorTopBar::_facedownInput).required();
    field("_minStreakInput", &SharedLevelEditorTopBar::_minStreakInput).required();
    field("_phaseOneInput", &SharedLevelEditorTopBar::_phaseOneInput).required();
    field("_phaseTwoInput", &SharedLevelEditorTopBar::_phaseTwoInput).required();
    field("_snappingXInput", &SharedLevelEditorTopBar::_snappingXInput).required();
    field("_snappingYInput", &SharedLevelEditorTopBar::_snappingYInput).required();
    field("_levelStateMachine", &SharedLevelEditorTopBar::_levelStateMachine).required();
    field("RoundMenuPanel", &SharedLevelEditorTopBar::RoundMenuPanel).required();
    method("tapSave", &SharedLevelEditorTopBar::tapSave);
    method("tapSaveAll", &SharedLevelEditorTopBar::tapSaveAll);
    method("tapIncrementRound", &SharedLevelEditorTopBar::tapIncrementRound);
    method("tapNewRound", &SharedLevelEditorTopBar::tapNewRound);
    method("tapDeleteRound", &SharedLevelEditorTopBar::tapDeleteRound);
    method("tapNextState", &SharedLevelEditorTopBar::tapNextState);
    method("tapQuit", &SharedLevelEditorTopBar::tapQuit);
    method("tapOpen", &SharedLevelEditorTopBar::tapOpen);
    method("tapInformation", &SharedLevelEditorTopBar::tapInformation);
    method("tapEdit", &SharedLevelEditorTopBar::tapEdit);
    method("tapCloseEdit", &SharedLevelEditorTopBar::tapCloseEdit);
    method("tapRoundMenu", &SharedLevelEditorTopBar::tapRoundMenu);
    method("tapCloseRoundMenu", &SharedLevelEditorTopBar::tapCloseRoundMenu);
    state<StateIdle>("StateIdle");
    state<StateEdit>("StateEdit");
    // `showStatus` looks up this state and the four below by name, as "State" plus an entry of
    // `statuses`, so the strings must match that table exactly.
    state<StateBuilding>("StateBuilding");
    state<StatePending>("StatePending");
    state<StateApproved>("StateApproved");
    state<StateDescheduled>("StateDescheduled");
    state<StateFiller>("StateFiller");
}

Ref<SharedLevelEditorTopBar> SharedLevelEditorTopBar::Make() {
    const auto bar = Helpers::create<SharedLevelEditorTopBar>("shared/sharedLevelEditorTopBar");
    bar->make();
    return bar;
}

void SharedLevelEditorTopBar::make() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    lm = Game::Context<LevelEditorManager>();
    // Pairs one input with one announcement. The inner lambda copies the reference to the input,
    // since the parameter is gone by the time the event comes.
    const auto showIn = [this](const Ref<IncrementInputArea> &input, Event<int> &announcement) {
        listen(announcement, [input](int value) { input->updateInput(value); });
    };
    showIn(_facedownInput, lm->onFaceDownUpdated);
    showIn(_minStreakInput, lm->onMinStreakUpdated);
    showIn(_phaseOneInput, lm->onPhaseOneUpdated);
    showIn(_phaseTwoInput, lm->onPhaseTwoUpdated);
    showIn(_snappingXInput, lm->onSnappingXUpdate);
    showIn(_snappingYInput, lm->onSnappingYUpdate);
    listen(lm->onRoundUpdated, [this](const std::string &text) { updateRoundText(text); });
    listen(lm->onCardCountUpdated, [this](int count) { updateCardCount(count); });
    listen(lm->onLevelIdUpdated, [this](int id) { updateLevelId(id); });
    updateRoundText("1/1");
    updateLevelId(lm->saveId());
    toState<StateIdle>();
    // Place 0 is "Building". It is shown without raising `onStatusUpdated`, as nobody has changed
    // the status yet.
    showStatus(0);
}

void SharedLevelEditorTopBar::updateRoundText(const std::string &text) {
    _roundCount->setText(LocalizationLoader::GetLocalized("Source.BAR_ROUND", {text}));
}

void SharedLevelEditorTopBar::updateCardCount(int count) {
    _cardCount->setText(std::to_string(count));
}

void SharedLevelEditorTopBar::updateLevelId(int id) {
    _levelId->setText(id == unsavedLevel ? LocalizationLoader::GetLocalized("Source.BAR_UNSAVED")
                                         : LocalizationLoader::GetLocalized("Source.BAR_LEVEL", {std::to_string(id)}));
}

void SharedLevelEditorTopBar::setStatusState(std::string_view status) {
    // The place is found by comparing text: "Approved" gives 2, so the next tap on the status
    // button leads to "Descheduled".
    const auto found = std::ranges::find(statuses, status);
    showStatus(found == statuses.end() ? 0 : std::size_t(found - statuses.begin()));
}

void SharedLevelEditorTopBar::showStatus(std::size_t place) {
    // Has to stay in step with the state shown, since `tapNextState` counts on from here.
    _status = place;
    // The state is looked up in this bar's class info, although another machine enters it: place 1
    // gives "StatePending". The result is dereferenced at once, so a new entry in `statuses` also
    // needs a state registered under its name.
    _levelStateMachine->toState(*classInfo().state(std::string("State") + statuses[place]));
}

void SharedLevelEditorTopBar::tapNextState() {
    // Wraps at the end: from "Filler", place 4, (4 + 1) % 5 gives 0, "Building". This comes before
    // the event, which reads the new `_status`.
    showStatus((_status + 1) % statuses.size());
    onStatusUpdated.raise(statuses[_status]);
}

void SharedLevelEditorTopBar::tapSave(bool test) {
    // Saving needs a number in all four inputs, and a deck no larger than the setting; one exactly
    // at the limit passes. Either failure shows the same message and raises nothing. The snapping
    // inputs aren't checked.
    const auto deck = _facedownInput->number();
    const bool areNumbers = deck && _minStreakInput->number() && _phaseOneInput->number() && _phaseTwoInput->number();
    // The order of the two tests matters: `deck` may be dereferenced only once `areNumbers` has
    // shown that it holds a value.
    if (areNumbers && *deck <= Helpers::settingInt(SettingId::LargestSavedDeck))
        onSave.raise(test);
    else
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.BAR_DECK_WARNING"));
}

void SharedLevelEditorTopBar::tapSaveAll() {
    lm->saveAll();
}

void SharedLevelEditorTopBar::tapQuit() {
    lm->quit();
}

void SharedLevelEditorTopBar::tapOpen() {
    lm->open();
}

void SharedLevelEditorTopBar::tapInformation() {
    ModalLevelEditorHelp::Make();
}

void SharedLevelEditorTopBar::tapEdit() {
    // Changes the bar's own state only; the status on `_levelStateMachine` stays as it is.
    toState<StateEdit>();
}

void SharedLevelEditorTopBar::tapCloseEdit() {
    toState<StateIdle>();
}

void SharedLevelEditorTopBar::tapRoundMenu() {
    RoundMenuPanel->setActive(!RoundMenuPanel->isShown());
}

void SharedLevelEditorTopBar::tapCloseRoundMenu() {
    RoundMenuPanel->setActive(false);
}
