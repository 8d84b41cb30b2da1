#include "gameserver/people/PieceGifts.h"

#include "engine/value/Pattern.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/town/Puzzles.h"

#include <algorithm>

namespace gameserver {

namespace {

constexpr std::int64_t secondsToGive = 40; // for the first piece that was asked for, and again for each further one

// One who hasn't given a piece of this puzzle yet, and looked in last. 0 when there is none.
std::int64_t nextGiver(const Command &command, const Run &run) {
    std::int64_t given = 0, next = 0;
    for (const Row *member : Club::of(command, command.player).members()) {
        const std::int64_t mate = member->number("userid");
        if (mate > neighbours::highestId)
            continue;
        if (command.secret("piece_givers", std::to_string(mate)).number("run") == run.id)
            ++given;
        else if (!friends::isBlockedEitherWay(command, mate) &&
                 (!next || neighbours::lastSeen(command, mate) > neighbours::lastSeen(command, next)))
            next = mate;
    }
    return given < command.setting("puzzle_gifts_of_neighbours") ? next : 0;
}

void give(const Command &command, std::string_view name) {
    const auto run = command.calendar.running(EventType::Puzzle, command.now);
    Row *piece = run ? puzzles::missingPiece(command, *run, name) : nullptr;
    const std::int64_t giver = piece ? nextGiver(command, *run) : 0;
    if (!giver)
        return;
    command.secret("piece_givers", std::to_string(giver)).set("run", run->id);
    piece->add("amount", 1);
    friends::show(command, giver);
    if (Letter::makeRoom(command, command.player))
        Letter{.body = keyOf(LetterText::GivenPiece),
               .words = {{"giver", command.rows.at({"user", giver, "users", ""}).text("name")}, {"piece", name}},
               .sender = giver,
               .isTemplate = true}
            .post(command);
}

} // namespace

void pieceGifts::hear(Rows &rows, std::int64_t player, std::string_view line, std::int64_t now) {
    static const engine::Pattern pieces(R"(\b[A-E][1-9]\b)");
    std::int64_t due = now;
    for (const auto &piece : pieces.findAll(line))
        if (Row &wish = rows.at({"server", player, "piece_wishes", std::string(piece.text)}); !wish.exists())
            wish.set("piece", piece.text).set("due", due += secondsToGive);
}

void pieceGifts::settle(const Command &command) {
    constexpr std::int64_t longestWait = 45 * secondsToGive; // when a line names every piece that there can be
    for (Row *wish : command.rows.all("server", command.player, "piece_wishes")) {
        // A longer wait means that the clock was put back.
        if (const std::int64_t left = wish->number("due") - command.now; 0 < left && left <= longestWait)
            continue;
        give(command, wish->text("piece"));
        command.rows.remove(*wish);
    }
}

} // namespace gameserver
