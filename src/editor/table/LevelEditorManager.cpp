/*
 * Runs the life of an open level: sets up the table and its bars, loads a stored level or a blank
 * one, moves between rounds and saves. A LevelSaver holds the model of the whole level, while the
 * table holds just the round at _roundIndex. showRound() clears the table without keeping it, so
 * saveRound() has to come first wherever the changes should last. Opening a level replaces the
 * model, then shows round 0 and announces the values. Saving all levels repeats this on timers,
 * with ids and idIndex as its progress.
 */
#include "editor/table/LevelEditorManager.h"

#include "contract/Trap.h"
#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "editor/bars/IncrementInputArea.h"
#include "editor/bars/SharedLevelEditorToolbar.h"
#include "editor/bars/SharedLevelEditorTopBar.h"
#include "editor/cards/CardStack.h"
#include "editor/cards/SortOrderManager.h"
#include "editor/levels/LevelSaver.h"
#include "editor/levels/ModalLevelEditorSave.h"
#include "editor/selection/DeadZone.h"
#include "editor/selection/LevelEditorInputManager.h"
#include "editor/selection/SelectionManager.h"
#include "editor/table/SharedLevelEditorSafeZone.h"
#include "editor/tools/AlignmentManager.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Translations.h"
#include "engine/value/ValueList.h"
#include "game/views/SharedPlayArea.h"
#include "server/commands/Encoding.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/scenery/SharedBackground.h"

#include <algorithm>
#include <utility>

using namespace engine;

REGISTER(LevelEditorManager, Component) {
    field("_minStreak", &LevelEditorManager::_minStreak);
    field("_faceDownStack", &LevelEditorManager::_faceDownStack);
    field("_phaseOne", &LevelEditorManager::_phaseOne);
    field("_phaseTwo", &LevelEditorManager::_phaseTwo);
    field("_snappingX", &LevelEditorManager::_snappingX);
    field("_snappingY", &LevelEditorManager::_snappingY);
}

namespace {

// Saving all levels opens each above this id and stores it anew, as the editor of today writes it. Those up to it are
// finished and stay as they are.
constexpr int lastLevelLeftAlone = 72;
// Both count from the opening of a level: it is saved after 1 second and the next one opens after
// 3. While the table is covered, resaveNext() tries again every further second.
constexpr float secondsUntilSave = 1;
constexpr float secondsPerLevel = 3;

// True if the round has just one of the two; both or neither will do.
bool lockMismatch(const Value &round) {
    return hasTrap(round, Trap::Lock) != hasTrap(round, Trap::Key);
}

} // namespace

void LevelEditorManager::started() {
    _selectionManager = object().component<SelectionManager>();
    _sortManager = object().component<SortOrderManager>();
    // From back to front.
    SharedBackground::Make("shared/sharedBackground");
    SharedLevelEditorSafeZone::Make();
    _playArea = SharedPlayArea::Make();
    _toolbar = SharedLevelEditorToolbar::Make();
    _topbar = SharedLevelEditorTopBar::Make();
    // Gathered once here, so the bars have to exist by now, as they must for the listeners below.
    for (const SceneObject *bar : {&_toolbar->object(), &_topbar->object()})
        std::ranges::copy(bar->componentsBelow<DeadZone>(true), std::back_inserter(_deadZones));

    listenToTopBar();
    listenToTools();
    listen(_selectionManager->onSelectionUpdated, [this] { updateDisplay(); });
    object().component<AlignmentManager>()->addListeners();

    // A blank model, because showRound() reads the round count even before a level has been
    // opened.
    _levelSaver = std::make_shared<LevelSaver>();
    showRound(0);
    showValues();
}

void LevelEditorManager::listenToTopBar() {
    listen(_topbar->onSave, [this](bool test) { saveLevel(test); });
    listen(_topbar->onNewRound, [this] { newRound(); });
    listen(_topbar->onDeleteRound, [this] { deleteRound(); });
    listen(_topbar->onStatusUpdated, [this](const std::string &status) { updateStatus(status); });
    listen(_topbar->onIncrementRound, [this](int increment) { incrementRound(increment); });

    using Self = LevelEditorManager;
    _topbar->_facedownInput->tell(*this, &Self::faceDownUpdated, &Self::faceDownIncremented);
    _topbar->_minStreakInput->tell(*this, &Self::minStreakUpdated, &Self::minStreakIncremented);
    _topbar->_phaseOneInput->tell(*this, &Self::phaseOneUpdated, &Self::phaseOneIncremented);
    _topbar->_phaseTwoInput->tell(*this, &Self::phaseTwoUpdated, &Self::phaseTwoIncremented);
    _topbar->_snappingXInput->tell(*this, &Self::snappingXUpdated, &Self::snappingXIncrement);
    _topbar->_snappingYInput->tell(*this, &Self::snappingYUpdated, &Self::snappingYIncrement);
}

