/*
 * Sorts the player's old and new records in among the other rows, then numbers the list afresh.
 */
#include "postgame/leaderboard/Climb.h"

#include "data/rows/Reading.h"

#include <algorithm>

using namespace engine;

static int rankOf(const ValueMap &row) {
    return reading::integer(row["rank"]);
}

static bool standsAbove(const ValueMap &one, const ValueMap &other) {
    const double score = reading::as<double>(one["delta"]), otherScore = reading::as<double>(other["delta"]);
    // With equal scores the lower rank goes first, so the old record, whose rank is -1, leads its
    // ties.
    return score != otherScore ? score > otherScore : rankOf(one) < rankOf(other);
}

static ValueMap record(const Climb::Climber &me, int rank, double score, std::string_view mark) {
    ValueMap row{{"rank", rank}, {"name", me.name}, {"delta", score}, {"userid", me.id}, {"me", true}};
    row.set(mark, true);
    return row;
}

Climb::Climb(const ValueList &scores, const Climber &me) : myRecord(record(me, -1, me.previousScore, "myold")) {
    int myRank = 0;
    // The server's row for the player gives only its rank. The others are copied deep, because
    // their ranks change below.
    for (const Value &row : scores)
        if (convert::toText(row["objectid"]) == me.id)
            myRank = rankOf(row.map());
        else if (row.isMap())
            rows.push_back(row.map().deepCopy());
    rows.push_back(myRecord);
    rows.push_back(record(me, myRank, me.newScore, "mynew"));
    std::ranges::stable_sort(rows, standsAbove);

    const auto placeOf = [&](std::string_view mark) {
        return std::ranges::find_if(rows, [&](const ValueMap &row) { return row.has(mark); });
    };
    ValueMap arrival = *placeOf("mynew");
    // Neighbours mean that nobody stands between the two places, so one record is enough.
    if (std::abs(placeOf("myold") - placeOf("mynew")) == 1) {
        rows.erase(placeOf("mynew"));
        myRecord.set("rank", myRank);
        arrival = myRecord;
    }

    // Ranks -1, 3, 3, 7 become 1, 3, 4, 7.
    int previous = 0;
    for (ValueMap &row : rows) {
        previous = std::max(rankOf(row), previous + 1);
        row.set("rank", previous);
    }
    myNewRank = rankOf(arrival);
}
