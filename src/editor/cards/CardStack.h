#pragma once

#include "editor/cards/Card.h"
#include "engine/base/Event.h"
#include "engine/value/ValueMap.h"

#include <glm/vec2.hpp>
#include <vector>

namespace engine {
struct KeyEvent;
} // namespace engine

class LevelEditorManager;
class SelectionManager;
enum class CardState;

// One or more cards of the level editor, fanned out from the top card by a step and an angle. One of them is the
// stack's selected card, to which changes of rank, suit and the like apply.
//
// `stackPosition` and the pointer are in pixels of the screen. Steps and snapping are in the units of the layout, so a
// level comes out the same in a window of any size.
class CardStack : public std::enable_shared_from_this<CardStack> {
public:
    // One face-up card of random rank and suit, at a point of the screen.
    static std::shared_ptr<CardStack> Make(glm::vec3 startPos, int id);
    // From a layout's records: those of the stack's cards, top card first, and its own. Null if no card names it.
    static std::shared_ptr<CardStack> Make(const std::vector<engine::ValueMap> &cards,
                                           const engine::ValueMap &stackInfo);

    int id() const { return _id; }
    const std::vector<std::shared_ptr<Card>> &cards() const { return _cards; } // top card first; never empty
    int cardsRemaining() const { return int(_cards.size()); }
    void addCard();    // under the others, and selects it
    void removeCard(); // the selected one, unless it is the only one
    // Takes all its cards off the table.
    void destroy();
    bool isOnTable() const;

    // --- The selected card ---
    const std::shared_ptr<Card> &card() const { return _cards[_selectedIndex]; }
    int cardNum() const { return card()->cardNum(); }
    int suitNum() const { return card()->suitNum(); }
    int zIndex() const { return card()->zIndex(); }
    bool chest() const { return card()->chest(); }
    int trap() const { return card()->trapId(); }
    const std::string &cardName() const { return card()->cardName(); }

    void setSelectedIndex(int cardId);
    void incrementSelected(int increment);
    // Those that return something give the new value.
    int incrementCardNum(int increment);
    void updateCardNum(int cardNum);
    int incrementCardSuit();
    int incrementCardzIndex(int increment); // of every card
    bool flipSelected();
    void updateFlip(bool faceDown);
    void setChestCard(bool active); // false clears every card
    void updateName(const std::string &name);
    void updateTrap(int trap);

    // --- Where the cards lie ---
    glm::vec3 stackPosition() const;           // of the top card
    void setStackPosition(glm::vec2 position); // snaps it, and lays all cards out from there
    const engine::Transform &getRect() const;  // of the top card
    glm::vec2 offset() const { return _offset; }
    glm::vec2 acceleration() const { return _acceleration; } // what the step grows by; "jerk" to the designer
    void updateXOffset(int x) { setStep(_offset.x, float(x)); }
    void updateYOffset(int y) { setStep(_offset.y, float(y)); }
    void incrementXOffset(int increment) { setStep(_offset.x, _offset.x + float(increment)); }
    void incrementYOffset(int increment) { setStep(_offset.y, _offset.y + float(increment)); }
    void updateXJerk(int x) { setStep(_acceleration.x, float(x)); }
    void updateYJerk(int y) { setStep(_acceleration.y, float(y)); }
    void incrementXJerk(int increment) { setStep(_acceleration.x, _acceleration.x + float(increment)); }
    void incrementYJerk(int increment) { setStep(_acceleration.y, _acceleration.y + float(increment)); }

    // --- How they are turned, in degrees ---
    float rotation() const { return _rotation; }
    void setRotation(float rotation);
    float rotationOffset() const { return _rotationOffset; }
    int rotationAcceleration() const { return _rotationAcceleration; }
    void setStackDirection(glm::vec2 up);
    void updateRotation(int rotation) { setRotation(float(rotation)); }
    void incrementRotation(int increment) { setRotation(_rotation + float(increment)); }
    void updateRotationOffset(int offset);
    void incrementRotationOffset(int increment);
    void updateRotationAcceleration(int acceleration);
    void incrementRotationAcceleration(int increment);

    // --- Pointer and keys ---
    // Every frame of a drag, with where the press began and where it is now.
    void onDrag(glm::vec2 touchOrigin, glm::vec2 touchPos);
    // Over a dead zone the stack goes back to where it lay; one that comes from the toolbar, to the middle of the
    // table.
    void onDragEnd();
    bool isDragged() const { return _dragging; }
    void handleGuiEvent(const engine::KeyEvent &key);
    // These three act on a selected stack only. The first two follow the pointer for as long as it, or their key, is
    // held.
    void rotateToMouse();
    void offsetToMouse();
    void randomRotation();
    // Shows whether it is selected.
    void checkSelected();
    // The look that one of its cards has when nothing is wrong with it.
    CardState lookOf(const Card &card) const;

private:
    explicit CardStack(int id);
    void addCard(const engine::ValueMap &record);
    void watchSelection();
    void layOut(glm::vec2 start); // a point of the table
    void layOut();
    void closeUp();
    void setStep(float &part, float value);
    glm::vec2 onTable(glm::vec2 screenPoint) const;
    glm::vec2 wayToPointer() const; // from the top card, on the table
    void showLooks();
    bool isSelected() const;
    bool isOverDeadZone() const;
    void repeatNextFrame(void (CardStack::*tool)(), bool &waits);

    int _id;
    int cardIds = 0;
    std::size_t _selectedIndex = 0;
    std::vector<std::shared_ptr<Card>> _cards;
    glm::vec2 _offset{0, 20};
    glm::vec2 _acceleration{0};
    glm::vec2 _dragOffset{0};
    bool _dragging = false;
    bool _deadZone = false; // it is being dragged over one
    bool _shownSelected = false;
    engine::Ref<SelectionManager> _selectionManager;
    engine::Ref<LevelEditorManager> _levelManager;
    float _rotationOffset = 0;
    int _rotationAcceleration = 0;
    float _rotation = 0;
    glm::vec2 _newOrigin{0}; // where a drop on a dead zone puts it
    bool _rotateWaits = false;
    bool _offsetWaits = false;
    engine::Subscription _selectionWatch;
};
