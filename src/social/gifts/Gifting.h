#pragma once

#include <memory>

class TypeRow;

// What players can give one another: the rows of the table "gifting". A row's id is what `GiftingSendAmount` takes, and
// its "name" what the confirmation says. Null for what can't be given.
namespace Gifting {

std::shared_ptr<TypeRow> ofPuzzle(int puzzleId); // any piece of it
std::shared_ptr<TypeRow> ofClubItem(int itemId);

} // namespace Gifting
