/*
 * Files a letter as a row of the recipient's "messages", with its texts and values encoded into
 * columns. A sender of 0 marks one from the game rather than from a player.
 */
#include "gameserver/town/Letter.h"

#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"

namespace gameserver {

void Letter::post(const Command &command) const {
    post(command, command.player);
}

void Letter::post(const Command &command, std::int64_t recipient) const {
    Rows &rows = command.rows;
    // The number comes from a counter that only rises here, so removing letters doesn't make a
    // later one overwrite another.
    const std::int64_t number = rows.at({"server", recipient, "messages", ""}).add("count", 1).number("count");
    rows.at({"user", recipient, "messages", std::to_string(number)})
        .set("sender", sender)
        .set("sender_name", sender ? rows.at({"user", sender, "users", ""}).text("name") : "Pellwick")
        .set("send_time", time ? time : command.now)
        .set("read_time", 0)
        .set("folder", int(folder))
        .set("body", body)
        .set("reply", quoted)
        .set("p2p", int(sender != 0))
        .set("vars", engine::json::encode(words))
        .set("metadata", engine::json::encode(metadata))
        .set("attachment", attachment)
        .set("att_opened", 0);
}

} // namespace gameserver
