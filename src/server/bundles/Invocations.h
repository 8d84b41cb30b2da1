#pragma once

#include "server/bundles/AssetBundleLoader.h"

#include <functional>
#include <string_view>

// Shows the screens that the game table "asset_bundle_invocations" has for this player at one place of the game, one
// after another. Constructing one begins; the callback runs when the last dialog has closed.
class AssetBundleLoader::Invocations {
public:
    explicit Invocations(std::string_view placement, std::function<void()> callback = nullptr);
};
