#pragma once

#include <memory>
#include <vector>

class TypeRow;

// A collection as the player has it in one run of its event: a row of "collections", its "collection_items", and the
// player's counts. It only reads, and always the rows as they are now; what is missing counts as 0.
struct Collection {
    using Item = std::shared_ptr<TypeRow>;

    int id = 0; // the event's subtype
    int eventId = 0;

    std::shared_ptr<TypeRow> type() const; // null when the table lacks it
    std::vector<Item> items() const;       // in the table's order
    int amountOf(const Item &item) const;
    bool hasAllItems() const;
    // It was turned in as often as one run allows.
    bool isAtLimit() const;
    bool wasTurnedInThisRun() const;
};
