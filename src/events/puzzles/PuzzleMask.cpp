/*
 * Builds one alpha picture from the shapes of several pieces. Each shape is read from its texture
 * once and kept as stretches of opaque pixels, so that further masks only have to fill in runs of
 * bytes. Finished masks are shared through a map of weak pointers, which does not keep them alive.
 */
#include "events/puzzles/PuzzleMask.h"

#include "contract/Puzzles.h"
#include "engine/base/Static.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/object/Resources.h"
#include "events/puzzles/Puzzle.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>

using namespace engine;

namespace {

constexpr int side = 512;
constexpr int pieces = PuzzleGrid::columns * PuzzleGrid::rows;
constexpr std::uint8_t opaque = 255;

// Neighbouring pixels that belong to a piece, counted row by row through the whole picture.
struct Stretch {
    int first, length;
};
using Shape = std::vector<Stretch>;

Static<std::array<std::optional<Shape>, pieces>> pixelData; // a few kilobytes a piece, so they are kept
Static<std::map<int, std::weak_ptr<PuzzleMask>>> masks;

Shape readShape(int index) {
    Shape shape;
    const auto texture = PuzzleMask::OfPiece(index);
    // An unusable texture gives an empty shape. That is kept as well, so it is not loaded again
    // and the piece stays out of the mask.
    if (!texture || texture->width() != side || texture->height() != side)
        return shape;
    const Pixels pixels = texture->read();
    const std::uint8_t *alpha = &pixels.bytes[3];
    for (int place = 0; place < side * side; ++place, alpha += 4) {
        if (*alpha != opaque)
            continue;
        // Opaque pixels at 10, 11, 12 and 40 become {10, 3} and {40, 1}. A stretch may run on from
        // the end of one row into the next.
        if (shape.empty() || shape.back().first + shape.back().length != place)
            shape.push_back({place, 0});
        ++shape.back().length;
    }
    return shape;
}

const Shape &PixelData(int index) {
    std::optional<Shape> &shape = (*pixelData)[std::size_t(index)];
    if (!shape)
        shape = readShape(index);
    return *shape;
}

Ref<Texture> CreateMask(int id) {
    Pixels alphas{side, side, 1, std::vector<std::uint8_t>(side * side)};
    for (int index = 0; index < pieces; ++index)
        if (id >> index & 1)
            for (const Stretch &stretch : PixelData(index))
                std::fill_n(alphas.bytes.begin() + stretch.first, stretch.length, opaque);
    return Texture::make(std::move(alphas));
}

} // namespace

bool PuzzleMask::Prepare(int id) {
    int unread = 0;
    // Reads only the first unread piece but counts them all. With three unread the calls see 3, 2
    // and 1, and the third returns true because it has just read the last.
    for (int index = 0; index < pieces; ++index)
        if (id >> index & 1 && !(*pixelData)[std::size_t(index)] && ++unread == 1)
            PixelData(index);
    return unread <= 1;
}

std::shared_ptr<PuzzleMask> PuzzleMask::GetMask(int id) {
    // Drops the entries of freed masks, or the map would keep one for every id ever asked for.
    std::erase_if(*masks, [](const auto &entry) { return entry.second.expired(); });
    auto mask = (*masks)[id].lock();
    if (!mask)
        (*masks)[id] = mask = std::make_shared<PuzzleMask>(id);
    return mask;
}

Ref<Texture> PuzzleMask::OfPiece(int index) {
    return Resources::load<Texture>("puzzleMask/puzzle_" + std::to_string(index));
}

PuzzleMask::PuzzleMask(int id) : _texture(CreateMask(id)), _sprite(Sprite::make(_texture)) {}

PuzzleMask::~PuzzleMask() {
    // The sprite goes first, as it was made from the texture.
    if (_sprite)
        _sprite->destroy();
    if (_texture)
        _texture->destroy();
}
