#pragma once

#include "core/states/MonoStateMachine.h"

class Card;
class CardStack;
class Touch;

// Which stacks of the level editor's table are selected: none, one, or a list. It follows the pointer's taps, boxes and
// drags, and moves what is dragged. It stands on the editor's context. Stacks are told apart by their ids.
class SelectionManager : public MonoStateMachine {
    REGISTERED;

public:
    using Stacks = std::vector<std::shared_ptr<CardStack>>;

    void singleCardSelected(const std::shared_ptr<Card> &card); // null clears the selection
    void multiCardSelected(const Stacks &stacks);
    void dragCard(const Touch &touch, const std::shared_ptr<CardStack> &stack);
    void dragEnd();
    void removeSelectedCardStack(const CardStack &stack);
    void toggleMultiSelect(); // reads the toolbar's toggle

    bool checkSelected(const CardStack &stack) const;
    std::shared_ptr<CardStack> getSelectedCard() const; // null unless it is a single selection
    // The live list of a multi-selection, otherwise null. A stack may be in it more than once.
    std::shared_ptr<Stacks> getSelectedCards() const;

    void started() override;

    engine::Event<> onSelectionUpdated;
    bool multiSelect = false; // taps and boxes add to the selection

private:
    struct StateNoSelection;
    struct SelectionState;
    struct StateSingleSelection;
    struct StateMutliSelection;

    void addListeners();
    SelectionState *selection() const; // null while nothing is selected
    void selectOne(const std::shared_ptr<CardStack> &stack);
    void selectMany(Stacks stacks);
};
