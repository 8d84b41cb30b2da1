#include "gameserver/people/NetworkFriends.h"

#include "gameserver/commands/Command.h"

namespace gameserver {

engine::ValueList networkFriends::show(const Command &command) {
    engine::ValueList players;
    if (command.secret("foreign_keys").text("fb_uid").empty())
        return players;
    for (const auto [networkId, account] : command.tables.rows("network_friends")) {
        Row &user = command.rows.at({"user", account["player"].integer(), "users", ""});
        if (!user.exists())
            continue;
        if (user.text("fb_id") != networkId)
            user.set("fb_id", networkId);
        command.rows.show(user);
        players.add(account["player"]);
    }
    return players;
}

std::int64_t networkFriends::playerOf(const Command &command, std::int64_t networkId) {
    return command.tables.cell("network_friends", networkId, "player").integer();
}

} // namespace gameserver
