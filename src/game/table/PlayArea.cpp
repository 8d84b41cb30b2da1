/*
 * Holds the cards of the round and decides which lie open, what a tap does and when the round is
 * over. `init` takes the cards, `deal` sends them out and opens the uncovered ones, and `playCard`
 * then carries a tap through pile or shot, removal, uncovering and the end of the round. Undo
 * relies on the ids that `uncoverBelow` notes on the played card. Keys, pending shots and the
 * pause outlive a single tap and are checked again after it.
 */
#include "game/table/PlayArea.h"

#include "data/tables/AnimationLength.h"
#include "engine/value/Random.h"
#include "game/cards/CardShow.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/MoveHistory.h"
#include "game/table/TableShow.h"

namespace {

constexpr float secondsBeforeFireModeCard = 0.7f;

bool contains(const std::vector<int> &ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}

} // namespace

void PlayArea::addListeners() {
    const CardGame::Signals signals = _game.signals();
    _listeners.push_back(signals.onRevealUsed.add(this, [this] { revealAllCards(); }));
    _listeners.push_back(signals.onGunShotUsed.add(this, [this](int shots) { shootOffCards(shots); }));
    _listeners.push_back(_game.moveHistory().onPlayUndo.add(this, [this](const Card &card) { undoPlayedCard(card); }));
    _listeners.push_back(onShootingStarted.add(this, [this] { _game.show().blockUI(); }));
    _listeners.push_back(onShootingEnded.add(this, [this] { _game.show().unblockUI(); }));
    // Frees the screen whether or not shots are still pending.
    _listeners.push_back(signals.onPostGameBegin.add(this, [this] { _game.show().unblockUI(); }));
}

// --- A round ---

void PlayArea::init(Cards playCards) {
    _playCards = std::move(playCards);
    // The keys must be registered before this. The flag remembers that there were some once
    // `_keyIds` has run empty.
    _roundHasKeys = !_keyIds.empty();
    if (_stampedeMode) {
        animateBullCards(0);
        putGiftsOnCards();
    }
}

void PlayArea::deal() {
    _dealing = true;
    // Many cards are dealt faster, to keep within the maximum: with a delay of 0.1, a maximum of 2
    // seconds and 40 cards, the step is 2 / 40 = 0.05.
    const float step = std::min(Helpers::animationLength("deal_delay"),
                                Helpers::animationLength("max_deal_time") / float(playCardCount()));
    for (int i = 0; const Card &card : _playCards) {
        PlayCard::Callback landed;
        if (card == _playCards.back())
            landed = [this] { afterDeal(); };
        // The card owns its timer, so the plain reference is used only while the card lives.
        _game.after(float(i++) * step, card, [&card = *card, landed] { card.deal(landed); });
    }
}

void PlayArea::afterDeal() {
    // Before the event, so that its listeners find a table that takes taps.
    _dealing = false;
    checkAllCards();
    onDealCompleted.raise();
}

void PlayArea::checkRoundOver() {
    if (!_playCards.empty())
        return;
    // A key that still flies has nothing to do with the next round, whose cards have the same ids.
    _keyIds.clear();
    // With this emptied, `playKey` ignores a key that lands late.
    _keysInFlight.clear();

    if (!_game.endsWithFireModeCard())
        return onRoundCompleted.raise();
    // No more plays while the fire mode card is awaited; this function doesn't lift the pause
    // itself.
    setPause(true);
    _game.show().forbidLeaving();
    _game.after(secondsBeforeFireModeCard, this,
                [this] { _game.show().showFireModeCard([this] { onRoundCompleted.raise(); }); });
}

void PlayArea::clearLevel(std::function<void()> callback) {
    if (_playCards.empty() && callback)
        callback();
    // Each falls in its own time.
    const auto fallen = [falling = std::make_shared<std::size_t>(_playCards.size()), callback] {
        if (--*falling == 0 && callback)
            callback();
    };
    // Goes over a copy, so the loop holds even if a falling card changes the table.
    for (const Card &card : Cards(_playCards))
        card->show().fallOff(fallen);
}

void PlayArea::setPause(bool pause) {
    (pause ? onPause : onUnpause).raise();
    // Set after the event: a listener that asks `pausePlays` still gets the old answer.
    _pausePlays = pause;
}

// --- What lies on it ---

bool PlayArea::holds(const PlayCard &card) const {
    return std::ranges::find(_playCards, &card, &Card::get) != _playCards.end();
}

bool PlayArea::checkPlayable(const PlayCard &card) const {
    return std::ranges::none_of(_playCards, [&](const Card &other) { return other->covers(card); });
}

PlayArea::Card PlayArea::checkPlayable(int rank) const {
    const auto found = std::ranges::find_if(_playCards, [&](const Card &card) { return card->checkPlayable(rank); });
    return found != _playCards.end() ? *found : nullptr;
}

int PlayArea::getPlayableCard() const {
    std::vector<int> ranks;
    // A rank is listed once for each card that has it, so two open cards of one rank give it two
    // entries in the draw.
    for (const Card &card : _playCards)
        if (card->playable() && !card->isLocked())
            ranks.push_back(card->playableNum());
    return ranks.empty() ? Rank::None : engine::Random::global().pick(ranks);
}

void PlayArea::checkAllCards() {
    // A covered card is only barred from play, not turned face down, so revealed cards stay
    // revealed.
    for (const Card &card : _playCards)
        if (checkPlayable(*card))
            open(*card);
        else
            card->setPlayable(false);
}

