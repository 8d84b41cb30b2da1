/*
 * Keeps the selection as the state of a machine: none, single or multiple, where the last two hold
 * a list of stacks. Events from the input manager, the editor and the toolbar change it.
 * `onSelectionUpdated` is raised once the new list is in place, so listeners can read it at once.
 * A drag goes to the stacks in the list, and its end is told to them once.
 */
#include "editor/selection/SelectionManager.h"

#include "editor/bars/SharedLevelEditorToolbar.h"
#include "editor/cards/CardStack.h"
#include "editor/selection/LevelEditorInputManager.h"
#include "editor/table/LevelEditorManager.h"
#include "editor/tools/AlignmentManager.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"

using namespace engine;

// Can raise the event on entry because there is no list to fill. The other states leave that to
// `selectOne` and `selectMany`, which fill the list first.
struct SelectionManager::StateNoSelection : ParentState<SelectionManager> {
    void enter(const ValueMap &) override { _m->onSelectionUpdated.raise(); }
};

// What the two states with a selection share. A single selection is a list of one.
struct SelectionManager::SelectionState : ParentState<SelectionManager> {
    void dragSelection(const ::Touch &touch) {
        _dragging = true;
        for (const auto &stack : *_selection)
            stack->onDrag(touch.touchOrigin(), touch.touchPos());
    }
    void dragEnd() {
        // Clears the flag while reading it. When a change of selection has already ended the drag,
        // the pointer's own release then finds nothing to do.
        if (std::exchange(_dragging, false))
            for (const auto &stack : *_selection)
                if (stack->isOnTable())
                    stack->onDragEnd();
    }
    // A shortcut can change the selection in the middle of a drag.
    void exit() override {
        if (_m)
            dragEnd();
    }

    // Shared, so that `getSelectedCards` can hand out the list itself. `selectOne` counts on it
    // being empty in a new state.
    const std::shared_ptr<Stacks> _selection = std::make_shared<Stacks>();
    bool _dragging = false;
};

// Differ in type alone, which is how `isIn` tells a single selection from a multiple one.
struct SelectionManager::StateSingleSelection : SelectionState {};
struct SelectionManager::StateMutliSelection : SelectionState {};

REGISTER(SelectionManager, MonoStateMachine) {
    state<StateNoSelection>("StateNoSelection");
    state<StateSingleSelection>("StateSingleSelection");
    state<StateMutliSelection>("StateMutliSelection");
}

// The controller makes the toolbar when it starts.
void SelectionManager::started() {
    after(0, this, [this] { addListeners(); });
}

void SelectionManager::addListeners() {
    const auto select = [this](const std::shared_ptr<Card> &card) { singleCardSelected(card); };
    LevelEditorInputManager &input = *object().component<LevelEditorInputManager>();
    listen(input.onSelectMutlipleCards, [this](const Stacks &stacks) { multiCardSelected(stacks); });
    listen(input.onSelectSingleCard, select);
    listen(input.onDragCard, [this](const ::Touch &touch, const auto &stack) { dragCard(touch, stack); });
    listen(input.onDragEnd, [this] { dragEnd(); });

    LevelEditorManager &editor = *object().component<LevelEditorManager>();
    listen(editor.onAddStack, select);
    listen(editor.onAddStack, [this](const std::shared_ptr<Card> &) { toggleMultiSelect(); });
    listen(editor.toolbar()->onMultiSelect, [this] { toggleMultiSelect(); });
}

// Copies the toggle and doesn't flip anything, so calling it twice does no harm.
void SelectionManager::toggleMultiSelect() {
    multiSelect = object().component<LevelEditorManager>()->toolbar()->multiSelectOn();
}

// With multi-select on, a tap adds to what is selected; with nothing selected yet, it starts a
// single selection like an ordinary tap.
void SelectionManager::singleCardSelected(const std::shared_ptr<Card> &card) {
    if (!card) {
        toState<StateNoSelection>();
    } else if (multiSelect && isIn<StateMutliSelection>()) {
        multiCardSelected({card->stack()});
    } else if (multiSelect && isIn<StateSingleSelection>()) {
        // Both stacks are read before `selectMany` leaves the single state. With A selected, a tap
        // on B gives A, B.
        selectMany({getSelectedCard(), card->stack()});
    } else if (!object().component<AlignmentManager>()->isAligning()) {
        // Set before `selectOne` raises the event, so that listeners find the tapped card in
        // place. While aligning, the tap leaves the selection alone.
        card->stack()->setSelectedIndex(card->id());
        selectOne(card->stack());
    }
}

void SelectionManager::multiCardSelected(const Stacks &stacks) {
    if (!multiSelect) {
        selectMany(stacks);
    } else if (const auto selected = getSelectedCards()) {
        // Appends without looking for duplicates: A, B and a box around B, C give A, B, B, C. The
        // state stays the same, so the event must be raised here.
        selected->insert(selected->end(), stacks.begin(), stacks.end());
        onSelectionUpdated.raise();
    }
}

void SelectionManager::selectOne(const std::shared_ptr<CardStack> &stack) {
    toState<StateSingleSelection>()->_selection->push_back(stack);
    onSelectionUpdated.raise();
}

// Takes the list by value, because changing the state may drop the list it came from.
void SelectionManager::selectMany(Stacks stacks) {
    *toState<StateMutliSelection>()->_selection = std::move(stacks);
    onSelectionUpdated.raise();
}

void SelectionManager::dragCard(const ::Touch &touch, const std::shared_ptr<CardStack> &stack) {
    // Dragging a stack outside the selection replaces the selection, even with multi-select on.
    // Dragging one inside it moves them all.
    if (!checkSelected(*stack))
        selectOne(stack);
    selection()->dragSelection(touch);
}

void SelectionManager::dragEnd() {
    if (SelectionState *const selected = selection())
        selected->dragEnd();
}

void SelectionManager::removeSelectedCardStack(const CardStack &stack) {
    SelectionState *const selected = selection();
    if (!selected)
        return;
    // Takes out every entry with this id. The id is copied first, since the list may hold the last
    // reference to `stack`.
    std::erase_if(*selected->_selection, [id = stack.id()](const auto &each) { return each->id() == id; });
    // Two stacks less one stay a multiple selection. The event is raised only when the list
    // becomes empty, by the state entered here.
    if (selected->_selection->empty())
        toState<StateNoSelection>();
}

SelectionManager::SelectionState *SelectionManager::selection() const {
    return dynamic_cast<SelectionState *>(state().get());
}

bool SelectionManager::checkSelected(const CardStack &stack) const {
    const SelectionState *const selected = selection();
    return selected &&
           std::ranges::any_of(*selected->_selection, [&](const auto &each) { return each->id() == stack.id(); });
}

std::shared_ptr<CardStack> SelectionManager::getSelectedCard() const {
    // `front` needs a filled list: `selectOne` puts one stack in, and `removeSelectedCardStack`
    // leaves the state when it empties.
    return isIn<StateSingleSelection>() ? selection()->_selection->front() : nullptr;
}

std::shared_ptr<SelectionManager::Stacks> SelectionManager::getSelectedCards() const {
    return isIn<StateMutliSelection>() ? selection()->_selection : nullptr;
}
