/*
 * Links the level editor's toolbar to the table in both directions. The manager's
 * onDisplayCardNumUpdated leads to updateDisplayCard(), which shows the selected stack and writes
 * to fields and toggles silently, so showing isn't taken for editing. Buttons and keys go the
 * other way, through events such as onNewStack, onTrapUpdated and onAlign, whose listeners do the
 * work. The context's LevelEditorManager and AlignmentManager have to exist before make() runs,
 * because it listens to both.
 */
#include "editor/bars/SharedLevelEditorToolbar.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "editor/bars/IncrementInputArea.h"
#include "editor/cards/CardStack.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/selection/LevelEditorInputManager.h"
#include "editor/table/LevelEditorManager.h"
#include "editor/tools/Alignment.h"
#include "editor/tools/AlignmentManager.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/ui/Toggle.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

#include <utility>

using namespace engine;

// keyDown() and keyUp() both compare with this name, so press and release stay a pair.
static constexpr std::string_view multiSelectKey = "Left Ctrl";

// The states have no code of their own; they are there to be entered and tested by type or name.
struct SharedLevelEditorToolbar::StateNothingSelected : MonoState {};
struct SharedLevelEditorToolbar::StateCardSelected : MonoState {};
struct SharedLevelEditorToolbar::StateDiamonds : MonoState {};
struct SharedLevelEditorToolbar::StateClubs : MonoState {};
struct SharedLevelEditorToolbar::StateHearts : MonoState {};
struct SharedLevelEditorToolbar::StateSpades : MonoState {};
struct SharedLevelEditorToolbar::StateRandom : MonoState {};

REGISTER(SharedLevelEditorToolbar, MonoStateMachine) {
    field("_cardNumText", &SharedLevelEditorToolbar::_cardNumText).required();
    field("_zIndexText", &SharedLevelEditorToolbar::_zIndexText).required();
    field("_multiSelectToggle", &SharedLevelEditorToolbar::_multiSelectToggle).required();
    field("_massChangeToggle", &SharedLevelEditorToolbar::_massChangeToggle).required();
    field("_nameInput", &SharedLevelEditorToolbar::_nameInput).required();
    field("_newCardButton", &SharedLevelEditorToolbar::_newCardButton).required();
    field("_suitButtonStateMachine", &SharedLevelEditorToolbar::_suitButtonStateMachine).required();
    field("_xOffsetInput", &SharedLevelEditorToolbar::_xOffsetInput).required();
    field("_xJerkInput", &SharedLevelEditorToolbar::_xJerkInput).required();
    field("_yOffsetInput", &SharedLevelEditorToolbar::_yOffsetInput).required();
    field("_yJerkInput", &SharedLevelEditorToolbar::_yJerkInput).required();
    field("_rotationInput", &SharedLevelEditorToolbar::_rotationInput).required();
    field("_rotationOffsetInput", &SharedLevelEditorToolbar::_rotationOffsetInput).required();
    field("_rotationAccelerationInput", &SharedLevelEditorToolbar::_rotationAccelerationInput).required();
    // Not required: with an empty list showTrap() does nothing and trapToggle() raises 0. The
    // order counts, because a trap's number is its toggle's place plus one.
    field("_trapToggles", &SharedLevelEditorToolbar::_trapToggles);
    field("_trapSelect", &SharedLevelEditorToolbar::_trapSelect).required();
    field("_offsetArea", &SharedLevelEditorToolbar::_offsetArea).required();
    field("_alignHint", &SharedLevelEditorToolbar::_alignHint).required();
    method("tapNewCard", &SharedLevelEditorToolbar::tapNewCard);
    method("tapAddCard", &SharedLevelEditorToolbar::tapAddCard);
    method("tapRemoveCard", &SharedLevelEditorToolbar::tapRemoveCard);
    method("tapDeleteCard", &SharedLevelEditorToolbar::tapDeleteCard);
    method("tapFlipCard", &SharedLevelEditorToolbar::tapFlipCard);
    method("tapSuitButton", &SharedLevelEditorToolbar::tapSuitButton);
    method("tapChestCard", &SharedLevelEditorToolbar::tapChestCard);
    method("tapDuplicateSlected", &SharedLevelEditorToolbar::tapDuplicateSlected);
    method("tapMultiSelect", &SharedLevelEditorToolbar::tapMultiSelect);
    method("tapSelectedNumber", &SharedLevelEditorToolbar::tapSelectedNumber);
    method("tapNextCard", &SharedLevelEditorToolbar::tapNextCard);
    method("tapSelectedzIndex", &SharedLevelEditorToolbar::tapSelectedzIndex);
    method("tapSetTrap", &SharedLevelEditorToolbar::tapSetTrap);
    method("trapToggle", &SharedLevelEditorToolbar::trapToggle);
    method("nameChanged", &SharedLevelEditorToolbar::nameChanged);
    method("tapAlignHorizontal", &SharedLevelEditorToolbar::tapAlignHorizontal);
    method("tapAlignHorizontalSpacing", &SharedLevelEditorToolbar::tapAlignHorizontalSpacing);
    method("tapAlignVertical", &SharedLevelEditorToolbar::tapAlignVertical);
    method("tapAlignVerticalSpacing", &SharedLevelEditorToolbar::tapAlignVerticalSpacing);
    method("tapToggleTrapSelect", &SharedLevelEditorToolbar::tapToggleTrapSelect);
    method("tapToggleOffsetArea", &SharedLevelEditorToolbar::tapToggleOffsetArea);
    state<StateNothingSelected>("StateNothingSelected");
    state<StateCardSelected>("StateCardSelected");
    // showSuit() looks the five suit states up by these strings, so a name changed here has to
    // change there too.
    state<StateDiamonds>("StateDiamonds");
    state<StateClubs>("StateClubs");
    state<StateHearts>("StateHearts");
    state<StateSpades>("StateSpades");
    state<StateRandom>("StateRandom");
}

