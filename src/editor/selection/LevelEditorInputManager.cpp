/*
 * Turns the raw pointer into gestures on the table, with one state for each gesture. Each frame
 * the current state runs first, then the pointer is read, and a press that has just begun is
 * sorted by what lies under it: a card, a rotate button or the empty table. The two tap states
 * wait until the press is released, which makes it a tap, or moves, which makes it a drag. The
 * states share `_currentTouch` and go back to idle when it is gone.
 */
#include "editor/selection/LevelEditorInputManager.h"

#include "core/contexts/Game.h"
#include "editor/cards/CardStack.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/selection/DeadZone.h"
#include "editor/selection/SharedSelectionBox.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/base/Time.h"
#include "engine/draw/Canvas.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/input/ModalBlocker.h"

using namespace engine;

namespace {

// Leaves rotation out. A 100 by 140 rectangle at scale 0.5, with its pivot in the middle and
// standing at (200, 300), gives size 50 by 70 and corner (175, 265). The absolute scale keeps the
// size positive for a mirrored one.
Rect uprightOnScreen(const Transform &transform) {
    const glm::vec2 size = transform.rect().size() * glm::abs(glm::vec2(transform.worldScale()));
    const glm::vec2 corner = glm::vec2(transform.worldPosition()) - transform.pivot() * size;
    return {corner.x, corner.y, size.x, size.y};
}

// By the chat, for instance.
bool isCoveredAt(glm::vec2 point) {
    using enum CanvasManager::Layer;
    // Asks without naming a canvas, unlike `getRaycastInfo`, which looks at the interface layer
    // alone. Just the topmost hit counts; with no hit the point isn't covered.
    const auto hit = Input::under(point);
    return !hit.empty() && std::ranges::any_of(std::array{Modal, TopMost, DoNotDestroy}, [&](auto layer) {
        return hit.front()->isBelow(*CanvasManager::GetLayerQuiet(layer));
    });
}

} // namespace

struct LevelEditorInputManager::StateIdle : MonoState {};

// Also ends when the stack leaves the table while the pointer is still down.
struct LevelEditorInputManager::StateDragCard : ParentState<LevelEditorInputManager> {
    void onFrame() override {
        if (_m->_currentTouch && _cardStack->isOnTable())
            _m->onDragCard.raise(*_m->_currentTouch, _cardStack);
        else
            toState<StateIdle>();
    }
    // Raised here so that listeners hear of the end whichever way the drag stops.
    void exit() override {
        if (_m)
            _m->onDragEnd.raise();
    }

    std::shared_ptr<CardStack> _cardStack;
};

// A press on a card that may still become a tap or a drag. If the card loses its stack meanwhile,
// the press is dropped and selects nothing.
struct LevelEditorInputManager::StateTapCard : ParentState<LevelEditorInputManager> {
    void onFrame() override {
        const auto stack = _card->stack();
        if (!stack || !stack->isOnTable()) {
            toState<StateIdle>();
        } else if (!_m->_currentTouch) {
            _m->onSelectSingleCard.raise(_card);
            toState<StateIdle>();
        } else if (_m->isDragging()) {
            toState<StateDragCard>()->_cardStack = stack;
        }
    }

    std::shared_ptr<Card> _card;
};

struct LevelEditorInputManager::StateDragNone : ParentState<LevelEditorInputManager> {
    // Needs a press in progress. `StateTapNone` comes here only while dragging, which implies one.
    void enter(const ValueMap &) override {
        _startPos = _m->_currentTouch->touchPos();
        _sharedSelectionBox = SharedSelectionBox::Make();
        _sharedSelectionBox->updateSelectionBox(_startPos, _startPos);
    }
    void onFrame() override {
        if (_m->_currentTouch)
            return _sharedSelectionBox->updateSelectionBox(_startPos, _m->_currentTouch->touchPos());
        std::vector<std::shared_ptr<CardStack>> found;
        // Runs once, on release. A stack needs to be touched by the box, not enclosed.
        for (const auto &stack : GetComponent<LevelEditorManager>()->cardStacks())
            if (RectOverlaps(stack->getRect(), _sharedSelectionBox->object().transform()))
                found.push_back(stack);
        // A box around nothing leaves the selection as it was, whereas a tap on the empty table
        // clears it.
        if (!found.empty())
            _m->onSelectMutlipleCards.raise(found);
        toState<StateIdle>();
    }
    void exit() override {
        if (_sharedSelectionBox)
            _sharedSelectionBox->object().destroy();
    }

