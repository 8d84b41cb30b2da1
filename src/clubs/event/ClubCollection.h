#pragma once

#include <memory>
#include <string>
#include <vector>

class TypeRow;

// The five items of one week's club collection, and what the player can do with them besides turning them in. A small
// value: amounts are read from the player's rows whenever they are asked for.
class ClubCollection {
public:
    using Item = std::shared_ptr<TypeRow>; // of "club_collection_items"

    ClubCollection() = default;
    ClubCollection(int collectionId, int scheduleId);

    const std::vector<Item> &items() const { return _items; } // in the order of the slots
    int amount(const TypeRow &item) const;

    // Asks whether to give one to a friend, or, for an item that the player lacks, whether to ask the club for it.
    void offer(const Item &item) const;
    // The line for the club's chat: what is missing, and what there is to spare.
    std::string wishList() const;

private:
    std::vector<Item> _items;
    int _scheduleId = 0;
};
