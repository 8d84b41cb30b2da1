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

    // So many pieces that none strays further than a fiftieth of a pixel from the curve.
    int pieces(glm::vec2 bend) const { return 1 + int(std::sqrt(glm::length(bend) * scale / 0.08f)); }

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
    hb_font_get_glyph_shape(face.shaper(), glyph, GlyphPen::functions(), &pen);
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

Pixels GlyphOutline::field(int spread) const {
    const Rect area = frame(spread);
    const int width = int(area.width), height = int(area.height);
    const float reach = float(spread);
    std::vector<float> nearest(std::size_t(width * height), reach * reach); // squared distances
    std::vector<int> turns(std::size_t(width * height),
                           0); // how often the outline winds around, as changes along a row

    for (const Line &line : _lines) {
        const glm::vec2 from = line.from - glm::vec2(area.x, area.y) - 0.5f; // pixel centres at whole numbers
        const glm::vec2 to = line.to - glm::vec2(area.x, area.y) - 0.5f;
        const glm::vec2 way = to - from;
        const float inverse = 1 / glm::dot(way, way);
        const int left = std::max(0, int(std::min(from.x, to.x) - reach));
        const int right = std::min(width - 1, int(std::max(from.x, to.x) + reach) + 1);
        const int bottom = std::max(0, int(std::min(from.y, to.y) - reach));
        const int top = std::min(height - 1, int(std::max(from.y, to.y) + reach) + 1);
        for (int y = bottom; y <= top; ++y) {
            float *const row = &nearest[std::size_t(y * width)];
            const float dy = float(y) - from.y;
            for (int x = left; x <= right; ++x) {
                const float dx = float(x) - from.x;
                const float along = std::min(std::max((dx * way.x + dy * way.y) * inverse, 0.0f), 1.0f);
                const float offX = dx - along * way.x, offY = dy - along * way.y;
                row[x] = std::min(row[x], offX * offX + offY * offY);
            }
        }
        const int first = int(std::ceil(std::min(from.y, to.y))), last = int(std::ceil(std::max(from.y, to.y)));
        for (int y = first; y < last; ++y) {
            const float x = from.x + way.x * (float(y) - from.y) / way.y;
            turns[std::size_t(y * width) + std::size_t(std::ceil(x))] += way.y > 0 ? 1 : -1;
        }
    }

    Pixels pixels{width, height, 1, std::vector<std::uint8_t>(std::size_t(width * height))};
    for (int y = 0; y < height; ++y) {
        int winding = 0;
        for (int x = 0; x < width; ++x) {
            const std::size_t at = std::size_t(y * width + x);
            winding += turns[at];
            const float distance = std::sqrt(nearest[at]) / reach;
            const float value = 0.5f + (winding != 0 ? distance : -distance) / 2;
            pixels.bytes[std::size_t((height - 1 - y) * width + x)] = std::uint8_t(value * 255 + 0.5f);
        }
    }
    return pixels;
}

} // namespace engine
