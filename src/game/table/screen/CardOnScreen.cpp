/*
 * Turns the events of a table card's life into tweens, sounds and calls on its view. The
 * constructor makes the view out of sight, `deal` or `tossFromPocket` brings it to its place, and
 * `flyToPile`, `shootDown` or `fallOff` takes it away. The trip to the place is kept in `_move`
 * and killed before another movement begins, so that two tweens do not pull at one position.
 * Delayed steps name an owner, and `owned` ties plain callbacks to the card. Methods that may come
 * late test `_sharedPlayCard`; those that use it untested need a view that is still there.
 */
#include "game/table/screen/CardOnScreen.h"

#include "core/config/Settings.h"
#include "core/values/Chance.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Motion.h"
#include "events/collections/ChickletCollectionCardReward.h"
#include "game/cards/PlayCard.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedDeckArea.h"
#include "game/views/SharedDrawCard.h"
#include "game/views/SharedPlayArea.h"
#include "game/views/SharedPlayCard.h"
#include "game/views/SharedPlayPile.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/CardSounds.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

// A world position, unlike the card's own place, which counts inside the play area.
constexpr glm::vec3 belowScreen(0, -1000, 0);

void fitOnCard(SceneObject &cell) {
    // A cell without a layout element keeps the size it has.
    if (const auto layout = cell.component<LayoutElement>()) {
        layout->setPreferredWidth(64);
        layout->setPreferredHeight(64);
    }
}

// A piece of a collection whose card was played before it arrived is found all the same.
void collectInTheAir(const Ref<SceneObject> &cell) {
    motion::kill(cell); // it shrinks faster from here on
    if (const auto piece = cell->component<ChickletCollectionCardReward>())
        piece->animateOut();
    scale(cell, 0, 0.3f);
    // The cell outlives its 0.3 seconds of shrinking, since whatever `animateOut` has begun on it
    // would end with it.
    after(2, cell.get(), [cell] { cell->destroy(); });
}

// Null when the present trap state is not a balloon, so callers test the result.
auto balloonOf(const SharedPlayCard &view) {
    return std::dynamic_pointer_cast<SharedPlayCard::StateIncrementable>(view.trapState()->state());
}

} // namespace

CardOnScreen::CardOnScreen(PlayCard &card, const PlayArea &table, const SharedObjectManager &views)
    : _card(card), _table(table), _views(views) {
    // Room is asked for at the card's final place and rotation, because the view itself starts
    // elsewhere.
    views.sharedPlayArea()->makeRoomFor(CardOutline(card.position(), card.rotation()).corners());
    createSharedCard(belowScreen, true);
}

CardShow::Object CardOnScreen::object() const {
    return _sharedPlayCard ? &_sharedPlayCard->object() : nullptr;
}

// Leaves `_sharedPlayCard` alone, so that `copyFliesToPile` can have a second view beside the
// first. The place and scale are set after the parent, as both are relative to it. The rotation is
// left to the caller.
CardOnScreen::View CardOnScreen::makeView(bool faceDown) const {
    const glm::vec3 place(_card.position(), 0);
    const View view = SharedPlayCard::Make(_card.rank(), _card.cardInfo()->suit(), place, faceDown, &_card);
    view->object().setParent(&_views.sharedPlayArea()->object(), false);
    view->object().transform().setLocalPosition(place);
    view->object().transform().setScale(1);
    return view;
}

void CardOnScreen::createSharedCard(glm::vec3 worldPosition, bool faceDown) {
    _sharedPlayCard = makeView(faceDown);
    if (!_card.name().empty())
        object()->setName(_card.name());
    // Overrides the place that `makeView` has set; the later moves lead back to it in local
    // coordinates.
    object()->transform().setWorldPosition(worldPosition);
    // The listener hangs on the view, so each replacement has to be connected anew.
    _sharedPlayCard->onCardTapped.listen(&_card, [this] { _card.cardTapped(); });
}

