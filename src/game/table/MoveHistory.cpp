/*
 * Records plays, draws and power-ups as they are announced, and takes back the latest on request.
 * Each record refreshes the undo button through `canUndo`, the same test that guards `undoMove`,
 * so button and undo follow one rule. Power-ups are recorded only as barriers.
 */
#include "game/table/MoveHistory.h"

#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/PlayArea.h"

void MoveHistory::addListeners() {
    const CardGame::Signals signals = _game.signals();
    PlayArea &table = _game.playArea();
    _listeners.push_back(_game.drawPile().onDrawCard.add(this, [this](const auto &) { cardDrawn(); }));
    _listeners.push_back(table.onCardPlayed.add(this, [this](const auto &card) { cardPlayed(card); }));
    // A key flies, or the table is cleared.
    _listeners.push_back(table.onPause.add(this, [this] { updateUndoButton(); }));
    _listeners.push_back(table.onUnpause.add(this, [this] { updateUndoButton(); }));
    _listeners.push_back(signals.onUndoUsed.add(this, [this] { undoMove(); }));
    _listeners.push_back(signals.onPocketUsed.add(this, [this](int) { pocketUsed(); }));
    _listeners.push_back(signals.onWildUsed.add(this, [this] { wildUsed(); }));
    _listeners.push_back(signals.onGunShotUsed.add(this, [this](int) { pocketUsed(); }));
    _listeners.push_back(signals.onExtraCardsUsed.add(this, [this](int, const auto &) { boughtExtracards(); }));
    // `_undoEnabled` starts out true, so this first call does raise the event and the button
    // learns its state.
    setUndoButton(false);
}

void MoveHistory::resetMoves() {
    _movesHistory.clear();
    setUndoButton(false);
}

// --- Recording ---

void MoveHistory::cardPlayed(const std::shared_ptr<PlayCard> &card) {
    _movesHistory.push_back(PlayCardMove{card, _game.pointsOfLastPlay()});
    updateUndoButton();
}

void MoveHistory::cardDrawn() {
    // The opening draw is recorded too, but leaves the button as it is. `resetMoves` doesn't bring
    // `_firstDraw` back, so this happens once a game, not once a round.
    _movesHistory.emplace_back(std::in_place_type<DrawCardMove>);
    if (!std::exchange(_firstDraw, false))
        updateUndoButton();
}

void MoveHistory::pocketUsed() {
    _movesHistory.emplace_back(std::in_place_type<PowerupCardMove>);
    updateUndoButton();
}

// --- Undoing ---

bool MoveHistory::canUndo() const {
    // Only the latest move counts: after a shot and then a draw, the draw can be undone, and the
    // shot then bars the rest.
    if (_movesHistory.empty() || std::holds_alternative<PowerupCardMove>(_movesHistory.back()))
        return false;
    const Suit top = _game.playPile().activeCard()->suit();
    const PlayArea &table = _game.playArea();
    return top != Suit::Wild && top != Suit::Pocket && !table.isKeyInFlight() && table.playCardCount() > 0;
}

void MoveHistory::undoMove() {
    if (canUndo()) {
        // Taken off before the events, so that listeners already find the history without it. The
        // local copy keeps the card alive meanwhile.
        const Move move = std::move(_movesHistory.back());
        _movesHistory.pop_back();
        if (const auto *play = std::get_if<PlayCardMove>(&move))
            undoPlay(*play);
        else
            onDrawUndo.raise();
    }
    // Even when nothing was undone, this brings the button back in line with `canUndo`, for
    // instance after extra cards switched it off.
    updateUndoButton();
}

void MoveHistory::undoPlay(const PlayCardMove &move) {
    // The card resets itself first; the event then has the table take it back and close what it
    // had uncovered.
    move.card->undo();
    onPlayUndo.raise(move.card);
    undoPlayerStats(move);
}

void MoveHistory::undoPlayerStats(const PlayCardMove &move) {
    onScoreUpdate.raise(move.points);
    onStreakUpdate.raise();
}

void MoveHistory::setUndoButton(bool enabled) {
    // Listeners hear of changes only, however often the button is refreshed.
    if (std::exchange(_undoEnabled, enabled) != enabled)
        onSetUndoButton.raise(enabled);
}
