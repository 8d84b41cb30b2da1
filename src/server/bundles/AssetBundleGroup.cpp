/*
 * Loads a bundle with all that it depends on and calls back once, when the last has arrived.
 */
#include "server/bundles/AssetBundleGroup.h"

#include "data/tables/TypeSelect.h"

AssetBundleLoader::AssetBundleGroup::AssetBundleGroup(const Row &tRow, Callback callback) {
    add(tRow);
    // Counted in full before the first load, because a load may answer at once.
    const auto awaited = std::make_shared<std::size_t>(_rows.size());
    for (const Row &row : _rows)
        LoadAssetBundle(row, [awaited, callback] {
            if (--*awaited == 0)
                callback();
        });
}

// Behind the bundles that it depends on.
void AssetBundleLoader::AssetBundleGroup::add(const Row &row) {
    // A known id ends the walk, so shared dependencies load once and circles stop.
    if (!_ids.insert(row->id()).second)
        return;
    for (const Row &dependency :
         row->table()->whereIn("id", row->getJsonList("dependencies").list())->sort("sort_order"))
        add(dependency);
    // If A needs B and B needs C, the order is C, B, A.
    _rows.push_back(row);
}
