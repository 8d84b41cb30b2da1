/*
 * Serves assets from a folder of the resources or from a tar archive held in memory. Both makers
 * fill one map of files under simplified keys; load looks there for a name with the endings that
 * suit the wanted kind, decodes the file and remembers the result. Sprites and templates load
 * other assets on the way, so calls nest. What the bundle makes from its files belongs to it and
 * goes when it goes.
 */
#include "server/bundles/AssetBundle.h"

#include "engine/audio/AudioClip.h"
#include "engine/device/Folder.h"
#include "engine/draw/PictureHeader.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Resources.h"
#include "engine/object/Template.h"
#include "engine/value/Unicode.h"

#include <algorithm>
#include <charconv>

using namespace engine;

namespace {

// "Events/Hat.PNG" becomes "events_hat.png". Files whose names differ only in case or kind of
// slash share one entry.
std::string keyOf(std::string_view name) {
    std::string key = unicode::lowerAscii(name);
    std::ranges::replace_if(
        key, [](char letter) { return letter == '/' || letter == '\\'; }, '_');
    return key;
}

// An archive is a row of blocks: for each file one that describes it, then as many as its content needs.
constexpr std::size_t blockSize = 512;

// A text or an octal number of a description.
std::string_view part(std::string_view description, std::size_t start, std::size_t length) {
    const std::string_view whole = description.substr(start, length);
    return whole.substr(0, whole.find('\0'));
}

} // namespace

std::shared_ptr<AssetBundle> AssetBundle::ofFolder(std::string_view folder) {
    const auto bundle = std::make_shared<AssetBundle>();
    // The 1 skips the slash behind the folder, so the folder must be given without one at its end.
    for (const std::string &path : Resources::filesBelow(folder))
        bundle->_files[keyOf(std::string_view(path).substr(folder.size() + 1))].path = path;
    return bundle->_files.empty() ? nullptr : bundle;
}

std::shared_ptr<AssetBundle> AssetBundle::ofArchive(std::string archive) {
    const auto bundle = std::make_shared<AssetBundle>();
    // The files' contents are views into this text, so it has to be in its final place before the
    // walk and must not change afterwards.
    bundle->_archive = std::move(archive);
    std::string_view rest = bundle->_archive;
    // A block that begins with a zero byte marks the end of the archive.
    while (rest.size() >= blockSize && rest[0] != '\0') {
        const std::string_view description = rest.substr(0, blockSize);
        rest.remove_prefix(blockSize);
        std::string_view name = part(description, 0, 100);
        const std::string_view digits = part(description, 124, 12);
        const char kind = description[156];
        std::size_t size = 0;
        // Sizes are octal: "00000001000" means 512 bytes.
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), size, 8);
        // One bad description, or a size beyond what is left, rejects the whole archive, since the
        // place of the next description depends on it.
        if (part(description, 257, 5) != "ustar" || error != std::errc() || size > rest.size())
            return nullptr;
        if (name.starts_with("./"))
            name.remove_prefix(2);
        if (kind == '0' || kind == '\0') // folders and links are no assets
            bundle->_files[keyOf(name)].content = rest.substr(0, size);
        // Content fills whole blocks: 513 bytes take up 1024. The minimum allows for a last block
        // that was cut short.
        rest.remove_prefix(std::min(rest.size(), (size + blockSize - 1) / blockSize * blockSize));
    }
    bundle->unpackPictures();
    return bundle->_files.empty() ? nullptr : bundle;
}

// The frame that shows them has no time for it. Damaged ones, and what would take more than 16 MB, wait until somebody
// asks for them.
void AssetBundle::unpackPictures() {
    // At four bytes each these make 16 MB. A picture of 1024 by 1024 leaves 3145728 for those
    // after it.
    int room = 2048 * 2048; // pixels
    for (auto &[key, file] : _files) {
        if (!PictureHeader::read(file.content))
            continue;
        try {
            // If this throws, the file's pixels stay empty, which tells read to decode the content
            // later.
            file.unpacked = Pixels::decode(file.content, room);
            room -= file.unpacked.width * file.unpacked.height;
        } catch (const std::runtime_error &) {
        }
    }
}

Ref<Object> AssetBundle::load(const ClassInfo &kind, std::string_view name) {
    std::string key = keyOf(name);
    // The kind is part of the key, because a sprite and its texture go by the same name.
    const auto known = _loaded.find({&kind, key});
    if (known != _loaded.end())
        return known->second;
    const Ref<Object> asset = read(kind, key);
    // Null is remembered too, so a missing asset is searched for only once.
    _loaded.emplace(std::pair(&kind, std::move(key)), asset);
    return asset;
}

Ref<Object> AssetBundle::read(const ClassInfo &kind, const std::string &key) {
    if (&kind == &ClassInfo::of<Sprite>())
        return readSprite(key);
    Ref<Object> asset;
    if (&kind == &ClassInfo::of<Template>()) {
        if (const File *file = find(key, {".xml"}))
            asset =
                Template::parse(contentOf(*file), key + ".xml",
                                [this](const ClassInfo &wanted, std::string_view path) { return load(wanted, path); });
    } else if (&kind == &ClassInfo::of<Texture>()) {
        // The endings are tried in order, so a PNG wins over a JPEG of the same name. Pixels
        // unpacked earlier move into the texture, which load then remembers, so they aren't needed
        // again.
        if (File *file = find(key, {".png", ".jpg", ".jpeg"}))
            asset = file->unpacked.bytes.empty() ? Texture::decode(contentOf(*file))
                                                 : Texture::make(std::move(file->unpacked));
    } else if (&kind == &ClassInfo::of<AudioClip>()) {
        if (const File *file = find(key, {".ogg"}))
            asset = AudioClip::make(contentOf(*file));
    }
    // A template that names itself, or is named back by another, was entered while it was being read.
    if (asset && !_loaded.contains({&kind, key}))
        _own.emplace_back(asset.get());
    return asset;
}

Ref<Object> AssetBundle::readSprite(const std::string &key) {
    // The build has drawn the pictures that came with the program.
    if (const File *file = find(key, {".svg", ".png"}); file && !file->path.empty())
        if (const Ref<Sprite> drawn = Resources::load<Sprite>(file->path.substr(0, file->path.rfind('.'))))
            return drawn;
    // Goes through load, so the sprite shares its texture with anyone who asks for the texture
    // itself.
    const Ref<Texture> texture = load<Texture>(key);
    if (!texture)
        return nullptr;
    const Ref<Sprite> sprite = Sprite::make(texture, key);
    _own.emplace_back(sprite.get());
    return sprite;
}

AssetBundle::File *AssetBundle::find(const std::string &key, std::initializer_list<std::string_view> endings) {
    for (const std::string_view ending : endings)
        if (const auto found = _files.find(key + std::string(ending)); found != _files.end())
            return &found->second;
    return nullptr;
}

std::string AssetBundle::contentOf(const File &file) {
    // Only files from an archive have no path.
    if (file.path.empty())
        return std::string(file.content);
    return Folder("/").read(Resources::file(file.path)).value_or("");
}