    Ref<SharedSelectionBox> _sharedSelectionBox;
    glm::vec2 _startPos{0};
};

struct LevelEditorInputManager::StateTapNone : ParentState<LevelEditorInputManager> {
    void onFrame() override {
        if (!_m->_currentTouch) {
            _m->onSelectSingleCard.raise(nullptr);
            toState<StateIdle>();
        } else if (_m->isDragging()) {
            toState<StateDragNone>();
        }
    }
};

// The event is repeated in each frame once the press has moved; a mere tap on the button turns
// nothing.
struct LevelEditorInputManager::StateRotateCard : ParentState<LevelEditorInputManager> {
    void onFrame() override {
        if (!_m->_currentTouch || !_cardStack->isOnTable())
            toState<StateIdle>();
        else if (_m->isDragging())
            _m->onDragRotate.raise(_cardStack);
    }

    std::shared_ptr<CardStack> _cardStack;
};

REGISTER(LevelEditorInputManager, MonoStateMachine) {
    state<StateIdle>("StateIdle");
    state<StateTapCard>("StateTapCard");
    state<StateDragCard>("StateDragCard");
    state<StateTapNone>("StateTapNone");
    state<StateDragNone>("StateDragNone");
    state<StateRotateCard>("StateRotateCard");
}

bool LevelEditorInputManager::RectOverlaps(const Transform &a, const Transform &b) {
    const Rect one = uprightOnScreen(a), other = uprightOnScreen(b);
    // The comparisons are strict, so rectangles that just share an edge don't overlap: one that
    // ends at x 50 and one that starts there are apart.
    return one.x < other.right() && other.x < one.right() && one.y < other.top() && other.y < one.top();
}

bool LevelEditorInputManager::IsTableCovered() {
    return Scene::first<ModalBlocker>().exists();
}

void LevelEditorInputManager::started() {
    listen(object().component<LevelEditorManager>()->onAddStack,
           [this](const std::shared_ptr<Card> &card) { forceSelected(card); });
}

void LevelEditorInputManager::forceSelected(const std::shared_ptr<Card> &card) {
    // Reads the pointer first. Otherwise a press that began in this frame would be missing, and
    // the card would count as tapped. It also keeps `onFrame` from taking that press for a new one
    // and sorting it again.
    getCurrentTouch();
    toState<StateTapCard>()->_card = card;
}

void LevelEditorInputManager::onFrame() {
    MonoStateMachine::onFrame();
    // Remembered before reading, so that a press is sorted once, where it begins. One that slides
    // onto a card later doesn't pick it up.
    const bool wasPressed = _currentTouch.has_value();
    getCurrentTouch();
    if (_currentTouch && !wasPressed)
        classifyPress();
}

// To the engine a mouse with its button down is the first finger.
void LevelEditorInputManager::getCurrentTouch() {
    // Follows the first finger alone. A finger that has ended or was cancelled may still be
    // listed, but counts as gone.
    const auto &touches = Input::touches();
    if (touches.empty() || touches[0].phase == TouchPhase::Ended || touches[0].phase == TouchPhase::Canceled)
        _currentTouch.reset();
    else if (_currentTouch)
        _currentTouch->UpdateTouch(Time::frame(), touches[0].position);
    else
        _currentTouch.emplace(touches[0].position);
}

std::vector<Ref<SceneObject>> LevelEditorInputManager::getRaycastInfo(const ::Touch &touch) {
    return Input::under(touch.touchPos(), *CanvasManager::GetLayer(CanvasManager::Layer::UI)->componentAbove<Canvas>());
}

void LevelEditorInputManager::classifyPress() {
    const std::vector<Object> hit = getRaycastInfo(*_currentTouch);
    const Object topmost = hit.empty() ? nullptr : hit.front();
    // A dropped press changes no state, and isn't looked at again until the next one begins.
    if (IsTableCovered() || isCoveredAt(_currentTouch->touchPos()) || (topmost && topmost->componentAbove<DeadZone>()))
        return;
    // A hit on the card view itself presses the card. The rotate button is a separate element,
    // whose card view is searched for above it. Whatever else is hit counts as the empty table.
    if (const auto view = topmost ? topmost->component<SharedLevelEditorCard>() : nullptr)
        toState<StateTapCard>()->_card = view->card();
    else if (!topmost || topmost->name() != "buttonRotate")
        toState<StateTapNone>();
    else if (const auto turned = topmost->componentAbove<SharedLevelEditorCard>())
        toState<StateRotateCard>()->_cardStack = turned->stack();
}
