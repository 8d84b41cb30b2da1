#pragma once

// Events in which players gather the rows of "collection_items" whose "collection_id" is the run's subtype. The items
// lie on the cards of a game, and belong to the run: the next one begins with none.
namespace gameserver {

class Command;
class Row;
struct Run;

namespace collections {

// Draws the items of a game that begins, for every collection that runs. Notes them in the game's row, and
// answers with them as "collectionPieces".
void layItems(Command &command, Row &game);
// Credits the report's "collectedItems", as far as they were laid.
void creditItems(const Command &command, const Row &game);
// Takes what the run's collection requires of each item, and pays. Refuses beyond its "event_max".
void turnIn(Command &command, const Run &run);
// Takes away the items of runs that are over. Full sets among them are paid by letter.
void scrapItems(Command &command);

// For a run that begins: its turn-ins count from 0.
void begin(const Command &command, const Run &run);
// For one that goes on, since the clock that had ended it was wrong: its items and turn-ins are back.
void resume(const Command &command, const Run &run);
// For a run that is over: what could have been turned in is, and the payouts come by letter.
void sendUnclaimedPayouts(const Command &command, const Run &run);

// The goal of all players together. Each win scores 1; at the end, whoever has scored gets a letter for each tier that
// the sum has reached.
void countWinForAll(const Command &command);
void settleGoals(const Command &command);

} // namespace collections
} // namespace gameserver
