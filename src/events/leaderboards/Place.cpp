/*
 * Decides on a medal first, then fills a cell with either its picture or the grouped rank.
 */
#include "events/leaderboards/Place.h"

#include "core/values/Formatting.h"
#include "ui/binding/TieInDataSource.h"

int Place::medalOf(int rank, std::int64_t score) {
    // Rank 2 with a score of 0 gives 0.
    return score > 0 && rank >= 1 && rank <= 3 ? rank : 0;
}

void Place::fill(TieInDataSource &cell, int rank, std::int64_t score) {
    const int medal = medalOf(rank, score);
    cell.set("place", medal ? "" : Helpers::Grouped(rank));
    cell.set("hasMedal", medal != 0);
    cell.set("medal", medal ? "tournaments/medal" + std::to_string(medal) : "");
}
