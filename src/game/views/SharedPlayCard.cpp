/*
 * Builds the view of a card, turns it over and runs the marks and trap pieces that lie on it. Make
 * creates the object, and make then sets the first side and empties the coin and trap machines. A
 * turn goes from flip through showSide, which changes the state and lets the flags _coin, _chest
 * and _double decide which marks come back. _faceFront tells where the card is heading, while the
 * state tells which side is up now. Pieces that must outlast the card are taken off by lift, and
 * their later steps are bound to the piece or to nobody.
 */
#include "game/views/SharedPlayCard.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/HitArea.h"
#include "engine/motion/Motion.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/cards/PlayCard.h"
#include "game/round/PlayState.h"
#include "game/views/CardMotion.h"
#include "game/views/SharedCard.h"
#include "postgame/experience/SharedXp.h"
#include "tutorial/guides/Tapigator.h"
#include "ui/animation/ABAnimation.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SharedPlayCard, MonoStateMachine) {
    field("_cardContainer", &SharedPlayCard::_cardContainer).required();
    field("_playCardGraphic", &SharedPlayCard::_playCardGraphic).required();
    field("_coinState", &SharedPlayCard::_coinState).required();
    field("_trapState", &SharedPlayCard::_trapState).required();
    field("_chestObject", &SharedPlayCard::_chestObject).required();
    field("_doubleXpObject", &SharedPlayCard::_doubleXpObject).required();
    field("_doubleXpOverlay", &SharedPlayCard::_doubleXpOverlay).required();
    field("_doubleXpAnimator", &SharedPlayCard::_doubleXpAnimator).required();
    field("_streakObject", &SharedPlayCard::_streakObject).required();
    // The one field that may be left empty, which is why setStampedeCard tests it before use.
    field("_stampedeModeImage", &SharedPlayCard::_stampedeModeImage);
    field("_stampedeModeAnimation", &SharedPlayCard::_stampedeModeAnimation).required();
    field("_firemodeDisplay", &SharedPlayCard::_firemodeDisplay).required();
    field("_rewardReceiver", &SharedPlayCard::_rewardReceiver).required();
    field("_upBalloonContainer", &SharedPlayCard::_upBalloonContainer).required();
    field("_downBalloonContainer", &SharedPlayCard::_downBalloonContainer).required();
    field("_keyTransform", &SharedPlayCard::_keyTransform).required();
    field("_fuse", &SharedPlayCard::_fuse).required();
    field("_lockAnimator", &SharedPlayCard::_lockAnimator).required();
    field("_doublePlayAnimator", &SharedPlayCard::_doublePlayAnimator).required();
    field("_horseObj", &SharedPlayCard::_horseObj).required();
    field("_bulletHole", &SharedPlayCard::_bulletHole).required();
    field("_bulletSmokeController", &SharedPlayCard::_bulletSmokeController).required();
    method("tapCard", &SharedPlayCard::tapCard);
    method("animateDoubleXpLand", &SharedPlayCard::animateDoubleXpLand);
    state<StateBack>("StateBack");
    state<StateFront>("StateFront");
    state<StateCoinNone>("StateCoinNone");
    state<StateCoinSmall>("StateCoinSmall");
    state<StateCoinLarge>("StateCoinLarge");
    state<StateNoTrap>("StateNoTrap");
    state<StateIncrementUp>("StateIncrementUp");
    state<StateIncrementDown>("StateIncrementDown");
    state<StateKey>("StateKey");
    state<StateLock>("StateLock");
    state<StateDoublePlay>("StateDoublePlay");
}

Ref<SharedPlayCard> SharedPlayCard::Make(int cardNum, Suit suit, glm::vec3 position, bool faceDown,
                                         const Ref<PlayCard> &playCard, int /*trap*/) {
    const auto view = Helpers::create<SharedPlayCard>("shared/sharedPlayCard");
    view->_playCard = playCard;
    view->_position = position;
    view->make(cardNum, suit, faceDown);
    return view;
}

