#pragma once

#include "server/commands/Command.h"

// How far the player has come in the tutorials.
namespace ServerBase {
using namespace command;

using TutorialStart = Immediate<"TutorialStart", Text<"tutorial">, Text<"key">>;
using TutorialStep = Immediate<"TutorialStep", Text<"tutorial">, Int<"step">, Int<"variant">>;
using TutorialSeen2 = Standard<"TutorialSeen2", Text<"tutorial">, Text<"key">>;
using TutorialSetFlag = Immediate<"TutorialSetFlag", Text<"tutorialKey">, Text<"flag">, Text<"value">>;

} // namespace ServerBase
