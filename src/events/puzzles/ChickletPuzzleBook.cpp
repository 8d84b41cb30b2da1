#include "events/puzzles/ChickletPuzzleBook.h"

#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "events/puzzles/Puzzle.h"

using namespace engine;

static constexpr Colour HIDDEN_PUZZLE_COLOUR = Colour::rgb(0x501E05, 200 / 255.0f);

REGISTER(ChickletPuzzleBook, MonoChicklet) {
    field("_puzzleImage", &ChickletPuzzleBook::_puzzleImage).required();
}

REGISTER(ChickletPuzzleCompleted, MonoChicklet) {}

TieInDataSource ChickletPuzzleBook::process(TieInDataSource d) {
    const int active = d.getInt("active");
    if (active == 1 && Puzzle(d.getInt("id")).completions() > 0) {
        d.set("puzzleName", d.getString("name"));
        _puzzleImage->setColour(white);
    } else if (active == 1 || active == 0) {
        d.set("sprite", active == 1 ? d.getString("silhouette") : R"(["puzzles", "questionMark"])");
        _puzzleImage->setColour(HIDDEN_PUZZLE_COLOUR);
    }
    return d;
}