// Announces the values unchanged, so that the bars show them after a level was opened. The status
// has no event and goes to the top bar directly.
void LevelEditorManager::showValues() {
    onLevelIdUpdated.raise(_saveId);
    onFaceDownUpdated.raise(_faceDownStack);
    onMinStreakUpdated.raise(_minStreak);
    onPhaseOneUpdated.raise(_phaseOne);
    onPhaseTwoUpdated.raise(_phaseTwo);
    onSnappingXUpdate.raise(_snappingX);
    onSnappingYUpdate.raise(_snappingY);
    _topbar->setStatusState(_status);
}

// --- Opening and leaving ---

void LevelEditorManager::init(int levelId) {
    _saveId = levelId;
    Game::WaitOneFrame([editor = Ref(this)] {
        if (editor)
            editor->afterInit();
    });
}

// started() makes _playArea. Until then this goes back to init(), which waits another frame and
// tries again with the same id.
void LevelEditorManager::afterInit() {
    _playArea ? afterOpenSelected(_saveId) : init(_saveId);
}

void LevelEditorManager::open() {
    const auto chosen = [editor = Ref(this)](int openId) {
        if (editor)
            editor->afterOpenSelected(openId);
    };
    _levelSaver->refreshLevels([this, chosen] {
        // Cards count whether they lie on the table or have their stack ids in the model, since
        // the table may not have been saved to it yet.
        const bool hasCards = !_cardStacks.empty() || !_levelSaver->getStackIds().empty();
        ModalLevelEditorSave::Make(chosen, _saveId, _saveId == unsavedLevel && hasCards);
    });
}

// An id without a row is treated like unsavedLevel: the editor starts a new level with the values
// below. Whatever was on the table is dropped without a snapshot.
void LevelEditorManager::afterOpenSelected(int openId) {
    if (const auto row = openId == unsavedLevel ? nullptr : TypeSelect::Select("levels", openId)) {
        _saveId = openId;
        _levelSaver = std::make_shared<LevelSaver>(*row);
        // Keeps the stored ids taken, so that newStackId() passes over them.
        _ids = _levelSaver->getStackIds();
        _minStreak = row->getInt("min_streak");
        _faceDownStack = row->getInt("face_down_stack");
        _phaseOne = row->getInt("phase_one_length");
        _phaseTwo = row->getInt("phase_two_length");
        _status = row->getString("status");
    } else {
        _saveId = unsavedLevel;
        _levelSaver = std::make_shared<LevelSaver>();
        _minStreak = 0;
        _faceDownStack = 30;
        _phaseOne = 10;
        _phaseTwo = 30;
        _status = "Building";
    }
    showRound(0);
    showValues();
}

void LevelEditorManager::quit() {
    Asking::confirm(*this, Translations::words("Source.EDITOR_ASK_QUIT"), [this] {
        clearLevel();
        Game::Singleton()->reloadScene("contextMain");
    });
}

// Each call removes the stack it is given from _cardStacks, which is what ends the loop.
void LevelEditorManager::clearLevel() {
    while (!_cardStacks.empty())
        deleteCardStack(_cardStacks.back());
    _sortManager->clearCardList();
}

// --- Rounds ---

// One past the last is a new round, which the model gets with its first snapshot.
void LevelEditorManager::showRound(int index) {
    clearLevel();
    _roundIndex = index;
    if (index < _levelSaver->roundCount())
        _cardStacks = _levelSaver->createEditorLayout(index);
    fitTable();
    updateCardCount();
    updateRoundText();
}

// A new round that the model doesn't have yet counts beyond the total: the third after two stored
// ones reads "3/2" until it is saved.
void LevelEditorManager::updateRoundText() {
    onRoundUpdated.raise(std::to_string(_roundIndex + 1) + "/" + std::to_string(_levelSaver->roundCount()));
}

void LevelEditorManager::newRound() {
    Asking::confirm(*this, Translations::words("Source.EDITOR_ASK_NEW_ROUND"), [this] {
        // Must come before roundCount() is read. If the round on the table is itself new, at index
        // 2 of 2, the snapshot makes the count 3 and the next new round gets index 3.
        _levelSaver->saveRound(_roundIndex);
        showRound(_levelSaver->roundCount());
    });
}

