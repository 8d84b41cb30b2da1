#include "gameserver/people/PenFriends.h"

#include "gameserver/commands/Command.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Plans.h"

namespace gameserver {

constexpr std::int64_t secondsToAnswer = 60;
constexpr int answers = 6; // the templates from `LetterText::NeighbourAnswer` on

void penFriends::receive(const Command &command, std::int64_t neighbour, const std::string &letter) {
    plans::make(command, plans::answers, std::to_string(neighbour), neighbour, command.now + secondsToAnswer)
        .set("letter", letter);
}

void penFriends::settle(const Command &command) {
    plans::carryOutDue(command, plans::answers, secondsToAnswer, [&](const Row &waiting) {
        const std::int64_t neighbour = waiting.number("neighbour");
        if (friends::isBlockedEitherWay(command, neighbour) || !Letter::makeRoom(command, command.player, neighbour))
            return false;
        const std::int64_t turn = command.secret("answered_letters").add("c", 1).number("c");
        Letter{.body = std::to_string(int(LetterText::NeighbourAnswer) + (neighbour + turn) % answers),
               .words = {{"name", command.user().text("name")}},
               .sender = neighbour,
               .isTemplate = true,
               .quoted = waiting.text("letter"),
               .time = std::min(command.now, waiting.number("due"))}
            .post(command);
        return true;
    });
}

} // namespace gameserver
