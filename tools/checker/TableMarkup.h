#pragma once

namespace engine {
class Folder;
}
class CheckedTables;

// The items, prices, rewards and conditions of the game tables name what players have.
void checkMarkup(const engine::Folder &folder, const CheckedTables &tables);
// So do the rows of a new player.
void checkNewPlayer(const engine::Folder &folder, const CheckedTables &tables);
