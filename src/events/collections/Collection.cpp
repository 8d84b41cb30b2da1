/*
 * Answers questions about a collection by combining the type tables with the player's own row
 * sets. Nothing is cached, so each call looks its rows up again.
 */
#include "events/collections/Collection.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"

#include <algorithm>

static int ownNumber(std::string_view rowSet, const MarrowenRowSet::KeyParts &key, std::string_view column) {
    const auto row = (*Game::Me())[rowSet]->get(key);
    return row ? row->getInt(column) : 0;
}

std::shared_ptr<TypeRow> Collection::type() const {
    return TypeSelect::Select("collections", id);
}

std::vector<Collection::Item> Collection::items() const {
    const auto table = TypeSelect::Select("collection_items");
    return table ? table->where("collection_id", "=", id)->rows() : std::vector<Item>();
}

int Collection::amountOf(const Item &item) const {
    // The key includes the event, so pieces from another run of the same collection do not count
    // here.
    return ownNumber("collection_items", {item->id(), eventId}, "amount");
}

bool Collection::hasAllItems() const {
    // With no items at all this is true, as `all_of` is for an empty range.
    return std::ranges::all_of(items(),
                               [this](const Item &item) { return amountOf(item) >= item->getInt("amount_required"); });
}

bool Collection::isAtLimit() const {
    const auto row = type();
    // Without a type row the limit is 0, which any count reaches, so such a collection is at its
    // limit from the start.
    return ownNumber("collections", {id}, "event_completion_count") >= (row ? row->getInt("event_max") : 0);
}

bool Collection::wasTurnedInThisRun() const {
    return ownNumber("collections", {id}, "last_completion_event") == eventId;
}
