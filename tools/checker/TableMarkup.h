#pragma once

namespace engine {
class Folder;
}
class CheckedTables;

// The items, prices, rewards and conditions of the game tables name what players have.
void checkMarkup(const engine::Folder &folder, const CheckedTables &tables);
// The code knows the row sets of players and clubs, and the columns that tell their rows apart.
void checkObjects(const engine::Folder &folder, const CheckedTables &tables);
// The rows of a new player belong to such row sets and game tables, and the code knows their columns.
void checkNewPlayer(const engine::Folder &folder, const CheckedTables &tables);
