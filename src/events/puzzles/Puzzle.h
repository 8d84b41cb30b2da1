#pragma once

#include "events/schedule/EventSync.h"

class MarrowenRow;
class MarrowenRowSet;

// A puzzle in one run of the puzzle event, and how far the player is with it. It keeps only the two ids; every answer
// is read from the player's rows. A piece is known by its index, which counts row by row from the upper left corner.
//
//     if (const auto event = Puzzle::RunningEvent(); event && Puzzle(*event).hasAllPieces())
class Puzzle {
public:
    using Piece = std::shared_ptr<MarrowenRow>; // a row of "collection_pieces"
    using Pieces = std::vector<Piece>;

    // The one that a developer has forced, or else the first that runs; null when none does.
    static EventSync::EventRef RunningEvent();
    static std::string puzzleIndexToName(int index);         // "A1" to "E4"
    static bool sortByIndex(const Piece &a, const Piece &b); // the order A1, A2, … E4
    static std::shared_ptr<MarrowenRowSet> PiecesOfPlayer(); // of all puzzles

    explicit Puzzle(const EventSync::Event &event) : Puzzle(event.subType(), event.id()) {}
    explicit Puzzle(int id, int eventId = 0) : _id(id), _eventId(eventId) {}

    int id() const { return _id; }
    std::shared_ptr<TypeRow> type() const; // its row of "collections"; null when there is none
    int pieceCount() const;

    bool hasClaimed() const; // completed in this run
    int completions() const; // in all runs
    int found() const;       // different pieces
    bool hasAllPieces() const { return found() >= pieceCount(); }

    Piece piece(int index) const; // made empty when the player has none
    int copies(int index) const;
    int extraCopies(int index) const; // beyond the one in the picture; all, once the puzzle is claimed
    Pieces piecesWithMoreThan(int amount) const;
    // The names of the first so many missing pieces, as " A2, B1, C1."; empty when there is none to name.
    std::string listMissing(int most) const;

private:
    int progress(std::string_view column) const;

    int _id;
    int _eventId;
};

// The pages of the puzzle book, which are the rows of "collection_groups".
namespace PuzzlePage {
std::vector<std::shared_ptr<TypeRow>> puzzles(int pageId);
bool isComplete(int pageId); // each of its puzzles was completed at some time
int claimed(int pageId);     // 0 until its reward was taken
} // namespace PuzzlePage
