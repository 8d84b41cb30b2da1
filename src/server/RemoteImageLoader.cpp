/*
 * Fetches pictures by address and hands them out as sprites. A request looks in memory, then on
 * the disk if the caller allows it, and then joins the queue of downloads, where later callers for
 * the same address share the one already wanted. finish remembers the sprite, calls those who
 * waited and lets the next download begin. The shared state has no lock, so the worker thread only
 * packs pixels and leaves the rest to a later frame.
 */
#include "server/RemoteImageLoader.h"

#include "core/Config.h"
#include "core/Logging.h"
#include "core/Settings.h"
#include "engine/base/Static.h"
#include "engine/device/Worker.h"
#include "engine/net/HttpRequest.h"
#include "engine/object/Waiting.h"
#include "server/DownloadCache.h"
#include "server/PictureWish.h"

#include <deque>
#include <unordered_map>

using namespace engine;

namespace {

using Given = std::function<void(const Ref<Sprite> &)>;

struct Download {
    std::vector<Given> callbacks;
    bool isKept = false; // somebody wants it on the disk
};

struct Pictures {
    std::unordered_map<std::string, Ref<Sprite>> known; // by address
    // Owns the textures and sprites that the map above refers to; nothing here removes them again.
    std::vector<std::unique_ptr<Object>> own;
    // An address stays here from the first request until finish, but in the queue only until its
    // download begins.
    std::unordered_map<std::string, Download> downloads;
    std::deque<std::string> queue; // of the downloads that haven't begun
    int running = 0;
};
Static<Pictures> pictures;

const DownloadCache disk("imageCache");

// Content that can't be decoded gives null and leaves no entry, so a later request tries again.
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
    // The pixels are read here, before the worker starts, so that it works on its own copy and not
    // on the texture.
    worker.run([address, pixels = picture.read()] {
        const std::vector<std::uint8_t> file = pixels.encodePng();
        nextFrame([address, content = std::string(file.begin(), file.end())] { disk.write(address, content); });
    });
}

void startDownloads();

void finish(const std::string &address, const HttpRequest &answer) {
    // The entry must exist. It is taken out before the callbacks run, so one that asks for another
    // picture can't disturb the list being walked.
    const Download download = std::move(pictures->downloads.extract(address).mapped());
    --pictures->running;
    if (!answer.error().empty()) {
        Helpers::Log("Download Error: " + answer.error());
    } else if (const Ref<Sprite> sprite = remember(address, answer.answer())) {
        // Reached only with a decoded sprite; after an error nobody is called.
        for (const Given &callback : download.callbacks)
            guarded([&] { callback(sprite); });
        if (download.isKept)
            keep(address, *sprite->texture);
    }
    startDownloads();
}

void startDownloads() {
    // At least one, since with a setting of 0 the queue would never move. With 2, a third download
    // waits until finish lowers the count.
    const int most = std::max(1, Helpers::settingInt("concurrent_image_loads", 1));
    const bool isLimited = Config::HardwarePlatform() != PublishingEngine::HardwarePlatform::WebGL;
    while (!pictures->queue.empty() && (!isLimited || pictures->running < most)) {
        const std::string address = std::move(pictures->queue.front());
        pictures->queue.pop_front();
        ++pictures->running;
        HttpRequest::get(address).send().then(nobody,
                                              [address](const HttpRequest &answer) { finish(address, answer); });
    }
}

Ref<Sprite> find(const std::string &address, bool onDisk, int lifetime) {
    if (const auto known = pictures->known.find(address); known != pictures->known.end())
        return known->second;
    // A file without an age counts as expired: with a lifetime of 60 it gets 60 and is passed
    // over, while one aged 59 is read.
    if (!onDisk || disk.age(address).value_or(lifetime) >= lifetime)
        return nullptr;
    const auto file = disk.read(address);
    return file ? remember(address, *file) : nullptr;
}

} // namespace

bool RemoteImageLoader::IsAddress(std::string_view path) {
    return path.starts_with("https://") || path.starts_with("http://");
}

void RemoteImageLoader::LoadSprite(const std::string &address, Given callback, bool diskCache, int diskCacheTTL) {
    if (const Ref<Sprite> sprite = find(address, diskCache, diskCacheTTL))
        return callback(sprite);
    const auto [download, isNew] = pictures->downloads.try_emplace(address);
    download->second.callbacks.push_back(std::move(callback));
    // One caller who wants the picture on the disk is enough, even if others sharing the download
    // don't.
    download->second.isKept |= diskCache;
    if (isNew) {
        pictures->queue.push_back(address);
        startDownloads();
    }
}

void RemoteImageLoader::LoadImage(const Ref<Image> &image, const std::string &path, Callback afterSet, bool diskCache,
                                  int diskCacheTTL) {
    // The wish is asked when the sprite arrives. If it no longer holds, the picture stays as it
    // is, but afterSet still runs while the image exists.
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
