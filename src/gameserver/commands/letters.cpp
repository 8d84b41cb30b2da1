// The inbox: reading, writing and reporting letters, and opening what is attached to them.
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/people/PenFriends.h"
#include "gameserver/rules/PlainText.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

void sendMessages(Command &command) {
    command.rows.refresh("user", command.player, "messages");
    for (const Row *message : command.rows.all("user", command.player, "messages"))
        friends::show(command, message->number("sender"));
}

void readMessages(Command &command) {
    const std::int64_t folder = command.number("folderId");
    for (Row *message : command.rows.all("user", command.player, "messages"))
        if (message->number("read_time") == 0 && (folder == LetterFolder::All || folder == message->number("folder")))
            message->set("read_time", command.now);
}

void writeLetter(Command &command) {
    const std::int64_t other = friends::otherPlayer(command, "userId");
    const std::string body = letterText(command.text("message"));
    Command::require(!friends::isBlockedEitherWay(command, other), "one of them has blocked the other");
    Command::require(!body.empty(), "nothing was written");
    if (other <= neighbours::highestId)
        return penFriends::receive(command, other, body);

    const auto isWaiting = [&](const Row *letter) {
        return letter->number("read_time") == 0 && letter->number("sender") == command.player;
    };
    Command::require(std::ranges::count_if(command.rows.all("user", other, "messages"), isWaiting) <
                         limits::unreadLettersOfOneSender,
                     "the earlier letters are still unread");
    Command::require(command.secret("letters_written").countInHour(command.now) <= limits::lettersOfPlayerAndHour,
                     "too many letters");
    Command::require(Letter::makeRoom(command, other, command.player), "the letter box is full");
    // Only the recipient's own words are quoted back.
    const Row &answered = command.row("messages", command.text("replyTo"));
    const bool quotes = answered.number("sender") == other && answered.number("p2p") == 1;
    Letter{.body = body, .sender = command.player, .quoted = quotes ? answered.text("body") : ""}.post(command, other);
}

// Another device of the player may have deleted it already.
void deleteLetter(Command &command) {
    command.rows.remove(command.row("messages", std::to_string(command.number("messageId"))));
}

void openAttachment(Command &command) {
    Row &row = command.row("messages", command.text("messageId"));
    Command::requireUnclaimed(row.exists() && row.number("att_opened") == 0, "opened already");
    const Value prize = row.value("attachment");
    command.pay(readAmounts(prize));
    row.set("att_opened", 1).set("read_time", command.now);
    command.answer("paid", prize.isText() ? engine::json::decode(prize.text()) : prize);
}

// A copy is kept where only the server reads it, for the letter itself is deleted next.
void reportLetter(Command &command) {
    const Row &letter = command.row("messages", command.text("messageId"));
    Command::require(letter.exists(), "no such message");
    Command::require(letter.number("sender") > 0, "no player wrote it");
    Row &written = command.secret("reports_written");
    command.secret("reports", std::to_string(written.number("c") % limits::reportsOfPlayer))
        .set("time", command.now)
        .set("reported", letter.number("sender"))
        .set("body", letter.text("body"))
        .set("reason", oneLine(command.text("messageReason"), limits::lineLength));
    written.add("c", 1);
}

} // namespace

static const Handlers handlers{
    {"MessagesSync", sendMessages, Effect::Reads},
    {"MessagesRead", readMessages, Effect::Notes},
    {"MessageCompose", writeLetter},
    {"MessageDelete", deleteLetter},
    {"MessageOpenAttachment", openAttachment},
    {"MessageReport", reportLetter},
};

} // namespace gameserver