// The side is set directly and not through showSide, as nothing lies on the card yet.
void SharedPlayCard::make(int cardNum, Suit suit, bool faceDown) {
    _card = SharedCard::Make(suit, cardNum, !faceDown);
    _card->setContainer(_cardContainer);
    // The picture joins a container that already holds the marks, so it has to go behind them.
    _card->object().toBack();
    _faceFront = !faceDown;
    if (_faceFront)
        toState<StateFront>();
    else
        toState<StateBack>();
    _coinState->toState<StateCoinNone>();
    _trapState->toState<StateNoTrap>();
    // Asked once, here. animateStreak goes by this answer even if the round stops tracking later;
    // without a round it is false.
    const auto game = Game::Context<PlayState>();
    _streaking = game && game->trackingStreak();
}

void SharedPlayCard::onDestruction() {
    MonoStateMachine::onDestruction();
    motion::kill(&object());
    // The wait is tied to the horse and holds its own reference, since the card no longer exists
    // when the two seconds are over.
    if (_horseObj) // hasn't gone with the card, so it is in the middle of its leap
        after(2, _horseObj.get(), [horse = _horseObj] { horse->destroy(); });
}

// Takes a piece off the card and leaves it where it is on the screen, in its full size also while the card turns over.
void SharedPlayCard::lift(const Object &piece, CanvasManager::Layer layer) {
    // The position is read before the layer changes, because the piece may hang under another
    // parent afterwards.
    Transform &place = piece->transform();
    const glm::vec3 position = place.worldPosition();
    // The container between card and piece is left out, as it may be tilted or half turned: a card
    // at 10 degrees with a piece at 5 gives 15. For the card itself the first term already holds
    // its angle, and adding it again would give 20.
    const float angle = object().transform().worldAngles().z + (piece.get() == &object() ? 0 : place.angle());
    // Taken from the card and not from the piece, whose world scale shrinks with the turning
    // container. The division turns a world scale into one that counts within a canvas.
    const float size = object().transform().worldScale().y / CanvasManager::PixelsPerUnit();
    TransformExtensions::SetCanvasLayer(*piece, layer);
    place.setWorldPosition(position);
    place.setAngle(angle);
    place.setScale(size);
}

// --- On the table ---

void SharedPlayCard::pointerDown(PointerEvent &) {
    if (_cardInteractable)
        onCardTapped.raise();
}

// A tutorial's guide hands its taps on as clicks.
void SharedPlayCard::pointerClick(PointerEvent &event) {
    if (Vostrand::Tutorial::Tapigator::Tapigating())
        pointerDown(event);
}

// Compares heights as seen, rectangle times world scale. A card 200 high at scale 1 that starts
// from a place 50 high begins at 1 * 50 / 200 = 0.25. It ends at scale 1, whatever it had before.
void SharedPlayCard::growFrom(const Object &origin, float seconds) {
    const auto heightOf = [](const Transform &place) { return place.rect().height * place.worldScale().y; };
    Transform &place = object().transform();
    place.setScale(place.localScale().y * heightOf(origin->transform()) / heightOf(place));
    scale(this, 1, seconds);
}

void SharedPlayCard::stayInFront(float seconds) {
    // Read before the card gets a canvas of its own, while the nearest one is still the one it
    // lies in.
    const int order = object().componentAbove<Canvas>()->order();
    const auto canvas = object().add<Canvas>();
    canvas->setOrder(order); // of equal ones, the newer lies in front
    after(seconds, canvas.get(), [canvas] { SceneObject::remove(canvas); });
}

void SharedPlayCard::updateCard(const NumSuit &info) {
    _card->updateCardValue(info);
}

// The card's own rectangle stays as it is, so that a fast finger hits it also while it stands on its edge.
void SharedPlayCard::flip(bool faceFront) {
    // The exchange stores the new side and compares the old one. A call for the other side during
    // a turn therefore passes, stops that turn and starts one back.
    if (std::exchange(_faceFront, faceFront) == faceFront)
        return;
    SoundPlayer::PlaySound("Core/cards/flip", 0.25f);
    _turn.kill();
    // The callback reads _faceFront when it runs, so picture and state change during the turn and
    // not at the call to flip.
    _turn = CardMotion::turnOver(_cardContainer, 0.5f, this, [this] { showSide(_faceFront); });
}

