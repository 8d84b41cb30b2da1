#pragma once

#include "contract/Levels.h"
#include "editor/bars/IncrementInputArea.h"
#include "editor/cards/CardStack.h"
#include "engine/input/KeyEvent.h"
#include "engine/object/Component.h"

#include <memory>
#include <span>
#include <vector>

class DeadZone;
class LevelSaver;
class SelectionManager;
class SharedLevelEditorToolbar;
class SharedLevelEditorTopBar;
class SharedPlayArea;
class SortOrderManager;

// The level editor's controller, on "contextLevelEditor". It holds the open level, its values and the stacks of the
// round on the table, makes the bars and does what they ask for. The table reaches the level's model only when the
// round is left or the level saved.
//
// LevelEditorManager.cpp has the life of a level, LevelEditorEdits.cpp what changes stacks and cards.
class LevelEditorManager : public engine::Component, public engine::IKeyListener {
    REGISTERED;

public:
    using Stack = std::shared_ptr<CardStack>;
    using Stacks = std::vector<Stack>;

    // --- The level ---
    void init(int levelId);             // opens it as soon as the editor has started
    void open();                        // the browser
    void afterOpenSelected(int openId); // a new level for an id that none has
    void saveLevel(bool test);
    // Opens and saves one stored level after the other. Those that somebody else has changed meanwhile are left alone,
    // and named in the end.
    void saveAll();
    bool isSavingAll() const { return idIndex < ids.size() && _saveId == ids[idIndex]; }
    void noteLeftAlone() { _leftAlone.push_back(_saveId); }
    void quit();
    void updateStatus(std::string status) { _status = std::move(status); }
    int saveId() const { return _saveId; }

    void newRound();
    void deleteRound();
    void incrementRound(int increment);

    // --- Its values ---
    // As typed into the top bar, or stepped there. Each is announced, so that the bar shows it.
    void faceDownUpdated(int x) { onFaceDownUpdated.raise(_faceDownStack = x); }
    void faceDownIncremented(int increment) { faceDownUpdated(stepped(_faceDownStack, increment)); }
    void minStreakUpdated(int x) { onMinStreakUpdated.raise(_minStreak = x); }
    void minStreakIncremented(int increment) { minStreakUpdated(stepped(_minStreak, increment)); }
    void phaseOneUpdated(int x) { onPhaseOneUpdated.raise(_phaseOne = x); }
    void phaseOneIncremented(int increment) { phaseOneUpdated(stepped(_phaseOne, increment)); }
    void phaseTwoUpdated(int x) { onPhaseTwoUpdated.raise(_phaseTwo = x); }
    void phaseTwoIncremented(int increment) { phaseTwoUpdated(stepped(_phaseTwo, increment)); }
    void snappingXUpdated(int x) { onSnappingXUpdate.raise(_snappingX = x); }
    void snappingXIncrement(int increment) { snappingXUpdated(stepped(_snappingX, increment)); }
    void snappingYUpdated(int y) { onSnappingYUpdate.raise(_snappingY = y); }
    void snappingYIncrement(int increment) { snappingYUpdated(stepped(_snappingY, increment)); }
    int snappingX() const { return _snappingX; } // 0 is none
    int snappingY() const { return _snappingY; }

    // --- The table ---
    const Stacks &cardStacks() const { return _cardStacks; }
    void addCardStack();
    void duplicateSelected();
    void deleteCardStack(); // the selected ones, after a question
    void deleteCardStack(Stack deleteMe);
    void addCardToStack();
    void removeCardFromStack();
    void flipSelectedCard();
    void incrementSelectedCardNum(int increment);
    void setChestCard();
    void rotateSelected(const Stack &stack);