CardShow::Object CardOnScreen::pile() const {
    return _views.sharedPlayPile()->faceUpTransform();
}

void CardOnScreen::updatePile() const {
    _views.sharedPlayPile()->updatePlayPile(*_card.cardInfo());
}

// Returns the stored sequence itself, so that what the caller appends belongs to the one that a
// later kill stops.
Sequence &CardOnScreen::beginMove() {
    _move.kill();
    return _move = Sequence::make();
}

// An empty callback stays empty, so the receiver can still tell that there is none. The card is
// tested when the callback runs, not when it is wrapped.
CardShow::Callback CardOnScreen::owned(Callback callback) const {
    if (!callback)
        return nullptr;
    return [card = Ref(&_card), callback = std::move(callback)] {
        if (card)
            callback();
    };
}

// --- On the table ---

void CardOnScreen::deal(Callback landed) {
    const float seconds = Helpers::settingFloat("deal_time");
    object()->transform().setWorldPosition(_views.sharedDeckArea()->faceDownTransform()->transform().worldPosition());
    _sharedPlayCard->growFrom(_views.sharedDeckArea()->faceDownTransform(), seconds);
    CardSounds::playSlide();
    beginMove()
        .append(moveLocal(_sharedPlayCard, _card.position(), seconds))
        .join(rotate(_sharedPlayCard, {0, 0, _card.rotation()}, seconds));
    // Runs on its own timer, so `landed` still comes if the player plays the card on the way and
    // `_move` is killed. With a deal time of 0.4 it comes after 0.55 seconds.
    if (landed)
        after(seconds + 0.15f, &_card, landed);
}

void CardOnScreen::tossFromPocket(int slot, float delay, Callback landed) {
    constexpr float seconds = 0.5f;
    // The view stays where it is until the delay is over; `landed` follows half a second after
    // that, so a delay of 0.2 gives 0.7 in all.
    after(delay, &_card, [this, slot, landed] {
        object()->transform().setWorldPosition(_views.sharedPowerupUI()->togglePosition(slot, true));
        _sharedPlayCard->stayInFront(seconds);
        CardSounds::playSlide();
        // The opposite easings bend the path: at half time x has covered about 13 percent of its
        // way and y about 87. A card that lies at 15 degrees is turned to 1095, three whole turns
        // and its own angle.
        beginMove()
            .append(moveLocalX(_sharedPlayCard, _card.position().x, seconds).ease(Ease::InCirc))
            .join(moveLocalY(_sharedPlayCard, _card.position().y, seconds).ease(Ease::OutCirc))
            .join(rotateFully(_sharedPlayCard, {0, 0, 3 * 360 + _card.rotation()}, seconds));
        if (landed)
            after(seconds, &_card, landed);
    });
}

void CardOnScreen::pulse() {
    // A played card can still have a view in flight, so both are tested.
    if (_sharedPlayCard && !_card.played())
        _sharedPlayCard->playPocketPowerAnimation();
}

void CardOnScreen::flip(bool faceFront) {
    if (_sharedPlayCard)
        _sharedPlayCard->flip(faceFront);
}

void CardOnScreen::shake(Shake reason) {
    if (reason == Shake::Missed)
        SoundPlayer::PlaySound("Core/missPlay", 0.1f);
    else
        SoundPlayer::PlaySound(reason == Shake::WrongRank ? "Core/badDraw" : "Core/cardShake");
    _sharedPlayCard->playShakeAnimation();
}

float CardOnScreen::placeAcrossScreen() const {
    // An x of 300 on a safe width of 1200 gives 0.25. Places left of zero count as 0, but nothing
    // caps the result at 1.
    return std::max(0.0f, object()->transform().worldPosition().x / CanvasManager::SafeArea().width);
}

// --- Leaving it, and coming back ---

