#pragma once

#include "contract/CardOutline.h"
#include "engine/object/Ref.h"
#include "engine/object/Transform.h"

#include <glm/vec3.hpp>
#include <memory>
#include <string>

class CardStack;
class SharedLevelEditorCard;
class SortOrderManager;

// One card on the level editor's table. It belongs to a stack, owns its view and keeps that up to date; its place and
// angle are those of the view.
class Card {
public:
    static constexpr int randomSuit = -1;

    // `startPos` is a point of the screen with `worldPosition`, and otherwise one of the table.
    static std::shared_ptr<Card> Make(int id, const std::shared_ptr<CardStack> &stack, glm::vec3 startPos, int z,
                                      int cardNumber, int suit, bool worldPosition, bool flipped);

    int id() const { return _id; } // within its stack
    int stackId() const { return _stackId; }
    std::shared_ptr<CardStack> stack() const { return _stack.lock(); }
    const engine::Ref<SharedLevelEditorCard> &view() const { return _sharedStack; }

    int cardNum() const { return _cardNum; } // 0 is dealt from the deck
    void setCardNum(int cardNum);
    int suitNum() const { return _suitNum; }
    void setSuitNum(int suitNum);
    int zIndex() const { return _zIndex; } // the higher lies on top
    void setZIndex(int zIndex);
    bool chest() const { return _chest; }
    void setChest(bool chest);
    int trapId() const { return _trapId; }
    void setTrapId(int trapId);
    const std::string &cardName() const { return _name; }
    void setCardName(std::string name) { _name = std::move(name); }
    bool flipped() const { return _flipped; } // face down
    bool flip();                              // gives the new `flipped`

    glm::vec3 localPosition() const; // on the table, as a layout has it
    int rotation() const;            // whole degrees, 0 to 359
    CardOutline outline() const;     // as the game will have it
    engine::Transform &transform() const;

    // Takes it off the table.
    void destroy();

private:
    int _stackId = 0;
    std::string _name;
    int _trapId = 0;
    engine::Ref<SharedLevelEditorCard> _sharedStack;
    engine::Ref<SortOrderManager> _sortManager;
    std::weak_ptr<CardStack> _stack;
    int _id = 0;
    int _cardNum = 0;
    int _suitNum = randomSuit;
    int _zIndex = 0;
    bool _flipped = false;
    bool _chest = false;
};
