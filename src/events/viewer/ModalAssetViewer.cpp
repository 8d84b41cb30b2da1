/*
 * Fills a dialog with pictures from the type tables. Choosing a table rebuilds the entry list and
 * draws its first entry, and choosing an entry redraws the tray alone. Both paths meet in
 * drawAssets, which empties the tray, finds the rows behind the choice and hands them to draw. The
 * chosen table is kept in _selectedTypeTable, since the entry list reports just an index.
 */
#include "events/viewer/ModalAssetViewer.h"

#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/ui/DropDown.h"
#include "ui/lists/MonoTray.h"

#include <algorithm>

using namespace engine;
using Self = ModalAssetViewer;
using Rows = MonoTray::TypeRows;

namespace {

Rows rowsOf(std::string_view name) {
    const auto table = TypeSelect::Select(name);
    // Without a table the list is empty, so the callers' loops simply do nothing.
    return table ? table->rows() : Rows();
}

Rows rowsWith(std::string_view table, std::string_view column, std::initializer_list<int> values) {
    Rows rows = rowsOf(table);
    std::erase_if(rows, [&](const auto &row) { return std::ranges::count(values, row->getInt(column)) == 0; });
    return rows;
}

} // namespace

REGISTER(ModalAssetViewer, MonoModal) {
    field("_typeTableDropdown", &Self::_typeTableDropdown).required();
    field("_typeRowDropdown", &Self::_typeRowDropdown).required();
    field("_assetTray", &Self::_assetTray).required();
    method("typeTableDropdownChanged", &Self::typeTableDropdownChanged);
    method("typeRowDropdownChanged", &Self::typeRowDropdownChanged);
}

Ref<Self> Self::Make() {
    const auto viewer = open<Self>("modal/modalAssetViewer");
    viewer->_typeTableDropdown->fill(viewer->_typeTables);
    // Called by hand, so that the entry list and the tray match the first table from the start.
    viewer->typeTableDropdownChanged(0);
    return viewer;
}

void Self::typeTableDropdownChanged(int index) {
    _selectedTypeTable = _typeTables.at(std::size_t(index));
    populateSubTable(_selectedTypeTable);
}

void Self::populateSubTable(std::string_view typeTable) {
    std::vector<std::string> names;
    for (const auto &row : typeTable == "collections" ? rowsWith(typeTable, "event_type", {7, 10}) : rowsOf(typeTable))
        names.push_back(row->getString(typeTable == "event_themes" ? "event_title" : "name"));
    _typeRowDropdown->close();
    _typeRowDropdown->fill(std::move(names));
    _typeRowDropdown->setIndexSilently(0);
    drawAssets(typeTable, 1);
}

void Self::drawAssets(std::string_view typeTable, int subType) {
    _assetTray->clear();
    if (typeTable == "collections") {
        Rows collections = rowsWith(typeTable, "event_type", {7, 10, 11});
        std::ranges::sort(collections, {}, &TypeRow::id);
        // A subType of 0 wraps round to a huge number here, so it fails the test like one past the
        // end, and the tray stays empty. With the ids 4, 9 and 12, a subType of 3 gives place 2
        // and the items of 12.
        if (const auto place = std::size_t(subType - 1); place < collections.size())
            for (const auto &item : rowsWith("collection_items", "collection_id", {collections[place]->id()}))
                draw(*item, "sprite");
        return;
    }
    const auto entry = TypeSelect::Select(typeTable, subType);
    if (!entry)
        return;
    if (typeTable == "collection_groups") {
        for (const auto &collection : rowsWith("collections", "collection_group", {subType})) {
            draw(*collection, "sprite");
            draw(*collection, "silhouette");
        }
    } else if (typeTable == "club_collections") {
        for (const auto &item : rowsWith("club_collection_items", "collection", {subType}))
            draw(*item, "sprite");
    } else {
        draw(*entry, "banner");
        draw(*entry, "promo_image");
    }
}

void Self::draw(const TypeRow &row, std::string_view column) {
    // A row whose text is "[]" still gets a chicklet, one without a sprite, so no row vanishes
    // from the tray.
    const std::string source = row[column].text();
    _assetTray->addDefaultChicklet(source == "[]" ? ValueMap() : ValueMap{{"sprite", source}});
}
