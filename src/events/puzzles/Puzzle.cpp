/*
 * Answers questions about a puzzle from the player's row sets and the "collections" table, and
 * keeps no copy of them, so an answer is as fresh as the rows. Most numbers go through
 * `cellOfPlayer`, where a row that does not exist reads as 0. The functions of `PuzzlePage` build
 * on the same reads for a whole page.
 */
#include "events/puzzles/Puzzle.h"

#include "contract/Puzzles.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"

#include <algorithm>

using namespace engine;

static int cellOfPlayer(std::string_view rowSet, const MarrowenRowSet::KeyParts &key, std::string_view column) {
    const auto row = (*Game::Me())[rowSet]->get(key);
    return row ? row->getInt(column) : 0;
}

EventSync::EventRef Puzzle::RunningEvent() {
    const auto sync = Game::Context<EventSync>();
    // A forced event counts only while it is among the current ones; otherwise a developer gets
    // the same event as everyone else.
    if (sync && Game::Me()->isDev())
        for (const auto &event : sync->findCurrentEvents(EventType::Puzzle))
            if (event->id() == Game::Me()->getInt("force_collection"))
                return event;
    return EventSync::Current(EventType::Puzzle);
}

std::string Puzzle::puzzleIndexToName(int index) {
    return PuzzleGrid::nameOf(index);
}

bool Puzzle::sortByIndex(const Piece &a, const Piece &b) {
    // Compares the names as text, not the indexes. That gives the right order while the number has
    // one digit: "A10" would come before "A2".
    return puzzleIndexToName(a->getInt("generic_index")) < puzzleIndexToName(b->getInt("generic_index"));
}

std::shared_ptr<MarrowenRowSet> Puzzle::PiecesOfPlayer() {
    return (*Game::Me())["collection_pieces"];
}

std::shared_ptr<TypeRow> Puzzle::type() const {
    return TypeSelect::Select("collections", _id);
}

int Puzzle::pieceCount() const {
    const auto row = type();
    return row ? row->getInt("piece_count") : 0;
}

int Puzzle::progress(std::string_view column) const {
    return cellOfPlayer("collections", {_id}, column);
}

bool Puzzle::hasClaimed() const {
    // Without an event the id is 0, and so is the progress of a missing row; the first test keeps
    // these two from matching.
    return _eventId != 0 && progress("last_completion_event") == _eventId;
}

int Puzzle::completions() const {
    return progress("completions");
}

int Puzzle::found() const {
    // Counts rows, not amounts: five copies of one piece count once.
    return int(piecesWithMoreThan(0).size());
}

Puzzle::Piece Puzzle::piece(int index) const {
    return PiecesOfPlayer()->getOrCreate({_id, index, 0});
}

int Puzzle::copies(int index) const {
    return cellOfPlayer("collection_pieces", {_id, index, 0}, "amount");
}

int Puzzle::extraCopies(int index) const {
    // Three copies give 2 before the claim and 3 after it. A piece that the player lacks gives -1
    // before the claim, so callers must not expect 0 as the least.
    return copies(index) - (hasClaimed() ? 0 : 1);
}

Puzzle::Pieces Puzzle::piecesWithMoreThan(int amount) const {
    return PiecesOfPlayer()->where("collection_type", "=", _id)->where("amount", ">", amount)->rows();
}

std::string Puzzle::listMissing(int most) const {
    std::vector<std::string> names;
    // Stops at the first `most` missing pieces in order of index. They are sorted by name only
    // afterwards, so these need not be the first names of all that are missing.
    for (int index = 0; index < pieceCount() && int(names.size()) < most; ++index)
        if (copies(index) == 0)
            names.push_back(puzzleIndexToName(index));
    std::ranges::sort(names);
    std::string list;
    // `name` refers into the vector, so its address tells whether it is the last one, which gets
    // the full stop.
    for (const std::string &name : names)
        list += " " + name + (&name == &names.back() ? "." : ",");
    return list;
}

std::vector<std::shared_ptr<TypeRow>> PuzzlePage::puzzles(int pageId) {
    return TypeSelect::Select("collections")->where("collection_group", "=", pageId)->rows();
}

bool PuzzlePage::isComplete(int pageId) {
    // A page without puzzles counts as complete, since there is none to fail the test.
    return std::ranges::all_of(puzzles(pageId), [](const auto &row) { return Puzzle(row->id()).completions() != 0; });
}

int PuzzlePage::claimed(int pageId) {
    return cellOfPlayer("collection_groups", {pageId}, "claimed");
}
