#include "social/gifts/Gifting.h"

#include "data/tables/TypeSelect.h"

static std::shared_ptr<TypeRow> find(const char *table, int id) {
    return TypeSelect::Select("gifting")->where("type_table", "=", table)->where("type_id", "=", id)->first();
}

std::shared_ptr<TypeRow> Gifting::ofPuzzle(int puzzleId) {
    return find("collections", puzzleId);
}

std::shared_ptr<TypeRow> Gifting::ofClubItem(int itemId) {
    return find("club_collection_items", itemId);
}
