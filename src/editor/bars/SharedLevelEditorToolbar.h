#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/input/KeyEvent.h"

namespace engine {
class InputField;
class Text;
class Toggle;
} // namespace engine
class Alignment;
class CardStack;
class IncrementInputArea;

// The level editor's card tools, below the table, and their keyboard shortcuts. It shows the selected card and raises
// events; `LevelEditorManager`, which makes it, applies them to the selection.
class SharedLevelEditorToolbar : public MonoStateMachine, public engine::IKeyListener {
    REGISTERED;

public:
    static engine::Ref<SharedLevelEditorToolbar> Make();

    bool multiSelectOn() const;
    bool massChangeOn() const;
    glm::vec3 getNewCardPosition() const; // on the screen
    // Shows the stack's selected card, or with null that nothing is selected. Raises nothing.
    void updateDisplayCard(const std::shared_ptr<CardStack> &stack, bool singleSelection);

    void keyDown(const engine::KeyEvent &event) override;
    void keyUp(const engine::KeyEvent &event) override;

    engine::Event<> onMultiSelect;
    engine::Event<> onNewStack, onAddCard, onDeleteCard, onRemoveCard, onFlipCard;
    engine::Event<> onIncrementSuit, onSetChestCard, onDuplicateSelected;
    engine::Event<int> onIncrementSelected, onIncrementNum, onIncrementzIndex, onTrapUpdated;
    engine::Event<std::shared_ptr<Alignment>> onAlign;
    engine::Event<std::string> onUpdateName;

    engine::Ref<IncrementInputArea> _xOffsetInput, _xJerkInput, _yOffsetInput, _yJerkInput;
    engine::Ref<IncrementInputArea> _rotationInput, _rotationOffsetInput, _rotationAccelerationInput;

private:
    struct StateNothingSelected;
    struct StateCardSelected;
    struct StateDiamonds;
    struct StateClubs;
    struct StateHearts;
    struct StateSpades;
    struct StateRandom;

    void make();
    void showSuit(int suit);
    void showTrap(int trap);
    void shortcut(const engine::KeyEvent &event);

    void tapNewCard();
    void tapAddCard() { onAddCard.raise(); }
    void tapRemoveCard() { onRemoveCard.raise(); }
    void tapDeleteCard() { onDeleteCard.raise(); }
    void tapFlipCard() { onFlipCard.raise(); }
    void tapSuitButton() { onIncrementSuit.raise(); }
    void tapChestCard() { onSetChestCard.raise(); }
    void tapDuplicateSlected() { onDuplicateSelected.raise(); }
    void tapMultiSelect() { onMultiSelect.raise(); }
    void tapSelectedNumber(int step) { onIncrementNum.raise(step); }
    void tapNextCard(int step) { onIncrementSelected.raise(step); }
    void tapSelectedzIndex(int step) { onIncrementzIndex.raise(step); }
    void nameChanged(const std::string &text) { onUpdateName.raise(text); }
    void tapSetTrap(int trap);
    void trapToggle(bool on);
    void tapAlignHorizontal();
    void tapAlignHorizontalSpacing();
    void tapAlignVertical();
    void tapAlignVerticalSpacing();
    void tapToggleTrapSelect();
    void tapToggleOffsetArea();

    engine::Ref<engine::Text> _cardNumText, _zIndexText;
    engine::Ref<engine::Toggle> _multiSelectToggle, _massChangeToggle;
    engine::Ref<engine::InputField> _nameInput;
    Object _newCardButton;
    engine::Ref<MonoStateMachine> _suitButtonStateMachine;
    std::vector<engine::Ref<engine::Toggle>> _trapToggles; // the first stands for trap 1
    Object _trapSelect;
    Object _offsetArea;
    Object _alignHint;               // shown while an alignment waits for its reference
    bool _isMultiSelectHeld = false; // by its key, which means something else in a field
};
