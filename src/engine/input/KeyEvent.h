#pragma once

#include <string>
#include <string_view>

namespace engine {

// A key that goes down or up, and the modifiers that are held beside it.
struct KeyEvent {
    std::string key; // "D", "Return", "Left Ctrl"
    bool shift = false;
    bool control = false;
    bool alt = false;
    bool command = false;
    bool repeated = false; // it was down already: the keyboard repeats it

    // Whether it is this key with exactly these modifiers: "D", "Shift+D", "Control+Alt+Delete".
    bool is(std::string_view shortcut) const;
    // Whether it does something and writes nothing. Control with Alt may be AltGr, which writes.
    bool isShortcut() const { return (control || command) && !alt; }
};

// What a component does that wants to know of keys. All active ones hear of every key; none uses it up.
struct IKeyListener {
    virtual void keyDown(const KeyEvent &) {}
    virtual void keyUp(const KeyEvent &) {}
};

} // namespace engine
