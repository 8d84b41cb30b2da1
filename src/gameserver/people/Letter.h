#pragma once

#include "engine/value/ValueMap.h"
#include "gameserver/rules/Ids.h"

#include <cstdint>
#include <string>

namespace gameserver {

class Command;

// A message for a player's inbox, from the town or from another player. Its attachment is paid when it is opened, once.
//
//     Letter{.body = keyOf(LetterText::Place), .words = {{"rank", 2}}, .attachment = prize["payout"]}.post(command);
struct Letter {
    std::string body;                // from the town: the id of a row of "message_templates", or plain words
    engine::ValueMap words = {};     // what stands in the body for "%rank%" and the like
    engine::Value attachment = "[]"; // a reward, as the tables hold it
    LetterFolder folder = LetterFolder::Letters;
    engine::ValueMap metadata = {}; // for the screen that shows it
    std::int64_t sender = 0;        // a player; 0 for the town
    bool isTemplate = false;        // a sender's body is no words of their own, but an id as from the town
    std::string quoted = {};        // the letter that it answers
    std::int64_t time = 0;          // 0 for now

    void post(const Command &command) const; // to the player who sent the command
    void post(const Command &command, std::int64_t recipient) const;

    // For one more from a player or neighbour: in a full box the oldest that is done with goes, or for a friend of the
    // recipient the newest of a stranger. False without one.
    static bool makeRoom(const Command &command, std::int64_t recipient, std::int64_t sender);
    // For one more about a gift: of too many the oldest that was read goes. False while too much else is unread: gifts
    // must not crowd out the letters that bring prizes.
    static bool makeRoomForGift(const Command &command, std::int64_t recipient);
};

} // namespace gameserver
