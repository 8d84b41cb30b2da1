// What LevelEditorManager does to the stacks and cards of the table.

#include "core/contexts/Game.h"
#include "editor/bars/IncrementInputArea.h"
#include "editor/bars/SharedLevelEditorToolbar.h"
#include "editor/cards/CardStack.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/cards/SortOrderManager.h"
#include "editor/levels/LevelSaver.h"
#include "editor/selection/DeadZone.h"
#include "editor/selection/LevelEditorInputManager.h"
#include "editor/selection/SelectionManager.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/input/Input.h"
#include "engine/text/InputField.h"
#include "engine/text/Translations.h"
#include "game/views/SharedPlayArea.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

#include <algorithm>

using namespace engine;

void LevelEditorManager::listenToTools() {
    SharedLevelEditorToolbar &bar = *_toolbar;
    listen(object().component<LevelEditorInputManager>()->onDragRotate,
           [this](const Stack &stack) { rotateSelected(stack); });
    listen(bar.onNewStack, [this] { addCardStack(); });
    listen(bar.onDeleteCard, [this] { deleteCardStack(); });
    listen(bar.onRemoveCard, [this] { removeCardFromStack(); });
    listen(bar.onAddCard, [this] { addCardToStack(); });
    listen(bar.onFlipCard, [this] { flipSelectedCard(); });
    listen(bar.onIncrementNum, [this](int increment) { incrementSelectedCardNum(increment); });
    listen(bar.onSetChestCard, [this] { setChestCard(); });
    listen(bar.onDuplicateSelected, [this] { duplicateSelected(); });

    listen(bar.onIncrementSelected, [this](int increment) { incrementSelectedCard(increment); });
    listen(bar.onIncrementzIndex, [this](int increment) { incrementSelectedCardzIndex(increment); });
    listen(bar.onIncrementSuit, [this] { incrementSelectedCardSuit(); });
    listen(bar.onUpdateName, [this](const std::string &name) { updateName(name); });
    listen(bar.onTrapUpdated, [this](int trap) { updateTrap(trap); });

    using Self = LevelEditorManager;
    // Each input area gets two methods: one takes a typed number as the new value, the other a
    // step to add to the present one.
    bar._xOffsetInput->tell(*this, &Self::xOffsetUpdated, &Self::xOffsetIncrement);
    bar._yOffsetInput->tell(*this, &Self::yOffsetUpdated, &Self::yOffsetIncrement);
    bar._xJerkInput->tell(*this, &Self::xJerkUpdated, &Self::xJerkIncrement);
    bar._yJerkInput->tell(*this, &Self::yJerkUpdated, &Self::yJerkIncrement);
    bar._rotationInput->tell(*this, &Self::rotationUpdated, &Self::rotationIncremented);
    bar._rotationOffsetInput->tell(*this, &Self::rotationOffsetUpdated, &Self::rotationOffsetIncremented);
    bar._rotationAccelerationInput->tell(*this, &Self::rotationAccelerationUpdated,
                                         &Self::rotationAccelerationIncremented);
}

void LevelEditorManager::keyDown(const KeyEvent &key) {
    // Keys typed into a text field, or pressed while something covers the table, must not reach
    // the stacks.
    if (!InputField::focused() && !LevelEditorInputManager::IsTableCovered())
        for (const Stack &stack : _cardStacks)
            stack->handleGuiEvent(key);
}

// --- The selection ---

LevelEditorManager::Stacks LevelEditorManager::selected() const {
    // A single selection comes back as a list of one, so callers need no separate case for it.
    if (const Stack one = _selectionManager->getSelectedCard())
        return {one};
    const auto many = _selectionManager->getSelectedCards();
    return many ? *many : Stacks();
}

// Loops over the copy that selected() returns, so an edit may delete stacks or change the
// selection meanwhile.
void LevelEditorManager::editSelected(const std::function<void(CardStack &)> &edit) {
    // An edit may delete a stack that is listed again.
    for (const Stack &stack : selected())
        if (stack->isOnTable())
            edit(*stack);
    updateDisplay();
}

// The selection is read only after a yes, since editSelected() looks it up anew. The Ref is tested
// first because the editor may be gone by then.
void LevelEditorManager::editSelectedIfConfirmed(std::string_view questionKey, std::function<void(CardStack &)> edit) {
    const auto yes = [editor = Ref(this), edit = std::move(edit)] {
        if (editor)
            editor->editSelected(edit);
    };
    ModalConfirm::Make(Translations::words(questionKey), nullptr, yes)->object().add<DeadZone>();
}

