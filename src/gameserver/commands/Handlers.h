#pragma once

#include <initializer_list>
#include <map>
#include <string_view>

namespace gameserver {

class Command;

// What a command does, apart from its answer.
enum class Effect {
    Changes, // something that the player owns. Has to wait while the disk takes nothing
    Notes,   // something that the player doesn't miss if the next start has forgotten it: done even on a full disk
    Reads,   // like Notes; and a late copy of the command does no harm, so that its answer needn't be kept
};

// Who may send it.
enum class Sender {
    Player,
    Anybody, // also before the sign-in
    Staff,
};

struct Handler {
    std::string_view command;
    void (*run)(Command &);
    Effect effect = Effect::Changes;
    Sender sender = Sender::Player;
};

// The commands that the game may send. Each source of this folder answers those of one subject, and ends with their
// table; it needs no entry anywhere else:
//
//     static const Handlers handlers{
//         {"EventSync", sendCalendar, Effect::Reads},
//         {"EventScoreUpdate", updateScore},
//     };
class Handlers {
public:
    Handlers(std::initializer_list<Handler> handlers);

    // Null for a command that nobody knows.
    static const Handler *find(std::string_view command);
    static const std::map<std::string_view, Handler> &all();
};

} // namespace gameserver
