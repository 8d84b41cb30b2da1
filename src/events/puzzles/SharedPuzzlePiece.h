#pragma once

#include "engine/object/Component.h"

namespace engine {
class Image;
class Mask;
} // namespace engine

// One piece of a puzzle: the whole picture, seen through the shape of that piece. Its rectangle is the whole picture's,
// and its pivot the middle of the piece, so that it moves and grows like a loose piece.
class SharedPuzzlePiece : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedPuzzlePiece> Make(int collectionType, int index);
    void make(int collectionType, int index);

    std::string coordinates() const; // such as "C2"

private:
    engine::Ref<engine::Image> _outline; // its cardboard edge
    engine::Ref<engine::Image> _puzzle;
    engine::Ref<engine::Mask> _mask;

    int _index = 0;
};
