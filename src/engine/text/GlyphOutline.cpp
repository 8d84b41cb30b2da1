#include "engine/text/GlyphOutline.h"

#include "engine/text/FontFace.h"

#include <hb.h>

namespace engine {

// Takes the outline from the shaper, curve by curve.
struct GlyphPen {
    GlyphOutline &outline;
    float scale;

    static GlyphPen &of(void *data) { return *static_cast<GlyphPen *>(data); }
    static glm::vec2 point(float x, float y) { return {x, y}; }

    void line(glm::vec2 from, glm::vec2 to) {
        if (from != to)
            outline._lines.push_back({from * scale, to * scale});
    }

    // So many pieces that none strays further than a twentieth of a pixel from the curve.
    int pieces(glm::vec2 bend) const { return 1 + int(std::sqrt(glm::length(bend) * scale / 0.2f)); }

    void quadratic(glm::vec2 a, glm::vec2 b, glm::vec2 c) {
        const int count = pieces(a - 2.0f * b + c);
        glm::vec2 from = a;
        for (int i = 1; i <= count; ++i) {
            const float t = float(i) / float(count), u = 1 - t;
            const glm::vec2 to = i == count ? c : u * u * a + 2 * u * t * b + t * t * c;
            line(from, to);
            from = to;
        }
    }

    void cubic(glm::vec2 a, glm::vec2 b, glm::vec2 c, glm::vec2 d) {
        const glm::vec2 first = a - 2.0f * b + c, second = b - 2.0f * c + d;
        const int count = pieces(3.0f * (glm::length(first) > glm::length(second) ? first : second));
        glm::vec2 from = a;
        for (int i = 1; i <= count; ++i) {
            const float t = float(i) / float(count), u = 1 - t;
            const glm::vec2 to = i == count ? d : u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
            line(from, to);
            from = to;
        }
    }

    // From one leg of the script's h to the other.
    void foot() {
        quadratic({185, 170}, {200, 85}, {265, 85});
        quadratic({265, 85}, {330, 85}, {400, 200});
        line({400, 200}, {420, -2});
        quadratic({420, -2}, {250, -40}, {90, -15});
        line({90, -15}, {185, 170});
    }

