/*
 * Changes to the list merely set a flag, and the next call of cards() sorts and then restacks the
 * views from the bottom up.
 */
#include "editor/cards/SortOrderManager.h"

#include "editor/cards/Card.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "engine/object/Register.h"

#include <algorithm>
#include <ranges>

REGISTER(SortOrderManager, engine::Component) {}

void SortOrderManager::addCard(const std::shared_ptr<Card> &card) {
    if (std::ranges::find(_cards, card) != _cards.end())
        return;
    // Put in front so that the stable sort leaves it above older cards with the same z-index.
    _cards.insert(_cards.begin(), card);
    sortCards();
}

void SortOrderManager::removeCard(const Card &card) {
    std::erase_if(_cards, [&](const auto &listed) { return listed.get() == &card; });
}

void SortOrderManager::clearCardList() {
    _cards.clear();
}

const std::vector<std::shared_ptr<Card>> &SortOrderManager::cards() {
    if (std::exchange(_unsorted, false)) {
        std::ranges::stable_sort(_cards, std::greater(), &Card::zIndex);
        // Each toFront covers the views before it, so the top card has to come last.
        for (const auto &card : _cards | std::views::reverse)
            card->view()->object().toFront();
    }
    return _cards;
}
