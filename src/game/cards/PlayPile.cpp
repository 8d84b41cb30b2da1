#include "game/cards/PlayPile.h"

#include "core/config/Settings.h"
#include "game/cards/DrawPile.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "game/table/TableShow.h"

PlayPile::PlayPile(CardGame &game) : _game(game), _pocketBridge(Helpers::settingInt("pocket_cards_bridge_only") == 1) {}

void PlayPile::addListeners() {
    MoveHistory &history = _game.moveHistory();
    _listeners.push_back(_game.drawPile().onDrawCard.add(this, [this](const Card &card) { drawCard(card); }));
    _listeners.push_back(history.onPlayUndo.add(this, [this](const auto &) { undoPlayedCard(); }));
    _listeners.push_back(history.onDrawUndo.add(this, [this] { undoDrawnCard(); }));
}

bool PlayPile::accepts(const NumSuit &card, bool pocket) const {
    const int rank = card.cardNum(), top = topRank();
    if (!_activeCard)
        return false;
    if (rank != Rank::Wild && !pocket)
        return Rank::goesOn(rank, top);
    if (top == Rank::Wild)
        return false;
    // A bridge doesn't lead round the corner from the King to the Ace.
    return rank == Rank::Wild || (_pocketBridge ? std::abs(rank - top) == 1 : rank != top);
}

bool PlayPile::checkCard(const Card &card, bool pocket) {
    if (!card || !_activeCard)
        return false;
    if (accepts(*card, pocket))
        return true;
    if (pocket && _pocketBridge && topRank() != Rank::Wild)
        _game.show().refusePocketCard(card->cardNum());
    return false;
}

bool PlayPile::playCard(const Card &card, bool pocket) {
    if (!checkCard(card, pocket))
        return false;
    push(card);
    return true;
}

std::shared_ptr<PlayCard> PlayPile::checkPlayable() const {
    return _game.playArea().checkPlayable(topRank());
}

void PlayPile::drawCard(const Card &card) {
    if (_activeCard)
        cardCovered(topRank());
    push(card);
}

void PlayPile::undoDrawnCard() {
    onUndoDrawCard.raise(_activeCard);
    undoCard();
}

void PlayPile::push(const Card &card) {
    _cardStack.push_back(card);
    _activeCard = card;
}

void PlayPile::undoCard() {
    if (!_cardStack.empty())
        _cardStack.pop_back();
    _activeCard = _cardStack.empty() ? std::make_shared<NumSuit>(Rank::None) : _cardStack.back();
    onUpdateActiveCardUI.raise(_activeCard);
}
