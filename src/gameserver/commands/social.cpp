// What players are to one another. Each change reaches the other player's rows too, who sees them at the next sync.
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/PlainText.h"
#include "gameserver/town/Friends.h"
#include "gameserver/town/Letter.h"
#include "gameserver/town/Tournament.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::ValueList;

namespace {

void showPlayer(const Command &command, std::int64_t player) {
    // A row can be asked for without being there, so its existence is tested before it is shown.
    if (Row &user = command.rows.at({"user", player, "users", ""}); user.exists())
        command.rows.show(user);
}

void showCard(Command &command) {
    const std::int64_t other = command.number("userId");
    // The id is looked up among the game's own players. One that is marked as a Facebook id is
    // refused, since the same number could belong to somebody else here.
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
    // The senders' rows go along with the messages, which name a sender only by number.
    for (const Row *message : command.rows.all("user", command.player, "messages"))
        showPlayer(command, message->number("sender"));
}

void readMessages(Command &command) {
    const std::int64_t folder = command.number("folderId");
    // A folder of -1 stands for all folders. Messages read before are passed over, so that they
    // keep the time of their first reading.
    for (Row *message : command.rows.all("user", command.player, "messages"))
        if (message->number("read_time") == 0 && (folder == -1 || folder == message->number("folder")))
            message->set("read_time", command.now);
}

void makeRoomForLetter(const Command &command, std::int64_t recipient) {
    std::vector<Row *> box = command.rows.all("user", recipient, "messages");
    // Only letters between players count from here on: other messages neither fill the box nor are
    // removed to make room.
    std::erase_if(box, [](const Row *message) { return message->number("p2p") == 0; });
    const auto isUnread = [](const Row *letter) { return letter->number("read_time") == 0; };
    const auto isWaiting = [&](const Row *letter) {
        return isUnread(letter) && letter->number("sender") == command.player;
    };
    // Counts what this sender alone has waiting with the recipient, so one player can't fill the
    // box with unread letters.
    Command::require(std::ranges::count_if(box, isWaiting) < limits::unreadLettersOfOneSender,
                     "the earlier letters are still unread");
    if (box.size() < limits::letters)
        return;
    // A full box gives up a letter that was read, the one with the lowest id. Unread ones are
    // never removed, so a box full of them refuses the new letter.
    std::erase_if(box, isUnread);
    Command::require(!box.empty(), "the letter box is full");
    command.rows.remove(*std::ranges::min(box, {}, [](const Row *letter) { return letter->number("id"); }));
}

void writeLetter(Command &command) {
    const std::int64_t other = friends::otherPlayer(command);
    const std::string body = plainText(command.text("message"));
    Command::require(!friends::isBlockedEitherWay(command, other), "one of them has blocked the other");
    Command::require(!body.empty(), "nothing was written");
    // Comes after the other checks because it may remove a letter of the recipient, which mustn't
    // happen for a letter that is then refused.
    makeRoomForLetter(command, other);
    // The quoted text is taken from the writer's own messages by its id; the client doesn't send
    // the text itself.
    const std::string quoted = command.row("messages", command.text("replyTo")).text("body");
    Letter{.body = body, .sender = command.player, .quoted = quoted}.post(command, other);
}

Row &message(const Command &command) {
    Row &row = command.row("messages", command.text("messageId"));
    // Asking for a row doesn't prove that it is there, so the callers, which delete it or pay out
    // its attachment, rely on this check.
    Command::require(row.exists(), "no such message");
    return row;
}

void openAttachment(Command &command) {
    Row &row = message(command);
    // Together with the mark set below, this keeps the same attachment from being paid twice.
    Command::require(row.number("att_opened") == 0, "opened already");
    const Value prize = row.value("attachment");
    command.pay(readAmounts(prize));
    row.set("att_opened", 1).set("read_time", command.now);
    // The attachment may be stored as JSON text; the client gets it decoded in either case.
    command.answer("paid", prize.isText() ? engine::json::decode(prize.text()) : prize);
}

} // namespace

const Handlers &socialCommands() {
    // Built at the first call; later calls return the same object.
    static const Handlers handlers{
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
