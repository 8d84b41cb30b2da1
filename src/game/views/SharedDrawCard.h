#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"

#include <optional>

class NumSuit;
class SharedCard;
enum class Suit;

// How a card flies. The first two turn over on the way; the others show the side that they name.
enum class CardAnimation {
    FrontToBack,
    BackToFront,
    SlideBack,
    SlideFront,
    CurveBack,
    CurveFront,
    TossFront,
    TossBack
};

// A card in flight from one rectangle to another: it leaves with the size and turn of the first, lands with those of
// the second, calls back and is gone. It flies on the layer UI, unless its maker moves it to another.
//
//     SharedDrawCard::Make(7, slot, pile->faceUpTransform(), CardAnimation::SlideFront,
//                          [pile](const NumSuit &card) { pile->updatePlayPile(card); }, Suit::Pocket);
class SharedDrawCard : public engine::Component {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    using Landed = std::function<void(const NumSuit &)>;

    // The callback may be empty; it doesn't come once the scene has gone. Without a suit the card is of Clubs.
    static engine::Ref<SharedDrawCard> Make(int cardNum, const Object &origin, const Object &target,
                                            CardAnimation cardAnimation, Landed callback,
                                            std::optional<Suit> suit = {});

private:
    void takeOff(const Object &origin, const Object &target);
    void turn(CardAnimation kind);
    engine::Sequence fly(CardAnimation kind, const Object &target);

    engine::Ref<SharedCard> _card;
};
