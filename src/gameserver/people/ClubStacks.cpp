#include "gameserver/people/ClubStacks.h"

#include "contract/Rank.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"

#include <algorithm>

namespace gameserver {

using engine::Random;
using engine::ValueList;

Row &ClubStacks::row(int stack) const {
    return _command.rows.at({"user", _player, "club_stacks", std::to_string(stack)});
}

Row &ClubStacks::personal() const {
    return _command.rows.at({"user", _player, "personal", ""});
}

std::int64_t ClubStacks::top(int stack) const {
    return std::max<std::int64_t>(row(stack).number("value"), Rank::Ace);
}

std::vector<int> ClubStacks::unfinished() const {
    std::vector<int> stacks;
    for (int stack = 1; stack <= clubStacks; ++stack)
        if (top(stack) < Rank::King)
            stacks.push_back(stack);
    return stacks;
}

std::int64_t ClubStacks::raise(int stack) const {
    return row(stack).set("value", top(stack) + 1).number("value");
}

void ClubStacks::raiseFor(int stack, std::int64_t clubMate) const {
    ValueList pending = readJson(personal().text("pending_draws")).list();
    pending.add(ValueList{stack, raise(stack), clubMate});
    personal().set("pending_draws", engine::json::encode(pending)).set("pending_draw_count", std::ssize(pending));
}

void ClubStacks::forgetFriendlyDraws() const {
    personal().set("pending_draws", "[]").set("pending_draw_count", 0);
}

void ClubStacks::restart() const {
    for (int stack = 1; stack <= clubStacks; ++stack)
        row(stack).set("value", Rank::Ace);
    forgetFriendlyDraws();
}

void ClubStacks::send() const {
    for (Row *stack : _command.rows.all("user", _player, "club_stacks"))
        _command.rows.show(*stack);
    _command.rows.show(personal());
    for (const engine::Value &draw : readJson(personal().text("pending_draws")).list())
        friends::show(_command, draw[2].integer());
}

void ClubStacks::letNeighboursDraw(const Command &command) {
    const Club club = Club::of(command, command.player);
    const std::int64_t pause = command.setting("club_neighbour_draw_time");
    if (!club.id || pause <= 0)
        return;
    Row &last = command.secret("neighbour_draws");
    if (last.number("club") != club.id || last.number("time") > command.now)
        last.set("club", club.id).set("time", command.now);
    std::int64_t due = (command.now - last.number("time")) / pause;
    if (due == 0)
        return;
    last.add("time", due * pause);

    std::vector<std::int64_t> mates;
    for (const Row *member : club.members())
        if (member->number("userid") <= neighbours::highestId)
            mates.push_back(member->number("userid"));
    const ClubStacks stacks(command, command.player);
    due = std::min(due, command.setting("club_neighbour_draws_most") - stacks.personal().number("pending_draw_count"));
    for (auto open = stacks.unfinished(); due > 0 && !mates.empty() && !open.empty();
         --due, open = stacks.unfinished()) {
        const int stack = Random::global().pick(open);
        stacks.raiseFor(stack, Random::global().pick(mates));
    }
}

} // namespace gameserver
