/*
 * Turns waiting pieces into owned ones by a weighted draw, and a whole set into a payout, once for
 * each run. A player claims it during the run through complete, or gets it by letter through
 * sendUnclaimedReward. Both go through countCompletion, whose mark of the run stops a second
 * payout and also decides which copies are spare. Pages of the book are paid from the completions
 * counted there.
 */
#include "gameserver/town/Puzzles.h"

#include "contract/Puzzles.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/town/ClubWeek.h"

#include <algorithm>

namespace gameserver::puzzles {

namespace {

engine::Value cellOf(const Command &command, const Run &run, std::string_view column) {
    return command.tables.cell("collections", run.subtype, column);
}

// One row for each piece, in the order of their indexes.
std::vector<Row *> piecesOf(const Command &command, const Run &run) {
    std::vector<Row *> pieces;
    for (int index = 0; index < cellOf(command, run, "piece_count").integer(); ++index)
        pieces.push_back(
            &command.row("collection_pieces", std::to_string(run.subtype) + "|" + std::to_string(index) + "|0"));
    return pieces;
}

Row &progressOf(const Command &command, const Run &run) {
    return command.row("collections", std::to_string(run.subtype));
}

bool isClaimed(const Command &command, const Run &run) {
    // The row is shared by all runs of the same subtype. Comparing with the run's id opens the
    // puzzle again for the next run without a reset.
    return progressOf(command, run).number("last_completion_event") == run.id;
}

bool isWhole(const Command &command, const Run &run) {
    const std::vector<Row *> pieces = piecesOf(command, run);
    // Without the check for emptiness, a puzzle with no pieces would count as whole.
    return !pieces.empty() && std::ranges::all_of(pieces, [](const Row *piece) { return piece->number("amount") > 0; });
}

// The streak counts the puzzles that were completed without leaving one out.
void countCompletion(const Command &command, const Run &run) {
    // Uses up one copy of each piece, so callers must have checked that the puzzle is whole, or
    // amounts would fall below 0.
    for (Row *piece : piecesOf(command, run))
        piece->add("amount", -1);
    progressOf(command, run)
        .add("completions", 1)
        .set("event_completion_count", 1)
        .set("last_completion_event", run.id);

    // The streak goes on only if the last completed run is the latest one that began before this.
    // Whoever completes the first and third of three puzzles starts again at 1. The old run must
    // be read before it is replaced below.
    Row &last = command.secret("last_puzzle");
    const auto before = command.calendar.latest(EventType::Puzzle, run.start - 1);
    const bool goesOn = before && last.number("run") == before->id;
    command.personal().set("puzzle_streak", goesOn ? command.personal().number("puzzle_streak") + 1 : 1);
    last.set("run", run.id);
}

// A member's puzzle scores in the club week in which it was completed, unless that is over and its places are settled.
// Returns the points; nothing for a player without a club.
std::optional<std::int64_t> countForClub(const Command &command, std::int64_t completed) {
    const Club club = Club::of(command, command.player);
    if (club.id == 0)
        return std::nullopt;
    club.info().add("puzzle_completed_count", 1);
    // The week is looked up by the time of completion but must still be open now. Without one, a
    // club member gets 0 points, which differs from having no club.
    const auto week = command.calendar.running(EventType::ClubCollection, completed);
    const std::int64_t points = week && command.now < week->end ? command.setting("puzzle_club_points") : 0;
    if (points > 0)
        ClubWeek(command).score(points);
    return points;
}

} // namespace

std::string nameOf(const Row &piece) {
    return PuzzleGrid::nameOf(piece.number("generic_index"));
}

std::int64_t spareCopies(const Command &command, const Run &run, const Row &piece) {
    // Until the puzzle is claimed, one copy is kept for it. Three copies leave 2 spare; claiming
    // uses one up, and the remaining 2 are still spare. A missing piece gives -1 before the claim.
    return piece.number("amount") - (isClaimed(command, run) ? 0 : 1);
}

Row *missingPiece(const Command &command, const Run &run, std::string_view name) {
    // After the claim nothing is missing, even where the amount has fallen to 0.
    if (!isClaimed(command, run))
        for (Row *piece : piecesOf(command, run))
            if (piece->number("amount") == 0 && nameOf(*piece) == name)
                return piece;
    return nullptr;
}

void revealPiece(Command &command, const Run &run) {
    Row &waiting = command.row(Currency::PuzzlePieces);
    Command::require(waiting.number("amount") > 0, "nothing is waiting");

    const std::vector<Row *> pieces = piecesOf(command, run);
    Command::require(!pieces.empty(), "the puzzle has no pieces");
    // At least 1, so that a missing piece can always be drawn. With a weight of 3 and one of four
    // pieces missing, there are 6 lots, and 3 of them are for the missing one.
    const auto lotsOfMissing = std::size_t(std::max<std::int64_t>(1, command.setting("puzzle_missing_piece_weight")));
    std::vector<std::size_t> lots;
    for (std::size_t index = 0; index < pieces.size(); ++index)
        lots.insert(lots.end(), pieces[index]->number("amount") > 0 ? 1 : lotsOfMissing, index);
    const std::size_t drawn = engine::Random::global().pick(lots);

    waiting.add("amount", -1);
    pieces[drawn]->add("amount", 1);
    // The place in the list is also the piece's index, as piecesOf builds it in that order.
    command.answer("itemIndex", int(drawn));
}

void complete(Command &command, const Run &run) {
    Command::requireUnclaimed(!isClaimed(command, run));
    Command::require(isWhole(command, run), "pieces are missing");
    // Must follow both checks: it sets the mark and takes the pieces that they look at.
    countCompletion(command, run);
    if (const auto points = countForClub(command, command.now))
        command.answer("clubPoints", *points);
    const engine::Value payout = cellOf(command, run, "payout");
    command.pay(readAmounts(payout));
    command.answer("paid", engine::json::decode(payout.text()));
}

void sendUnclaimedReward(const Command &command, const Run &run) {
    if (isClaimed(command, run) || !isWhole(command, run))
        return;
    countCompletion(command, run);
    // The last second of the run stands for the time of completion, however late the player comes
    // back.
    countForClub(command, run.end - 1);
    Letter{.body = keyOf(LetterText::Puzzle), .attachment = cellOf(command, run, "payout"), .time = run.end}.post(
        command);
}

void claimPage(Command &command) {
    const engine::Value page = command.offer("collection_groups", "collectionGroupType");
    Row &own = command.row("collection_groups", std::to_string(page["id"].integer()));
    Command::require(page["active"].integer() == 1, "not in the book");
    Command::requireUnclaimed(own.number("claimed") == 0);
    // A completion in whichever run is enough, since the count is kept across runs.
    for (const auto [id, puzzle] : command.tables.rows("collections"))
        if (puzzle["collection_group"] == page["id"])
            Command::require(command.row("collections", id).number("completions") > 0, "not reached");
    own.set("claimed", 1);
    command.pay(readAmounts(page["payout"]));
}

} // namespace gameserver::puzzles
