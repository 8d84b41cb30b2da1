#pragma once

#include "contract/Rank.h"
#include "engine/base/Event.h"

// Chooses a card's face; suits take no part in the rules.
enum class Suit { Diamonds, Clubs, Hearts, Spades, Wild, Pocket };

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
