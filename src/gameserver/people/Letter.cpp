#include "gameserver/people/Letter.h"

#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Friends.h"

#include <algorithm>
#include <functional>

namespace gameserver {

namespace {

using Letters = std::vector<Row *>;

std::int64_t numberOf(const Row *letter) {
    return letter->number("id");
}

bool isUnread(const Row *letter) {
    return letter->number("read_time") == 0;
}

// What one player gives another is told by the town.
bool isAboutGift(const Row *letter) {
    const std::string body = letter->text("body");
    return letter->number("sender") == 0 &&
           (body == keyOf(LetterText::GivenPiece) || body == keyOf(LetterText::GivenClubItem));
}

// Whether there is room for one more, if need be in place of the oldest that is done with.
bool replaceOldest(const Command &command, Letters box) {
    if (box.size() < limits::letters)
        return true;
    std::erase_if(box, [](const Row *letter) {
        return isUnread(letter) ||
               (letter->number("att_opened") == 0 && !readAmounts(letter->value("attachment")).empty());
    });
    if (!box.empty())
        command.rows.remove(*std::ranges::min(box, {}, numberOf));
    return !box.empty();
}

} // namespace

void Letter::post(const Command &command) const {
    post(command, command.player);
}

void Letter::post(const Command &command, std::int64_t recipient) const {
    Rows &rows = command.rows;
    const std::int64_t number = rows.at({"server", recipient, "messages", ""}).add("count", 1).number("count");
    Row &letter = rows.at({"user", recipient, "messages", std::to_string(number)});
    letter.set("sender", sender)
        .set("sender_name", sender ? rows.at({"user", sender, "users", ""}).text("name") : "Pellwick")
        .set("send_time", time ? time : command.now)
        .set("read_time", 0)
        .set("folder", int(folder))
        .set("body", body)
        .set("reply", quoted)
        .set("p2p", int(sender != 0 && !isTemplate))
        .set("vars", engine::json::encode(words))
        .set("metadata", engine::json::encode(metadata))
        .set("attachment", attachment)
        .set("att_opened", 0);
    if (recipient != command.player)
        friends::deliver(command, letter);
}

bool Letter::makeRoom(const Command &command, std::int64_t recipient, std::int64_t sender) {
    Letters box = command.rows.all("user", recipient, "messages");
    std::erase_if(box, [](const Row *letter) { return letter->number("sender") == 0; });
    if (replaceOldest(command, box))
        return true;
    const auto isFriend = [&](std::int64_t other) {
        return friends::relation(command, recipient, other) == friends::Relation::Friend;
    };
    if (!isFriend(sender))
        return false;
    // If the oldest went, a flood would push out what an honest stranger wrote before it.
    std::ranges::sort(box, std::greater(), numberOf);
    const auto isFromStranger = [&](const Row *letter) { return !isFriend(letter->number("sender")); };
    const auto newest = std::ranges::find_if(box, isFromStranger);
    if (newest != box.end())
        command.rows.remove(**newest);
    return newest != box.end();
}

bool Letter::makeRoomForGift(const Command &command, std::int64_t recipient) {
    Letters box = command.rows.all("user", recipient, "messages");
    if (std::ranges::count_if(box, isUnread) >= std::int64_t(limits::letters))
        return false;
    std::erase_if(box, std::not_fn(isAboutGift));
    return replaceOldest(command, std::move(box));
}

} // namespace gameserver