// Counts the cards at once but announces the selection a frame later. Several calls within a
// frame, such as a selection change and an edit, thus raise onDisplayCardNumUpdated once.
void LevelEditorManager::updateDisplay() {
    updateCardCount();
    if (std::exchange(_displayWaits, true))
        return;
    Game::WaitOneFrame([editor = Ref(this)] {
        if (!editor)
            return;
        // Cleared before the event, so that a listener that calls updateDisplay() gets another
        // frame instead of being ignored.
        editor->_displayWaits = false;
        const Stacks stacks = editor->selected();
        editor->onDisplayCardNumUpdated.raise(stacks.empty() ? nullptr : stacks.front(),
                                              !editor->_selectionManager->getSelectedCards());
    });
}

void LevelEditorManager::updateCardCount() {
    int count = 0;
    for (const Stack &stack : _cardStacks)
        count += stack->cardsRemaining();
    onCardCountUpdated.raise(count);
}

// --- Making and deleting ---

int LevelEditorManager::newStackId() {
    // Starts after the last id in the list and skips those taken: with 4, 5, 3 it tries 4 and 5
    // and gives out 6. Deleting a stack leaves its id in the list, so it isn't reused.
    int id = _ids.empty() ? 0 : _ids.back() + 1;
    while (std::ranges::find(_ids, id) != _ids.end())
        ++id;
    return _ids.emplace_back(id);
}

void LevelEditorManager::addCardStack() {
    // The previous new stack has to be settled first, because _newStack holds only one.
    settleNewStack();
    const Stack stack = _cardStacks.emplace_back(CardStack::Make(_toolbar->getNewCardPosition(), newStackId()));
    _newStack = stack;
    _selectionManager->singleCardSelected(stack->card());
    onAddStack.raise(stack->card());
    updateDisplay();
}

// One that wasn't dragged off its button would stay hidden behind the toolbar.
void LevelEditorManager::settleNewStack() {
    // The exchange empties _newStack, so later frames don't end the same drag again.
    if (const Stack stack = std::exchange(_newStack, {}).lock(); stack && stack->isOnTable())
        stack->onDragEnd();
}

void LevelEditorManager::duplicateSelected() {
    duplicateStackCards(selected());
}

// The list must not be _cardStacks itself, which grows during the loop and may move its elements.
// The copies become the selection, so the next edit changes them and not the originals.
void LevelEditorManager::duplicateStackCards(const Stacks &stacks) {
    Stacks copies;
    for (const Stack &stack : stacks)
        copies.push_back(_cardStacks.emplace_back(LevelSaver::duplicateStack(*stack, newStackId())));
    if (copies.size() == 1)
        _selectionManager->singleCardSelected(copies.front()->card());
    else if (!copies.empty())
        _selectionManager->multiCardSelected(copies);
    updateDisplay();
}

// The parameter is a copy: clearLevel() passes an element of _cardStacks, and a reference to it
// would no longer name this stack after the erase. The copy also keeps the stack alive until the
// selection has let go of it.
void LevelEditorManager::deleteCardStack(Stack deleteMe) {
    std::erase(_cardStacks, deleteMe);
    updateCardCount();
    deleteMe->destroy();
    _selectionManager->removeSelectedCardStack(*deleteMe);
}

void LevelEditorManager::deleteCardStack() {
    if (!selected().empty())
        editSelectedIfConfirmed(_selectionManager->getSelectedCard() ? "Source.EDITOR_ASK_DELETE_STACK"
                                                                     : "Source.EDITOR_ASK_DELETE_STACKS",
                                [this](CardStack &stack) { deleteCardStack(stack.shared_from_this()); });
}

void LevelEditorManager::addCardToStack() {
    editSelected([](CardStack &stack) { stack.addCard(); });
}

// A stack on its last card is deleted as a whole, so that no empty one stays on the table. Only a
// multiple selection is asked about first.
void LevelEditorManager::removeCardFromStack() {
    const auto remove = [this](CardStack &stack) {
        if (stack.cardsRemaining() > 1)
            stack.removeCard();
        else
            deleteCardStack(stack.shared_from_this());
    };
    if (_selectionManager->getSelectedCards())
        editSelectedIfConfirmed("Source.EDITOR_ASK_DELETE_CARDS", remove);
    else
        editSelected(remove);
}