void PlayArea::open(PlayCard &card) {
    card.setPlayable(true);
    if (card.faceDown())
        card.flip(true);
}

// --- Playing ---

bool PlayArea::playCard(PlayCard &card) {
    const auto place = std::ranges::find(_playCards, &card, &Card::get);
    if (_pausePlays || place == _playCards.end())
        return false;
    // Keeps the card alive when it leaves `_playCards`, as `card` is a mere reference.
    const Card played = *place;

    const bool isShot = _pendingShots > 0;
    if (isShot) {
        card.playShot();
    } else {
        // When the pile refuses, nothing on the table has changed yet.
        if (!_game.playPile().playCard(card.cardInfo(), false))
            return false;
        onCardPlayed.raise(played);
        card.playCard();
    }

    if (card.shouldRemoveCard()) {
        // Must come before `uncoverBelow`, or this card would still count as covering those
        // beneath it.
        std::erase(_playCards, played);
        uncoverBelow(card);
    } else {
        open(card);
    }
    // After the removal, so that the search for further targets sees the table as the shot has
    // left it.
    if (isShot)
        spendShots(1);
    checkRoundOver(); // last: the next round's cards may be here when it returns
    return true;
}

void PlayArea::uncoverBelow(PlayCard &card) {
    // The card may have been played and undone before; only what this play uncovers must be noted.
    // If two cards cover a third, it is noted on the one that goes last.
    card.coveredIds().clear();
    for (const Card &other : _playCards)
        if (!other->playable() && card.covers(*other) && checkPlayable(*other)) {
            open(*other);
            card.coveredIds().push_back(other->id());
        }
}

void PlayArea::undoPlayedCard(const Card &card) {
    if (holds(*card)) // a horse card after its first play
        return;
    // It goes to the end of the list, not back to its former place.
    _playCards.push_back(card);
    card->setPlayable(checkPlayable(*card));

    for (const Card &other : _playCards)
        if (contains(card->coveredIds(), other->id())) {
            other->setPlayable(false);
            if (other->faceDown() && !_cardsRevealed)
                other->flip(false);
        }
}

// --- Keys and locks ---

void PlayArea::registerKey(int id) {
    if (contains(_keyIds, id))
        return;
    // Only the first key of a round announces the locks; a second adds its id quietly.
    if (_keyIds.empty())
        onLockEvent.raise();
    _keyIds.push_back(id);
}

void PlayArea::awaitKey(int id) {
    // Before the pause, whose event makes the history ask `isKeyInFlight`.
    _keysInFlight.push_back(id);
    setPause(true);
}

void PlayArea::playKey(int id) {
    // Keys that nobody awaits change nothing. With keys 3 and 7, the landing of 3 leaves the locks
    // closed and that of 7 opens them.
    if (!std::erase(_keysInFlight, id))
        return;
    setPause(false);
    std::erase(_keyIds, id);
    if (_keyIds.empty())
        onUnlockEvent.raise();
}

bool PlayArea::areLocksOpening() const {
    // An empty `_keyIds` alone could also mean a round without keys.
    return _roundHasKeys && _keyIds.empty() && std::ranges::any_of(_playCards, &PlayCard::hasClosedLock);
}

PlayArea::Cards PlayArea::getLockCards() const {
    Cards locks;
    std::ranges::copy_if(_playCards, std::back_inserter(locks), &PlayCard::isLocked);
    return locks;
}

// --- Power-ups ---

void PlayArea::revealAllCards() {
    // Set at once, so an undo during the sweep already leaves cards face up.
    _cardsRevealed = true;
    sweep(Helpers::animationLength("reveal_time"), [](PlayCard &card) {
        if (card.faceDown() && !card.played())
            card.flip(true);
    });
}

// Reaches the cards one after another, from left to right.
void PlayArea::sweep(float seconds, const std::function<void(PlayCard &)> &touch) {
    // In a sweep of 2 seconds, a card whose place is 0.25 is touched after 0.5. `touch` is copied,
    // as the caller's function may be gone by then.
    for (const Card &card : _playCards)
        _game.after(seconds * card->show().placeAcrossScreen(), card, [touch, &card = *card] { touch(card); });
}

void PlayArea::shootOffCards(int count) {
    _pendingShots += count;
    if (_pendingShots <= 0)
        return;
    onShootingStarted.raise();
    // Spends nothing, but ends the shooting right away if there is no target.
    spendShots(0);
}

void PlayArea::spendShots(int count) {
    // Shots without a target lapse: while the player aims, not even the way out can be tapped.
    _pendingShots = isLockedForGood() ? 0 : _pendingShots - count;
    if (_pendingShots == 0)
        onShootingEnded.raise();
}

// Only closed locks lie open, and some key lies under them or the round has none.
bool PlayArea::isLockedForGood() const {
    const auto isTarget = [this](const Card &card) { return !card->hasClosedLock() && checkPlayable(*card); };
    // True when all keys still missing are on their way, or have already landed (0 == 0) and the
    // locks are about to open. With two missing and one in flight it is false.
    const bool locksWillOpen = _roundHasKeys && _keyIds.size() == _keysInFlight.size();
    // An empty table isn't locked, so shots left after the last card stay pending.
    return !_playCards.empty() && !locksWillOpen && std::ranges::none_of(_playCards, isTarget);
}
