#include "game/table/MoveHistory.h"

#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/table/PlayArea.h"

void MoveHistory::addListeners() {
    const CardGame::Signals signals = _game.signals();
    _listeners.push_back(_game.drawPile().onDrawCard.add(this, [this](const auto &card) { cardDrawn(*card); }));
    _listeners.push_back(_game.playArea().onCardPlayed.add(this, [this](const auto &card) { cardPlayed(card); }));
    _listeners.push_back(signals.onUndoUsed.add(this, [this] { undoMove(); }));
    _listeners.push_back(signals.onPocketUsed.add(this, [this](int) { pocketUsed(); }));
    _listeners.push_back(signals.onWildUsed.add(this, [this] { wildUsed(); }));
    _listeners.push_back(signals.onGunShotUsed.add(this, [this](int) { pocketUsed(); }));
    _listeners.push_back(signals.onExtraCardsUsed.add(this, [this](int, const auto &) { boughtExtracards(); }));
    setUndoButton(false);
}

void MoveHistory::resetMoves() {
    _movesHistory.clear();
    setUndoButton(false);
}

// --- Recording ---

void MoveHistory::cardPlayed(const std::shared_ptr<PlayCard> &card) {
    _movesHistory.push_back(PlayCardMove{card, _game.scoreBeforeLastPlay()});
    setUndoButton(true);
}

void MoveHistory::cardDrawn(const NumSuit &card) {
    _movesHistory.emplace_back(std::in_place_type<DrawCardMove>);
    if (!std::exchange(_firstDraw, false))
        setUndoButton(card.suit() != Suit::Wild && card.suit() != Suit::Pocket);
}

void MoveHistory::pocketUsed() {
    _movesHistory.emplace_back(std::in_place_type<PowerupCardMove>);
    setUndoButton(false);
}

// --- Undoing ---

bool MoveHistory::hasMoveToUndo() const {
    return !_movesHistory.empty() && !std::holds_alternative<PowerupCardMove>(_movesHistory.back());
}

bool MoveHistory::canUndo() const {
    const PlayArea &table = _game.playArea();
    return hasMoveToUndo() && !table.isKeyInFlight() && table.playCardCount() > 0;
}

void MoveHistory::undoMove() {
    if (canUndo()) {
        const Move move = std::move(_movesHistory.back());
        _movesHistory.pop_back();
        if (const auto *play = std::get_if<PlayCardMove>(&move))
            undoPlay(*play);
        else
            onDrawUndo.raise();
    }
    if (!hasMoveToUndo())
        setUndoButton(false);
}

void MoveHistory::undoPlay(const PlayCardMove &move) {
    move.card->undo();
    onPlayUndo.raise(move.card);
    undoPlayerStats(move);
}

void MoveHistory::undoPlayerStats(const PlayCardMove &move) {
    onScoreUpdate.raise(move.score);
    onStreakUpdate.raise();
}

void MoveHistory::setUndoButton(bool enabled) {
    if (std::exchange(_undoEnabled, enabled) != enabled)
        onSetUndoButton.raise(enabled);
}
