// Roll calls: pop-ups of which the server says whether they may show again.
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"

namespace gameserver {

// Both times and attempts count from the last showing. What is forced shows whatever speaks against it.
static void answerRollCall(Command &command) {
    const engine::Value call = command.offer("roll_calls", "rollCall");
    const std::string key = std::to_string(call["id"].integer());
    Row &seen = command.row("roll_calls", key), &tried = command.secret("roll_call_attempts", key);
    const std::int64_t attempts = tried.number("attempts") + 1, since = command.now - seen.number("last_seen_time");
    const auto reaches = [&](std::int64_t value, std::string_view limit) {
        return call[limit].integer() >= 0 && value >= call[limit].integer();
    };
    const bool wasSeen = seen.number("last_seen_time") != 0;
    const bool isForced = wasSeen && (reaches(since, "force_time") || reaches(attempts, "force_attempts"));
    const bool isCooling =
        wasSeen && (since < call["cooldown_time"].integer() || attempts <= call["cooldown_attempts"].integer());
    const bool shows = isForced || !(isCooling || reaches(seen.number("seen_total"), "max_roll_calls"));
    tried.set("attempts", shows ? 0 : attempts);
    if (shows)
        seen.add("seen_total", 1).set("last_seen_time", command.now);
    command.answer("code", int(shows));
}

static const Handlers handlers{{"RollCall", answerRollCall}};

} // namespace gameserver
