#pragma once

#include <functional>
#include <memory>
#include <string>

class TypeRow;
class User;

// What players can give one another: the rows of the table "gifting". A row's id is what `GiftingSendAmount` takes, and
// its "name" what the confirmation says. Null for what can't be given.
namespace Gifting {

std::shared_ptr<TypeRow> ofPuzzle(int puzzleId); // any piece of it
std::shared_ptr<TypeRow> ofClubItem(int itemId);

// Gives one, and runs `sent` once the server has agreed. For a refusal, and for a null gift, the player gets a message
// instead. The key names the row of a puzzle's piece.
void give(const std::shared_ptr<TypeRow> &gift, const User &recipient, std::function<void()> sent,
          const std::string &rowKey = "");

} // namespace Gifting
