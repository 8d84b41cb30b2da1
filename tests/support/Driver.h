#pragma once

#include "engine/base/Time.h"
#include "engine/object/SceneObject.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// Plays a headless game the way a person would: waits for things to appear, taps them, looks at what is shown. Only
// what a player can see and hit counts; Sight.h tells what that is, and how a path such as "row[2]/buy" is read. Game
// time passes only here, as fast as the machine can. Points are pixels of the picture, from its upper left corner.
class Driver {
public:
    static constexpr double frameLength = 1.0 / 60;
    static constexpr double patience = 5; // seconds that a tap waits for its object

    explicit Driver(engine::SteppedClock clock = engine::SteppedClock());
    ~Driver();

    void step(double seconds);
    void frame(double seconds); // one of that length
    // The clocks jump ahead, and one frame follows.
    void skip(double seconds);
    // The same without that frame.
    void jump(double seconds);
    // From now on game time doesn't outrun real time: for a game server behind a real network.
    void keepRealTime() { _keepsRealTime = true; }
    // From now on the disk takes nothing more from the game, or does again.
    void fillDisk(bool isFull) { _isDiskFull = isFull; }

    // Steps until the condition holds; says false after that many game seconds.
    bool stepUntil(const std::function<bool()> &condition, double seconds);
    // Until the object is seen, and can be hit if it is something to tap.
    bool until(std::string_view path, double seconds = 10);
    // Until the object has left. One that only lies behind something hasn't.
    bool gone(std::string_view path, double seconds = 10);

    // Waits until the object can be hit and has slowed down, then presses and releases with a frame between. Says
    // false when it can't be hit.
    bool tap(std::string_view path);
    bool tapObject(const engine::Ref<engine::SceneObject> &object);
    // The same with the words of a link in a text, or a name in the chat. Of several the last one, such as the newest.
    bool tapLink(std::string_view words);
    void tap(glm::vec2 point);
    static std::optional<glm::vec2> tapPoint(std::string_view path); // where it can be hit now
    void drag(glm::vec2 from, glm::vec2 to, double seconds);
    void key(std::string_view key);
    // The two halves of `key`: for a modifier that is held meanwhile.
    void hold(std::string_view key);
    void release(std::string_view key);
    void type(std::string_view text);

    // Whether the text is seen at or below the object, as whole words.
    bool shows(std::string_view path, std::string_view text) const;
    // What is shown, an object a line: its name, and its components' own words about themselves. All of it, or what
    // lies at and below the objects that a path names.
    std::string tree(std::string_view path = {}) const;
    // Writes the screen as PNG; says false when the file can't be written.
    bool shot(const std::string &file);

    // Nobody watches, so only one frame in so many is drawn, besides those that `shot` writes and `onFrame` measures.
    // What is shown is drawn soon enough, and a test saves a quarter of its time.
    static inline int framesPerDrawing = 4;

    // Told before the clocks go on, by a frame or a jump: for other games that keep in step.
    std::function<void(double seconds, bool isSkipped)> onTimePassing;
    // Told after each frame how many milliseconds it kept the processor busy.
    std::function<void(double milliseconds)> onFrame;

private:
    bool tapOnceSlow(const std::function<std::optional<glm::vec2>()> &findPoint);

    engine::SteppedClock _clock;
    int _frames = 0;
    bool _keepsRealTime = false;
    bool _isDiskFull = false;
};
