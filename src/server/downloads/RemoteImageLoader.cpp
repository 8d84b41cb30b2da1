/*
 * Loads pictures from memory, disk or web and hands them out as sprites. LoadImage, LoadFromDisk
 * and Preload all end in LoadSprite, which answers from memory or enters the caller in `downloads`
 * and starts one fetch per address. The file is unpacked on a worker, and a later frame brings the
 * result to finish, which empties the entry, tells those who wait, stores the picture if wanted
 * and trims the memory. An entry must therefore exist from the start of a fetch until finish.
 */
#include "server/downloads/RemoteImageLoader.h"

#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/device/Window.h"
#include "engine/device/Worker.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "server/downloads/DownloadCache.h"
#include "server/downloads/ImageLoadAssistant.h"
#include "server/downloads/PictureWish.h"

#include <algorithm>
#include <list>
#include <unordered_map>
#include <unordered_set>

using namespace engine;

namespace {

// A picture on its way, from the web or from the disk.
struct Download {
    std::vector<RemoteImageLoader::LoadListItem> callbacks;
    std::vector<RemoteImageLoader::Callback> onFailed;
    bool isKept = false; // somebody wants it on the disk
};

struct Picture {
    std::string address;
    std::unique_ptr<Texture> texture;
    std::unique_ptr<Sprite> sprite;
};

struct Pictures {
    // Owns the textures and sprites; the references handed out don't keep them alive.
    std::list<Picture> known; // the one that was asked for last comes first
    std::unordered_map<std::string, Download> downloads;
};
Static<Pictures> pictures;

const DownloadCache disk("imageCache");

constexpr int mostPixels = 2048 * 2048;        // enough for art that fills the screen
// 4 x 4,194,304 is 16,777,216 pixels, which at four bytes each makes the 64 MB.
constexpr int mostKeptPixels = 4 * mostPixels; // 64 MB, or some 400 faces

struct Unpacked {
    Pixels pixels;
    std::string error; // empty when the file is a picture
};

// Runs inside a job of the worker, so a failure is turned into text here and travels to finish
// like any other result.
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

void unpackLater(std::string file, std::function<void(Unpacked)> then) {
    worker().run([file = std::move(file), then = std::move(then)] {
        // The job itself touches only the file. `then` changes the shared lists of pictures, so it
        // is left to a frame.
        nextFrame([then, picture = unpack(file)]() mutable { then(std::move(picture)); });
    });
    // Without a window the game's time runs ahead of the real one, and no frame can be late.
    if (!Window::isShown())
        worker().settle();
}

Ref<Sprite> recall(const std::string &address) {
    auto &known = pictures->known;
    const auto picture = std::ranges::find(known, address, &Picture::address);
    if (picture == known.end())
        return nullptr;
    // Moves the entry to the front without copying it, so the texture and sprite stay where they
    // are: from A, B, C a request for C makes C, A, B. The order decides what forgetOldPictures
    // drops.
    known.splice(known.begin(), known, picture);
    return picture->sprite.get();
}

Ref<Sprite> remember(const std::string &address, Pixels pixels) {
    const Ref<Texture> texture = Texture::make(std::move(pixels));
    const Ref<Sprite> sprite = Sprite::make(texture, {}, {0, 0});
    pictures->known.push_front(
        {address, std::unique_ptr<Texture>(texture.get()), std::unique_ptr<Sprite>(sprite.get())});
    return sprite;
}

// Beyond the limit, those go that no image has, hidden ones included.
void forgetOldPictures() {
    // Collected by texture and not by sprite, so an image with another sprite of the same texture
    // protects it too.
    std::unordered_set<const Texture *> inUse;
    for (const Ref<Image> &image : Scene::all<Image>(true))
        if (const Ref<Sprite> sprite = image->sprite())
            inUse.insert(sprite->texture.get());
    std::int64_t pixels = 0;
    // The sum runs from the newest to the oldest and includes pictures in use and those being
    // dropped. With five pictures of 4,194,304 pixels, the first four just reach the limit and
    // stay; the fifth brings the sum to 20,971,520 and goes unless an image has it. Pictures in
    // use can thus push the total above the limit.
    pictures->known.remove_if([&](const Picture &picture) {
        pixels += picture.texture->width() * picture.texture->height();
        return pixels > mostKeptPixels && !inUse.contains(&*picture.texture);
    });
}

void keep(const std::string &address, const Texture &picture) {
    // The pixels are copied now, before the job starts, so the texture may be gone by the time it
    // runs. What is stored is always a PNG, even when a JPEG came.
    worker().run([address, pixels = picture.read()] {
        const std::vector<std::uint8_t> file = pixels.encodePng();
        nextFrame([address, content = std::string(file.begin(), file.end())] { disk.write(address, content); });
    });
}

void finish(const std::string &address, Unpacked picture) {
    // Taken out first, so that a callback may ask for the same address again: after a failure that
    // starts a new download, after a success it finds the picture in memory.
    const Download download = std::move(pictures->downloads.extract(address).mapped());
    if (!picture.error.empty()) {
        Helpers::Log("Download Error: " + picture.error);
        // Those who gave no `onFailed` hear nothing; their callbacks are dropped with the entry.
        for (const auto &callback : download.onFailed)
            guarded(callback);
        return;
    }
    const Ref<Sprite> sprite = remember(address, std::move(picture.pixels));
    for (const auto &callback : download.callbacks)
        guarded([&] { callback(sprite); });
    if (download.isKept)
        keep(address, *sprite->texture);
    // Comes after the callbacks, because they put sprites into images, and that decides which
    // textures are in use.
    forgetOldPictures();
}

void fetchFromWeb(const std::string &address) {
    RemoteImageLoader::ImageLoadAssistant::Load(address, [address](const HttpRequest &answer) {
        // Errors of the transfer skip the unpacking but end in finish just like unreadable files,
        // so the entry is cleared either way.
        if (answer.error().empty())
            unpackLater(answer.answer(), std::bind_front(finish, address));
        else
            finish(address, {{}, answer.error()});
    });
}

// A damaged file is downloaded anew.
void fetchFromDisk(const std::string &address) {
    unpackLater(disk.read(address).value_or(""), [address](Unpacked picture) {
        // Here `isKept` stays set, so the file from the web is stored again under this address.
        if (!picture.error.empty())
            return fetchFromWeb(address);
        pictures->downloads.at(address).isKept = false; // or it would never grow old
        finish(address, std::move(picture));
    });
}

bool isOnDisk(const std::string &address, int youngerThan) {
    // A missing file takes the limit itself as its age and fails the strict comparison. With a
    // limit of 604800, a file of exactly that age is too old as well.
    return disk.age(address).value_or(youngerThan) < youngerThan;
}

} // namespace