Ref<SharedLevelEditorToolbar> SharedLevelEditorToolbar::Make() {
    const auto toolbar = Helpers::create<SharedLevelEditorToolbar>("shared/sharedLevelEditorToolbar");
    toolbar->make();
    return toolbar;
}

void SharedLevelEditorToolbar::make() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    // Entered before listening starts, so the first update already has a current state to compare
    // with.
    toState<StateNothingSelected>();
    listen(Game::Context<LevelEditorManager>()->onDisplayCardNumUpdated,
           [this](const std::shared_ptr<CardStack> &stack, bool single) { updateDisplayCard(stack, single); });
    const auto aligner = Game::Context<AlignmentManager>();
    // The two states passed in are ignored. The aligner itself is asked after each change, so the
    // hint needs no knowledge of its states.
    listen(aligner->onStateChanged,
           [this, aligner](const StateRef &, const StateRef &) { _alignHint->setActive(aligner->isAligning()); });
}

bool SharedLevelEditorToolbar::multiSelectOn() const {
    return _multiSelectToggle->isOn();
}

bool SharedLevelEditorToolbar::massChangeOn() const {
    return _massChangeToggle->isOn();
}

glm::vec3 SharedLevelEditorToolbar::getNewCardPosition() const {
    // In world space, so that code outside the toolbar's own hierarchy can place a card by it.
    return _newCardButton->transform().worldPosition();
}

// --- Showing the selection ---

void SharedLevelEditorToolbar::updateDisplayCard(const std::shared_ptr<CardStack> &stack, bool singleSelection) {
    // No stack means that nothing is selected. The trap list closes, but the texts and fields keep
    // their last contents, as nothing here clears them.
    if (!stack) {
        _trapSelect->setActive(false);
        if (!isIn<StateNothingSelected>())
            toState<StateNothingSelected>();
        return;
    }
    // Updates also come while a card is already selected, and the test keeps them from entering
    // the same state again.
    if (!isIn<StateCardSelected>())
        toState<StateCardSelected>();
    _cardNumText->setText(SharedLevelEditorCard::RankText(stack->cardNum()));
    showSuit(stack->suitNum());
    _zIndexText->setText(std::to_string(stack->zIndex()));
    // Leaves a name alone while it is being typed. The number areas below make a similar test of
    // their own in updateInput().
    if (!_nameInput->isFocused())
        _nameInput->setTextSilently(stack->cardName());
    // The conversion cuts a fraction off toward zero, so 2.7 shows as 2. That changes only what is
    // shown, not the stack.
    _xOffsetInput->updateInput(int(stack->offset().x));
    _xJerkInput->updateInput(int(stack->acceleration().x));
    _yOffsetInput->updateInput(int(stack->offset().y));
    _yJerkInput->updateInput(int(stack->acceleration().y));
    _rotationInput->updateInput(int(stack->rotation()));
    _rotationOffsetInput->updateInput(int(stack->rotationOffset()));
    _rotationAccelerationInput->updateInput(stack->rotationAcceleration());
    // With several cards selected the trap toggles keep what they showed before.
    if (singleSelection)
        showTrap(stack->trap());
}

void SharedLevelEditorToolbar::showSuit(int suit) {
    static constexpr std::array looks{"StateRandom", "StateDiamonds", "StateClubs", "StateHearts", "StateSpades"};
    // Suits are counted from Card::randomSuit: that one gives place 0, "StateRandom", and the suit
    // two above it gives place 2, "StateClubs". A lower suit wraps to a huge unsigned number, so
    // one test turns away both ends. The state is registered with the toolbar but entered on the
    // buttons' own machine.
    if (const auto place = std::size_t(suit - Card::randomSuit); place < looks.size())
        _suitButtonStateMachine->toState(*classInfo().state(looks[place]));
}

