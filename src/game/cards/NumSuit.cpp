#include "game/cards/NumSuit.h"

#include "core/values/Chance.h"

Suit NumSuit::RandomSuit() {
    return Suit(Helpers::Random(int(Suit::Diamonds), int(Suit::Spades) + 1));
}

void NumSuit::update(int number, Suit suitType) {
    _card = number;
    _suit = suitType;
    onUpdated.raise();
}
