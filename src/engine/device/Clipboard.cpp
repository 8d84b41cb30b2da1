/*
 * Puts a text on the system's clipboard through SDL, up to its first null character.
 */
#include "engine/device/Clipboard.h"

#include <SDL_clipboard.h>

void engine::clipboard::put(const std::string &text) {
    SDL_SetClipboardText(text.c_str());
}
