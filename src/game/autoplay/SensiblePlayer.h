#pragma once

#include <memory>

class DrawPile;
class PlayArea;
class PlayCard;
class PlayPile;

// Chooses moves as an attentive player would, without power-ups and without peeking: it knows the cards that show their
// faces, and of the deck only whether it is empty. It plays whenever it can, and begins the run that clears the most.
// The same table always gives the same move.
class SensiblePlayer {
public:
    struct Move {
        enum Kind {
            Tap,    // the card: to play it, or to shoot it
            Draw,   // tap the deck
            Wait,   // the table is busy, or a lock is about to open
            GiveUp, // nothing fits, and the deck is empty
        };
        Kind kind;
        std::shared_ptr<PlayCard> card = nullptr;
    };

    static Move choose(const PlayArea &table, const PlayPile &pile, const DrawPile &deck);
    // What the best run is worth that a pile with that rank on top would allow, to compare pocket cards; 0 when nothing
    // fits.
    static int worthOfTop(const PlayArea &table, int rank);
};
