#pragma once

#include "engine/object/Component.h"

#include <deque>

// The shuffled ranks from which a round's table and the draw pile are filled: packs of 52, without suits. A component
// of the play context.
class RandomizedDeckManager : public engine::Component {
    REGISTERED;

public:
    // Begins anew with as many whole packs as that many cards need.
    const std::deque<int> &initalizeRandomizedDeck(int cardCount);

    // Takes the first rank; an empty deck gets another pack.
    int getNextCard();
    // Takes that rank, or else the first one, and tells which; with `force` it always answers `cardNum`. An empty deck
    // stays empty.
    int getNextCard(int cardNum, bool force);

private:
    std::deque<int> _deck;
};
