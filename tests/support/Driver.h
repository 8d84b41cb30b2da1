#pragma once

#include "engine/base/Time.h"
#include "engine/object/SceneObject.h"

#include <string>
#include <string_view>

// Plays a headless game the way a person would: waits for things to appear, taps them, looks at what is shown. Game
// time passes only here, as fast as the machine can. Points are pixels of the picture, from its upper left corner.
class Driver {
public:
    Driver();
    ~Driver();

    void step(double seconds);
    // From now on game time doesn't outrun real time: for a game server behind a real network.
    void keepRealTime() { _keepsRealTime = true; }
    // Steps until an active object of that name is on the screen; says false after that many game seconds.
    bool until(std::string_view name, double seconds = 10);

    // Presses and releases with a frame between; says false when no such object is on the screen.
    bool tap(std::string_view name);
    void tap(glm::vec2 point);
    void drag(glm::vec2 from, glm::vec2 to, double seconds);
    void key(std::string_view key);
    void type(std::string_view text);

    // Whether the text is shown at or below an object of that name.
    bool shows(std::string_view name, std::string_view text) const;
    // What is on the screen, an object a line: its name, and its components' own words about themselves. All of it, or
    // what lies at and below the objects of one name.
    std::string tree(std::string_view name = {}) const;
    // Writes the screen as PNG; says false when the file can't be written.
    bool shot(const std::string &file);

private:
    engine::SteppedClock _clock;
    bool _keepsRealTime = false;
};
