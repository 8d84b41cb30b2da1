#pragma once

#include "server/commands/Command.h"

// The staff's level editor, which the server opens to nobody else. A save names the version of the level that was
// opened: over a newer one it is answered with code 2 and that "version".
namespace Server {
using namespace command;

using EditorOpen = Standard<"EditorOpen">;
using EditorFindNextApprovableLevel = Standard<"EditorFindNextApprovableLevel", Int<"levelsType">>;
// The game that `GameBefore` has just begun is the test of a level, and none of the tester's own.
using EditorTestBegin = Standard<"EditorTestBegin">;
using EditorLevelSave =
    Standard<"EditorLevelSave", Int<"levelsType">, Int<"minStreak">, Int<"faceDownStack">, Int<"phaseOneLength">,
             Int<"phaseTwoLength">, Text<"phaseOnePayout">, Text<"phaseTwoPayout">, Int<"difficulty">, Int<"weight">,
             Text<"status">, Text<"layout">, Text<"background">, Text<"knownVersion">>;
using EditorUpdateLevelValues =
    Standard<"EditorUpdateLevelValues", Int<"levelsType">, Int<"faceDownStack">, Int<"minStreak">, Int<"phaseOne">,
             Int<"phaseTwo">, Text<"status">, Text<"knownVersion">>;
using EditorUpdateFacedownStack = Standard<"EditorUpdateFacedownStack", Int<"levelsType">, Int<"faceDownStack">>;

} // namespace Server

namespace ServerBase {
using namespace command;

using EditorLocalizeDialog =
    Command<ServerCommand::Sending::Editor, "EditorLocalizeDialog", Text<"localized_key">, Text<"localized_text">>;

} // namespace ServerBase
