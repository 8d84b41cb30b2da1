#pragma once

#include "engine/object/Ref.h"

#include <memory>

namespace engine {
class Sprite;
class Texture;
} // namespace engine

// The shape of some pieces of a puzzle, as a picture for a `Mask`. All views that show the same pieces share one, and
// it is freed with the last of them.
class PuzzleMask {
public:
    // Bit i of the id stands for piece i.
    static std::shared_ptr<PuzzleMask> GetMask(int id);
    // Reading the shapes of many pieces would make one frame long. This reads the next one that the mask needs, and
    // tells whether all are there; call it once a frame until they are.
    static bool Prepare(int id);
    // The shape of one piece at its place in the picture; null for an index that no puzzle has.
    static engine::Ref<engine::Texture> OfPiece(int index);

    explicit PuzzleMask(int id);
    PuzzleMask(const PuzzleMask &) = delete;
    PuzzleMask &operator=(const PuzzleMask &) = delete;
    ~PuzzleMask();

    const engine::Ref<engine::Sprite> &sprite() const { return _sprite; }

private:
    engine::Ref<engine::Texture> _texture;
    engine::Ref<engine::Sprite> _sprite;
};
