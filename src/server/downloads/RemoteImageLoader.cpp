#include "server/downloads/RemoteImageLoader.h"

#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/device/Window.h"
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

// Enough for art that fills the screen.
constexpr int mostPixels = 2048 * 2048;

struct Unpacked {
    Pixels pixels;
    std::string error; // empty when the file is a picture
};

Unpacked unpack(std::string_view file) {
    try {
        return {Pixels::decode(file, mostPixels), {}};
    } catch (const std::exception &failure) {
        return {{}, std::string("the picture can't be read: ") + failure.what()};
    }
}

// Packing and unpacking a picture takes longer than a frame has.
Worker &worker() {
    static Worker worker;
    return worker;
}

Ref<Sprite> remember(const std::string &address, Unpacked picture) {
    if (!picture.error.empty()) {
        Helpers::Log("Download Error: " + picture.error);
        return nullptr;
    }
    const Ref<Texture> texture = Texture::make(std::move(picture.pixels));
    const Ref<Sprite> sprite = Sprite::make(texture, {}, {0, 0});
    pictures->own.emplace_back(texture.get());
    pictures->own.emplace_back(sprite.get());
    return pictures->known[address] = sprite;
}

void keep(const std::string &address, const Texture &picture) {
    worker().run([address, pixels = picture.read()] {
        const std::vector<std::uint8_t> file = pixels.encodePng();
        nextFrame([address, content = std::string(file.begin(), file.end())] { disk.write(address, content); });
    });
}

void finish(const std::string &address, Unpacked picture) {
    const Download download = std::move(pictures->downloads.extract(address).mapped());
    const Ref<Sprite> sprite = remember(address, std::move(picture));
    if (!sprite)
        return;
    for (const auto &callback : download.callbacks)
        guarded([&] { callback(sprite); });
    if (download.isKept)
        keep(address, *sprite->texture);
}

void arrived(const std::string &address, const HttpRequest &answer) {
    if (!answer.error().empty())
        return finish(address, {{}, answer.error()});
    worker().run([address, file = answer.answer()] {
        nextFrame([address, picture = unpack(file)]() mutable { finish(address, std::move(picture)); });
    });
    // Without a window the game's time runs ahead of the real one, and no frame can be late.
    if (!Window::isShown())
        worker().settle();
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
        ImageLoadAssistant::Load(address, [address](const HttpRequest &answer) { arrived(address, answer); });
}

bool RemoteImageLoader::LoadFromDisk(const Ref<Image> &image, const std::string &url, int diskCacheTTL) {
    const auto file = disk.age(url).value_or(diskCacheTTL) < diskCacheTTL ? disk.read(url) : std::nullopt;
    const Ref<Sprite> sprite = file ? remember(url, unpack(*file)) : nullptr;
    if (sprite && image)
        PictureWish(image).image()->setSprite(sprite); // in place of what is still on its way to it
    return sprite.exists();
}

void RemoteImageLoader::LoadImage(const Ref<Image> &image, const std::string &path, Callback afterSet, bool diskCache,
                                  int diskCacheTTL) {
    const auto show = [wish = PictureWish(image), hadImage = image.exists(), afterSet](const Ref<Sprite> &sprite) {
        if (wish.holds())
            wish.image()->setSprite(sprite);
        if ((wish.image() || !hadImage) && afterSet)
            afterSet();
    };
    if (IsAddress(path))
        LoadSprite(path, show, diskCache, diskCacheTTL);
    else if (afterSet)
        afterSet();
}

void RemoteImageLoader::Preload(const std::string &path, Callback afterSet, bool diskCache) {
    LoadImage(nullptr, path, std::move(afterSet), diskCache);
}
