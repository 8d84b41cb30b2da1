#include "game/views/SharedDrawCard.h"

#include "core/creation/Creation.h"
#include "data/tables/AnimationLength.h"
#include "engine/object/Register.h"
#include "game/cards/NumSuit.h"
#include "game/views/CardMotion.h"
#include "game/views/SharedCard.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/canvas/ScreenPosition.h"

using namespace engine;
using enum CardAnimation;

REGISTER(SharedDrawCard, Component) {}

static bool beginsFaceUp(CardAnimation kind) {
    return kind == FrontToBack || kind == SlideFront || kind == CurveFront || kind == TossFront;
}

static glm::vec2 pixelsOf(const Transform &rectangle) {
    return rectangle.rect().size() * glm::abs(glm::vec2(rectangle.worldScale()));
}

Ref<SharedDrawCard> SharedDrawCard::Make(int cardNum, const Object &origin, const Object &target,
                                         CardAnimation cardAnimation, Landed callback, std::optional<Suit> suit) {
    const NumSuit cardInfo(cardNum, suit.value_or(Suit::Clubs));
    const auto view = Helpers::create<SharedDrawCard>("shared/sharedDrawCard");
    view->_card = SharedCard::Make(cardInfo.suit(), cardNum, beginsFaceUp(cardAnimation));
    view->_card->setContainer(&view->object());
    view->takeOff(origin, target);
    view->turn(cardAnimation);
    view->fly(cardAnimation, target).onComplete(view.get(), [view, cardInfo, callback = std::move(callback)] {
        view->object().destroy();
        if (callback)
            callback(cardInfo);
    });
    return view;
}

// It has the target's size, scaled to look like the origin's.
void SharedDrawCard::takeOff(const Object &origin, const Object &target) {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    const glm::vec2 landed = glm::max(pixelsOf(target->transform()), 1.0f);
    Transform &place = object().transform();
    place.setSize(landed / CanvasManager::PixelsPerUnit());
    place.setLocalScale({pixelsOf(origin->transform()) / landed, 1});
    place.setWorldPosition(ScreenPosition(origin).position());
    place.setWorldAngles(origin->transform().worldAngles());
}

void SharedDrawCard::turn(CardAnimation kind) {
    const float seconds = Helpers::animationLength("shared_draw_card_flip_time");
    if (kind == FrontToBack || kind == BackToFront)
        CardMotion::turnOver(this, seconds, this, [this, kind] { _card->setFlip(kind == BackToFront); });
    else
        scale(this, 1, seconds);
}

Sequence SharedDrawCard::fly(CardAnimation kind, const Object &target) {
    const float seconds = Helpers::animationLength("shared_draw_card_move_time");
    const bool tossed = kind == TossFront || kind == TossBack;
    Sequence flight = Sequence::make();
    if (tossed || kind == CurveFront || kind == CurveBack)
        flight.append(ABAnimation::FlyX(this, target, seconds).ease(Ease::OutCirc))
            .join(ABAnimation::FlyY(this, target, seconds).ease(Ease::InCirc));
    else
        flight.append(ABAnimation::Fly(this, target, seconds).ease(Ease::InOutSine));
    return flight.join(tossed ? CardMotion::whirl(this, 3, seconds)
                              : rotateWorld(this, target->transform().worldAngles(), seconds));
}
