/*
 * Fetches sounds by address and shares one clip among all who ask for the same one. LoadClip turns
 * the path into an address, then tries memory, the disk and the web in that order. Requests for an
 * address whose download is under way join its entry in `downloads`, and finish takes that entry
 * out, stores the clip and calls the waiting callbacks. A clip from memory or disk reaches its
 * callback before LoadClip returns, one from the web later.
 */
#include "server/downloads/RemoteAudioLoader.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/net/HttpRequest.h"
#include "engine/value/Convert.h"
#include "server/downloads/DownloadCache.h"

#include <unordered_map>

using namespace engine;

namespace {

struct Download {
    std::vector<RemoteAudioLoader::Callback> callbacks;
    bool isKept = false; // somebody wants it on the disk
};

struct Clips {
    std::unordered_map<std::string, std::unique_ptr<AudioClip>> known; // by address
    std::unordered_map<std::string, Download> downloads;
};
Static<Clips> clips;

const DownloadCache disk("audioCache");

// The map owns the clip and the caller gets only a reference to it. An address that is stored
// again destroys the clip it had.
Ref<AudioClip> remember(const std::string &address, std::string file) {
    auto &clip = clips->known[address];
    clip.reset(AudioClip::make(std::move(file)).get());
    return clip.get();
}

std::string addressOf(const std::string &path) {
    if (path.starts_with("http://") || path.starts_with("https://"))
        return path;
    if (const auto id = convert::parseInteger(path)) {
        const auto setting = TypeSelect::Select("settings", *id);
        return setting ? setting->getString("value") : "";
    }
    // Cuts behind the last slash: `game/api.php` and `hit.mp3` give `game/hit.mp3`. Without a
    // slash, rfind gives npos, and adding 1 wraps it to 0, so the path stays as it is.
    const std::string endpoint = Config::ApiEndpoint();
    return endpoint.substr(0, endpoint.rfind('/') + 1) + path;
}

void finish(const std::string &address, const HttpRequest &answer) {
    // The entry goes before anything else happens. After an error the next request thus finds none
    // and starts a new download, and a callback that asks for this address again can't change the
    // list being walked.
    const Download download = std::move(clips->downloads.extract(address).mapped());
    if (!answer.error().empty())
        return Helpers::Log("Download Error: " + answer.error());
    const Ref<AudioClip> clip = remember(address, answer.answer());
    // What can't be played now may be right the next time the game runs.
    if (download.isKept && clip->length() > 0)
        disk.write(address, answer.answer());
    for (const auto &callback : download.callbacks)
        guarded([&] { callback(clip); });
}

} // namespace

void RemoteAudioLoader::LoadClip(Callback callback, const std::string &path, bool diskCache, int diskCacheTTL) {
    const std::string address = addressOf(path);
    // A missing file counts as infinitely old and never passes. The age is cut to whole seconds,
    // so with a limit of 10 a file of 10.9 seconds still counts and one of 11 doesn't.
    if (!clips->known.contains(address) && diskCache &&
        std::floor(disk.age(address).value_or(INFINITY)) <= diskCacheTTL)
        if (auto file = disk.read(address))
            remember(address, std::move(*file));
    // This also finds the clip that was read from the disk just above.
    if (const auto known = clips->known.find(address); known != clips->known.end()) {
        if (callback)
            callback(known->second.get());
        return;
    }
    const auto [download, isNew] = clips->downloads.try_emplace(address);
    // One request that wants the file kept is enough; later ones without that wish don't undo it.
    download->second.isKept |= diskCache;
    if (callback)
        download->second.callbacks.push_back(std::move(callback));
    if (isNew)
        HttpRequest::get(address).send().then(nobody,
                                              [address](const HttpRequest &answer) { finish(address, answer); });
}
