/*
 * Shows the highest card of the play pile that has landed, which can lag behind what the model has
 * laid. A landing comes in through updatePlayPile, while the pile's own event jumps to the whole
 * stack; both move _landed and end in show. Until addListeners has run, and once the model has
 * gone, a landing does nothing.
 */
#include "game/views/SharedPlayPile.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "engine/draw/Graphic.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "game/cards/NumSuit.h"
#include "game/cards/PlayPile.h"
#include "game/round/PlayState.h"
#include "game/views/SharedCard.h"

using namespace engine;

REGISTER(SharedPlayPile, Component) {
    field("_holder", &SharedPlayPile::_holder).required();
}

Ref<SharedPlayPile> SharedPlayPile::Make() {
    const auto pile = Helpers::create<SharedPlayPile>("shared/sharedPlayPile");
    pile->_card = SharedCard::Make(Suit::Spades, 1, true);
    pile->_card->setContainer(&pile->object());
    pile->_faceUpTransform = &pile->_card->object();
    // The ace made above is only a placeholder and stays hidden until the first show.
    pile->checkActive(-1);
    return pile;
}

void SharedPlayPile::addListeners() {
    const auto pile = Game::Context<PlayState>()->playPile();
    _playPile = pile;
    _undos = pile->onUpdateActiveCardUI.add(this, [this](const auto &top) {
        _landed = _playPile.lock()->cardStack().size();
        show(*top);
    });
    fade(_holder, 1, 0.5f);
}

// Cards that look alike needn't be told apart: the lowest of them that hasn't landed yet counts.
void SharedPlayPile::updatePlayPile(const NumSuit &card) {
    const auto pile = _playPile.lock();
    if (!pile)
        return;
    // With three landed and two equal cards at places 3 and 4, the first landing sets _landed to 4
    // and the second to 5. If a higher card lands first, a lower one that follows is no longer
    // found and can't cover it.
    for (std::size_t place = _landed; place < pile->cardStack().size(); ++place)
        if (const NumSuit &laid = *pile->cardStack()[place];
            laid.cardNum() == card.cardNum() && laid.suit() == card.suit()) {
            _landed = place + 1;
            return show(card);
        }
}

void SharedPlayPile::show(const NumSuit &card) {
    checkActive(card.cardNum());
    _card->updateCardValue(card);
    onUpdatePlayPile.raise(card);
}

void SharedPlayPile::checkActive(int current) {
    _faceUpTransform->setActive(current != -1);
}

void SharedPlayPile::animateOut(std::function<void()> callback) {
    Tween slide = moveWorldY(this, -500, 1).ease(Ease::InBack);
    if (callback)
        slide.onComplete(this, std::move(callback));
}