    static hb_draw_funcs_t *functions() {
        static hb_draw_funcs_t *const all = [] {
            hb_draw_funcs_t *const made = hb_draw_funcs_create();
            using State = hb_draw_state_t;
            hb_draw_funcs_set_line_to_func(
                made,
                [](hb_draw_funcs_t *, void *pen, State *at, float x, float y, void *) {
                    of(pen).line(point(at->current_x, at->current_y), point(x, y));
                },
                nullptr, nullptr);
            hb_draw_funcs_set_quadratic_to_func(
                made,
                [](hb_draw_funcs_t *, void *pen, State *at, float bx, float by, float x, float y, void *) {
                    of(pen).quadratic(point(at->current_x, at->current_y), point(bx, by), point(x, y));
                },
                nullptr, nullptr);
            hb_draw_funcs_set_cubic_to_func(
                made,
                [](hb_draw_funcs_t *, void *pen, State *at, float bx, float by, float cx, float cy, float x, float y,
                   void *) {
                    of(pen).cubic(point(at->current_x, at->current_y), point(bx, by), point(cx, cy), point(x, y));
                },
                nullptr, nullptr);
            return made;
        }();
        return all;
    }
};

GlyphOutline::GlyphOutline(const FontFace &face, std::uint32_t glyph, float scale) {
    GlyphPen pen{*this, scale * face.unit()};
    const bool isOddB = face.isOddB(glyph);
#if HB_VERSION_ATLEAST(7, 0, 0)
    hb_font_draw_glyph(face.shaper(), isOddB ? face.glyph(U'h') : glyph, GlyphPen::functions(), &pen);
#else
    hb_font_get_glyph_shape(face.shaper(), isOddB ? face.glyph(U'h') : glyph, GlyphPen::functions(), &pen);
#endif
    if (isOddB)
        pen.foot();
}

Rect GlyphOutline::frame(int spread) const {
    glm::vec2 low(1e9f), high(-1e9f);
    for (const Line &line : _lines) {
        low = glm::min(low, line.from);
        high = glm::max(high, line.from);
    }
    low = glm::floor(low) - float(spread);
    high = glm::ceil(high) + float(spread);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

int GlyphOutline::windingAt(glm::vec2 point) const {
    int winding = 0;
    for (const auto &[from, to] : _lines)
        if ((from.y <= point.y) != (to.y <= point.y) &&
            from.x + (to.x - from.x) * (point.y - from.y) / (to.y - from.y) < point.x)
            winding += to.y > from.y ? 1 : -1;
    return winding;
}

// How often the outline goes around each pixel's centre; outside it is 0.
std::vector<int> GlyphOutline::windings(const Rect &area) const {
    const int width = int(area.width), height = int(area.height);
    std::vector<int> windings(std::size_t(width * height));
    for (const auto &line : _lines) {
        const glm::vec2 from = line.from - glm::vec2(area.x, area.y) - 0.5f, way = line.to - line.from;
        const float to = from.y + way.y;
        const int last = int(std::ceil(std::max(from.y, to)));
        for (int y = int(std::ceil(std::min(from.y, to))); y < last; ++y) {
            const float x = from.x + way.x * (float(y) - from.y) / way.y;
            windings[std::size_t(y * width + int(std::ceil(x)))] += way.y > 0 ? 1 : -1;
        }
    }
    for (int y = 0; y < height; ++y)
        for (int x = 1; x < width; ++x)
            windings[std::size_t(y * width + x)] += windings[std::size_t(y * width + x - 1)];
    return windings;
}

// Some letters are put together from overlapping parts. Lines inside the whole are none of its outline.
std::vector<GlyphOutline::Line> GlyphOutline::outerLines() const {
    std::vector<Line> outer;
    for (const auto &[from, to] : _lines) {
        const glm::vec2 way = to - from;
        const float length = glm::length(way);
        const glm::vec2 aside = glm::vec2(-way.y, way.x) / length * 0.01f;
        const int pieces = int(length) + 1;
        for (int i = 0; i < pieces; ++i) {
            const Line piece{from + way * (float(i) / float(pieces)), from + way * (float(i + 1) / float(pieces))};
            const glm::vec2 middle = (piece.from + piece.to) / 2.0f;
            if (windingAt(middle + aside) == 0 || windingAt(middle - aside) == 0)
                outer.push_back(piece);
        }
    }
    return outer;
}

// Pixels that the processor measures at once. Each row has as many to spare, for a group that begins at its end.
constexpr int group = 4;

// Keeps the smaller squared distance for all pixels within reach of a line.
static void measure(glm::vec2 from, glm::vec2 to, float reach, int width, int height, std::vector<float> &nearest) {
    const glm::vec2 way = to - from, halfWay = way / 2.0f;
    const float inverse = 1 / glm::dot(way, way);
    const glm::vec2 low = glm::min(from, to) - reach, high = glm::max(from, to) + reach;
    const int left = std::max(0, int(low.x)), right = std::min(width, int(high.x) + 2);
    const int bottom = std::max(0, int(low.y)), top = std::min(height, int(high.y) + 2);
    const int count = (right - left + group - 1) / group * group;
    for (int y = bottom; y < top; ++y) {
        float *const row = &nearest[std::size_t(y * (width + group) + left)];
        const float dy = float(y) - from.y;
        for (int x = 0; x < count; ++x) {
            const float dx = float(left + x) - from.x;
            const float along = (dx * way.x + dy * way.y) * inverse;
            // Kept between the line's ends. With a second comparison in place of the sum it takes half as long again.
            const float twice = std::min(along + std::abs(along), 2.0f);
            const float offX = dx - twice * halfWay.x, offY = dy - twice * halfWay.y;
            row[x] = std::min(row[x], offX * offX + offY * offY);
        }
    }
}

Pixels GlyphOutline::field(int spread) const {
    const Rect area = frame(spread);
    const int width = int(area.width), height = int(area.height);
    const float reach = float(spread);
    const std::vector<int> inside = windings(area);
    const bool overlaps = std::any_of(inside.begin(), inside.end(), [](int winding) { return std::abs(winding) > 1; });

    std::vector<float> nearest(std::size_t((width + group) * height), reach * reach);
    for (const auto &[from, to] : overlaps ? outerLines() : _lines)
        measure(from - glm::vec2(area.x, area.y) - 0.5f, to - glm::vec2(area.x, area.y) - 0.5f, reach, width, height,
                nearest);

    Pixels pixels{width, height, 1, std::vector<std::uint8_t>(inside.size())};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const std::size_t at = std::size_t(y * width + x);
            const float distance = std::sqrt(nearest[std::size_t(y * (width + group) + x)]) / reach;
            const float value = 0.5f + (inside[at] != 0 ? distance : -distance) / 2;
            pixels.bytes[std::size_t((height - 1 - y) * width + x)] = std::uint8_t(value * 255 + 0.5f);
        }
    return pixels;
}

} // namespace engine
