/*
 * Plays the exchange of four Kings for an item. A King flies from each stack to the drawing card,
 * the Kings shrink away, and the item's picture moves from the start position into its slot, each
 * step starting the next on completion. `finish` runs once, at the landing or when the object is
 * destroyed early, so the callback comes even if the animation is cut short.
 */
#include "clubs/event/SharedStackTurnIn.h"

#include "clubs/draws/ClubStacks.h"
#include "clubs/event/ModalClub.h"
#include "core/creation/Creation.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/cards/NumSuit.h"
#include "game/views/SharedCard.h"
#include "ui/animation/ABAnimation.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SharedStackTurnIn, Component) {}

Ref<SharedStackTurnIn> SharedStackTurnIn::Make(int itemType, glm::vec3 startPos, std::function<void()> callback) {
    const auto turnIn = Helpers::create<SharedStackTurnIn>("shared/sharedStackTurnIn");
    turnIn->make(itemType, startPos, std::move(callback));
    return turnIn;
}

void SharedStackTurnIn::make(int itemType, glm::vec3 startPos, std::function<void()> callback) {
    _callback = std::move(callback);
    _itemType = itemType;
    _startPos = startPos;
    _mc = ModalClub::Current();
    if (!_mc)
        return;
    // Closing the screen destroys this object, and `destroyed` then still delivers the callback.
    listen(_mc->onClose, [this] { object().destroy(); });

    Sequence gathering;
    for (int suit = 0; suit < clubStacks; ++suit) {
        const auto art = SharedCard::Make(Suit(suit), Rank::King, true);
        art->setContainer(_mc->drawStacks()[std::size_t(suit)]);
        const Ref card = _animCards.emplace_back(&art->object());
        const float delay = float(suit + 1) * 0.2f;
        // A new sequence for each card; after the loop the variable holds the last one. Delays of
        // 0.2 to 0.8 seconds and a flight of 0.75 make that the last to end, at 1.55, so it alone
        // needs to start the next step.
        gathering = Sequence::make();
        gathering.wait(delay)
            .append(ABAnimation::Fly(card, _mc->drawingCard(), 0.75f))
            .join(rotateWorldFully(card, {0, 0, 0}, 0.75f));
        after(delay, this, [] { SoundPlayer::PlaySound("Core/cards/cardSlide3"); });
    }
    gathering.onComplete(this, [this] { shrinkCards(); });
}

void SharedStackTurnIn::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
}

void SharedStackTurnIn::shrinkCards() {
    Sequence shrinking = Sequence::make();
    // All are inserted at 0 and so shrink together.
    for (const auto &card : _animCards)
        shrinking.insert(0, scale(card, 0.001f, 0.5f));
    shrinking.onComplete(this, [this] { flyItem(); });
}

void SharedStackTurnIn::flyItem() {
    // Empties the list as well, so `finish` has only the item's picture left to destroy.
    for (const auto &card : std::exchange(_animCards, {}))
        if (card)
            card->destroy();
    const auto item = TypeSelect::Select("club_collection_items", _itemType);
    // Destroying the object leads to `finish` through `destroyed`, so the caller still hears of
    // the end.
    if (!item || !_mc)
        return object().destroy();
    // Ids run on through the collections in groups of five: 5 gives slot 5, 6 gives slot 1 and 7
    // gives slot 2. The slot counts from 1, the list of slots from 0.
    _itemSlot = (item->id() - 1) % ModalClub::itemCount + 1;
    SoundPlayer::PlaySound("Generic/Rise07");
    _item = ABAnimation::SpriteMaker(item->getString("sprite"));
    _item->transform().setWorldPosition(_startPos);
    ABAnimation::Anim_LiftMovePlace(Sequence::make(), _item, _mc->collectionItems()[std::size_t(_itemSlot - 1)], 2)
        .onComplete(this, [this] {
            finish();
            object().destroy();
        });
}

void SharedStackTurnIn::finish() {
    // After a normal landing the object is destroyed, which calls this a second time; the flag
    // lets only the first call through.
    if (std::exchange(_done, true))
        return;
    // Put with the cards so that one loop clears everything, at whichever step the animation
    // stopped.
    _animCards.push_back(_item);
    for (const auto &piece : _animCards)
        if (piece)
            piece->destroy();
    if (_mc && _itemSlot > 0)
        shakeAnchored(_mc->collectionItems()[std::size_t(_itemSlot - 1)], 0.5f, 10, {.vibrato = 20});
    SoundPlayer::PlaySound("PostGame/thud", 0.5f);
    if (_mc)
        _mc->fillCollectionItems();
    // Comes last, when the slot already shows the new amount.
    if (_callback)
        _callback();
}

void SharedStackTurnIn::destroyed() {
    finish();
}
