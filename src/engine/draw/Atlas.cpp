/*
 * Serves sprites and whole textures from packed pages. The index gives the pages and, for each
 * lower-case path, an entry with its page number and place. `readSprite` and `readTexture` look a
 * path up there and make the page's texture with a function that calls `unpack` when pixels are
 * wanted. Sprites of one page share the texture kept in `Page`. The registrations at the end hand
 * both readers and their lists of paths to `Resources`.
 */
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Resources.h"

#include <charconv>
#include <fstream>
#include <stdexcept>
#include <zstd.h>

// The game's own pictures. The build has put them on pages and written an index; a page is unpacked when one of its
// pictures is drawn and the graphics card doesn't have it.
namespace engine {

namespace {

struct Page {
    std::string file;
    int width = 0;
    int height = 0;
    // Empty until the first sprite of this page is read.
    Ref<Texture> texture;
};

struct Entry {
    std::string name;
    // The position in `pages`, counted from 0 in the order of the index's page lines.
    std::size_t page = 0;
    Rect place; // in the page's pixels
    glm::vec2 size{0};
    glm::vec4 border{0};
    glm::vec2 pivot{0.5f};
};

struct Atlas {
    Atlas(); // reads the index
    Atlas(const Atlas &) = delete;
    Atlas &operator=(const Atlas &) = delete;
    ~Atlas() {
        for (const Page &page : pages)
            if (page.texture)
                page.texture->destroy();
    }

    std::vector<Page> pages;
    std::vector<std::string> paths; // in lower case, in order
    std::unordered_map<std::string, Entry> entries;
};

// The words of a line of the index, from the left. The library's streams would take ten times as long.
class Words {
public:
    explicit Words(std::string_view line) : _rest(line) {}

