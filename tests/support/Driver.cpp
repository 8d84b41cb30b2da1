/*
 * Runs the engine's loop frame by frame on a stepped clock and turns a player's acts into input
 * events with frames between them. The waits, taps and drags all come down to `step`, which cuts
 * time into frames, and `frame`, which moves the clock before the loop runs. Objects are found
 * through the functions of `sight`, whose points count from the bottom, so they are flipped on
 * their way out and again on their way into the input.
 */
#include "tests/support/Driver.h"

#include "engine/device/Screen.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/input/Input.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "tests/support/FullDisk.h"
#include "tests/support/Sight.h"

#include <chrono>
#include <ctime>
#include <fstream>
#include <glm/geometric.hpp>
#include <thread>

using namespace engine;

namespace {

// From the picture to the engine's screen, and back.
glm::vec2 flipped(glm::vec2 point) {
    // It undoes itself: on a screen 600 high, 10 becomes 590, and 590 becomes 10 again.
    return {point.x, float(Screen::size().y) - point.y};
}

// Seconds that this thread has worked: unlike the time of day, that is the same on a busy machine.
double processorTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

void describe(const SceneObject &top, std::string &lines) {
    sight::visit(top, [&](const SceneObject &object) {
        // Two spaces for each level between the object and the top, which itself stands at the
        // margin.
        for (const SceneObject *above = &object; above != &top; above = above->rawParent())
            lines += "  ";
        lines += object.name();
        for (const std::string &words : sight::words(object))
            lines += "  " + words;
        lines += '\n';
    });
}

} // namespace

Driver::Driver(SteppedClock clock) : _clock(std::move(clock)) {
    // The engine gets the address of our clock, so the destructor has to take it back before the
    // clock goes.
    Time::setClock(&_clock);
}

Driver::~Driver() {
    Time::setClock(nullptr);
}

void Driver::step(double seconds) {
    // The small bound keeps a rest left by rounding from becoming a frame of its own: 0.05 seconds
    // are three frames.
    for (; seconds > 1e-9; seconds -= frameLength)
        frame(std::min(seconds, frameLength));
}

void Driver::frame(double seconds) {
    const auto begin = std::chrono::steady_clock::now();
    if (onTimePassing)
        onTimePassing(seconds, false);
    _clock.step(seconds);
    // With 4 frames per drawing, the first three are passed over and the fourth is drawn. While
    // `onFrame` listens, none is passed over, so that it measures whole frames.
    if (++_frames % framesPerDrawing != 0 && !onFrame)
        Renderer::passOver();
    const double busy = onFrame ? processorTime() : 0;
    {
        // The limit holds for the whole process, so it is set just around the game's frame: what
        // the test writes between frames, such as a picture of the screen, still reaches the disk.
        std::optional<FullDisk> disk;
        if (_isDiskFull)
            disk.emplace();
        Loop::frame(seconds);
    }
    if (onFrame)
        onFrame((processorTime() - busy) * 1000);
    // Counted from the frame's beginning, so the time that the work took is part of the wait.
    if (_keepsRealTime)
        std::this_thread::sleep_until(begin + std::chrono::duration<double>(seconds));
}

void Driver::skip(double seconds) {
    jump(seconds);
    step(frameLength);
}

// Only the date can go back, and only on this device.
void Driver::jump(double seconds) {
    if (onTimePassing && seconds > 0)
        onTimePassing(seconds, true);
    // A negative jump sets the date back without stepping the clock, and isn't told to
    // `onTimePassing`.
    seconds < 0 ? _clock.setUtc(_clock.utc() + seconds) : _clock.step(seconds);
}

bool Driver::stepUntil(const std::function<bool()> &condition, double seconds) {
    // The condition is asked before the time, so it gets a last chance after the final frame, and
    // with 0 seconds it is asked once without a step.
    for (; !condition(); seconds -= frameLength) {
        if (seconds <= 0)
            return false;
        step(frameLength);
    }
    return true;
}

bool Driver::until(std::string_view path, double seconds) {
    return stepUntil([&] { return !sight::find(path, sight::isWithinReach).empty(); }, seconds);
}

bool Driver::gone(std::string_view path, double seconds) {
    return stepUntil([&] { return sight::find(path, sight::isDrawn).empty(); }, seconds);
}

