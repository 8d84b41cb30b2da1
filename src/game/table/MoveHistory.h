#pragma once

#include "game/table/CardGame.h"

#include <variant>

// The moves of the round, for undo. It only remembers them: on undo it raises the events by which the table, the piles,
// the balloons, the score and the streak put themselves back. Undo never goes past a wild card, a pocket card or a
// shot.
class MoveHistory : public std::enable_shared_from_this<MoveHistory> {
public:
    explicit MoveHistory(CardGame &game = CardGame::InPlayContext()) : _game(game) {}

    // After the score and the streak have added theirs: a play is recorded when they have counted it.
    void addListeners();
    void removeListeners() { _listeners.clear(); }

    // Whether `undoMove` would take a move back now: there is one, the pile shows no wild or pocket card, no key is on
    // its way to the locks, and the table hasn't been cleared.
    bool canUndo() const;
    void undoMove();
    bool hasMoves() const { return !_movesHistory.empty(); } // also such as can't be undone
    // At the start of each round.
    void resetMoves();
    bool undoEnabled() const { return _undoEnabled; } // what the button was last told

    engine::Event<std::shared_ptr<PlayCard>> onPlayUndo;
    engine::Event<int> onScoreUpdate; // then, with the points that the play had brought
    engine::Event<> onStreakUpdate;   // and last: the streak loses a card
    engine::Event<> onDrawUndo;
    engine::Event<bool> onSetUndoButton;

private:
    struct PlayCardMove {
        std::shared_ptr<PlayCard> card;
        int points;
    };
    struct DrawCardMove {};
    struct PowerupCardMove {};
    using Move = std::variant<PlayCardMove, DrawCardMove, PowerupCardMove>;

    void cardPlayed(const std::shared_ptr<PlayCard> &card);
    void cardDrawn();
    void pocketUsed(); // or a shot
    void wildUsed() { pocketUsed(); }
    void boughtExtracards() { setUndoButton(false); } // until the next move; it bars no undo
    void undoPlay(const PlayCardMove &move);
    void undoPlayerStats(const PlayCardMove &move);
    void updateUndoButton() { setUndoButton(canUndo()); }
    void setUndoButton(bool enabled);

    CardGame &_game;
    std::vector<Move> _movesHistory;
    bool _undoEnabled = true;
    bool _firstDraw = true; // the card that opens the game is still to come
    std::vector<engine::Subscription> _listeners;
};
