#pragma once

#include "core/states/MonoStateMachine.h"
#include "editor/selection/Touch.h"

class Card;
class CardStack;

// Reads the level editor's pointer once a frame and tells what it does on the table: a tap, a box drawn around stacks,
// a stack dragged or turned. It stands on the editor's context. A state sees a release one frame after it was read.
class LevelEditorInputManager : public MonoStateMachine {
    REGISTERED;

public:
    // Whether two rectangles share an area on the screen, taken upright around their pivots.
    static bool RectOverlaps(const engine::Transform &a, const engine::Transform &b);
    static bool IsTableCovered(); // by a dialog: neither pointer nor keys reach it then

    const std::optional<Touch> &currentTouch() const { return _currentTouch; } // the press in progress
    // Treats the card as pressed: a press that is still held drags it, and otherwise it counts as tapped.
    void forceSelected(const std::shared_ptr<Card> &card);
    // The elements of the interface layer under the press, topmost first.
    static std::vector<Object> getRaycastInfo(const Touch &touch);

    void started() override;

    engine::Event<std::shared_ptr<Card>> onSelectSingleCard; // null for the empty table
    engine::Event<std::vector<std::shared_ptr<CardStack>>> onSelectMutlipleCards;
    engine::Event<Touch, std::shared_ptr<CardStack>> onDragCard; // in every frame of the drag
    engine::Event<> onDragEnd;
    engine::Event<std::shared_ptr<CardStack>> onDragRotate;

protected:
    void onFrame() override;

private:
    struct StateIdle;
    struct StateTapCard;
    struct StateDragCard;
    struct StateTapNone;
    struct StateDragNone;
    struct StateRotateCard;

    void getCurrentTouch();
    void classifyPress();
    bool isDragging() const { return _currentTouch && _currentTouch->touchType() == TouchType::Drag; }

    std::optional<Touch> _currentTouch;
};
