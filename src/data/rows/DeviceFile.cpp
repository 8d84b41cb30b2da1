/*
 * Stores player data as a digest line followed by JSON. read and update both go through decode,
 * which checks the digest before it parses; write and update build the same form with encode.
 */
#include "data/rows/DeviceFile.h"

#include "core/config/Config.h"
#include "engine/base/Log.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"

using namespace engine;

namespace {

// The salt is part of the digest: if it changes, files written before count as damaged.
std::string digestOf(std::string_view body) {
    return digest::md5(std::string(body) + Config::DeviceFileSalt());
}

std::string encode(const ValueMap &content) {
    const std::string body = json::encode(content);
    return digestOf(body) + '\n' + body;
}

ValueMap decode(const std::string &name, const std::optional<std::string> &content) {
    if (!content)
        return {};
    // Without a line break the whole content is the digest and the body is empty. For "abc", end
    // is 3, and the second min keeps substr from starting at 4.
    const std::size_t end = std::min(content->find('\n'), content->size());
    std::string_view digest = std::string_view(*content).substr(0, end);
    if (digest.ends_with('\r'))
        digest.remove_suffix(1);
    const std::string_view body = std::string_view(*content).substr(std::min(end + 1, content->size()));
    if (digest == digestOf(body))
        if (const Value rows = json::decode(body); rows.isMap())
            return rows.map();
    log::error("the player's file " + name + " is damaged; the game goes on without it");
    // Saved before the caller can write new content over the damaged one.
    Folder::persistent().write(name + ".damaged", *content);
    return {};
}

} // namespace

ValueMap DeviceFile::read(const std::string &name) {
    return decode(name, Folder::persistent().read(name));
}

std::string DeviceFile::serverMark() {
    const std::string server = Config::ArtFolder();
    // The closing slash keeps out hosts whose names merely begin like the usual one.
    const bool isUsual = server.starts_with("https://" + std::string(Config::HostName) + "/");
    return isUsual ? "" : "." + digest::md5(server).substr(0, 8);
}

bool DeviceFile::write(const std::string &name, const ValueMap &content) {
    return Folder::persistent().write(name, encode(content));
}

Folder::Writing DeviceFile::update(const std::string &name, const Edit &edit) {
    // Decoding happens inside the update, so the edit starts from the present content and not from
    // an earlier read.
    return Folder::persistent().update(name, [&](const auto &there) {
        const auto content = edit(decode(name, there));
        return content ? std::optional(encode(*content)) : std::nullopt;
    });
}
