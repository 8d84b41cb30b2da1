#include "engine/draw/rendering/ChangedParts.h"

#include <cstring>

namespace engine {

// The quads of one call.
struct ChangedParts::Quads {
    const DrawList::Call &call;
    const DrawList::Vertex *vertices;

    Quads(const DrawList &list, const DrawList::Call &call)
        : call(call), vertices(list.vertices().data() + std::size_t(call.firstQuad) * 4) {}

    std::size_t count() const { return call.quads; }
    const DrawList::Vertex *corners(std::size_t quad) const { return vertices + quad * 4; }
    Handle texture(std::size_t quad) const {
        const std::uint8_t place = corners(quad)->texture;
        return place == DrawList::plain ? Handle() : call.textures[place].handle();
    }

    // What is cut fades over half a pixel.
    Part seenPart(std::size_t quad) const {
        const DrawList::Vertex *const first = corners(quad);
        Part part{first->position, first->position};
        for (const DrawList::Vertex *corner = first + 1; corner != first + 4; ++corner) {
            part.low = glm::min(part.low, corner->position);
            part.high = glm::max(part.high, corner->position);
        }
        return {glm::max(part.low, first->clip.low() - 0.5f), glm::min(part.high, first->clip.high() + 0.5f)};
    }

    // The same texture may have another place in its call.
    bool isSame(std::size_t quad, const Quads &others, std::size_t other) const {
        if (quad >= count() || other >= others.count() || texture(quad) != others.texture(other))
            return false;
        return std::equal(corners(quad), corners(quad + 1), others.corners(other),
                          [](const DrawList::Vertex &a, DrawList::Vertex b) {
                              b.texture = a.texture;
                              return std::memcmp(&a, &b, sizeof(a)) == 0;
                          });
    }
};

ChangedParts::ChangedParts(const DrawList *shown, const DrawList &next, glm::vec2 screen) {
    const auto maskOf = &DrawList::Call::mask;
    if (!shown || shown->masks() != next.masks() ||
        !std::ranges::equal(shown->calls(), next.calls(), {}, maskOf, maskOf)) {
        _parts[0] = {{0, 0}, screen};
        return;
    }
    for (std::size_t call = 0; call < next.calls().size(); ++call)
        compare({*shown, shown->calls()[call]}, {next, next.calls()[call]});
}

// What both draw in the same order stays as it is. Sparks and letters come and go: what lies behind them in the list is
// found again a little further on.
void ChangedParts::compare(const Quads &shown, const Quads &next) {
    constexpr std::size_t furthest = 50;
    const auto pass = [this](const Quads &quads, std::size_t &quad, std::size_t way) {
        for (const std::size_t end = std::min(quad + way, quads.count()); quad < end; ++quad)
            add(quads.seenPart(quad));
    };
    for (std::size_t i = 0, j = 0; i < shown.count() || j < next.count();) {
        std::size_t way = 0;
        while (way < furthest && !shown.isSame(i + way, next, j) && !shown.isSame(i, next, j + way))
            ++way;
        if (way == 0) {
            ++i;
            ++j;
        } else if (shown.isSame(i + way, next, j)) {
            pass(shown, i, way);
        } else if (shown.isSame(i, next, j + way)) {
            pass(next, j, way);
        } else {
            pass(shown, i, 1);
            pass(next, j, 1);
        }
    }
}

// Takes it into the part that grows least by it. A new part has its price, so that the letters of a word share one.
void ChangedParts::add(const Part &changed) {
    if (changed.isEmpty())
        return;
    const auto together = [&](const Part &part) {
        return part.isEmpty() ? changed : Part{glm::min(part.low, changed.low), glm::max(part.high, changed.high)};
    };
    const auto growth = [&](const Part &part) {
        constexpr float newPart = 100 * 100;
        return together(part).area() - part.area() + (part.isEmpty() ? newPart : 0);
    };
    Part &part = *std::ranges::min_element(_parts, {}, growth);
    part = together(part);
}

float ChangedParts::area() const {
    float area = 0;
    for (const Part &part : _parts)
        area += part.area();
    return area;
}

} // namespace engine
