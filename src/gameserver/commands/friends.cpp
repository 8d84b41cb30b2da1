// Asking, answering and blocking, and gifts from one player to another.
#include "gameserver/people/Friends.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/NetworkFriends.h"
#include "gameserver/town/Puzzles.h"

namespace gameserver {

using engine::Value;
using engine::ValueList;
using friends::Relation;

namespace {

// --- Relations ---

void change(const Command &command, Relation from, Relation mine, Relation theirs) {
    // Both sides are written together, but only the player's own side is compared with `from`.
    // Anything else is refused before a row changes, so a request that comes too late can't undo a
    // newer relation.
    const std::int64_t other = friends::otherPlayer(command, "userId");
    Command::require(friends::relation(command, other) == from, "not as things are between these two");
    friends::relate(command, other, mine, theirs);
}

// Two players may ask each other at the same moment: the second one's request is a yes.
void ask(Command &command) {
    // Asked is the state of the one who received the request. After A asks B, A is Pending and B
    // is Asked; if B now asks A, both become Friend. If A asks again, Pending is not None and
    // `change` refuses.
    if (friends::relation(command, friends::otherPlayer(command, "userId")) == Relation::Asked)
        change(command, Relation::Asked, Relation::Friend, Relation::Friend);
    else
        change(command, Relation::None, Relation::Pending, Relation::Asked);
}

void reply(Command &command) {
    switch (command.number("acceptValue")) {
    case FriendReply::Accept:
        // A friend has said yes already: on another screen, or with an own request that crossed this one.
        if (friends::relation(command, friends::otherPlayer(command, "userId")) == Relation::Friend)
            return;
        return change(command, Relation::Asked, Relation::Friend, Relation::Friend);
    // Both sides return to None, so either may ask again later.
    case FriendReply::Decline:
        return change(command, Relation::Asked, Relation::None, Relation::None);
    case FriendReply::Block:
        return change(command, Relation::Asked, Relation::Blocked, Relation::Blockee);
    }
    // Each case returns, so only an unknown number gets here.
    throw Refusal("no such answer");
}

// The relation is a template argument so that each use is a plain function of the command, as the
// table of handlers takes it. `change` refuses if the relation to be ended is not there.
template <Relation from> void end(Command &command) {
    change(command, from, Relation::None, Relation::None);
}

// Two players may have blocked each other, and each can lift only their own block.
void block(Command &command) {
    // Unlike the other changes this one asks for no earlier relation: it replaces a friendship or
    // an open request as well. The other side is looked up first, since writing Blockee over a
    // Blocked would lift their block.
    const std::int64_t other = friends::otherPlayer(command, "userId");
    const bool isMutual = friends::relation(command, other, command.player) == Relation::Blocked;
    friends::relate(command, other, Relation::Blocked, isMutual ? Relation::Blocked : Relation::Blockee);
}

// With a mutual block the player becomes the Blockee and the other's block stays. Otherwise both
// sides go back to None. Either way the player's own side must be Blocked, so someone who is only
// blocked can't free themselves.
void unblock(Command &command) {
    if (friends::relation(command, friends::otherPlayer(command, "userId"), command.player) == Relation::Blocked)
        change(command, Relation::Blocked, Relation::Blockee, Relation::Blocked);
    else
        end<Relation::Blocked>(command);
}

void sendFriends(Command &command) {
    command.rows.refresh("user", command.player, "friends");
    // Rows of every state are shown, requests and blocks included, not just friends.
    for (const Row *row : command.rows.all("user", command.player, "friends"))
        friends::show(command, row->number("userid"));
    if (const Club club = Club::of(command, command.player); club.exists())
        club.send();
    command.answer("fb_friends", networkFriends::show(command));
}

// --- Gifts ---

// The giver's row of a thing, how much of it can be spared, and what the receiver is told.
struct Gift {
    // A reference to the stored row, so that `give` takes the amount from the row itself and not
    // from a copy.
    Row &own;
    std::int64_t spare;
    Letter letter;
};

// The piece's key comes from the request, so its collection is compared with the offered puzzle.
// What can be spared is asked of `spareCopies`, not read from the amount.
Gift puzzlePiece(const Command &command, std::int64_t puzzle) {
    const Run run = command.running(EventType::Puzzle);
    Command::require(run.subtype == puzzle, "another puzzle is running");
    Row &piece = command.row("collection_pieces", command.text("rowKey"));
    Command::require(piece.exists() && piece.number("collection_type") == puzzle, "no such piece");
    return {piece,
            puzzles::spareCopies(command, run, piece),
            {.body = keyOf(LetterText::GivenPiece), .words = {{"piece", puzzles::nameOf(piece)}}}};
}

Gift clubItem(const Command &command, std::int64_t type) {
    const Run run = command.running(EventType::ClubCollection);
    // The key joins type and run: type 3 in run 41 is "3|41". Items of an earlier run therefore
    // can't be given.
    Row &item = command.row("club_collection_items", std::to_string(type) + "|" + std::to_string(run.id));
    return {item, item.number("amount"), {.body = keyOf(LetterText::GivenClubItem)}};
}

Gift giftOf(const Command &command, const Value &kind) {
    const std::string table = kind["type_table"].text();
    Command::require(table == "collections" || table == "club_collection_items", "can't be given");
    const std::int64_t type = kind["type_id"].integer();
    return table == "collections" ? puzzlePiece(command, type) : clubItem(command, type);
}

void give(Command &command) {
    const std::int64_t receiver = friends::otherPlayer(command, "recipient"), amount = command.number("amount");
    Command::require(!friends::isBlockedEitherWay(command, receiver), "one of them has blocked the other");
    Gift gift = giftOf(command, command.offer("gifting", "giftingType"));
    // The lower bound matters as much as the upper: a negative amount would add to the giver's row
    // and take from the receiver's.
    Command::require(0 < amount && amount <= gift.spare, "not that many to spare");

    gift.own.add("amount", -amount);
    // The receiver's row has the same row set and key as the giver's; only the user differs.
    Row &theirs = command.rows.at({"user", receiver, gift.own.place().rowSet, gift.own.place().key});
    friends::deliver(command, theirs.add("amount", amount));

    // The gift has already changed hands here. If no room can be made, only the letter is left
    // out.
    if (Letter::makeRoomForGift(command, receiver)) {
        gift.letter.words.set("giver", command.user().text("name"));
        gift.letter.post(command, receiver);
    }
}

} // namespace

static const Handlers handlers{
    {"FriendListSync", sendFriends, Effect::Reads},
    {"FriendListAsk", ask},
    {"FriendListReply", reply},
    {"FriendListCancelRequest", end<Relation::Pending>},
    {"FriendListUnfriend", end<Relation::Friend>},
    {"FriendListBlock", block},
    {"FriendListUnblock", unblock},
    {"GiftingSendAmount", give},
};

} // namespace gameserver
