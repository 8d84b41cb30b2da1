#pragma once

#include "ui/binding/TieInDataSource.h"

class User;

// What every cell and dialog that shows a player binds. The template "ui/playerBadge" shows the first three:
//
//     TieInDataSource ChickletFriends::process(TieInDataSource data) {
//         PlayerFields::fill(data, *_who);
//         return data;
//     }
namespace PlayerFields {

// Sets "avatar" (the player's id), "level", "cardImage" and "name".
void fill(TieInDataSource &data, const User &who);

// The picture of the player's card back; empty for one that the game doesn't know.
std::string cardImage(const User &who);

} // namespace PlayerFields