void CardOnScreen::flyToPile(Callback coinsLanded) {
    _move.kill();
    // The pile changes its look in a callback of the animation, not at once. `owned` matters here
    // because `updatePile` reads the card.
    _sharedPlayCard->playPlayAnimation(pile(), owned([this] { updatePile(); }),
                                       LocalCoinManager::Awaited(owned(coinsLanded), {.coins = _card.coins()}));
}

void CardOnScreen::shootDown(Callback coinsLanded) {
    _move.kill();
    // The pile is not updated, since a shot card does not go there.
    _sharedPlayCard->playShotAnimation(nullptr,
                                       LocalCoinManager::Awaited(owned(coinsLanded), {.coins = _card.coins()}));
}

void CardOnScreen::fallOff(Callback fallen) {
    // Without a view nothing can fall, so the callback runs at once and the caller is not left
    // waiting.
    if (!_sharedPlayCard)
        return run(fallen);
    _move.kill();
    _sharedPlayCard->playClearAnimation(std::move(fallen));
}

void CardOnScreen::returnFromPile() {
    // A card that still flies turns back where it is. Its old view lands unseen, so that its rewards arrive.
    const Object from = _sharedPlayCard ? object() : pile();
    if (_sharedPlayCard)
        from->setActive(false);
    // From here on `object()` is the new view, while `from` still names the old one or the pile,
    // whose place and angles are taken over.
    createSharedCard(from->transform().worldPosition(), false);
    object()->transform().setWorldAngles(from->transform().worldAngles());
    _sharedPlayCard->growFrom(from, 0.5f);
    _sharedPlayCard->stayInFront(0.5f);
    // The turn lasts a quarter of a second longer than the move, so the card settles into its
    // angle after it has arrived.
    beginMove()
        .append(moveLocal(_sharedPlayCard, _card.position(), 0.5f))
        .join(rotate(_sharedPlayCard, {0, 0, _card.rotation()}, 0.75f));
}

// --- Traps ---

void CardOnScreen::showTrap(Trap trap) {
    // The look belongs to the view, and `createSharedCard` does not set it. `balloonOf` later
    // reads the same state.
    MonoStateMachine &looks = *_sharedPlayCard->trapState();
    switch (trap) {
    case Trap::None:
        looks.toState<SharedPlayCard::StateNoTrap>();
        break;
    case Trap::BalloonUp:
        looks.toState<SharedPlayCard::StateIncrementUp>();
        break;
    case Trap::BalloonDown:
        looks.toState<SharedPlayCard::StateIncrementDown>();
        break;
    case Trap::Key:
        looks.toState<SharedPlayCard::StateKey>();
        break;
    case Trap::Lock:
        looks.toState<SharedPlayCard::StateLock>();
        break;
    case Trap::Horse:
        looks.toState<SharedPlayCard::StateDoublePlay>();
        break;
    }
}

void CardOnScreen::balloonDrifts() {
    // Reads the card as it is now, so its data must have changed before this call.
    _sharedPlayCard->updateCard(*_card.cardInfo());
    if (const auto balloon = balloonOf(*_sharedPlayCard))
        balloon->incrementedOccured();
}

void CardOnScreen::balloonPops() {
    SoundPlayer::PlaySound("Core/traps/balloon_pop");
    if (const auto balloon = balloonOf(*_sharedPlayCard))
        balloon->wasPlayed();
}

void CardOnScreen::turnKey(Callback turned, Callback locksReached) {
    // The locks are looked up at this moment; one that appears later is no target of this key.
    std::vector<Object> locks;
    for (const auto &lock : _table.getLockCards())
        locks.push_back(lock->cardSceneObject());
    SoundPlayer::PlaySound("Core/powerUps/keySound");
    _sharedPlayCard->playKeyAnimation(locks, owned(turned), owned(locksReached));
}

void CardOnScreen::lockBurns() {
    _sharedPlayCard->animateUnlock();
}

void CardOnScreen::lockBursts() {
    // Touches no view, so it may be called when the view has already gone.
    SoundPlayer::PlaySound("Core/traps/explosion", 0.7f);
}

