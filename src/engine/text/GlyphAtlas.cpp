#include "engine/text/GlyphAtlas.h"

#include "engine/base/Static.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphOutline.h"

#include <SDL_image.h>
#include <hb-ot.h>

namespace engine {

namespace {

constexpr float fieldSize = GlyphAtlas::fieldSize;
constexpr int spread = GlyphAtlas::spread;
constexpr int gap = 1;

// One texture, filled in rows from the top.
struct Page {
    Ref<Texture> texture;
    int size;
    int x = 0;
    int y = 0;
    int rowHeight = 0;

    // Puts the picture into the next free place; says false when there is none.
    bool add(const Pixels &pixels, Rect &window) {
        if (x + pixels.width > size) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (y + pixels.height > size)
            return false;
        texture->write(x, y, pixels);
        const float part = 1 / float(size);
        window = {float(x) * part, float(y) * part, float(pixels.width) * part, float(pixels.height) * part};
        x += pixels.width + gap;
        rowHeight = std::max(rowHeight, pixels.height + gap);
        return true;
    }
};

struct Key {
    const FontFace *face;
    std::uint32_t glyph;
    bool operator==(const Key &) const = default;
};
struct KeyHash {
    std::size_t operator()(const Key &key) const {
        return std::hash<const void *>()(key.face) ^ (std::size_t(key.glyph) * 0x9E3779B97F4A7C15u);
    }
};

struct State {
    std::vector<Page> fields;
    std::vector<Page> pictures;
    std::unordered_map<Key, AtlasGlyph, KeyHash> glyphs;

    ~State() {
        for (const auto *pages : {&fields, &pictures})
            for (const Page &page : *pages)
                if (page.texture)
                    page.texture->destroy();
    }
};
Static<State> state;

void put(const Pixels &pixels, AtlasGlyph &glyph) {
    glyph.isColour = pixels.channels == 4;
    std::vector<Page> &pages = glyph.isColour ? state->pictures : state->fields;
    if (pages.empty() || !pages.back().add(pixels, glyph.window)) {
        const int size = glyph.isColour ? 512 : GlyphAtlas::pageSize;
        const std::size_t bytes = std::size_t(size * size * pixels.channels);
        pages.push_back({Texture::make({size, size, pixels.channels, std::vector<std::uint8_t>(bytes)}), size});
        if (!pages.back().add(pixels, glyph.window))
            return;
    }
    glyph.texture = pages.back().texture;
}

// Colour fonts hold PNG files.
Pixels picture(const FontFace &face, std::uint32_t glyph) {
    Pixels pixels;
    hb_blob_t *const blob = hb_ot_color_glyph_reference_png(face.shaper(), glyph);
    unsigned length = 0;
    const char *const file = hb_blob_get_data(blob, &length);
    SDL_RWops *const source = length ? SDL_RWFromConstMem(file, int(length)) : nullptr;
    SDL_Surface *const read = source ? IMG_LoadPNG_RW(source) : nullptr;
    SDL_Surface *const surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    if (surface) {
        pixels.width = surface->w;
        pixels.height = surface->h;
        for (int y = 0; y < surface->h; ++y) {
            const auto *const row = static_cast<const std::uint8_t *>(surface->pixels) + y * surface->pitch;
            pixels.bytes.insert(pixels.bytes.end(), row, row + surface->w * 4);
        }
    }
    SDL_FreeSurface(surface);
    SDL_FreeSurface(read);
    if (source)
        SDL_RWclose(source);
    hb_blob_destroy(blob);
    return pixels;
}

AtlasGlyph draw(const FontFace &face, std::uint32_t id) {
    AtlasGlyph glyph;
    if (face.hasColour()) {
        if (const Pixels pixels = picture(face, id); pixels.width > 0) {
            hb_glyph_extents_t extents{};
            hb_font_get_glyph_extents(face.shaper(), id, &extents);
            const float unit = face.unit(), height = float(-extents.height) * unit;
            glyph.place = {float(extents.x_bearing) * unit, float(extents.y_bearing) * unit - height,
                           float(extents.width) * unit, height};
            put(pixels, glyph);
        }
        return glyph;
    }
    const GlyphOutline outline(face, id, fieldSize);
    if (outline.empty())
        return glyph;
    const Rect frame = outline.frame(spread);
    glyph.place = {frame.x / fieldSize, frame.y / fieldSize, frame.width / fieldSize, frame.height / fieldSize};
    put(outline.field(spread), glyph);
    return glyph;
}

} // namespace

const AtlasGlyph &GlyphAtlas::glyph(const FontFace &face, std::uint32_t id) {
    const auto found = state->glyphs.find({&face, id});
    return found != state->glyphs.end() ? found->second
                                        : state->glyphs.emplace(Key{&face, id}, draw(face, id)).first->second;
}

const AtlasGlyph &GlyphAtlas::solid() {
    const auto [entry, isNew] = state->glyphs.try_emplace(Key{nullptr, 0});
    AtlasGlyph &glyph = entry->second;
    if (isNew) {
        put({4, 4, 1, std::vector<std::uint8_t>(16, 255)}, glyph);
        glyph.window = {glyph.window.centre().x, glyph.window.centre().y, 0, 0};
    }
    return glyph;
}

} // namespace engine
