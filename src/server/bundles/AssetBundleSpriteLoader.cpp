/*
 * On creation, replaces an image's picture with the skin's own, and leaves it alone if skin,
 * image, picture or match is missing.
 */
#include "server/bundles/AssetBundleSpriteLoader.h"

#include "core/config/Settings.h"
#include "engine/object/Register.h"
#include "server/bundles/AssetBundleLoader.h"

using namespace engine;

REGISTER(AssetBundleSpriteLoader, Component) {
    field("_image", &AssetBundleSpriteLoader::_image);
}

void AssetBundleSpriteLoader::created() {
    const std::string skin = Helpers::settingString("active_skin");
    const Ref<Image> image = _image ? _image : object().component<Image>();
    if (skin.empty() || !image || !image->sprite())
        return;
    const std::string picture = std::string(object().name()) + "/" + image->sprite()->name;
    // Starts no load: the skin's bundle must be loaded before this object is created.
    if (const auto sprite = AssetBundleLoader::LoadFromBundle<Sprite>(skin, picture))
        image->setSprite(sprite);
}
