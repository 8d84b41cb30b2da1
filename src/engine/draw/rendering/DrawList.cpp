/*
 * Flattens the active canvases into one array of vertices, four to a quad, cut into calls that
 * each have one mask and a limited set of textures. fill() walks each canvas from parent to child,
 * so that children lie over their parents, and hands alpha, clip and mask down by value: what one
 * branch narrows doesn't touch its siblings. Each graphic's mesh is then moved to screen positions
 * run by run. A call has to exist before a texture gets its place, and the place has to be known
 * before vertices are appended, since a full call makes way for a new one.
 */
#include "engine/draw/rendering/DrawList.h"

#include "engine/base/Log.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/rendering/LongList.h"
#include "engine/object/SceneObject.h"

#include <bit>
#include <cstring>

namespace engine {

namespace {

constexpr float invisible = 0.5f / 255; // less alpha than this can't be seen
constexpr DrawList::Clip everything{-32768, -32768, 32767, 32767};

// Multiplies two packed colours channel by channel, rounded: 128 by 128 is (16384 + 127) / 255 =
// 64. Even 255 by 255 gives 255, so no channel spills into the next.
std::uint32_t multiply(std::uint32_t left, std::uint32_t right) {
    if (left == 0xFFFFFFFF)
        return right;
    std::uint32_t product = 0;
    for (int shift = 0; shift < 32; shift += 8)
        product |= ((left >> shift & 255) * (right >> shift & 255) + 127) / 255 << shift;
    return product;
}

DrawList::Clip roundClip(glm::vec2 low, glm::vec2 high) {
    const auto round = [](float pixels) {
        // The shift by 32768 makes the number positive before it is cut off, so that negatives
        // round properly too: -2.7 becomes 32765.8, then 32765, then -3.
        return std::int16_t(int(std::clamp(pixels * DrawList::Clip::units, -32768.0f, 32767.0f) + 32768.5f) - 32768);
    };
    return {round(low.x), round(low.y), round(high.x), round(high.y)};
}

DrawList::Clip intersection(const DrawList::Clip &a, const DrawList::Clip &b) {
    // Clips that don't meet give a left beyond the right or a bottom beyond the top, which
    // isEmpty() recognises.
    return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right), std::min(a.top, b.top)};
}

bool isEmpty(const DrawList::Clip &clip) {
    return clip.left >= clip.right || clip.bottom >= clip.top;
}

// A rectangle's bounds on the screen, however it is turned.
DrawList::Clip onScreen(const Rect &area, const glm::mat4 &toWorld) {
    const glm::vec2 middle = glm::vec2(toWorld * glm::vec4(area.centre(), 0, 1));
    // Half the extent of both turned sides added up. A square of 100 turned by 45 degrees reaches
    // (70.7 + 70.7) / 2 = 70.7 pixels each way from its middle.
    const glm::vec2 reach =
        (glm::abs(glm::vec2(toWorld[0])) * area.width + glm::abs(glm::vec2(toWorld[1])) * area.height) / 2.0f;
    return roundClip(middle - reach, middle + reach);
}

// Quarter turns and mirrored pictures count as upright as well, since their sides still run along
// the pixels.
bool isUpright(const glm::mat4 &toWorld) {
    constexpr float tiny = 1e-4f;
    return (std::abs(toWorld[0].y) < tiny && std::abs(toWorld[1].x) < tiny) ||
           (std::abs(toWorld[0].x) < tiny && std::abs(toWorld[1].y) < tiny);
}

// Lets a turned picture fade out over one pixel at its outline. The corners on the outline move outwards by half a
// pixel, so that the picture keeps its size; the shader learns where in the grown outline each corner lies.
void smoothEdges(const Mesh::Vertex *from, DrawList::Vertex *to, std::size_t count, const Rect &outline,
                 const glm::mat4 &toWorld) {
    const glm::vec2 right(toWorld[0]), up(toWorld[1]);
    // Half a pixel in the mesh's own units: 0.25 where the mesh is drawn at twice its size. The
    // lower limit keeps a side scaled to nothing from dividing by zero.
    const glm::vec2 halfPixel = 0.5f / glm::max(glm::vec2(glm::length(right), glm::length(up)), 1e-4f);
    const glm::vec2 low(outline.x, outline.y), perUnit = 65535.0f / (outline.size() + 2.0f * halfPixel);
    // The small tolerance lets corners count as lying on the outline even when rounding has put
    // them slightly inside it.
    const glm::vec2 innerLow = low + halfPixel / 16.0f, innerHigh = low + outline.size() - halfPixel / 16.0f;
    for (const Mesh::Vertex *const end = from + count; from != end; from += 4, to += 4) {
        const glm::vec2 size = from[2].position - from[0].position;
        const bool grows = size.x > 0 && size.y > 0 && from[0].position.x == from[1].position.x; // not so a sector
        // The window grows at the same rate as the quad, so the picture isn't stretched by the
        // added rim.
        const glm::vec2 windowPerUnit = grows ? (from[2].window - from[0].window) / size : glm::vec2(0);
        for (int corner = 0; corner < 4; ++corner) {
            const glm::vec2 at = from[corner].position;
            // Each is -1, 0 or 1. Corners inside the outline get 0 and stay, so neighbouring quads
            // still meet there.
            const glm::vec2 outwards((at.x > innerHigh.x) - (at.x < innerLow.x),
                                     (at.y > innerHigh.y) - (at.y < innerLow.y));
            const glm::vec2 way = grows ? outwards * halfPixel : glm::vec2(0);
            const glm::vec2 across = glm::clamp((at + way - low + halfPixel) * perUnit, 0.0f, 65535.0f);
            to[corner].position += right * way.x + up * way.y;
            to[corner].window += windowPerUnit * way;
            // These two replace the distance field's values, which such a run doesn't use. With an
            // outline 100 wide at scale 1, its left corner gets 0, its right one 65535 and one in
            // the middle 32767.
            to[corner].edge = std::uint16_t(across.x);
            to[corner].softness = std::uint16_t(across.y);
        }
    }
}

