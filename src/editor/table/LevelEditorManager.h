#pragma once

#include "engine/input/KeyEvent.h"
#include "engine/object/Component.h"
#include "game/cards/CardOutline.h"

#include <memory>
#include <span>
#include <vector>

class Card;
class CardStack;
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
    static constexpr int unsaved = -1; // the id of a level that the server doesn't have yet

    static int Stepped(int value, int increment); // their sum, without an overflow

    // --- The level ---
    void init(int levelId);             // opens it as soon as the editor has started
    void open();                        // the browser
    void afterOpenSelected(int openId); // a new level for an id that none has
    void saveLevel(bool test);
    // Opens and saves one stored level after the other.
    void saveAll();
    void quit();
    void updateStatus(std::string status) { _status = std::move(status); }
    int saveId() const { return _saveId; }

    void newRound();
    void deleteRound();
    void incrementRound(int increment);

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
    void showValues();
    void clearLevel();
    void showRound(int index);
    void updateRoundText();
    void checkLevel(const std::function<void()> &callback);
    bool lockMismatch() const;
    void save(bool test);
    void openAndSaveAll();
    void resaveNext();

    void listenToTools();
    Stacks selected() const;
    void editSelected(const std::function<void(CardStack &)> &edit);
    void editSelectedIfConfirmed(std::string_view questionKey, std::function<void(CardStack &)> edit);
    template <class Change, class Take> void editOrMatchSelected(Change change, Take take);
    void updateCardCount();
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
    int _saveId = unsaved;
    int _roundIndex = 0;
    std::string _status = "Building";
    std::vector<int> _toResave; // the levels that `saveAll` has still to do

    // Filled anew in every frame.
    std::vector<glm::vec2> _corners;
    std::vector<CardOutline> _outlines;
};