void LevelEditorManager::deleteRound() {
    if (_levelSaver->roundCount() <= 1 && _roundIndex == 0) {
        ModalMessage::Make(Translations::words("Source.EDITOR_ONLY_ROUND"));
        return;
    }
    Asking::confirm(*this, Translations::words("Source.EDITOR_ASK_DELETE_ROUND"), [this] {
        const int count = _levelSaver->roundCount();
        // A round that was never saved isn't in the model, so there is nothing to delete there;
        // leaving it for the last stored round drops it.
        if (_roundIndex >= count)
            return showRound(count - 1);
        _levelSaver->deleteRound(_roundIndex);
        showRound(0);
    });
}

void LevelEditorManager::incrementRound(int increment) {
    const int count = _levelSaver->roundCount();
    const int wanted = _roundIndex + increment;
    // Wraps at both ends. With three rounds, +1 from index 2 gives 3 and so 0, and -1 from index 0
    // gives 2.
    const int target = wanted < 0 ? count - 1 : wanted >= count ? 0 : wanted;
    // With a single stored round a step leads back to itself, and the table stays as it is without
    // a snapshot.
    if (target == _roundIndex)
        return;
    _levelSaver->saveRound(_roundIndex);
    showRound(target);
}

// --- Saving ---

void LevelEditorManager::saveLevel(bool test) {
    checkLevel([this, test] {
        const char *forNew = test ? "Source.EDITOR_ASK_TEST_NEW" : "Source.EDITOR_ASK_SAVE_NEW";
        const char *forStored = test ? "Source.EDITOR_ASK_TEST_OVER" : "Source.EDITOR_ASK_SAVE_OVER";
        const char *key = _saveId == unsavedLevel ? forNew : forStored;
        Asking::confirm(*this, Translations::words(key, {std::to_string(_saveId)}),
                        [this, test] { test ? afterTestSelected() : afterSaveSelected(); });
    });
}

// Looks at the round on the table, not at the others. At most one question is asked, and the
// callback runs at once if there is none to ask.
void LevelEditorManager::checkLevel(const std::function<void()> &callback) {
    const Level::Cards cards = LevelSaver::CardsOnTable();
    const Value round = ValueList(std::vector<Value>(cards.begin(), cards.end()));
    if (lockMismatch(round))
        Asking::confirm(*this, Translations::words("Source.EDITOR_ASK_LOCK_MISMATCH"), callback);
    else if (hasLockAboveKey(round))
        Asking::confirm(*this, Translations::words("Source.EDITOR_ASK_LOCK_ABOVE_KEY"), callback);
    else
        callback();
}

void LevelEditorManager::save(bool test) {
    // The table has to reach the model before the level is written. A new round raises the count
    // here, hence the new round text.
    _levelSaver->saveRound(_roundIndex);
    updateRoundText();
    _levelSaver->setTypeId(_saveId);
    _levelSaver->saveLevel(_minStreak, _faceDownStack, _phaseOne, _phaseTwo, test, _status);
}

// Does nothing while a run is under way. Ids of an earlier run stay in the list and idIndex stands
// at their end, so a new run goes on with those added now.
void LevelEditorManager::saveAll() {
    if (idIndex < ids.size())
        return;
    Asking::confirm(*this, Translations::words("Source.EDITOR_ASK_SAVE_ALL"), [this] {
        for (const auto &row : *TypeSelect::Select("levels"))
            if (row->getInt("id") > lastLevelLeftAlone)
                ids.push_back(row->getInt("id"));
        openAndSaveAll();
    });
}

// Ends when the designer opens another level meanwhile.
void LevelEditorManager::openAndSaveAll() {
    if (idIndex == ids.size())
        return tellLeftAlone();
    afterOpenSelected(ids[idIndex]);
    after(secondsUntilSave, this, [this] {
        if (_saveId != ids[idIndex])
            return;
        // incrementRound() saves each round as it leaves it: three rounds go 0, 1, 2 and back to
        // 0. A single round ends the loop at once, and save() takes its snapshot.
        do
            incrementRound(+1);
        while (_roundIndex != 0);
        afterSaveSelected();
    });
    after(secondsPerLevel, this, [this] { resaveNext(); });
}

void LevelEditorManager::tellLeftAlone() {
    if (!_leftAlone.empty())
        ModalMessage::Make(
            Translations::words("Source.EDITOR_LEFT_ALONE", {command::joined(std::exchange(_leftAlone, {}))}));
}

// Waits for a save that is under way, and for any dialog: it speaks of the level that is open now.
void LevelEditorManager::resaveNext() {
    if (_saveId != ids[idIndex]) {
        // Marks the run as over, so that isSavingAll() is false and saveAll() can start again.
        idIndex = ids.size();
        tellLeftAlone();
    } else if (LevelEditorInputManager::IsTableCovered()) {
        after(secondsUntilSave, this, [this] { resaveNext(); });
    } else {
        ++idIndex;
        openAndSaveAll();
    }
}