// The groups above a canvas that lies within another one.
float alphaAbove(const SceneObject &object) {
    // A nested canvas is skipped by its parents' walk and starts from fill() instead, so the alpha
    // it would have inherited is gathered here. Clips and masks above it don't apply to it.
    float alpha = 1;
    for (const SceneObject *above = object.rawParent(); above; above = above->rawParent())
        for (Component *component : above->rawComponents())
            if (const auto *group = castComponent<CanvasGroup>(*component); group && component->isActive())
                alpha *= group->alpha();
    return alpha;
}

} // namespace

void DrawList::fill() {
    clear();
    _screen = intersection(everything, roundClip({0, 0}, Screen::size()));
    for (const Ref<Canvas> &canvas : Canvas::all())
        if (const SceneObject &object = canvas->object(); object.isActive())
            addContent(object, {alphaAbove(object), _screen, -1});
}

void DrawList::clear() {
    _count = 0;
    _calls.clear();
    _masks.clear();
}

void DrawList::add(const SceneObject &object, const Surroundings &around) {
    for (Component *component : object.rawComponents())
        if (castComponent<Canvas>(*component) && component->isActive())
            return; // a layer of its own
    addContent(object, around);
}

void DrawList::addContent(const SceneObject &object, Surroundings around) {
    // Looks through all components before anything is drawn, so that a group's alpha also applies
    // to graphics listed before it. Of several active masks the last one counts.
    Mask *mask = nullptr;
    bool draws = false;
    for (Component *component : object.rawComponents()) {
        if (!component->isActive())
            continue;
        if (castComponent<Graphic>(*component))
            draws = true;
        else if (const auto *group = castComponent<CanvasGroup>(*component))
            around.alpha *= group->alpha();
        else if (Mask *found = castComponent<Mask>(*component))
            mask = found;
    }
    // Written as a negation so that an alpha that isn't a number is dropped too. The children go
    // with it.
    if (!(around.alpha > invisible))
        return;
    if (draws)
        for (Component *component : object.rawComponents())
            if (Graphic *graphic = castComponent<Graphic>(*component); graphic && component->isActive())
                guarded([&] { add(*graphic, around); });
    // Only now, after the object's own graphics: a mask cuts the children, not the object that
    // carries it.
    if (mask && !narrow(around, *mask))
        return;
    const bool isLongList = LongList::is(object);
    for (const SceneObject *child : object.rawChildren())
        if (child->isActive() && !(isLongList && LongList::isFarAway(*child)))
            add(*child, around);
}

void DrawList::add(Graphic &graphic, const Surroundings &around) {
    Colour tint = graphic.tintedColour();
    tint.alpha *= around.alpha;
    if (!(tint.alpha > invisible))
        return;
    const Mesh &mesh = graphic.mesh();
    if (mesh.vertices.empty())
        return;
    const glm::mat4 &toWorld = graphic.object().transform().toWorld();
    const Clip seen = intersection(around.clip, onScreen(mesh.bounds, toWorld));
    if (isEmpty(seen))
        return;
    // Such a picture hides all that was added before, even from other canvases, so the list starts
    // over with it. It must be upright, because the bounds of a turned one may cover the screen
    // while its corners leave gaps. Masks may be cleared here: their numbers are only handed
    // downwards, so with none here no object further up uses one either.
    if (graphic.isOpaque() && tint.alpha == 1 && seen == _screen && around.mask < 0 && isUpright(toWorld))
        clear();

    Vertex looks{};
    looks.clip = around.clip;
    if (const Material *material = graphic.material().get())
        looks.grey = std::uint8_t(std::clamp(material->grey, 0.0f, 1.0f) * 255);
    // The clip is stored in each vertex and may vary within a call, but the mask belongs to the
    // call as a whole.
    if (_calls.empty() || _calls.back().mask != around.mask)
        beginCall(around.mask);
    for (const Mesh::Run &run : mesh.runs)
        add(mesh, run, toWorld, looks, tint);
}

