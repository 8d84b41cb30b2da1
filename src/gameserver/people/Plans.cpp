#include "gameserver/people/Plans.h"

#include "gameserver/commands/Command.h"

#include <algorithm>
#include <iterator>

namespace gameserver {

Row &plans::make(const Command &command, const char *kind, const std::string &key, std::int64_t neighbour,
                 std::int64_t due) {
    return command.secret(kind, key).set("neighbour", neighbour).set("due", due).set("done", 0);
}

std::vector<Row *> plans::all(Rows &rows, std::int64_t player) {
    std::vector<Row *> all;
    for (const char *kind : {friendships, answers, pieces})
        std::ranges::copy(rows.all("server", player, kind), std::back_inserter(all));
    return all;
}

void plans::carryOutDue(const Command &command, const char *kind, std::int64_t longestWait,
                        const std::function<bool(const Row &)> &carryOut) {
    constexpr std::int64_t secondsToTell = 10; // the chat looks about once a second for what was done
    for (Row *plan : command.rows.all("server", command.player, kind)) {
        // A longer wait means that the clock was put back.
        const std::int64_t left = plan->number("due") - command.now;
        if (0 < left && left <= longestWait)
            continue;
        const bool isDone = plan->number("done") == 1;
        if (isDone ? std::abs(left) > secondsToTell : !carryOut(*plan))
            command.rows.remove(*plan);
        else if (!isDone)
            plan->set("done", 1);
    }
}

} // namespace gameserver