void SharedPlayCard::showSide(bool front) {
    _card->setFlip(front);
    // The state must change before the marks are set, because setCoin asks for it.
    if (front)
        toState<StateFront>();
    else
        toState<StateBack>();
    if (_coin)
        setCoin();
    _chestObject->setActive(_chest && front);
    if (_double)
        _doubleXpObject->setActive(front);
}

// Killing the earlier shake keeps two of them from pulling at the container at once. A finished
// shake hands over to rotateBack.
void SharedPlayCard::playShakeAnimation() {
    _shake.kill();
    _shake = CardMotion::shake(_cardContainer).onComplete(this, [this] { rotateBack(); });
}

// The straightening takes the place of the shake in _shake, so a new shake stops it too.
void SharedPlayCard::rotateBack() {
    _shake.kill();
    _shake = Sequence::make().append(CardMotion::straighten(_cardContainer));
}

// Swells to 1.1 and back without end, until leaveTable kills the motions of the card. A card that
// is already leaving is refused, or the pulse would fight the scaling of its flight.
void SharedPlayCard::playPocketPowerAnimation() {
    if (_cardInteractable)
        scale(this, 1.1f, 0.6f).ease(Ease::InOutSine).loops(-1, LoopKind::BackAndForth);
}

// --- What lies on it ---

void SharedPlayCard::addCoin() {
    // The flag makes each later turn choose the mark anew. On a face-down card setCoin shows
    // nothing yet.
    _card->setOverlay(&_coinState->object());
    _coin = true;
    setCoin();
}

// Nine coins give the small mark and ten the large one. A card without a model gets the small one,
// and any side but the front none.
void SharedPlayCard::setCoin() {
    constexpr int mostOfSmallMark = 9;
    if (!isIn<StateFront>())
        _coinState->toState<StateCoinNone>();
    else if (_playCard && _playCard->coins() > mostOfSmallMark)
        _coinState->toState<StateCoinLarge>();
    else
        _coinState->toState<StateCoinSmall>();
}

void SharedPlayCard::addChest() {
    _chest = true;
    _chestObject->setActive(isIn<StateFront>());
}

void SharedPlayCard::setStampedeMode() {
    _stampedeModeAnimation->setActive(true);
    after(0.2f, this, [this] { setStampedeCard(); });
}

void SharedPlayCard::setStampedeCard() {
    if (_stampedeModeImage)
        _stampedeModeImage->setActive(true);
}

void SharedPlayCard::doubleXpReachedCard() {
    if (!_animatedXp)
        return;
    // As a child of the card the marker follows it while it shrinks. It is kept afterwards, so
    // that animateDoubleXp can let it grow again when the card leaves.
    _animatedXp->object().setParent(&object());
    scale(_animatedXp, 0, 0.5f).ease(Ease::InBack).onComplete(this, [this] { animateDoubleXpLand(); });
    _doubleXpOverlay->setActive(true);
    _card->setOverlay(_doubleXpOverlay);
}

// The flag is set even on a face-down card, so that showSide brings out the mark once the front is
// up.
void SharedPlayCard::animateDoubleXpLand() {
    _double = true;
    _doubleXpObject->setActive(isIn<StateFront>());
    _doubleXpAnimator->setTrigger("land");
}

// --- Traps ---

void SharedPlayCard::ParentStateChild::enter(const ValueMap &) {
    // Found anew at each entry. wasPlayed and StateLock rely on it, so neither works before the
    // state has been entered.
    _m = object().componentAbove<SharedPlayCard>();
}