void DrawList::add(const Mesh &mesh, const Mesh::Run &run, const glm::mat4 &toWorld, Vertex looks, Colour tint) {
    // A run without a handle is drawn plain; one whose handle no longer leads to a texture is left
    // out.
    const bool hadTexture = run.texture.handle() != Handle();
    if (run.quads == 0 || (hadTexture && !run.texture))
        return;
    // Before extend(), because this may begin a call, whose first quad is taken from the number of
    // vertices so far.
    looks.texture = hadTexture ? place(run.texture) : plain;
    looks.distanceField = run.distanceField;
    looks.smoothEdges = !run.distanceField && !isUpright(toWorld);
    looks.edge = std::uint16_t(std::clamp(run.edge, 0.0f, 1.0f) * 65535);
    looks.softness = std::uint16_t(std::clamp(run.softness, 0.0f, 1.0f) * 65535);
    // An untinted run keeps its own colours but still fades with the graphic.
    const std::uint32_t colour = (run.tinted ? tint : white.withAlpha(tint.alpha)).packed();

    const glm::vec2 right(toWorld[0]), up(toWorld[1]), origin(toWorld[3]);
    const Mesh::Vertex *from = &mesh.vertices[std::size_t(run.firstQuad) * 4];
    const std::size_t count = std::size_t(run.quads) * 4;
    // As whole words: put together from its small parts for each vertex, it would take three times as long.
    const auto common = std::bit_cast<std::array<std::uint32_t, sizeof(Vertex) / 4>>(looks);
    for (Vertex *to = extend(count), *const end = to + count; to != end; ++to, ++from) {
        *to = std::bit_cast<Vertex>(common);
        to->position = right * from->position.x + up * from->position.y + origin;
        to->window = from->window;
        to->colour = multiply(from->colour, colour);
    }
    // The loop has moved the source pointer to the end of the run, hence the step back; the run's
    // vertices are the last ones in the list.
    if (looks.smoothEdges)
        smoothEdges(from - count, &_vertices[_count - count], count, mesh.bounds, toWorld);
    _calls.back().quads += run.quads;
}

// The memory is kept from frame to frame and not cleared, since all of it is written.
DrawList::Vertex *DrawList::extend(std::size_t count) {
    // Grows by half more than is needed: 4200 vertices make room for 6300. This may move the
    // memory, so a pointer from an earlier call is no longer valid.
    if (_count + count > _vertices.size())
        _vertices.resize(std::max<std::size_t>((_count + count) * 3 / 2, 4096));
    _count += count;
    return &_vertices[_count - count];
}

// --- Masks ---

bool DrawList::narrow(Surroundings &around, Mask &mask) {
    const Transform &transform = mask.object().transform();
    const Rect area = transform.rect();
    const glm::mat4 &toWorld = transform.toWorld();
    around.clip = intersection(around.clip, onScreen(area, toWorld));
    if (isEmpty(around.clip))
        return false;
    // An upright rectangle is fully described by the clip, so it needs neither a mask nor a call
    // of its own.
    if (!mask.sprite() && isUpright(toWorld))
        return true;

    const glm::mat2 turn(toWorld);
    if (std::abs(glm::determinant(turn)) < 1e-6f)
        return false; // seen from its side
    const glm::mat2 back = glm::inverse(turn);
    // Makes the matrix lead from screen pixels to the distance from the area's low corner.
    // Unturned, with the origin at (300, 200) and the area starting at (-50, -50), this is (-250,
    // -150), so pixel (250, 150) becomes (0, 0).
    const glm::vec2 corner = -(back * glm::vec2(toWorld[3])) - glm::vec2(area.x, area.y);
    // The last value is still the surrounding mask's number, which links nested masks from the
    // inside out.
    _masks.push_back({glm::mat3x2(back[0], back[1], corner), area.size(), mask.sprite(), around.mask});
    around.mask = int(_masks.size()) - 1;
    return true;
}

// --- Calls ---

void DrawList::beginCall(int mask) {
    Call &call = _calls.emplace_back();
    call.firstQuad = std::uint32_t(_count / 4);
    call.mask = mask;
}

std::uint8_t DrawList::place(const Ref<Texture> &texture) {
    // Runs twice at most: a new call has no textures yet and so has room. It takes over the mask
    // of the full one.
    for (;;) {
        Call &call = _calls.back();
        for (int i = call.textureCount - 1; i >= 0; --i)
            if (call.textures[std::size_t(i)].handle() == texture.handle())
                return std::uint8_t(i);
        if (call.textureCount < texturesPerCall) {
            call.textures[std::size_t(call.textureCount)] = texture;
            return std::uint8_t(call.textureCount++);
        }
        beginCall(call.mask);
    }
}

bool DrawList::matches(const DrawList &other) const {
    // Compares only the vertices in use, as the memory behind them may hold leftovers of earlier
    // frames. They are compared as bytes, so every field must be given a value, even one that a
    // run doesn't need.
    return _count == other._count && _calls == other._calls && _masks == other._masks &&
           (_count == 0 || std::memcmp(_vertices.data(), other._vertices.data(), _count * sizeof(Vertex)) == 0);
}

} // namespace engine
