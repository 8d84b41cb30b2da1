/*
 * Looks up the row named by the cell's data and shows its sprite; an unknown row leaves the
 * picture as it is, and the data passes through unchanged.
 */
#include "events/collections/ChickletCollectionPrize.h"

#include "core/creation/Content.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"

REGISTER(ChickletCollectionPrize, MonoChicklet) {
    field("_collectionItem", &ChickletCollectionPrize::_collectionItem).required();
}

TieInDataSource ChickletCollectionPrize::process(TieInDataSource data) {
    if (const auto item = TypeSelect::Select("collection_items", data.getInt("type")))
        Helpers::SetContent(_collectionItem, item->getString("sprite"));
    return data;
}