    std::string_view next() {
        // With nothing but spaces left the search finds no position, and the smaller value empties
        // the rest; the word is then empty too.
        _rest.remove_prefix(std::min(_rest.find_first_not_of(' '), _rest.size()));
        const std::string_view word = _rest.substr(0, _rest.find(' '));
        _rest.remove_prefix(word.size());
        return word;
    }
    // The whole word must be a number: "12x" fails, and so does a missing word. One failure marks
    // the line for good, so it is enough to ask once after the last number.
    template <class Number> Words &operator>>(Number &number) {
        const std::string_view word = next();
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        _areGood = _areGood && error == std::errc() && end == word.data() + word.size();
        return *this;
    }
    explicit operator bool() const { return _areGood; }

private:
    std::string_view _rest;
    bool _areGood = true;
};

Atlas::Atlas() {
    std::ifstream index(Resources::file("sprites/atlas.txt"));
    // A page line reads "page", file, width, height. Any other first word makes it a picture:
    // path, page, place, size, border and pivot.
    for (std::string line; std::getline(index, line);) {
        Words words(line);
        const bool isPage = words.next() == "page";
        std::string path(words.next());
        if (isPage) {
            Page &page = pages.emplace_back();
            page.file = path;
            words >> page.width >> page.height;
        } else {
            Entry entry;
            // Taken before the path is lowered, so the name keeps its capitals: "ui/Button" gives
            // "Button". Without a slash, the failed search plus one wraps to 0 and the whole path
            // is the name.
            entry.name = path.substr(path.rfind('/') + 1);
            words >> entry.page >> entry.place.x >> entry.place.y >> entry.place.width >> entry.place.height;
            words >> entry.size.x >> entry.size.y;
            words >> entry.border.x >> entry.border.y >> entry.border.z >> entry.border.w;
            words >> entry.pivot.x >> entry.pivot.y;
            std::transform(path.begin(), path.end(), path.begin(),
                           [](char letter) { return char(std::tolower(letter)); });
            paths.push_back(path);
            // The path is moved from here, so its copy goes to `paths` first. A path that comes
            // twice keeps its first entry.
            entries.emplace(std::move(path), std::move(entry));
        }
        // A broken line is still counted, with defaults for what couldn't be read. A broken page
        // line thus keeps its number, and the entries after it point to the right pages.
        if (!words)
            log::error("the index of the pictures has a broken line: " + line);
    }
}

Static<Atlas> atlas;

// Unpacks a page in strips from the top and gives each to `take`, so the whole picture is never in
// memory at once. A page 1024 wide and 100 high comes as six strips of 16 rows, 65536 bytes each,
// and one of 4. The same buffer serves for the next strip.
void unpack(const std::string &name, int width, int height, const Texture::Take &take) {
    constexpr int rowsAtOnce = 16; // a multiple of four, so that smaller versions are made from whole pixels
    // Kept, since its fresh memory would take longer than to unpack a page.
    thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> unpacker(ZSTD_createDCtx(), ZSTD_freeDCtx);
    // The last page on this thread may have ended in an exception halfway; without the reset its
    // remains would run into this one.
    ZSTD_DCtx_reset(unpacker.get(), ZSTD_reset_session_only);
    std::ifstream file(Resources::file("sprites/" + name), std::ios::binary);
    const std::string packed{std::istreambuf_iterator<char>(file), {}};
    ZSTD_inBuffer from{packed.data(), packed.size(), 0};
    Pixels rows{width, 0, 4, {}};
    for (int top = 0; top < height; top += rows.height) {
        rows.height = std::min(rowsAtOnce, height - top);
        rows.bytes.resize(std::size_t(width) * std::size_t(rows.height) * 4);
        // One call may fill just a part of the strip, so it is repeated until the strip is full.
        for (ZSTD_outBuffer to{rows.bytes.data(), rows.bytes.size(), 0}; to.pos < to.size;) {
            const std::size_t before = to.pos;
            // A file that is cut short or couldn't be opened shows itself by a call that writes
            // nothing with no input left.
            const std::size_t result = ZSTD_decompressStream(unpacker.get(), &to, &from);
            if (ZSTD_isError(result) || (to.pos == before && from.pos == from.size))
                throw std::runtime_error("a page of pictures is missing or broken: " + name);
        }
        take(rows);
    }
}

Ref<Texture> textureOf(const Page &page) {
    // The page is copied into the function, which runs later and so doesn't hang on the list.
    return Texture::makeLater(page.width, page.height,
                              [page](const Texture::Take &take) { unpack(page.file, page.width, page.height, take); });
}

// The path must be in lower case like the keys; an unknown one gives null. A page number beyond
// the list throws.
Ref<Object> readSprite(const std::string &, const std::string &path) {
    const auto found = atlas->entries.find(path);
    if (found == atlas->entries.end())
        return nullptr;
    const Entry &entry = found->second;
    Page &page = atlas->pages.at(entry.page);
    if (!page.texture)
        page.texture = textureOf(page);
    const Ref<Sprite> sprite = Sprite::make(page.texture, entry.name, entry.pivot);
    sprite->size = entry.size;
    sprite->border = entry.border;
    // From pixels to shares of the page: x 512 on a page 2048 wide becomes 0.25.
    sprite->window = {entry.place.x / float(page.width), entry.place.y / float(page.height),
                      entry.place.width / float(page.width), entry.place.height / float(page.height)};
    return sprite;
}

// The pictures of this folder fill a page each, so that they can repeat.
const std::string textureFolder = "textures/";

// Makes a new texture at each call, apart from the one that sprites share, and shows the whole
// page whatever the entry's place is.
Ref<Object> readTexture(const std::string &, const std::string &path) {
    const auto found = atlas->entries.find(textureFolder + path);
    return found == atlas->entries.end() ? nullptr : textureOf(atlas->pages.at(found->second.page));
}

std::vector<std::string> texturePaths() {
    std::vector<std::string> paths;
    for (const std::string &path : atlas->paths)
        if (path.starts_with(textureFolder))
            paths.push_back(path.substr(textureFolder.size()));
    // Without the folder, as `readTexture` puts it in front again: "textures/wood" is listed as
    // "wood".
    return paths;
}

const Resources::Registration sprites(ClassInfo::of<Sprite>(),
                                      {"sprites", {}, readSprite, [] { return atlas->paths; }});
const Resources::Registration textures(ClassInfo::of<Texture>(), {"textures", {}, readTexture, texturePaths});

} // namespace

} // namespace engine
