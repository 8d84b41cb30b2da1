#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueMap.h"

#include <functional>
#include <optional>
#include <string>

// A file of player data that this device owns: a digest in the first line, then JSON. The digest shows damage; it
// proves nothing about who wrote the file. Names lie below the folder of the player's files.
namespace DeviceFile {

// Empty when there is no such file. A damaged one is kept beside it, as "….damaged", and counts as empty.
engine::ValueMap read(const std::string &name);
// False when the disk doesn't take it; the file is then as it was.
bool write(const std::string &name, const engine::ValueMap &content);
// Like `Folder::update`, for a file that another window of the game may change too. `there` is what `read` would give.
using Edit = std::function<std::optional<engine::ValueMap>(const engine::ValueMap &there)>;
engine::Folder::Writing update(const std::string &name, const Edit &edit);

// Belongs into the name of whatever the device keeps for a player of another game server than the usual one: the ids of
// players begin at the same number on each. Empty on the usual one.
std::string serverMark();

} // namespace DeviceFile
