#pragma once

#include "contract/Clubs.h"
#include "engine/value/Value.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace gameserver {

class Command;
class Row;

using JoinRule = ::JoinRule::Rule;

// A club's rows, which the game knows as the object "alliance". What a command changes in the player's own club reaches
// the game by itself. Of any other club the game gets only what is shown, and never passcode or news.
//
//     const Club club = Club::own(command);
//     club.member(command.player).add("draws", 1);
class Club {
public:
    Club(const Command &command, std::int64_t id) : command(command), id(id) {}
    // Of the player who sent the command; refuses one who has none.
    static Club own(const Command &command);
    // Its id is 0 for a player who has none.
    static Club of(const Command &command, std::int64_t player);
    // The club for whose result a run with that end pays the player: being sent away afterwards takes no prize.
    static Club payingAt(const Command &command, std::int64_t player, std::int64_t end);
    // A closed one without members. The clubs of the neighbours bring their ids; others get the next free one.
    static Club found(const Command &command, const std::string &name, std::int64_t id = 0);

    const Command &command;
    const std::int64_t id;

    // False again once the last member has left. Only its name stays then, for old leaderboards.
    bool exists() const;
    Row &row(std::string_view rowSet, std::string_view key = {}) const;
    Row &info() const { return row("alliances"); }    // name, description, join_rules: for everybody
    Row &personal() const { return row("personal"); } // passcode and news: for members
    JoinRule joinRule() const;

    // The row doesn't exist for an outsider.
    Row &member(std::int64_t player) const { return row("members", std::to_string(player)); }
    // The same, or "schedule_id" and "event_score" as they stood, for one who hasn't learnt of being sent away yet.
    const Row &lastRecordOf(std::int64_t player) const;
    std::vector<Row *> members() const;
    std::int64_t freeSeats() const;
    // A row of "alliance_ranks"; none for a rank that it lacks, which grants nothing.
    engine::Value rank(std::int64_t rank) const;
    bool hasRoomAt(std::int64_t rank) const;

    // These check no right and no rule.
    void admit(std::int64_t player, std::int64_t rank = lowestClubRank) const;
    void dismiss(std::int64_t player) const;
    void setRank(Row &member, std::int64_t rank) const;
    void rename(const std::string &name) const;
    void setJoinRule(JoinRule rule) const;
    void setPasscode(const std::string &passcode) const;
    void setNews(const std::string &news, std::int64_t author) const;

    // The game gets all rows that the player may see, and the members' own rows "users".
    void send() const;
    // The neighbours among the members come and go with the clock.
    void updateNeighbours() const;

    // Letter case doesn't count. 0 when there is none.
    static std::int64_t withName(const Command &command, std::string_view name);
    static std::int64_t withPasscode(const Command &command, std::string_view passcode);
    // At most so many ids of those whose name contains the text, and of those that anybody can join now: if there are
    // more, of the largest.
    static std::vector<std::int64_t> search(const Command &command, std::string_view text, std::int64_t most);
    static std::vector<std::int64_t> welcoming(const Command &command, std::int64_t most);

    // Before each command, after the ended runs are paid: the club sees that its member is there, and a player who was
    // sent away learns of it.
    static void settle(const Command &command);

private:
    void dissolve() const;
    void noteWhetherWelcoming() const;
};

} // namespace gameserver
