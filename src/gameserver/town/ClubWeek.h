#pragma once

#include "gameserver/people/Club.h"
#include "gameserver/town/Entry.h"

namespace gameserver {

// The club's part in one run of the weekly club event: its score, and what each member has done for it. The counters in
// a member's row hold only for the run that its "schedule_id" names.
class ClubWeek {
public:
    // The run that is on. Refuses a player who has no club.
    explicit ClubWeek(const Command &command);
    ClubWeek(const Command &command, const Run &run, std::int64_t member); // of any club, by one of its members

    const Command &command;
    const Club club;
    const Entry entry;

    // The member's row, with its counters at 0 if they were those of another run.
    Row &counters(std::int64_t member) const;
    // Points for the club, as the player's contribution.
    void score(std::int64_t points) const;
    // The player has turned a collection in: scores what "club_collection_points" gives for it today.
    void countCompletion() const;
    // Brings the counters of the neighbours in the club up to the clock.
    void updateNeighbours() const;

    // For a run that is over: each of the best clubs gets its cup, once for the whole town.
    static void awardCups(const Command &command, const Run &run);
    // For a run that begins: the same for the weeks before, at whose end nobody may have been there.
    static void catchUpOnCups(const Command &command, const Run &run);
    // For a run that is over: the player gets a medal for having scored for one of the best clubs.
    static void awardMedal(const Command &command, const Run &run);
};

} // namespace gameserver