// --- Changing ---

// With mass change on, the others take what the first one has become.
template <class Change, class Take> void LevelEditorManager::editOrMatchSelected(Change change, Take take) {
    // Empty until the first stack has changed. Stepping 3, 8 and 5 by 1 gives 4, 9 and 6 with mass
    // change off; with it on, the first returns 4 and the others are set to 4.
    std::optional<std::invoke_result_t<Change, CardStack &>> first;
    editSelected([&](CardStack &stack) {
        if (first && _toolbar->massChangeOn())
            (stack.*take)(*first);
        else
            first = std::invoke(change, stack);
    });
}

void LevelEditorManager::flipSelectedCard() {
    editOrMatchSelected(&CardStack::flipSelected, &CardStack::updateFlip);
}

void LevelEditorManager::incrementSelectedCardNum(int increment) {
    editOrMatchSelected([=](CardStack &stack) { return stack.incrementCardNum(increment); }, &CardStack::updateCardNum);
}

// The single selected stack leads if there is one, otherwise the stack from the event. Only the
// leader turns to the mouse; the selected ones then take its angle, so a group ends up parallel.
void LevelEditorManager::rotateSelected(const Stack &stack) {
    const Stack single = _selectionManager->getSelectedCard();
    CardStack &leader = single ? *single : *stack;
    leader.rotateToMouse();
    editSelected([&](CardStack &other) { other.setRotation(leader.rotation()); });
}

// Works as a switch on a single selected stack. Giving the chest to one stack takes it from the
// one in _chestCard; without a single selection there is only a message.
void LevelEditorManager::setChestCard() {
    const Stack stack = _selectionManager->getSelectedCard();
    if (!stack) {
        ModalMessage::Make(Translations::words("Source.EDITOR_ONE_CHEST"));
    } else if (stack->chest()) {
        stack->setChestCard(false);
        _chestCard.reset();
    } else {
        if (const Stack old = _chestCard.lock(); old && old->isOnTable())
            old->setChestCard(false);
        stack->setChestCard(true);
        _chestCard = stack;
    }
}

// --- Every frame ---

void LevelEditorManager::lateUpdate() {
    // The table holds still under a pointer that works on it.
    if (Input::touches().empty() && !Input::isKeyHeld("O") && !Input::isKeyHeld("R") &&
        std::ranges::none_of(_cardStacks, &CardStack::isDragged)) {
        settleNewStack();
        if (!_playArea->suits(cardCorners()))
            fitTable();
    }
    // Also runs during a drag, so that the error look follows the moving cards.
    checkForZIndexCollisions();
}

std::span<const glm::vec2> LevelEditorManager::cardCorners() {
    // The returned span looks into _corners, so it is valid only until the next call.
    _corners.clear();
    for (const auto &card : _sortManager->cards())
        std::ranges::copy(card->outline().corners(), std::back_inserter(_corners));
    return _corners;
}

void LevelEditorManager::fitTable() {
    _playArea->fitTo(cardCorners());
}

// Of two cards that overlap with the same z-index, the layout doesn't say which covers the other.
void LevelEditorManager::checkForZIndexCollisions() {
    // Relies on cards with equal z-index being neighbours in this list. _outlines must keep the
    // same order, since one index reads both.
    const auto &cards = _sortManager->cards();
    _outlines.clear();
    for (const auto &card : cards)
        _outlines.push_back(card->outline());

    // group is the first index of the current run of equal z-index. With 1, 1, 2, 2, 2 the card at
    // index 3 is compared with indices 2 to 4 until one collides. Starting at the run's first
    // card, not after i, marks both cards of a pair.
    for (std::size_t group = 0, i = 0; i < cards.size(); ++i) {
        const Card &card = *cards[i];
        if (card.zIndex() != cards[group]->zIndex())
            group = i;
        bool collides = false;
        for (std::size_t j = group; !collides && j < cards.size() && cards[j]->zIndex() == card.zIndex(); ++j)
            collides = cards[j]->stackId() != card.stackId() && _outlines[i].overlaps(_outlines[j]);
        // Set for each card in each frame, so that the error look goes away once the overlap ends.
        card.view()->setSelected(collides ? CardState::Error : card.stack()->lookOf(card));
    }
}
