#pragma once

#include "engine/object/Component.h"

#include <memory>
#include <vector>

class Card;

// Keeps the cards on the level editor's table, and their views, in the order of their z-indexes. Of equal ones, the
// card that came later lies on top, as in the game.
class SortOrderManager : public engine::Component {
    REGISTERED;

public:
    void addCard(const std::shared_ptr<Card> &card);
    void removeCard(const Card &card);
    void clearCardList();
    // A z-index has changed. However many do, the sorting is done once: when the list is read or the frame ends.
    void sortCards() { _unsorted = true; }

    // From the top down: the highest z-index first.
    const std::vector<std::shared_ptr<Card>> &cards();

    void lateUpdate() override { cards(); }

private:
    std::vector<std::shared_ptr<Card>> _cards;
    bool _unsorted = false;
};
