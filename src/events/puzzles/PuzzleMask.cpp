#include "events/puzzles/PuzzleMask.h"

#include "engine/base/Static.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/object/Resources.h"
#include "events/puzzles/Puzzle.h"

#include <array>
#include <map>

using namespace engine;

namespace {

constexpr int side = 512;
constexpr int pieces = Puzzle::Columns * Puzzle::Rows;
constexpr std::uint8_t opaque = 255;

Static<std::array<std::vector<std::uint32_t>, pieces>> pixelData;
Static<std::map<int, std::weak_ptr<PuzzleMask>>> masks;

// The places of the alpha bytes of the pixels that belong to a piece. Each piece is read once, when it is first shown.
const std::vector<std::uint32_t> &PixelData(int index) {
    std::vector<std::uint32_t> &places = (*pixelData)[std::size_t(index)];
    if (const auto texture = places.empty() ? PuzzleMask::OfPiece(index) : nullptr) {
        const Pixels pixels = texture->read();
        for (std::uint32_t alpha = 3; alpha < pixels.bytes.size(); alpha += 4)
            if (pixels.bytes[alpha] == opaque)
                places.push_back(alpha);
    }
    return places;
}

Ref<Texture> CreateMask(int id) {
    Pixels pixels{side, side, 4, std::vector<std::uint8_t>(side * side * 4, opaque)};
    for (std::size_t alpha = 3; alpha < pixels.bytes.size(); alpha += 4)
        pixels.bytes[alpha] = 0;
    for (int index = 0; index < pieces; ++index)
        if (id >> index & 1)
            for (const std::uint32_t alpha : PixelData(index))
                pixels.bytes.at(alpha) = opaque;
    return Texture::make(std::move(pixels));
}

} // namespace

std::shared_ptr<PuzzleMask> PuzzleMask::GetMask(int id) {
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
    if (_sprite)
        _sprite->destroy();
    if (_texture)
        _texture->destroy();
}
