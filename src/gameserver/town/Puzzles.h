#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The puzzle of a run is the row of "collections" that its subtype names. Pieces belong to the puzzle, not to the run:
// those that aren't used up are still there when it comes round again.
namespace gameserver {

class Command;
class Row;
struct Run;

namespace puzzles {

// Of a row of "collection_pieces": its place, "A1" to "E4", and the copies that the player's own picture doesn't need.
std::string nameOf(const Row &piece);
std::int64_t spareCopies(const Command &command, const Run &run, const Row &piece);

// The row of the piece at that place, if the player's picture still lacks it; else null.
Row *missingPiece(const Command &command, const Run &run, std::string_view name);

// Turns one waiting piece into a piece of that run's puzzle, and answers with its "itemIndex".
void revealPiece(Command &command, const Run &run);
// Takes one copy of each piece, pays the reward and answers with it. Refuses a second time in one run.
void complete(Command &command, const Run &run);
// For a run that is over: a puzzle that was whole and not claimed is completed, and its reward comes by letter.
void sendUnclaimedReward(const Command &command, const Run &run);
// Pays for a page of the book, once all its puzzles have been completed.
void claimPage(Command &command);

} // namespace puzzles
} // namespace gameserver
