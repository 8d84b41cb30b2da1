#include "gameserver/people/PenFriends.h"

#include "gameserver/commands/Command.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Letter.h"

namespace gameserver {

constexpr std::int64_t secondsToAnswer = 60;
constexpr int answers = 6; // the templates from `LetterText::NeighbourAnswer` on

void penFriends::receive(const Command &command, std::int64_t neighbour, const std::string &letter) {
    command.secret("unanswered_letters", std::to_string(neighbour))
        .set("neighbour", neighbour)
        .set("letter", letter)
        .set("due", command.now + secondsToAnswer);
}

void penFriends::settle(const Command &command) {
    for (Row *waiting : command.rows.all("server", command.player, "unanswered_letters")) {
        // A longer wait means that the clock was put back.
        const std::int64_t left = waiting->number("due") - command.now, neighbour = waiting->number("neighbour");
        if (0 < left && left <= secondsToAnswer)
            continue;
        if (!friends::isBlockedEitherWay(command, neighbour) && Letter::makeRoom(command, command.player)) {
            const std::int64_t turn = command.secret("answered_letters").add("c", 1).number("c");
            Letter{.body = std::to_string(int(LetterText::NeighbourAnswer) + (neighbour + turn) % answers),
                   .words = {{"name", command.user().text("name")}},
                   .sender = neighbour,
                   .isTemplate = true,
                   .quoted = waiting->text("letter"),
                   .time = std::min(command.now, waiting->number("due"))}
                .post(command);
        }
        command.rows.remove(*waiting);
    }
}

} // namespace gameserver
