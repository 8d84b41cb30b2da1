/*
 * Compares a key event with a shortcut written as text, by taking modifiers off its front until
 * the key is left.
 */
#include "engine/input/KeyEvent.h"

namespace engine {

bool KeyEvent::is(std::string_view shortcut) const {
    KeyEvent wanted;
    // A plus at the very end is the key itself: "Control++" means Control with "+".
    for (std::size_t plus; (plus = shortcut.find('+')) != std::string_view::npos && plus + 1 < shortcut.size();) {
        const std::string_view modifier = shortcut.substr(0, plus);
        wanted.shift |= modifier == "Shift";
        wanted.control |= modifier == "Control";
        wanted.alt |= modifier == "Alt";
        wanted.command |= modifier == "Command";
        shortcut.remove_prefix(plus + 1);
    }
    return key == shortcut && shift == wanted.shift && control == wanted.control && alt == wanted.alt &&
           command == wanted.command;
}

} // namespace engine
