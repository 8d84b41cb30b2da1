#include "game/cards/PlayCard.h"

#include "game/cards/CardShow.h"
#include "game/cards/PlayPile.h"
#include "game/cards/TrapStates.h"
#include "game/table/PlayArea.h"

PlayCard::PlayCard(int cardNum, glm::vec3 position, Suit suit, int rotation, bool faceDown, int id, bool chest,
                   int trapId)
    : _cardInfo(std::make_shared<NumSuit>(cardNum, suit)),
      _id(id),
      _position(position),
      _rotation(rotation),
      _zIndex(int(position.z)),
      _outline(_position, rotation),
      _faceDown(faceDown),
      _trap(isTrap(trapId) ? Trap(trapId) : Trap::None),
      _chest(chest),
      _show(std::make_unique<CardShow>()) {}

PlayCard::~PlayCard() = default;

void PlayCard::init(CardGame &game) {
    _game = &game;
    _show = game.makeShow(*this);
    watchForMisses();
    setTrapState();
    showRewards();
}

PlayCard::Object PlayCard::cardSceneObject() const {
    return _show->object();
}

void PlayCard::deal(Callback callback) {
    _show->deal(std::move(callback));
    if (!_faceDown)
        flip(true);
}

void PlayCard::flip(bool faceFront) {
    if (std::exchange(_showsFace, faceFront) != faceFront)
        _show->flip(faceFront);
}

// --- Traps ---

void PlayCard::setTrapState() {
    switch (_trap) {
    case Trap::None:
        toState<StateDefault>();
        break;
    case Trap::BalloonUp:
    case Trap::BalloonDown:
        toState<StateIncrement>();
        break;
    case Trap::Key:
        toState<StateKey>();
        break;
    case Trap::Lock:
        toState<StateLock>();
        break;
    case Trap::Horse:
        toState<StateDoublePlay>();
        break;
    }
}

PlayCard::PlayableState &PlayCard::trapState() const {
    return static_cast<PlayableState &>(*state());
}

int PlayCard::drift() const {
    return _trap == Trap::BalloonUp ? +1 : _trap == Trap::BalloonDown ? -1 : 0;
}

// --- Playing ---

void PlayCard::cardTapped() {
    PlayArea &table = _game->playArea();
    if (!table.takesTaps() || !table.holds(*this))
        return;
    table.checkAllCards();
    if (!_playable || _locked)
        playShakeAnimation();
    else if (!table.playCard(*this))
        _show->shake(CardShow::Shake::WrongRank);
}

void PlayCard::playShakeAnimation() {
    _show->shake(CardShow::Shake::Blocked);
}

void PlayCard::playCard() {
    _playable = false;
    trapState().play();
}

void PlayCard::playShot() {
    _playable = false;
    trapState().playShot();
}

bool PlayCard::shouldRemoveCard() const {
    return !dynamic_cast<StateDoublePlay *>(&trapState());
}

void PlayCard::leaveTable() {
    _played = true;
    _misses.end();
    handOverRewards();
}

void PlayCard::watchForMisses() {
    _misses = _game->playPile().onCardCovered.add(this, [this](int rank) { checkMissed(rank); });
}

void PlayCard::checkMissed(int coveredRank) {
    if (!checkPlayable(coveredRank))
        return;
    _show->shake(CardShow::Shake::Missed);
    _game->playArea().onCardMissed.raise();
}

// --- Undo ---

void PlayCard::undo() {
    if (_trap == Trap::Horse && !_played)
        return undoDouble();

    _played = false;
    _showsFace = true;
    _show->returnFromPile();
    watchForMisses();
    showRewards();
    // A lock comes back open, and a horse card without its horse.
    if (_trap != Trap::Lock && _trap != Trap::Horse)
        setTrapState();
}

// The first play of a horse card, which never left the table.
void PlayCard::undoDouble() {
    toState<StateDoublePlay>();
    _show->copyReturnsFromPile();
}