void SharedPlayCard::StateIncrementable::wasPlayed() {
    const Object balloon = rises() ? _m->_upBalloonContainer : _m->_downBalloonContainer;
    // Taken off first, so that the balloon flies on when the played card is destroyed. It drifts
    // up to 200 sideways and makes 1080 / 360 = 3 turns on its way.
    _m->lift(balloon);
    balloon->transform().setSize({100, 100});
    const glm::vec3 away{balloon->transform().worldPosition().x + float(Helpers::Random(-200, 200)),
                         rises() ? 3000 : -3000, 0};
    ABAnimation::Anim_TossUp(Sequence::make(), balloon, away, 0.6f)
        .join(spin(balloon, 1080, 0.6f).ease(Ease::Linear))
        .onComplete(balloon.get(), [balloon] { balloon->destroy(); });
}

// The fuses burn on after the card has gone.
void SharedPlayCard::playKeyAnimation(const std::vector<Object> &locks, Callback playCallback, Callback fuseCallback) {
    // Without a key the second callback is dropped, not called.
    if (!_trapState->isIn<StateKey>())
        return playCallback ? playCallback() : void();
    Sequence steps = Sequence::make();
    steps.append(moveLocalY(_keyTransform, -30, 0.25f))
        .join(rotate(_keyTransform, {0, 0, -90}, 0.25f).ease(Ease::OutBack))
        .call(nobody, inTurn(std::move(playCallback), nullptr));
    // Each lock gets a copy, and the original stays on the card as the pattern.
    for (const Object &lock : locks) {
        const Object fuse = SceneObject::copy(_fuse, _fuse->parent());
        fuse->setActive(true);
        lift(fuse);
        // All fuses start together at 0.24 s, just before the key has finished at 0.25 s, and land
        // at about 0.74 s, when fuseCallback runs. With no locks it runs as soon as the key has
        // turned.
        steps.insert(0.24f, ABAnimation::Anim_ArcUp(Sequence::make(), fuse, lock, 0.5f).call(fuse.get(), [fuse] {
            fuse->destroy();
        }));
    }
    steps.onComplete(nobody, inTurn(std::move(fuseCallback), nullptr));
}

void SharedPlayCard::StateLock::enter(const ValueMap &parameters) {
    ParentStateChild::enter(parameters);
    // Giving the animator the states it already has makes it start over, and that is what shuts a
    // half-open lock. The base class must have filled _m before.
    _m->_lockAnimator->setStates(_m->_lockAnimator->states());
}

void SharedPlayCard::animateUnlock() {
    _lockAnimator->setEnabled(true);
    _lockAnimator->setTrigger("unlock");
}

MonoStateMachine::Object SharedPlayCard::doublePlayTransform() const {
    return &_doublePlayAnimator->object();
}

void SharedPlayCard::animateDoublePlay() {
    // An empty _stable means that the horse is at home. A second jump while it is away must not
    // store the parent again, since the trap machine may be in another state by then.
    if (!_stable) {
        _stable = _trapState->stateObject();
        lift(_horseObj);
    }
    _doublePlayAnimator->setTrigger("jump");
}

// The horse is only put back and hidden, so resetHorse can still bring it out. Nothing happens
// while it is at home or still leaping.
void SharedPlayCard::destroyHorse() {
    if (!_stable || !_doublePlayAnimator->hasPlayedToEnd())
        return;
    returnHorse();
    _horseObj->setActive(false);
}

// Works from any point: in the middle of the leap, after destroyHorse, or with the horse at home,
// where returnHorse does nothing.
void SharedPlayCard::resetHorse() {
    returnHorse();
    _horseObj->setActive(true);
    _doublePlayAnimator->setTrigger("idle");
}

void SharedPlayCard::returnHorse() {
    if (!_stable)
        return;
    // Emptying _stable marks the horse as home again. Its place, angle and scale still come from
    // lift and the leap, so they are reset below.
    _horseObj->setParent(std::exchange(_stable, nullptr), false);
    Transform &place = _horseObj->transform();
    place.setAnchoredPosition({0, 0});
    place.setAngle(0);
    place.setScale(1);
}
