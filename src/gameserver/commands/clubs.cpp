// Founding, finding, joining and running a club. What a rank may do stands in the table "alliance_ranks".
#include "engine/value/Unicode.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/PlainText.h"
#include "gameserver/town/ClubWeek.h"
#include "gameserver/town/Leaderboard.h"

#include <algorithm>
#include <random>
#include <tuple>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;
namespace unicode = engine::unicode;

namespace {

// What the player typed, fit for others to see and no longer than the setting allows.
std::string typed(const Command &command, std::string_view parameter, std::string_view longest) {
    // Trimmed a second time at the end, since cutting or plainText may leave a space at the edge.
    // The length limit is a setting's name, not a number.
    const std::string text = unicode::clean(command.text(parameter));
    return std::string(
        unicode::trimmed(plainText(unicode::cut(unicode::trimmed(text), std::size_t(command.setting(longest))))));
}

// Renaming passes the club's own id, so that the name it bears already doesn't count as taken. A
// new club passes none, and 0 equals no bearer's id.
std::string typedName(const Command &command, int codeIfTaken, std::int64_t club = 0) {
    const std::string name(unicode::trimmed(oneLine(typed(command, "name", "alliance_name_max"), limits::nameLength)));
    // Measured after cleaning and trimming, so that spaces around a name don't help it to the
    // least length.
    if (std::int64_t(unicode::length(name)) < command.setting("alliance_name_min"))
        throw Refusal("the name is too short", AnswerCode::ClubNameRefused);
    if (const std::int64_t bearer = Club::withName(command, name); bearer && bearer != club)
        throw Refusal("the name is taken", codeIfTaken);
    return name;
}

JoinRule chosenRule(const Command &command) {
    const std::int64_t rule = command.number("joinRules");
    // Checked before the cast, so that no number outside the enumeration becomes a JoinRule.
    Command::require(rule >= int(JoinRule::Open) && rule <= int(JoinRule::Closed), "no such join rule");
    return JoinRule(rule);
}

// Without vowels, so that it spells no word, and without signs that look alike.
std::string newPasscode(const Command &command) {
    constexpr std::string_view signs = "BCDFGHJKMNPQRTVWXZ234679";
    std::random_device chance; // the system's own source
    // Six of 24 signs make 191,102,976 passcodes. One that a club has already is drawn again,
    // because the passcode alone has to lead to a single club.
    std::string passcode(6, ' ');
    do
        std::ranges::generate(passcode, [&] { return signs[chance() % signs.size()]; });
    while (Club::withPasscode(command, passcode));
    return passcode;
}

// Who tries one wrong passcode after the other finds no club with the later ones.
std::int64_t unlockedBy(const Command &command, std::string_view passcode) {
    // An empty text is no attempt and costs nothing.
    if (passcode.empty())
        return 0;
    Row &tried = command.secret("passcodes");
    // Counted before the passcode is looked up. Beyond the limit even a right one gives 0, the
    // same answer as a wrong one.
    const bool mayTry = tried.countInHour(command.now) <= limits::passcodesOfPlayerAndHour;
    const std::int64_t club = mayTry ? Club::withPasscode(command, passcode) : 0;
    // A right passcode takes its count back, so that only failures use up the hour.
    if (club)
        tried.add("count", -1);
    // Joining comes here before it admits the player, so that this save runs ahead of the changes
    // that a later refusal has to undo.
    command.rows.save(); // it counts even if the command is refused
    return club;
}

std::int64_t highestRank(const Command &command) {
    // With an empty table the lowest rank is also the highest.
    std::int64_t highest = lowestClubRank;
    for (const auto [id, rank] : command.tables.rows("alliance_ranks"))
        highest = std::max(highest, rank["id"].integer());
    return highest;
}

// Of the player's rank.
std::int64_t right(const Club &club, std::string_view column) {
    return club.rank(club.member(club.command.player).number("rank"))[column].integer();
}

void requireRight(const Club &club, std::string_view column) {
    Command::require(right(club, column) == 1, "the rank doesn't allow it");
}

// Upkeep. Any member may ask for it: what is due follows from the server's own rows.

std::int64_t idleTime(const Club &club, const Row &member) {
    return club.command.now - member.number("last_active");
}

bool isTooIdleFor(const Club &club, const Row &member, std::int64_t rank) {
    // A negative limit means that nobody is too idle for the rank, while 0 allows no idle second.
    // The rank is the one asked about, not always the one that the member holds.
    const std::int64_t patience = club.rank(rank)["idle_demote"].integer();
    return patience >= 0 && idleTime(club, member) > patience;
}

Club ownForUpkeep(const Command &command) {
    const Club club = Club::own(command);
    club.updateNeighbours();
    return club;
}

// The next in line: not idle, of the highest rank below, and longest in it.
void fillRanks(const Club &club) {
    // From the top down: whoever moves up leaves a gap, which the passes for the lower ranks fill.
    // The members are therefore read anew for each rank.
    for (std::int64_t rank = highestRank(club.command); rank > lowestClubRank; --rank) {
        std::vector<Row *> below = club.members();
        // Holders have to be counted before the next line drops them from the list.
        const auto holders = std::ranges::count(below, rank, [](const Row *member) { return member->number("rank"); });
        std::erase_if(below, [rank](const Row *member) { return member->number("rank") >= rank; });
        // False sorts before true, so active members come first. The negated rank puts higher ones
        // ahead, and the earliest rank_time wins among equals. Idle members only come last and
        // aren't left out, so a club where all are idle still gets its ranks filled.
        std::ranges::stable_sort(below, {}, [&](const Row *member) {
            return std::tuple(isTooIdleFor(club, *member, rank), -member->number("rank"), member->number("rank_time"));
        });
        // With a minimum of 2 and one holder, one member moves up. When there are holders enough
        // this is 0 or negative, and the loop doesn't run.
        const std::int64_t missing = club.rank(rank)["min_count"].integer() - holders;
        for (std::int64_t i = 0; i < std::min(missing, std::ssize(below)); ++i)
            club.setRank(*below[std::size_t(i)], rank);
    }
}

void kickIdle(Command &command) {
    const Club club = ownForUpkeep(command);
    // Here 0 and negative limits both mean that nobody is dismissed, unlike with demotion, where 0
    // counts. With 1000, a member idle for 1000 seconds stays and one idle for 1001 goes.
    for (const Row *member : club.members())
        if (const std::int64_t patience = club.rank(member->number("rank"))["idle_kick"].integer();
            patience > 0 && idleTime(club, *member) > patience)
            club.dismiss(member->number("userid"));
    club.send();
}

void demoteIdle(Command &command) {
    const Club club = ownForUpkeep(command);
    // One step down for each request. Members of the lowest rank stay where they are, and so do
    // those whose rank isn't in the table.
    for (Row *member : club.members())
        if (const std::int64_t rank = member->number("rank");
            rank > lowestClubRank && club.rank(rank).isMap() && isTooIdleFor(club, *member, rank))
            club.setRank(*member, rank - 1);
    club.send();
}

void fillMinimumRanks(Command &command) {
    const Club club = ownForUpkeep(command);
    fillRanks(club);
    club.send();
}

void promoteByTime(Command &command) {
    const Club club = ownForUpkeep(command);
    for (Row *member : club.members()) {
        // Without a positive waiting time the rank isn't left by time alone.
        const std::int64_t rank = member->number("rank"), wait = club.rank(rank)["auto_promote"].integer();
        // Room is asked for again with each member, since those promoted earlier in this loop may
        // have taken the last place.
        if (wait > 0 && command.now > member->number("rank_time") + wait && club.hasRoomAt(rank + 1))
            club.setRank(*member, rank + 1);
    }
    club.send();
}

// Coming and going.

void requireNoClub(const Command &command) {
    Command::require(command.user().number("alliance") == 0, "in a club already");
}

void create(Command &command) {
    requireNoClub(command);
    // A player who never founded a club has 0 here, which makes the time since then very long. A
    // negative time, after the clock went back, doesn't hold the player up.
    const std::int64_t since = command.now - command.personal().number("alliance_last_created");
    if (since >= 0 && since < command.setting("alliance_creation_cooldown"))
        throw Refusal("too early for another club", AnswerCode::ClubTooEarly);
    // The name is checked before the club is founded. If the charge below is refused, the club
    // isn't kept either.
    const Club club = Club::found(command, typedName(command, AnswerCode::ClubNameTaken));
    command.charge(readAmounts(command.tables.setting("alliance_create_cost_ml")));
    command.personal().set("alliance_last_created", command.now);
    club.info().set("description", typed(command, "description", "alliance_desc_public_max"));
    club.setNews(typed(command, "news", "alliance_desc_private_max"), command.player);
    club.setPasscode(newPasscode(command));
    club.setJoinRule(chosenRule(command));
    // The founder starts at the top, whereas one who joins is admitted without a rank being named.
    club.admit(command.player, highestRank(command));
    club.send();
}

void join(Command &command) {
    requireNoClub(command);
    const Club club(command, command.number("allianceId"));
    Command::require(club.exists(), "no such club");
    Command::require(club.joinRule() != JoinRule::Closed, "the club is closed");
    // An open club doesn't look at the passcode, so that joining it uses up no attempt. Otherwise
    // the passcode must lead to this very club: another club's is refused too.
    Command::require(club.joinRule() == JoinRule::Open ||
                         unlockedBy(command, typed(command, "passcode", "alliance_name_max")) == club.id,
                     "wrong passcode");
    Command::require(club.freeSeats() > 0, "the club is full");
    club.admit(command.player);
    // This club's news is unread, even if it is older than what the player read in the last one.
    command.personal().set("alliance_news_seen", 0).set("alliance_message_timestamp", 0);
    club.send();
}

void leave(Command &command) {
    const Club club = ownForUpkeep(command);
    // The player goes first, and the ranks are filled after that. In the other order a leaving
    // leader would still count as holder, and the place would stay empty.
    club.dismiss(command.player);
    fillRanks(club);
    club.send();
}

// It also tells a player who has no club any more.
void sync(Command &command) {
    // Shown before the return below, so that a player without a club gets an answer as well.
    command.rows.show(command.user());
    const Club club = Club::of(command, command.player);
    if (!club.id)
        return;
    club.send();
    // Written only when it differs, so that a repeated request changes nothing.
    if (const std::int64_t written = club.personal().number("description_private_timestamp");
        written != command.personal().number("alliance_message_timestamp"))
        command.personal().set("alliance_message_timestamp", written);
}

// Looking at clubs.

ValueMap describe(const Club &club) {
    const Row &info = club.info();
    return {{"id", club.id},
            {"name", info.text("name")},
            {"description", info.text("description")},
            {"join_rules", info.number("join_rules")},
            {"members", club.command.rows.countStored({"alliance", club.id, "members", ""})}};
}

// Without a query it suggests clubs, first those that can be joined.
void search(Command &command) {
    const std::string query = typed(command, "query", "alliance_name_max");
    // Any query is also tried as a passcode, so that a search by name uses up one of the hour's
    // attempts.
    const std::int64_t unlocked = unlockedBy(command, query);
    // The club that the passcode opens comes first, then the one with exactly that name, then the
    // other finds. Either of the first two may be 0.
    std::vector<std::int64_t> found = query.empty() ? Club::welcoming(command, limits::clubsOfSearch)
                                                    : std::vector{unlocked, Club::withName(command, query)};
    std::ranges::copy(Club::search(command, query, limits::clubsOfSearch), std::back_inserter(found));
    std::set<std::int64_t> listed;
    ValueList results;
    for (const std::int64_t id : found) {
        // The insertion fails for a club that is listed already, as when the exact name turns up
        // among the other finds. 0 stands for no club and is passed over.
        if (id == 0 || std::ssize(listed) == limits::clubsOfSearch || !listed.insert(id).second)
            continue;
        ValueMap result = describe(Club(command, id));
        // The passcode goes back only with the club that it opens. When nothing was unlocked this
        // is 0, which no id that gets here equals.
        if (id == unlocked)
            result.set("passcode", query);
        results.add(result);
    }
    command.answer("results", results);
}

// Rank 0 when no club event runs.
void showCard(Command &command) {
    const Club club(command, command.number("allianceId"));
    Command::require(club.info().exists(), "no such club");
    club.send();
    // These zeros stay when no event runs or the club has no members.
    ValueMap standing{{"rank", 0}, {"score", 0}};
    const auto run = command.calendar.running(EventType::ClubCollection, command.now);
    if (const auto members = club.members(); run && !members.empty()) {
        // The asker may belong to another club or to none, so the week is opened through the first
        // member of the club shown.
        const ClubWeek week(command, *run, members.front()->number("userid"));
        // Before the leaderboard is made, so that rank and points include what the neighbours have
        // done.
        week.updateNeighbours();
        const Leaderboard board(week.entry);
        standing = {{"rank", board.rank()}, {"score", board.own().points}};
    }
    command.answer("rank", standing);
}

// Running a club.

// The game sends all four with each edit, and names the one that it is about: another leader may just have saved one of
// the others. An older game names none, and has edited what differs.
bool isEdited(const Command &command, std::string_view parameter, std::string_view present) {
    // With "description" named as edited, an outdated name in the same form is ignored, and the
    // one that another leader has just saved stays. A field that hasn't changed needs no right
    // either.
    return command.text(parameter) != present && (!command.has("edited") || command.text("edited") == parameter);
}

void updateInfo(Command &command) {
    constexpr std::string_view editable[]{"name", "description", "descriptionPrivate", "joinRules"};
    // A name that isn't one of the four would match no field, and the edit would be lost without a
    // word.
    Command::require(!command.has("edited") || std::ranges::count(editable, command.text("edited")) == 1,
                     "broken form: edited");
    const Club club = Club::own(command);
    const std::string news = club.personal().text("description_private");
    if (isEdited(command, "name", club.info().text("name"))) {
        requireRight(club, "edit_name");
        club.rename(typedName(command, AnswerCode::ClubNameRefused, club.id));
    }
    if (isEdited(command, "description", club.info().text("description"))) {
        requireRight(club, "edit_description");
        club.info().set("description", typed(command, "description", "alliance_desc_public_max"));
    }
    // A stored "0" stands for no news, and is compared as an empty text. Otherwise an empty field
    // would look like an edit and ask for a right.
    if (isEdited(command, "descriptionPrivate", news == "0" ? "" : news)) {
        requireRight(club, "edit_news");
        club.setNews(typed(command, "descriptionPrivate", "alliance_desc_private_max"), command.player);
        // Read after the news is set, so that it is the new time. The writer thereby counts as
        // having seen it.
        const std::int64_t written = club.personal().number("description_private_timestamp");
        command.personal().set("alliance_news_seen", written).set("alliance_message_timestamp", written);
    }
    // The rule is compared as the text of its number, the form in which the game sends it.
    if (isEdited(command, "joinRules", std::to_string(int(club.joinRule())))) {
        requireRight(club, "edit_join_rules");
        club.setJoinRule(chosenRule(command));
    }
    club.send();
}

void resetPasscode(Command &command) {
    const Club club = Club::own(command);
    // Asked before a new passcode is made, so that a refused request leaves the old one in force.
    requireRight(club, "reset_passcode");
    club.setPasscode(newPasscode(command));
}

Row &otherMember(const Club &club) {
    const std::int64_t other = club.command.number("userid");
    Row &member = club.member(other);
    // The player is excluded, so that nobody can kick or promote themselves here. Leaving has its
    // own command, which also fills the ranks.
    Command::require(member.exists() && other != club.command.player, "no such member");
    return member;
}

void requirePowerOver(const Club &club, const Row &member) {
    // The column holds the highest rank that the player has power over: with 2, members of rank 2
    // and below can be kicked or demoted.
    Command::require(member.number("rank") <= right(club, "can_demote_at"), "the rank doesn't allow it");
}

void kick(Command &command) {
    const Club club = Club::own(command);
    const Row &member = otherMember(club);
    requirePowerOver(club, member);
    club.dismiss(member.number("userid"));
}

// Who promotes another into the own rank, and that is full, gives it up.
void setRank(Command &command) {
    const Club club = Club::own(command);
    Row &member = otherMember(club), &own = club.member(command.player);
    const std::int64_t from = member.number("rank"), to = command.number("allianceRank");
    // One step up or down, and into a rank that the table knows. From rank 2 that is 1 or 3.
    Command::require(std::abs(to - from) == 1 && club.rank(to).isMap(), "not the next rank");
    if (to < from)
        requirePowerOver(club, member);
    else
        Command::require(to <= right(club, "can_promote_to"), "the rank doesn't allow it");
    // Only a promotion into the player's own rank can go on when that is full. If the player and a
    // member stand at 4 and 3, the player first drops to 3, which frees the place, and the member
    // then takes 4.
    if (!club.hasRoomAt(to)) {
        Command::require(to > from && own.number("rank") == to, "the rank is full");
        club.setRank(own, from);
    }
    club.setRank(member, to);
}

} // namespace

static const Handlers handlers{
    {"AllianceCreate", create},
    {"AllianceJoin", join},
    {"AllianceLeave", leave},
    {"AllianceSync", sync, Effect::Reads},
    {"AllianceSearch", search, Effect::Reads},
    {"AllianceQuickView", showCard, Effect::Reads},
    {"AllianceUpdateInfo", updateInfo},
    {"AlliancePasscodeReset", resetPasscode},
    {"AllianceKick", kick},
    {"AllianceSetRank", setRank},
    {"AllianceKickAuto", kickIdle},
    {"AllianceIdleDemote", demoteIdle},
    {"AllianceFillMinRanks", fillMinimumRanks},
    {"AllianceTimedAutoPromote", promoteByTime},
};

} // namespace gameserver
