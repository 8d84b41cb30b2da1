// What players are to one another. Each change reaches the other player's rows too, who sees them at the next sync.
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/PlainText.h"
#include "gameserver/town/Letter.h"
#include "gameserver/town/Tournament.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::ValueList;

namespace {

std::int64_t otherPlayer(const Command &command) {
    const std::int64_t other = command.number("userId");
    Command::require(other != command.player && command.rows.at({"user", other, "users", ""}).exists(),
                     "no such player");
    return other;
}

Row &friendship(const Command &command, std::int64_t of, std::int64_t with) {
    return command.rows.at({"user", of, "friends", std::to_string(with)});
}

// How the player stands to the other: "Pending" has asked, "Asked" was asked, "Blockee" was blocked.
std::string relation(const Command &command, std::int64_t other) {
    return friendship(command, command.player, other).text("state");
}

// Nothing on both sides ends it.
void relate(const Command &command, const char *mine, const char *theirs) {
    const std::int64_t other = otherPlayer(command);
    const auto change = [&](Row &row, const std::string &state) {
        if (!state.empty())
            row.set("state", state);
        else if (row.exists())
            command.rows.remove(row);
    };
    change(friendship(command, command.player, other), mine);
    change(friendship(command, other, command.player), theirs);
}

void requireRelation(const Command &command, std::string_view state) {
    Command::require(relation(command, otherPlayer(command)) == state, "not as things are between these two");
}

void askFriend(Command &command) {
    requireRelation(command, "");
    relate(command, "Pending", "Asked");
}

void answerFriend(Command &command) {
    requireRelation(command, "Asked");
    switch (command.number("acceptValue")) {
    case 1:
        return relate(command, "Friend", "Friend");
    case 2:
        return relate(command, "", "");
    case 3:
        return relate(command, "Blocked", "Blockee");
    default:
        throw Refusal("no such answer");
    }
}

// Who was blocked can't turn it around: to unblock would then end both.
void block(Command &command) {
    Command::require(relation(command, otherPlayer(command)) != "Blockee", "blocked by the other");
    relate(command, "Blocked", "Blockee");
}

void end(const Command &command, std::string_view state) {
    requireRelation(command, state);
    relate(command, "", "");
}

void showPlayer(const Command &command, std::int64_t player) {
    if (Row &user = command.rows.at({"user", player, "users", ""}); user.exists())
        command.rows.show(user);
}

void sendFriends(Command &command) {
    command.rows.refresh("user", command.player, "friends");
    for (const Row *row : command.rows.all("user", command.player, "friends"))
        showPlayer(command, row->number("userid"));
    command.answer("fb_friends", ValueList());
}

void showCard(Command &command) {
    const std::int64_t other = command.number("userId");
    Command::require(command.number("isFacebook") == 0 && command.rows.at({"user", other, "users", ""}).exists(),
                     "no such player");
    for (const char *rowSet : {"users", "stats", "trophies", "card_backs"})
        for (Row *row : command.rows.all("user", other, rowSet))
            command.rows.show(*row);
    command.answer("userid", std::to_string(other));
    command.answer("event", tournament::standingOf(command, other));
}

void sendMessages(Command &command) {
    command.rows.refresh("user", command.player, "messages");
    for (const Row *message : command.rows.all("user", command.player, "messages"))
        showPlayer(command, message->number("sender"));
}

void readMessages(Command &command) {
    const std::int64_t folder = command.number("folderId");
    for (Row *message : command.rows.all("user", command.player, "messages"))
        if (message->number("read_time") == 0 && (folder == -1 || folder == message->number("folder")))
            message->set("read_time", command.now);
}

void makeRoomForLetter(const Command &command, std::int64_t recipient) {
    std::vector<Row *> box = command.rows.all("user", recipient, "messages");
    std::erase_if(box, [](const Row *message) { return message->number("p2p") == 0; });
    const auto isUnread = [](const Row *letter) { return letter->number("read_time") == 0; };
    const auto isWaiting = [&](const Row *letter) {
        return isUnread(letter) && letter->number("sender") == command.player;
    };
    Command::require(std::ranges::count_if(box, isWaiting) < limits::unreadLettersOfOneSender,
                     "the earlier letters are still unread");
    if (box.size() < limits::letters)
        return;
    std::erase_if(box, isUnread);
    Command::require(!box.empty(), "the letter box is full");
    command.rows.remove(*std::ranges::min(box, {}, [](const Row *letter) { return letter->number("id"); }));
}

void writeLetter(Command &command) {
    const std::int64_t other = otherPlayer(command);
    const std::string state = relation(command, other), body = plainText(command.text("message"));
    Command::require(state != "Blocked" && state != "Blockee", "one of them has blocked the other");
    Command::require(!body.empty(), "nothing was written");
    makeRoomForLetter(command, other);
    const std::string quoted = command.row("messages", command.text("replyTo")).text("body");
    Letter{.body = body, .sender = command.player, .quoted = quoted}.post(command, other);
}

Row &message(const Command &command) {
    Row &row = command.row("messages", command.text("messageId"));
    Command::require(row.exists(), "no such message");
    return row;
}

void openAttachment(Command &command) {
    Row &row = message(command);
    Command::require(row.number("att_opened") == 0, "opened already");
    const Value prize = row.value("attachment");
    command.pay(readAmounts(prize));
    row.set("att_opened", 1).set("read_time", command.now);
    command.answer("paid", prize.isText() ? engine::json::decode(prize.text()) : prize);
}

} // namespace

const Handlers &socialCommands() {
    static const Handlers handlers{
        {"FriendListSync", sendFriends},
        {"FriendListAsk", askFriend},
        {"FriendListReply", answerFriend},
        {"FriendListBlock", block},
        {"FriendListCancelRequest", [](Command &command) { end(command, "Pending"); }},
        {"FriendListUnfriend", [](Command &command) { end(command, "Friend"); }},
        {"FriendListUnblock", [](Command &command) { end(command, "Blocked"); }},
        {"GetPlayerCard", showCard},
        {"MessagesSync", sendMessages},
        {"MessagesRead", readMessages},
        {"MessageCompose", writeLetter},
        {"MessageDelete", [](Command &command) { command.rows.remove(message(command)); }},
        {"MessageOpenAttachment", openAttachment},
    };
    return handlers;
}

} // namespace gameserver