bool RemoteImageLoader::IsAddress(std::string_view path) {
    return path.starts_with("https://") || path.starts_with("http://");
}

void RemoteImageLoader::LoadSprite(const std::string &address, LoadListItem callback, bool diskCache, int diskCacheTTL,
                                   Callback onFailed) {
    // A picture in memory is handed over before this returns; one from the disk or the web comes
    // in a later frame.
    if (const Ref<Sprite> sprite = recall(address))
        return callback(sprite);
    const auto [download, isNew] = pictures->downloads.try_emplace(address);
    download->second.callbacks.push_back(std::move(callback));
    if (onFailed)
        download->second.onFailed.push_back(std::move(onFailed));
    download->second.isKept |= diskCache;
    // The first request has already settled where the picture comes from, so the age limit of a
    // later one has no effect.
    if (!isNew)
        return;
    if (diskCache && isOnDisk(address, diskCacheTTL))
        fetchFromDisk(address);
    else
        fetchFromWeb(address);
}

bool RemoteImageLoader::LoadFromDisk(const Ref<Image> &image, const std::string &url, int diskCacheTTL) {
    if (!isOnDisk(url, diskCacheTTL))
        return false;
    // True is returned before the file has been unpacked. If it turns out to be damaged, the
    // picture comes from the web after all.
    LoadImage(image, url, nullptr, true, diskCacheTTL);
    return true;
}

void RemoteImageLoader::LoadImage(const Ref<Image> &image, const std::string &path, Callback afterSet, bool diskCache,
                                  int diskCacheTTL, Callback onFailed) {
    // Whether there was an image must be noted now. Later a missing one could mean two things:
    // none was given, and `afterSet` runs, or it was destroyed, and `afterSet` must not. If the
    // image lives but the wish no longer holds, the sprite isn't set, yet `afterSet` runs.
    const auto show = [wish = PictureWish(image), hadImage = image.exists(), afterSet](const Ref<Sprite> &sprite) {
        if (wish.holds())
            wish.image()->setSprite(sprite);
        if ((wish.image() || !hadImage) && afterSet)
            afterSet();
    };
    // For a path that is no web address the image keeps its sprite, and `onFailed` isn't called.
    if (IsAddress(path))
        LoadSprite(path, show, diskCache, diskCacheTTL, std::move(onFailed));
    else if (afterSet)
        afterSet();
}

void RemoteImageLoader::Preload(const std::string &path, Callback afterSet, bool diskCache) {
    // No image holds the picture unless a callback or later request gives it to one, so it can
    // drop out of memory once enough newer ones follow.
    LoadImage(nullptr, path, std::move(afterSet), diskCache);
}
