/*
 * Builds the mesh of a picture in one of several kinds: plain, with fixed borders, tiled, or
 * filled up to an amount. `fill` first finds the place by `place`, then adds quads or a sector,
 * and for the straight fills cuts the finished quads off at a line. Setters mark the mesh as
 * stale. Positions count upwards and the sprite's window downwards, so the helpers turn the
 * vertical direction over.
 */
#include "engine/draw/Image.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(Image, Graphic) {
    // Properties go through the setters, so that a written value also marks the mesh as stale.
    property("sprite", &Image::sprite, &Image::setSprite);
    property("kind", &Image::kind, &Image::setKind);
    property("fillAmount", &Image::fillAmount, &Image::setFillAmount);
    property("keepAspect", &Image::keepsAspect, &Image::setKeepAspect);
    method("setFillAmount", &Image::setFillAmount);
    method("setNativeSize", &Image::setNativeSize);
}

namespace {

// A part of the picture by the picture's own measure: 0 to 1, y up.
Rect windowOf(const Sprite &sprite, float left, float bottom, float right, float top) {
    const Rect &window = sprite.window;
    // The window starts at its upper edge, hence 1 - top: the lower half, 0 to 0.5, starts half
    // the height down.
    return {window.x + window.width * left, window.y + window.height * (1 - top), window.width * (right - left),
            window.height * (top - bottom)};
}

// Which part of a picture, from `low` to `high`, a slice of that length shows. Where it has far too little room, only
// the middle: pressed together, its edges would be a blur.
std::pair<float, float> sliceOf(float low, float high, float pictureSize, float length) {
    constexpr float tightest = 2;
    // At most two of the picture's pixels go to a unit. Of a picture 100 wide, the slice 0.1 to
    // 0.9 on a length of 10 shows 0.4 to 0.6, which is 20 pixels; from a length of 40 on it is
    // shown whole.
    const float middle = (low + high) / 2, reach = std::min(high - low, tightest * length / pictureSize) / 2;
    return {middle - reach, middle + reach};
}

void addNineSlice(Mesh &mesh, const Rect &area, const Sprite &sprite) {
    // A rectangle smaller than its borders shrinks them.
    const glm::vec2 borders(sprite.border.x + sprite.border.z, sprite.border.y + sprite.border.w);
    // Borders of 20 and 20 in a width of 30 give 0.75, so 15 each and no middle. The small minimum
    // avoids a division by zero where there are no borders.
    const glm::vec2 scale = glm::min(glm::vec2(1), area.size() / glm::max(borders, 0.001f));
    const glm::vec2 size = glm::max(sprite.size, 0.001f);
    // The border holds left, bottom, right and top, in this order.
    const float x[] = {area.x, area.x + sprite.border.x * scale.x, area.right() - sprite.border.z * scale.x,
                       area.right()};
    const float y[] = {area.y, area.y + sprite.border.y * scale.y, area.top() - sprite.border.w * scale.y, area.top()};
    // Measured by the unshrunk borders, so that a shrunken corner still shows the whole corner of
    // the picture.
    const float left = sprite.border.x / size.x, right = 1 - sprite.border.z / size.x;
    const float bottom = sprite.border.y / size.y, top = 1 - sprite.border.w / size.y;
    const std::pair<float, float> u[] = {{0, left}, sliceOf(left, right, size.x, x[2] - x[1]), {right, 1}};
    const std::pair<float, float> v[] = {{0, bottom}, sliceOf(bottom, top, size.y, y[2] - y[1]), {top, 1}};
    // Slices without width or height are left out, such as the sides of a border that is 0.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            if (x[column] < x[column + 1] && y[row] < y[row + 1])
                mesh.quad({x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                          windowOf(sprite, u[column].first, v[row].first, u[column].second, v[row].second));
}

void addTiles(Mesh &mesh, const Rect &area, const Sprite &sprite) {
    // At least one unit, as the loops below step by this size and wouldn't end with 0.
    const glm::vec2 size = glm::max(sprite.size, 1.0f);
    for (float y = area.y; y < area.top(); y += size.y)
        for (float x = area.x; x < area.right(); x += size.x) {
            // Tiles start at the lower left and the last ones are cut: a width of 250 with tiles
            // of 100 gets 100, 100 and 50, the last showing the left half of the picture.
            const glm::vec2 shown = glm::min(size, glm::vec2(area.right() - x, area.top() - y));
            mesh.quad({x, y, shown.x, shown.y}, windowOf(sprite, 0, 0, shown.x / size.x, shown.y / size.y));
        }
}

// Triangles from the middle to the edge, up to the angle that the amount reaches.
void addSector(Mesh &mesh, const Rect &area, const Rect &window, float amount) {
    // Takes a point as shares of the rectangle, 0 to 1 with y up, and finds its position and its
    // place in the window.
    const auto vertex = [&](glm::vec2 part) {
        mesh.vertices.push_back({glm::vec2(area.x, area.y) + part * area.size(),
                                 {window.x + part.x * window.width, window.y + (1 - part.y) * window.height}});
    };
    // Turns run clockwise from the top. Dividing by the longer side of the direction stretches it
    // to the edge of the square: a turn of 0.125 gives 1, 1, the upper right corner, and 0.25
    // gives 1, 0.5.
    const auto onEdge = [](float turn) {
        const float angle = turn * glm::radians(360.0f);
        const glm::vec2 way(std::sin(angle), std::cos(angle));
        return glm::vec2(0.5f) + way / (2 * std::max(std::abs(way.x), std::abs(way.y)));
    };
    // The turns at which the corners lie, with the start and end at the top. Between two of them
    // the edge is straight, so one triangle fills the piece. An amount of 0.5 needs three, ending
    // at 0.125, 0.375 and 0.5.
    constexpr float corners[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
    for (int i = 0; i < 5 && corners[i] < amount; ++i) {
        vertex({0.5f, 0.5f});
        vertex(onEdge(corners[i]));
        vertex(onEdge(std::min(corners[i + 1], amount)));
        // The middle again, since the mesh counts in quads of four vertices; the second triangle
        // of the quad has no area.
        vertex({0.5f, 0.5f});
        // Counted by hand because the vertices were added directly. It needs the run that `fill`
        // has begun.
        ++mesh.runs.back().quads;
    }
}

// Takes away what lies beyond a vertical (axis 0) or horizontal (axis 1) line.
void cut(Mesh &mesh, glm::length_t axis, float end) {
    for (std::size_t i = 0; i < mesh.vertices.size(); i += 4) {
        Mesh::Vertex *const corners = &mesh.vertices[i];
        // Corners 0 and 2 lie opposite each other, so together they give both ends on either axis.
        const float low = corners[0].position[axis], high = corners[2].position[axis];
        if (high <= end)
            continue;
        // The share of the quad that stays: from 0 to 100 with the line at 30 it is 0.3. A quad
        // wholly beyond the line gets 0 and shrinks to nothing, but stays in the mesh, so the
        // count of quads still holds.
        const float part = std::max(0.0f, (end - low) / (high - low));
        // Worked out before the loop, which changes corner 2 itself. The picture is cut with the
        // quad rather than squeezed.
        const float window = glm::mix(corners[0].window[axis], corners[2].window[axis], part);
        for (int corner = 0; corner < 4; ++corner)
            if (corners[corner].position[axis] == high) {
                corners[corner].position[axis] = glm::mix(low, high, part);
                corners[corner].window[axis] = window;
            }
    }
}

} // namespace

void Image::setSprite(const Ref<Sprite> &sprite) {
    if (sprite == _sprite)
        return;
    _sprite = sprite;
    rebuild();
    // The preferred size comes from the sprite, so the layout has to hear of another one.
    object().layoutChanged();
}

void Image::setKind(ImageKind kind) {
    _kind = kind;
    rebuild();
}

void Image::setFillAmount(float amount) {
    // Setting the same amount over and over costs no new mesh.
    if (amount == _fillAmount)
        return;
    _fillAmount = amount;
    rebuild();
}

void Image::setKeepAspect(bool keep) {
    _keepAspect = keep;
    rebuild();
}

void Image::setNativeSize() {
    if (_sprite)
        object().transform().setSize(_sprite->size);
}

float Image::preferredWidth() const {
    // -1 tells a missing sprite from one without width.
    return _sprite ? _sprite->size.x : -1;
}

float Image::preferredHeight(float) const {
    return _sprite ? _sprite->size.y : -1;
}

void Image::fieldsWritten() {
    rebuild();
}

Rect Image::place(const Rect &area) const {
    if (!_keepAspect || !_sprite || _sprite->size.x <= 0 || _sprite->size.y <= 0)
        return area;
    // The smaller factor fits both ways: a sprite of 50 by 50 in 200 by 100 is doubled to 100 by
    // 100.
    const glm::vec2 size = _sprite->size * std::min(area.width / _sprite->size.x, area.height / _sprite->size.y);
    const glm::vec2 room = area.size() - size;
    const glm::vec2 pivot = object().transform().pivot();
    // The pivot shares out the room that is left: with 100 to spare and a pivot of 0.5, the
    // picture moves 50 to the right.
    return {area.x + room.x * pivot.x, area.y + room.y * pivot.y, size.x, size.y};
}

void Image::fill(Mesh &mesh, const Rect &whole) {
    const float amount = _fillAmount > 0 ? std::min(_fillAmount, 1.0f) : 0; // not a number is 0 too
    const Rect area = place(whole);
    const Sprite *const sprite = _sprite.get();
    // Begun before the size is looked at, and without a sprite too, since `addSector` adds to the
    // latest run.
    mesh.begin(sprite ? sprite->texture : nullptr);
    if (area.width <= 0 || area.height <= 0)
        return;

    const Rect window = sprite ? sprite->window : Rect{0, 0, 1, 1};
    // The sector stretches the whole picture over the rectangle and pays no heed to borders.
    if (_kind == ImageKind::FilledRadial) {
        addSector(mesh, area, window, amount);
        return;
    }
    // The straight fills also get their borders here, and are cut afterwards across all slices.
    // Without a sprite, or without borders, one quad will do.
    if (sprite && _kind == ImageKind::Tiled)
        addTiles(mesh, area, *sprite);
    else if (sprite && _kind != ImageKind::Simple && sprite->border != glm::vec4(0))
        addNineSlice(mesh, area, *sprite);
    else
        mesh.quad(area, window);

    // Measured on the placed picture and not on the whole rectangle: from 10, with a width of 200
    // and an amount of 0.25, the line is at 60.
    if (_kind == ImageKind::FilledHorizontal)
        cut(mesh, 0, area.x + area.width * amount);
    else if (_kind == ImageKind::FilledVertical)
        cut(mesh, 1, area.y + area.height * amount);
}

} // namespace engine