    // Each of these does to all selected stacks what its operation does to one.
    void incrementSelectedCard(int increment) { apply(&CardStack::incrementSelected, increment); }
    void incrementSelectedCardzIndex(int increment) { apply(&CardStack::incrementCardzIndex, increment); }
    void incrementSelectedCardSuit() { apply(&CardStack::incrementCardSuit); }
    void updateName(const std::string &name) { apply(&CardStack::updateName, name); }
    void updateTrap(int trap) { apply(&CardStack::updateTrap, trap); }
    void xOffsetUpdated(int x) { apply(&CardStack::updateXOffset, x); }
    void xOffsetIncrement(int increment) { apply(&CardStack::incrementXOffset, increment); }
    void yOffsetUpdated(int y) { apply(&CardStack::updateYOffset, y); }
    void yOffsetIncrement(int increment) { apply(&CardStack::incrementYOffset, increment); }
    void xJerkUpdated(int x) { apply(&CardStack::updateXJerk, x); }
    void xJerkIncrement(int increment) { apply(&CardStack::incrementXJerk, increment); }
    void yJerkUpdated(int y) { apply(&CardStack::updateYJerk, y); }
    void yJerkIncrement(int increment) { apply(&CardStack::incrementYJerk, increment); }
    void rotationUpdated(int rotation) { apply(&CardStack::updateRotation, rotation); }
    void rotationIncremented(int increment) { apply(&CardStack::incrementRotation, increment); }
    void rotationOffsetUpdated(int offset) { apply(&CardStack::updateRotationOffset, offset); }
    void rotationOffsetIncremented(int increment) { apply(&CardStack::incrementRotationOffset, increment); }
    void rotationAccelerationUpdated(int acceleration) { apply(&CardStack::updateRotationAcceleration, acceleration); }
    void rotationAccelerationIncremented(int increment) { apply(&CardStack::incrementRotationAcceleration, increment); }

    // Has the toolbar show the selection in the next frame, and counts the cards.
    void updateDisplay();

    // None before the editor has started.
    const engine::Ref<SharedLevelEditorToolbar> &toolbar() const { return _toolbar; }
    const engine::Ref<SharedLevelEditorTopBar> &topbar() const { return _topbar; }
    const engine::Ref<SharedPlayArea> &playArea() const { return _playArea; }
    // Those of the bars and their panels, shown or not.
    const std::vector<engine::Ref<DeadZone>> &deadZones() const { return _deadZones; }

    engine::Event<int> onMinStreakUpdated, onFaceDownUpdated, onPhaseOneUpdated, onPhaseTwoUpdated;
    engine::Event<int> onSnappingXUpdate, onSnappingYUpdate;
    engine::Event<Stack, bool> onDisplayCardNumUpdated; // the first selected stack or null; whether it is the only one
    engine::Event<std::shared_ptr<Card>> onAddStack;
    engine::Event<std::string> onRoundUpdated; // "2/3"
    engine::Event<int> onCardCountUpdated;
    engine::Event<int> onLevelIdUpdated;

    void started() override;
    void lateUpdate() override;
    void keyDown(const engine::KeyEvent &key) override;

private:
    void listenToTopBar();
    void afterInit();
    void showValues();
    void clearLevel();
    void showRound(int index);
    void updateRoundText();
    void checkLevel(const std::function<void()> &callback);
    void afterSaveSelected() { save(false); }
    void afterTestSelected() { save(true); }
    void save(bool test);
    void openAndSaveAll();
    void resaveNext();
    void tellLeftAlone();

    void listenToTools();
    Stacks selected() const;
    void editSelected(const std::function<void(CardStack &)> &edit);
    template <class Operation, class... Values> void apply(Operation operation, const Values &...values) {
        editSelected([&](CardStack &stack) { std::invoke(operation, stack, values...); });
    }
    void editSelectedIfConfirmed(std::string_view questionKey, std::function<void(CardStack &)> edit);
    template <class Change, class Take> void editOrMatchSelected(Change change, Take take);
    void updateCardCount();
    void duplicateStackCards(const Stacks &stacks);
    int newStackId();
    void settleNewStack();
    std::span<const glm::vec2> cardCorners();
    void fitTable();
    void checkForZIndexCollisions();

    int _minStreak = 5;
    int _faceDownStack = 30;
    int _phaseOne = 0;
    int _phaseTwo = 0;
    int _snappingX = 0;
    int _snappingY = 0;
    engine::Ref<SelectionManager> _selectionManager;
    engine::Ref<SortOrderManager> _sortManager;
    std::shared_ptr<LevelSaver> _levelSaver;
    engine::Ref<SharedLevelEditorToolbar> _toolbar;
    engine::Ref<SharedLevelEditorTopBar> _topbar;
    engine::Ref<SharedPlayArea> _playArea;
    std::vector<engine::Ref<DeadZone>> _deadZones;
    Stacks _cardStacks;
    std::weak_ptr<CardStack> _chestCard; // the one that was last given the chest
    std::weak_ptr<CardStack> _newStack;  // until it has left the toolbar
    bool _displayWaits = false;
    std::vector<int> _ids; // of stacks, never given out twice
    int _saveId = unsavedLevel;
    int _roundIndex = 0;
    std::string _status = "Building";
    std::vector<int> ids;    // the levels that `saveAll` goes through
    std::size_t idIndex = 0; // the one that it is at
    std::vector<int> _leftAlone;

    // Filled anew in every frame.
    std::vector<glm::vec2> _corners;
    std::vector<CardOutline> _outlines;
};
