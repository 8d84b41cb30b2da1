#include "gameserver/people/PieceGifts.h"

#include "engine/value/Pattern.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/people/Plans.h"
#include "gameserver/town/Puzzles.h"

#include <algorithm>

namespace gameserver {

namespace {

constexpr std::int64_t secondsToGive = 40; // for the first piece that was asked for, and again for each further one

// One who hasn't given a piece of this puzzle yet, and looked in last. 0 when there is none, or when there were enough.
std::int64_t nextGiver(const Command &command, const Run &run) {
    const auto hasGiven = [&](const Row *giver) { return giver->number("run") == run.id; };
    if (std::ranges::count_if(command.rows.all("server", command.player, "piece_givers"), hasGiven) >=
        command.setting("puzzle_gifts_of_neighbours"))
        return 0;
    std::int64_t next = 0;
    for (const Row *member : Club::of(command, command.player).members())
        if (const std::int64_t mate = member->number("userid");
            mate <= neighbours::highestId && !friends::isBlockedEitherWay(command, mate) &&
            !hasGiven(&command.secret("piece_givers", std::to_string(mate))) &&
            (!next || neighbours::lastSeen(command, mate) > neighbours::lastSeen(command, next)))
            next = mate;
    return next;
}

} // namespace

void pieceGifts::hear(const Command &command, std::string_view line) {
    static const engine::Pattern pieces(R"(\b[A-E][1-9]\b)");
    const auto run = command.calendar.running(EventType::Puzzle, command.now);
    if (!run)
        return;
    std::int64_t due = command.now;
    for (const auto &named : pieces.findAll(line)) {
        const Row *piece = puzzles::missingPiece(command, *run, named.text);
        if (!piece || command.secret(plans::pieces, piece->place().key).exists())
            continue;
        const std::int64_t giver = nextGiver(command, *run);
        if (!giver)
            return;
        command.secret("piece_givers", std::to_string(giver)).set("run", run->id);
        plans::make(command, plans::pieces, piece->place().key, giver, due += secondsToGive);
    }
}

void pieceGifts::settle(const Command &command) {
    constexpr std::int64_t longestWait = 60 * 60;
    plans::carryOutDue(command, plans::pieces, longestWait, [&](const Row &gift) {
        const std::int64_t giver = gift.number("neighbour");
        if (friends::isBlockedEitherWay(command, giver))
            return false;
        const Row &piece = command.row("collection_pieces", gift.place().key).add("amount", 1);
        if (Letter::makeRoom(command, command.player, giver))
            Letter{.body = keyOf(LetterText::GivenPiece),
                   .words = {{"giver", command.rows.at({"user", giver, "users", ""}).text("name")},
                             {"piece", puzzles::nameOf(piece)}},
                   .sender = giver,
                   .isTemplate = true}
                .post(command);
        return true;
    });
}

} // namespace gameserver
