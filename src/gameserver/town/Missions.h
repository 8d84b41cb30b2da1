#pragma once

#include "engine/value/ValueMap.h"

namespace gameserver {

class Command;

// The rows of the table "missions", and what becomes of a player's.
namespace missions {

// The missions of a staged event open one by one; the others come anew with their group.
bool isStaged(const engine::Value &mission);
// Makes it live, and counts its goal from now.
void begin(const Command &command, const engine::Value &mission);
// How far the player is in one that has begun. A map of these by the missions' ids leads back to them, should a wrong
// clock have ended them.
engine::ValueMap progress(const Command &command, const engine::Value &mission);
void resume(const Command &command, const engine::Value &progresses);
// Gives each group whose "sync_interval" is over its next missions. What was reached and not claimed comes by letter.
void renew(const Command &command);
// Removes the player's rows of missions that the table no longer has.
void cleanUp(const Command &command);

} // namespace missions

} // namespace gameserver
