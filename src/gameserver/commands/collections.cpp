// Handing in what was collected in an event. A puzzle is one kind of collection.
#include "gameserver/town/Collections.h"
#include "contract/Puzzles.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/town/Puzzles.h"

namespace gameserver {

namespace {

// The type of the event that runs for the collection says what completing it takes.
void completeCollection(Command &command) {
    const std::int64_t collection = command.offer("collections", "collectionType")["id"].integer();
    for (const Run &run : command.calendar.running(command.now)) {
        if (run.subtype == collection && run.type == EventType::Puzzle)
            return puzzles::complete(command, run);
        if (run.subtype == collection && run.type == EventType::PlayerCollection)
            return collections::turnIn(command, run);
    }
    throw Refusal("no such event is running");
}

void convertPiece(Command &command) {
    Command::require(command.number("collectionConversionType") == waitingPieces, "no such conversion");
    puzzles::revealPiece(command, command.running(EventType::Puzzle));
}

} // namespace

static const Handlers handlers{
    {"CollectionComplete", completeCollection},
    {"CollectionConvert", convertPiece},
    {"CollectionGroupClaim", puzzles::claimPage},
    {"CollectionItemScrap", collections::scrapItems},
};

} // namespace gameserver