// The card's own view stays on the table and only the copy flies. No coin callback is passed, so
// this flight reports no coins.
void CardOnScreen::copyFliesToPile() {
    const View copy = makeView(false);
    copy->object().transform().setAngle(float(_card.rotation()));
    copy->playPlayAnimation(pile(), owned([this] { updatePile(); }), nullptr);
}

void CardOnScreen::copyReturnsFromPile() {
    SharedDrawCard::Make(_card.rank(), pile(), object(), CardAnimation::SlideFront, nullptr, _card.cardInfo()->suit());
    // Cancelled before the horse is put back; otherwise an undo one second after the jump would
    // lose the horse again a second later.
    _horseGone.cancel();
    _sharedPlayCard->resetHorse();
}

void CardOnScreen::horseJumps() {
    _sharedPlayCard->animateDoublePlay();
    SoundPlayer::PlaySound("Core/traps/horse");
    // Kept so that `copyReturnsFromPile` can stop it. The lambda holds the view that jumped, so a
    // newer view keeps its horse.
    _horseGone = after(2, _sharedPlayCard.handle(), [view = _sharedPlayCard] { view->destroyHorse(); });
}

// --- Rewards ---

void CardOnScreen::showCoins() {
    _sharedPlayCard->addCoin();
}

void CardOnScreen::showChest() {
    _sharedPlayCard->addChest();
}

void CardOnScreen::showGift() {
    _sharedPlayCard->setReward(_card.playReward());
}

void CardOnScreen::showFire() {
    if (_sharedPlayCard)
        _sharedPlayCard->setStampedeMode();
}

void CardOnScreen::catchPowerupReward(const Object &cell) {
    fitOnCard(*cell);
    after(0.5f, &_card, [this, cell] {
        Sequence flight = Sequence::make();
        // Half a second later the view or the cell may be gone. The flight then stays empty, but
        // its last call still runs and lets `attachReward` clear up.
        if (_sharedPlayCard && cell)
            ABAnimation::Anim_ArcUp(flight, cell, _sharedPlayCard->rewardReceiver(), 0.5f)
                .join(rotate(cell, {0, 0, Helpers::Random(-45, 45)}, 0.5f));
        flight.call(&_card, [this, cell] { attachReward(cell); });
    });
}

void CardOnScreen::catchCollectionPiece(const Object &cell, float delay, Callback caught) {
    fitOnCard(*cell);
    ModalStack::LiftOverGame(*cell);
    scale(cell, 1, 0.8f).delay(delay); // on the way already: it is larger than a card, and the player plays
    // The arc ends at delay + 0.5 and the scaling at delay + 0.8, so the piece is still changing
    // size when it arrives.
    ABAnimation::Anim_ArcUp(Sequence::make().wait(delay), cell, _sharedPlayCard->rewardReceiver(), 0.5f)
        .call(&_card, [this, cell, caught] {
            // Being played is tested before the view, because a played card may still have one in
            // flight. `caught` runs on either path.
            if (cell && _card.played())
                collectInTheAir(cell);
            else
                attachReward(cell);
            run(caught);
        });
}

// A fast player may have played the card meanwhile.
void CardOnScreen::attachReward(const Object &cell) const {
    // Without a view there is nothing to carry the cell, so it is destroyed instead of being left
    // over the table. A null cell needs nothing.
    if (cell && _sharedPlayCard)
        cell->setParent(_sharedPlayCard->rewardReceiver());
    else if (cell)
        cell->destroy();
}

void CardOnScreen::awaitDoubleXp(const Ref<SharedXp> &token) {
    _sharedPlayCard->setDoubleXpCard(token);
}

void CardOnScreen::catchDoubleXp() {
    // The token travels for a while, so the card may have left before it arrives.
    if (_sharedPlayCard)
        _sharedPlayCard->doubleXpReachedCard();
}
