#pragma once

#include "engine/base/Event.h"

// Chooses a card's face; suits take no part in the rules.
enum class Suit { Diamonds, Clubs, Hearts, Spades, Wild, Pocket };

// The ranks that have a name; those from 2 to 10 are their numbers.
namespace Rank {

inline constexpr int None = -1;
inline constexpr int Wild = 0; // in a layout: still to be taken from the deck
inline constexpr int Ace = 1;
inline constexpr int King = 13;

// One up or down, round the corner from the King to the Ace and back.
constexpr int step(int rank, int by) {
    return rank + by > King ? Ace : rank + by < Ace ? King : rank + by;
}

// The rule of the game: a table card goes on a rank next to its own, and on a wild card.
constexpr bool goesOn(int rank, int top) {
    return top == Wild || (top != None && (rank == step(top, +1) || rank == step(top, -1)));
}

} // namespace Rank

// The value of one card. The table and the piles share it, so a card is the same object wherever it goes.
class NumSuit {
public:
    static Suit RandomSuit(); // one of the four plain ones

    explicit NumSuit(int number) : NumSuit(number, RandomSuit()) {}
    NumSuit(int number, Suit suitType) : _card(number), _suit(suitType) {}

    int cardNum() const { return _card; }
    Suit suit() const { return _suit; }

    void update(int number, Suit suitType);
    void update(int cardNum) { update(cardNum, _suit); }
    void update(Suit suitType) { update(_card, suitType); }
    engine::Event<> onUpdated;

private:
    int _card;
    Suit _suit;
};
