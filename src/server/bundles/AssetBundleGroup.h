#pragma once

#include "server/bundles/AssetBundleLoader.h"

#include <set>
#include <vector>

// A bundle and all that it depends on, loaded at the same time. Constructing one begins; the callback runs once, when
// all loads have ended.
class AssetBundleLoader::AssetBundleGroup {
public:
    AssetBundleGroup(const Row &tRow, Callback callback);

private:
    void add(const Row &row);

    std::vector<Row> _rows;
    std::set<int> _ids; // each bundle is there once, also when two depend on each other
};
