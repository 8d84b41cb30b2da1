/*
 * Builds one loose piece by laying a piece-shaped mask over the whole picture. The same shape
 * serves as sprite for the mask and the outline, and the index gives the pivot that both turn on.
 */
#include "events/puzzles/SharedPuzzlePiece.h"

#include "contract/Puzzles.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/tables/TypeRow.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/object/Register.h"
#include "events/puzzles/Puzzle.h"
#include "events/puzzles/PuzzleMask.h"

using namespace engine;

REGISTER(SharedPuzzlePiece, Component) {
    field("_outline", &SharedPuzzlePiece::_outline).required();
    field("_puzzle", &SharedPuzzlePiece::_puzzle).required();
    field("_mask", &SharedPuzzlePiece::_mask).required();
}

Ref<SharedPuzzlePiece> SharedPuzzlePiece::Make(int collectionType, int index) {
    const auto piece = Helpers::create<SharedPuzzlePiece>("shared/sharedPuzzlePiece");
    piece->make(collectionType, index);
    return piece;
}

void SharedPuzzlePiece::make(int collectionType, int index) {
    _index = index;
    if (const auto type = Puzzle(collectionType).type())
        Helpers::SetContent(_puzzle, type->getString("sprite"));
    std::shared_ptr<Sprite> shape;
    // The deleter calls destroy() because the sprite is an engine object. Without a texture the
    // shape stays null, and both images get null.
    if (const auto texture = PuzzleMask::OfPiece(index))
        shape = {Sprite::make(texture).get(), [](Sprite *made) { made->destroy(); }};
    _mask->setSprite(shape.get(), shape);
    // Gets the bare pointer only; the shared owner goes to the mask.
    _outline->setSprite(shape.get());

    const int column = index % PuzzleGrid::columns, row = index / PuzzleGrid::columns;
    // Rows count from the top, pivots from the bottom, hence the 1 minus. In a grid of 4 columns
    // and 3 rows, index 6 is column 2, row 1, and its middle is (0.625, 0.5).
    const glm::vec2 middle((float(column) + 0.5f) / PuzzleGrid::columns, 1 - (float(row) + 0.5f) / PuzzleGrid::rows);
    object().transform().setPivot(middle);
    _outline->object().transform().setPivot(middle);
}

std::string SharedPuzzlePiece::coordinates() const {
    return Puzzle::puzzleIndexToName(_index);
}
