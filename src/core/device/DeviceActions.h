#pragma once

#include "engine/services/Haptics.h"

#include <string>

// What the game asks of the phone on the player's behalf.
namespace Helpers {

// In the web browser; a game that runs in one opens a new window, with that name if one is given.
void OpenUrl(const std::string &address, const std::string &window = {});

void NativeShare(const std::string &message);

bool VibrateEnabled(); // the player's choice on this device
void setVibrateEnabled(bool enabled);
void Vibrate(engine::HapticType type);

} // namespace Helpers
