#include "game/levels/RandomizedDeckManager.h"

#include "core/values/Chance.h"
#include "engine/object/Register.h"
#include "game/cards/NumSuit.h"

REGISTER(RandomizedDeckManager, engine::Component) {}

const std::deque<int> &RandomizedDeckManager::initalizeRandomizedDeck(int cardCount) {
    constexpr int suits = 4;
    _deck.clear();
    while (std::ssize(_deck) < cardCount)
        for (int rank = Rank::Ace; rank <= Rank::King; ++rank)
            _deck.insert(_deck.end(), suits, rank);
    Helpers::Shuffle(_deck);
    return _deck;
}

int RandomizedDeckManager::getNextCard() {
    if (_deck.empty())
        initalizeRandomizedDeck(1);
    const int rank = _deck.front();
    _deck.pop_front();
    return rank;
}

int RandomizedDeckManager::getNextCard(int cardNum, bool force) {
    if (_deck.empty())
        return cardNum;
    if (const auto found = std::ranges::find(_deck, cardNum); found != _deck.end()) {
        _deck.erase(found);
        return cardNum;
    }
    const int first = getNextCard();
    return force ? cardNum : first;
}