std::optional<glm::vec2> Driver::tapPoint(std::string_view path) {
    // The foremost object comes first, so of several with the same path the one in front is tapped
    // if it can be hit.
    for (const SceneObject *object : sight::find(path, sight::isSeen))
        if (const auto point = sight::tapPoint(*object))
            return flipped(*point);
    return std::nullopt;
}

bool Driver::tap(std::string_view path) {
    return tapOnceSlow([&] { return tapPoint(path); });
}

bool Driver::tapObject(const Ref<SceneObject> &object) {
    return tapOnceSlow([&] {
        const auto point = object ? sight::tapPoint(*object) : std::nullopt;
        return point ? std::optional(flipped(*point)) : std::nullopt;
    });
}

bool Driver::tapLink(std::string_view words) {
    return tapOnceSlow([&] {
        std::optional<glm::vec2> last;
        sight::visit([&](const SceneObject &object) {
            for (const sight::Link &link : sight::links(object))
                if (sight::containsWords(link.words, words))
                    last = flipped(link.point);
        });
        return last;
    });
}

bool Driver::tapOnceSlow(const std::function<std::optional<glm::vec2>()> &findPoint) {
    constexpr float slow = 4; // pixels a frame
    std::optional<glm::vec2> point;
    stepUntil(
        [&] {
            // Two findings in a row are compared, so at least one frame passes before a tap. From
            // 100 to 103 pixels is slow enough, from 100 to 110 isn't. A frame without a point
            // starts the comparison anew.
            const auto before = std::exchange(point, findPoint());
            return point && before && glm::distance(*point, *before) < slow;
        },
        patience);
    // When the patience ends while the object still moves, it is tapped where it was found last.
    if (point)
        tap(*point);
    return point.has_value();
}

void Driver::tap(glm::vec2 point) {
    drag(point, point, 0);
}

void Driver::drag(glm::vec2 from, glm::vec2 to, double seconds) {
    Input::pointerPressed(0, flipped(from));
    step(frameLength);
    // With 0 seconds, as for a tap, the loop is never entered, which also avoids the division by
    // zero. Press and release still get a frame each.
    for (double passed = frameLength; passed <= seconds; passed += frameLength) {
        Input::pointerMoved(0, flipped(glm::mix(from, to, float(passed / seconds))));
        step(frameLength);
    }
    Input::pointerReleased(0, flipped(to));
    step(frameLength);
}

void Driver::key(std::string_view key) {
    hold(key);
    release(key);
}

void Driver::hold(std::string_view key) {
    Input::keyPressed(key);
    step(frameLength);
}

void Driver::release(std::string_view key) {
    Input::keyReleased(key);
    step(frameLength);
}

void Driver::type(std::string_view text) {
    Input::textTyped(text);
    step(frameLength);
}

bool Driver::shows(std::string_view path, std::string_view text) const {
    bool found = false;
    for (const SceneObject *object : sight::find(path, sight::isSeen))
        sight::visit(*object, [&](const SceneObject &part) {
            // Each part is asked for itself, since the object can be seen while the part with the
            // text is covered.
            for (const std::string &words : sight::words(part))
                found = found || (sight::containsWords(words, text) && sight::isSeen(part));
        });
    return found;
}

std::string Driver::tree(std::string_view path) const {
    std::string lines;
    if (path.empty()) {
        for (const SceneObject *top : Scene::topLevel())
            describe(*top, lines);
        return lines;
    }
    const auto found = sight::find(path, sight::isDrawn);
    // `find` puts the foremost first; backwards, the lines follow the order of drawing.
    for (auto object = found.rbegin(); object != found.rend(); ++object)
        describe(**object, lines);
    return lines;
}

bool Driver::shot(const std::string &file) {
    // The last frame may have been passed over, so the screen is drawn anew before it is read.
    Renderer::draw();
    const Pixels screen = Renderer::readScreen();
    if (screen.bytes.empty())
        return false;
    const std::vector<std::uint8_t> png = screen.encodePng();
    return bool(std::ofstream(file, std::ios::binary)
                    .write(reinterpret_cast<const char *>(png.data()), std::streamsize(png.size())));
}
