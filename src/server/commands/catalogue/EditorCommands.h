#pragma once

#include "server/commands/Command.h"

// The staff's level editor, which the server opens to nobody else.
namespace Server {
using namespace command;

using EditorOpen = Standard<"EditorOpen">;
using EditorFindNextApprovableLevel = Standard<"EditorFindNextApprovableLevel", Int<"levelsType">>;
using EditorLevelSave =
    Standard<"EditorLevelSave", Int<"levelsType">, Int<"minStreak">, Int<"faceDownStack">, Int<"phaseOneLength">,
             Int<"phaseTwoLength">, Text<"phaseOnePayout">, Text<"phaseTwoPayout">, Int<"difficulty">, Int<"weight">,
             Text<"status">, Text<"layout">, Text<"background">>;
using EditorUpdateLevelValues = Standard<"EditorUpdateLevelValues", Int<"levelsType">, Int<"faceDownStack">,
                                         Int<"minStreak">, Int<"phaseOne">, Int<"phaseTwo">, Text<"status">>;
using EditorUpdateFacedownStack = Standard<"EditorUpdateFacedownStack", Int<"levelsType">, Int<"faceDownStack">>;

} // namespace Server

namespace ServerBase {
using namespace command;

using EditorLocalizeDialog =
    Command<ServerCommand::Sending::Editor, "EditorLocalizeDialog", Text<"localized_key">, Text<"localized_text">>;

} // namespace ServerBase
