#include "server/downloads/RemoteImageLoader.h"

#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/device/Worker.h"
#include "engine/object/Waiting.h"
#include "server/downloads/DownloadCache.h"
#include "server/downloads/ImageLoadAssistant.h"
#include "server/downloads/PictureWish.h"

#include <unordered_map>

using namespace engine;

namespace {

struct Download {
    std::vector<RemoteImageLoader::LoadListItem> callbacks;
    bool isKept = false; // somebody wants it on the disk
};

struct Pictures {
    std::unordered_map<std::string, Ref<Sprite>> known; // by address
    std::vector<std::unique_ptr<Object>> own;
    std::unordered_map<std::string, Download> downloads;
};
Static<Pictures> pictures;

const DownloadCache disk("imageCache");

Ref<Sprite> remember(const std::string &address, const std::string &file) {
    const Ref<Texture> texture = Texture::decode(file);
    if (!texture)
        return nullptr;
    const Ref<Sprite> sprite = Sprite::make(texture, {}, {0, 0});
    pictures->own.emplace_back(texture.get());
    pictures->own.emplace_back(sprite.get());
    return pictures->known[address] = sprite;
}

// Packing a picture takes longer than a frame has.
void keep(const std::string &address, const Texture &picture) {
    static Worker worker;
    worker.run([address, pixels = picture.read()] {
        const std::vector<std::uint8_t> file = pixels.encodePng();
        nextFrame([address, content = std::string(file.begin(), file.end())] { disk.write(address, content); });
    });
}

void finish(const std::string &address, const HttpRequest &answer) {
    const Download download = std::move(pictures->downloads.extract(address).mapped());
    if (!answer.error().empty()) {
        Helpers::Log("Download Error: " + answer.error());
    } else if (const Ref<Sprite> sprite = remember(address, answer.answer())) {
        for (const auto &callback : download.callbacks)
            guarded([&] { callback(sprite); });
        if (download.isKept)
            keep(address, *sprite->texture);
    }
}

} // namespace

bool RemoteImageLoader::IsAddress(std::string_view path) {
    return path.starts_with("https://") || path.starts_with("http://");
}

void RemoteImageLoader::LoadSprite(const std::string &address, LoadListItem callback, bool diskCache,
                                   int diskCacheTTL) {
    if (pictures->known.contains(address) || (diskCache && LoadFromDisk(nullptr, address, diskCacheTTL)))
        return callback(pictures->known[address]);
    const auto [download, isNew] = pictures->downloads.try_emplace(address);
    download->second.callbacks.push_back(std::move(callback));
    download->second.isKept |= diskCache;
    if (isNew)
        ImageLoadAssistant::Load(address, [address](const HttpRequest &answer) { finish(address, answer); });
}

bool RemoteImageLoader::LoadFromDisk(const Ref<Image> &image, const std::string &url, int diskCacheTTL) {
    const auto file = disk.age(url).value_or(diskCacheTTL) < diskCacheTTL ? disk.read(url) : std::nullopt;
    const Ref<Sprite> sprite = file ? remember(url, *file) : nullptr;
    if (sprite && image)
        PictureWish(image).image()->setSprite(sprite); // in place of what is still on its way to it
    return sprite.exists();
}

void RemoteImageLoader::LoadImage(const Ref<Image> &image, const std::string &path, Callback afterSet, bool diskCache,
                                  int diskCacheTTL) {
    const auto show = [wish = PictureWish(image), afterSet](const Ref<Sprite> &sprite) {
        if (wish.holds())
            wish.image()->setSprite(sprite);
        if (wish.image() && afterSet)
            afterSet();
    };
    if (IsAddress(path))
        LoadSprite(path, show, diskCache, diskCacheTTL);
    else if (afterSet)
        afterSet();
}

void RemoteImageLoader::Preload(const std::string &path, Callback afterSet, bool diskCache) {
    const auto loaded = [afterSet](const Ref<Sprite> &) {
        if (afterSet)
            afterSet();
    };
    if (IsAddress(path))
        LoadSprite(path, loaded, diskCache);
    else
        loaded(nullptr);
}
