/*
 * Reads and writes one file per address in the device's persistent folder, and leaves it to the
 * caller to judge by the age whether a file is still good.
 */
#include "server/downloads/DownloadCache.h"

#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/value/Digest.h"

using namespace engine;

std::optional<double> DownloadCache::age(std::string_view address) const {
    const auto written = Folder::persistent().lastWriteTime(file(address));
    // Counted from the last write, so writing an address again starts its age anew.
    return written ? std::optional(Time::utc() - *written) : std::nullopt;
}

std::optional<std::string> DownloadCache::read(std::string_view address) const {
    return Folder::persistent().read(file(address));
}

void DownloadCache::write(std::string_view address, std::string_view content) const {
    Folder::persistent().write(file(address), content);
}

std::string DownloadCache::file(std::string_view address) const {
    // A digest has a fixed length and no slashes, which an address may have.
    return _folder + "/" + digest::md5(address);
}
