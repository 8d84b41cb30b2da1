#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/draw/Colour.h"

namespace engine {
class Image;
class LayoutElement;
} // namespace engine

class NumSuit;
enum class Suit;

// The picture of one card, from the front or from behind, wherever a card is shown: on the table, on the piles, in a
// pocket, in a dialog. It takes no taps, and fills whatever it is put into:
//
//     SharedCard::Make(Suit::Hearts, 7, true)->setContainer(_slot);
class SharedCard : public MonoStateMachine {
    REGISTERED;

public:
    struct StateFront : MonoState {};
    struct StateBack : MonoState {};

    static engine::Ref<SharedCard> Make(Suit suit, int value, bool faceUp);

    void setFlip(bool faceUp); // at once
    // Shows another card. The rank -1, "no card", changes nothing.
    void updateCardValue(const NumSuit &card);
    // Lays the object over the card, placed there as it was in its old parent.
    void setOverlay(const Object &overlay);
    void setGreyedOut(bool greyedOut);
    // Shrinks to `shrinkScale`, or grows back, within `shrinkSpeed` seconds.
    void setScale(bool shrink);
    void setContainer(const Object &container);
    // Tints the front, within half a second.
    void setColor(const engine::Colour &color);

    const engine::Ref<engine::Image> &cardFront() const { return _cardFront; }
    const engine::Ref<engine::Image> &backImage() const { return _backImage; }
    float shrinkSpeed() const { return _shrinkSpeed; }
    float shrinkScale() const { return _shrinkScale; }
    Suit suit() const { return _suit; }
    int num() const { return _num; }

    std::string inWords() const override; // "7 of Hearts", or "back"

private:
    void make(Suit suit, int value, bool faceUp);
    void followCardBack();
    void sizeLargeRank();
    void showRank(bool shown);

    engine::Ref<engine::Image> _suitImage;
    std::vector<engine::Ref<engine::Image>> greyedOutImages;
    engine::Ref<engine::Image> _cardFront;
    Object _overlay;
    engine::Ref<engine::Image> cornerImage;
    engine::Ref<engine::Image> valueImage;
    engine::Ref<engine::LayoutElement> valueSize;
    float _shrinkSpeed = 0.25f;
    float _shrinkScale = 0.75f;
    engine::Ref<engine::Image> _backImage;

    int _num = -1;
    Suit _suit{};
    int _shownBack = 0;
};
