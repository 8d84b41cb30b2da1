#pragma once

#include <string>

// Puts in place what a desktop has for a social network and a share sheet: a `PretendNetwork` whose dialogs say that
// nothing is posted, and the clipboard. It comes after the device's folder is known, and before the game starts.
void useDesktopServices();

// After that: the game starts as the web build would in the page of that address, and reads its launch parameters
// there.
void pretendWebPage(const std::string &address);