void SharedLevelEditorToolbar::showTrap(int trap) {
    // Traps count from 1: trap 2 turns the second toggle on and the others off, and trap 0 turns
    // them all off. It is done silently, so that showing a trap isn't reported as choosing one.
    for (int each = 1; const Ref<Toggle> &toggle : _trapToggles)
        toggle->setOnSilently(each++ == trap);
}

// --- Keys ---

void SharedLevelEditorToolbar::keyDown(const KeyEvent &event) {
    // While a text field has the focus, keys belong to the typing; "Delete" or "A" would otherwise
    // act on the cards.
    if (InputField::focused())
        return;
    // Also notes that the key is held, which keyUp() needs. Unlike the shortcuts, this works while
    // the table is covered.
    if (event.key == multiSelectKey)
        _multiSelectToggle->setOn(_isMultiSelectHeld = true);
    else if (!LevelEditorInputManager::IsTableCovered())
        shortcut(event);
}

void SharedLevelEditorToolbar::keyUp(const KeyEvent &event) {
    // Reads and clears the flag in one step. A release whose press was ignored, because a field
    // had the focus, leaves the toggle alone. The focus isn't tested here, so moving into a field
    // while holding the key still ends multi-selection on release.
    if (event.key == multiSelectKey && std::exchange(_isMultiSelectHeld, false))
        _multiSelectToggle->setOn(false);
}

void SharedLevelEditorToolbar::shortcut(const KeyEvent &event) {
    // Built anew for each key because the actions capture this. Opposite directions share a method
    // and differ in sign, as Tab with 1 and Shift+Tab with -1 do.
    const std::pair<std::string_view, std::function<void()>> shortcuts[] = {
        {"Delete", [this] { tapDeleteCard(); }},
        {"F1", [this] { tapAddCard(); }},
        {"F2", [this] { tapRemoveCard(); }},
        {"Shift+D", [this] { tapDuplicateSlected(); }},
        {"Tab", [this] { tapNextCard(1); }},
        {"Shift+Tab", [this] { tapNextCard(-1); }},
        {"F", [this] { tapFlipCard(); }},
        {"A", [this] { tapSelectedzIndex(-1); }},
        {"D", [this] { tapSelectedzIndex(1); }},
        {"Z", [this] { tapAlignHorizontal(); }},
        {"X", [this] { tapAlignHorizontalSpacing(); }},
        {"C", [this] { tapAlignVertical(); }},
        {"V", [this] { tapAlignVerticalSpacing(); }},
    };
    // The first match ends the search, so one key event runs at most one action; a key that isn't
    // listed does nothing.
    for (const auto &[keys, action] : shortcuts)
        if (event.is(keys))
            return action();
}

// --- Buttons ---

void SharedLevelEditorToolbar::tapNewCard() {
    SoundPlayer::PlaySound("buttonPress"); // a button would wait for the release
    // Turned off before the event, so listeners that ask multiSelectOn() while adding the stack
    // get false.
    _multiSelectToggle->setOn(false);
    onNewStack.raise();
}

void SharedLevelEditorToolbar::tapSetTrap(int trap) {
    // Passes on the number it was given and then closes the list, so each opening serves one
    // choice.
    onTrapUpdated.raise(trap);
    _trapSelect->setActive(false);
}

void SharedLevelEditorToolbar::trapToggle(bool) {
    // The argument doesn't tell which toggle changed, so all are searched. The third one on gives
    // 3, and none gives 0, the same numbering as in showTrap(). If several are on, the first
    // counts.
    const auto on = std::ranges::find_if(_trapToggles, [](const Ref<Toggle> &toggle) { return toggle->isOn(); });
    onTrapUpdated.raise(on == _trapToggles.end() ? 0 : int(on - _trapToggles.begin()) + 1);
}

void SharedLevelEditorToolbar::tapAlignHorizontal() {
    // The four align methods differ only in the object they send. Each tap makes a new one, shared
    // so that a listener can keep it after this call.
    onAlign.raise(std::make_shared<HorizontalAlignment>());
}

void SharedLevelEditorToolbar::tapAlignHorizontalSpacing() {
    onAlign.raise(std::make_shared<HorizontalSpacingAlignment>());
}

void SharedLevelEditorToolbar::tapAlignVertical() {
    onAlign.raise(std::make_shared<VerticalAlignment>());
}

void SharedLevelEditorToolbar::tapAlignVerticalSpacing() {
    onAlign.raise(std::make_shared<VerticalSpacingAlignment>());
}

void SharedLevelEditorToolbar::tapToggleTrapSelect() {
    // Asks what is shown instead of keeping a flag, so the next tap is right even after
    // tapSetTrap() or an empty selection has closed the list.
    _trapSelect->setActive(!_trapSelect->isShown());
}

void SharedLevelEditorToolbar::tapToggleOffsetArea() {
    // updateDisplayCard() closes the trap list when nothing is selected, but it doesn't touch this
    // area.
    _offsetArea->setActive(!_offsetArea->isShown());
}
