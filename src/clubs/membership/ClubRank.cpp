/*
 * Answers what a club rank allows and what is due for its holders, by comparing a member's row
 * with the rank's row of "alliance_ranks". The row is looked up once, on construction, and the
 * rules read its columns through number(), which turns a missing row or column into 0.
 */
#include "clubs/membership/ClubRank.h"

#include "clubs/membership/Alliance.h"
#include "contract/Clubs.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"

#include <algorithm>

namespace {

bool isMe(const MarrowenRow &member) {
    return member.getString("userid") == Game::Me()->id();
}

std::int64_t secondsSince(const MarrowenRow &member, std::string_view column) {
    return std::int64_t(ServerTime::Now()) - member.getInt(column);
}

} // namespace

ClubRank::ClubRank(int id) : _id(id), _row(TypeSelect::Select("alliance_ranks", id)) {}

ClubRank ClubRank::Of(const MarrowenRow &member) {
    return ClubRank(member.getInt("rank"));
}

std::string ClubRank::name() const {
    return _row ? _row->getString("name") : "";
}

int ClubRank::number(std::string_view column) const {
    return _row && _row->hasColumn(column) ? _row->getInt(column) : 0;
}

// Counts over the club's members as they are now, so the result changes with their rows.
int ClubRank::holdersIn(const Alliance &club) const {
    return int(std::ranges::count(club.members(), _id, [](const auto &member) { return member->getInt("rank"); }));
}

bool ClubRank::mayKick(const MarrowenRow &member) const {
    return _row && !isMe(member) && member.getInt("rank") <= number("can_demote_at");
}

bool ClubRank::mayDemote(const MarrowenRow &member) const {
    return mayKick(member) && member.getInt("rank") > lowestClubRank;
}

// The limit is the rank after the promotion: with "can_promote_to" 3, a member of rank 2 may rise
// to 3, but one of rank 3 may not rise further.
bool ClubRank::mayPromote(const MarrowenRow &member) const {
    return _row && !isMe(member) && member.getInt("rank") < number("can_promote_to");
}

// With "max_count" 1, a sole holder of rank 4 who promotes a member of rank 3 loses the place, as
// 1 >= 1. A "max_count" of -1 means no limit.
bool ClubRank::isLostByPromoting(const MarrowenRow &member, const Alliance &club) const {
    const int most = number("max_count");
    return _row && _id == member.getInt("rank") + 1 && most != -1 && holdersIn(club) >= most;
}

bool ClubRank::kicksAsIdle(const MarrowenRow &member) const {
    return number("idle_kick") > 0 && secondsSince(member, "last_active") > number("idle_kick");
}

// Here 0 is a real limit, unlike in kicksAsIdle, and a negative value turns the rule off. So the
// row has to be tested too, or the 0 of a missing row would demote.
bool ClubRank::demotesAsIdle(const MarrowenRow &member) const {
    return _row && number("idle_demote") >= 0 && secondsSince(member, "last_active") > number("idle_demote");
}

// The next rank must have a row, so nobody rises past the last one.
bool ClubRank::promotesByTime(const MarrowenRow &member) const {
    return number("auto_promote") > 0 && secondsSince(member, "rank_time") > number("auto_promote") &&
           ClubRank(_id + 1)._row;
}

bool ClubRank::needsFilling(const Alliance &club) const {
    return holdersIn(club) < number("min_count") &&
           std::ranges::any_of(club.members(), [this](const auto &member) { return member->getInt("rank") < _id; });
}
