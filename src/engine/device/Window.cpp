#include "engine/device/Window.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/input/Input.h"
#include "engine/object/Loop.h"
#include "engine/value/Pattern.h"

#include <SDL.h>
#include <cstdio>
#include <map>
#include <stdexcept>

namespace engine {

namespace {

// The window and the context last as long as the process: they hold nothing that a game could see.
struct State {
    SDL_Window *window = nullptr;
    SDL_GLContext context = nullptr;
    int contextLife = 0;
    bool visible = false;
    bool paused = false;
    bool shownInFrame = false;         // something new went to the display
    std::vector<SDL_FingerID> fingers; // by the pointer's number; -1 for one that was lifted
    // What each key was called when it went down: by the time it comes up, the player may have changed the layout.
    std::map<SDL_Scancode, std::string> keys;
    std::string composed; // by an input method, which hasn't given it away yet
};
State state;

bool create(const char *title, glm::ivec2 size, unsigned flags) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
    state.window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                    SDL_WINDOW_OPENGL | flags);
    state.context = state.window ? SDL_GL_CreateContext(state.window) : nullptr;
    if (state.context)
        ++state.contextLife;
    return state.context;
}

void measureScreen() {
    float dots = 0;
    if (SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(state.window)), &dots, nullptr, nullptr) == 0)
        Screen::setDotsPerInch(dots);
    glm::ivec2 size;
    SDL_GL_GetDrawableSize(state.window, &size.x, &size.y);
    Screen::setSize(size);
    Renderer::drawAgain();
}

void pause(bool paused) {
    if (state.paused == paused)
        return;
    state.paused = paused;
    Loop::pause(paused);
    Renderer::drawAgain();
}

// --- Events ---

// The window counts in points from the upper left, the game in pixels from the lower left.
glm::vec2 inPixels(int x, int y) {
    glm::ivec2 points;
    SDL_GetWindowSize(state.window, &points.x, &points.y);
    const glm::vec2 part = (glm::vec2(x, y) + 0.5f) / glm::vec2(glm::max(points, 1));
    return glm::vec2(part.x, 1 - part.y) * glm::vec2(Screen::size());
}

// Fingers lead the mouse's pointer elsewhere. On X11 they may take the mouse itself along, of which the library tells
// only where it is on the desktop; other systems don't tell that.
glm::vec2 mousePosition(const SDL_MouseWheelEvent &wheel) {
    glm::ivec2 mouse{wheel.mouseX, wheel.mouseY}, window{0, 0};
    if (SDL_GetCurrentVideoDriver() == std::string_view("x11")) {
        SDL_GetGlobalMouseState(&mouse.x, &mouse.y);
        SDL_GetWindowPosition(state.window, &window.x, &window.y);
    }
    return inPixels(mouse.x - window.x, mouse.y - window.y);
}

// The number of a finger that is on the screen, or of a new one; else -1.
int pointerOf(SDL_FingerID finger, bool isNew) {
    auto place = std::find(state.fingers.begin(), state.fingers.end(), finger);
    if (place == state.fingers.end() && !isNew)
        return -1;
    if (place == state.fingers.end())
        place = std::find(state.fingers.begin(), state.fingers.end(), -1);
    if (place == state.fingers.end())
        place = state.fingers.insert(place, finger);
    *place = finger;
    return int(place - state.fingers.begin());
}

void takeFinger(const SDL_TouchFingerEvent &event) {
    const int pointer = pointerOf(event.fingerId, event.type == SDL_FINGERDOWN);
    if (pointer < 0) // it has been down since before the window lost its focus
        return;
    const glm::vec2 position = glm::vec2(event.x, 1 - event.y) * glm::vec2(Screen::size());
    if (event.type == SDL_FINGERDOWN) {
        Input::pointerPressed(pointer, position);
    } else if (event.type == SDL_FINGERMOTION) {
        Input::pointerMoved(pointer, position);
    } else {
        Input::pointerReleased(pointer, position);
        state.fingers[std::size_t(pointer)] = -1;
    }
}

// A key is named for its sign. A letter that isn't Latin takes the name of its place on an English keyboard, so that
// Ctrl+C copies on a Russian one too.
std::string nameOf(const SDL_Keysym &key) {
    static const Pattern otherScript(R"(^(?!\p{Latin})[\p{L}\p{M}]$)");
    if (key.sym == SDLK_AC_BACK) // the button that leads back on some phones
        return "Escape";
    const std::string sign = SDL_GetKeyName(key.sym);
    return otherScript.matches(sign) ? SDL_GetScancodeName(key.scancode) : sign;
}

void takeKey(const SDL_KeyboardEvent &event) {
    std::string &name = state.keys[event.keysym.scancode];
    if (event.type == SDL_KEYUP)
        return Input::keyReleased(name);
    if (!event.repeat)
        name = nameOf(event.keysym);
    Input::keyPressed(name);
}

void takeWindowEvent(const SDL_WindowEvent &event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
        return measureScreen();
    case SDL_WINDOWEVENT_EXPOSED:
        return Renderer::drawAgain();
    case SDL_WINDOWEVENT_MINIMIZED:
        return pause(true);
    case SDL_WINDOWEVENT_RESTORED:
        return pause(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return Loop::focus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        std::ranges::fill(state.fingers, -1);
        return Loop::focus(false);
    }
}

void take(const SDL_Event &event) {
    switch (event.type) {
    case SDL_QUIT:
        return Loop::askToQuit();
    case SDL_APP_DIDENTERBACKGROUND:
        return pause(true);
    case SDL_APP_DIDENTERFOREGROUND:
        return pause(false);
    case SDL_RENDER_DEVICE_RESET:
        ++state.contextLife;
        return Renderer::drawAgain();
    case SDL_WINDOWEVENT:
        return takeWindowEvent(event.window);
    case SDL_MOUSEMOTION:
        return Input::pointerMoved(0, inPixels(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT)
            Input::pointerPressed(0, inPixels(event.button.x, event.button.y));
        return;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            Input::pointerReleased(0, inPixels(event.button.x, event.button.y));
        return;
    case SDL_MOUSEWHEEL:
        Input::pointerMoved(0, mousePosition(event.wheel));
        return Input::wheelTurned({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return takeFinger(event.tfinger);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return takeKey(event.key);
    case SDL_TEXTINPUT:
        return Input::textTyped(event.text.text);
    }
}

// The key that ends what an input method composes, such as Return or the space bar, comes before the composed text,
// which has to go first. Both are there in the same frame.
void takeEvents() {
    std::vector<SDL_Event> late; // that key, and what follows
    const auto takeLate = [&] { std::ranges::for_each(std::exchange(late, {}), take); };
    Uint32 before = 0;
    for (SDL_Event event; SDL_PollEvent(&event); before = event.type) {
        if (event.type == SDL_TEXTEDITING) {
            if (state.composed.empty() && *event.edit.text) // a new one begins
                takeLate();
            state.composed = event.edit.text;
            continue;
        }
        // A key's own text follows it at once.
        const bool isComposed =
            event.type == SDL_TEXTINPUT && (before != SDL_KEYDOWN || event.text.text == state.composed);
        const bool endsComposing = event.type == SDL_KEYDOWN && !state.composed.empty();
        if (isComposed || (late.empty() && !endsComposing))
            take(event);
        else
            late.push_back(event);
    }
    takeLate();
}

// --- Pace ---

int displayRate() {
    SDL_DisplayMode mode{};
    const bool known = SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(state.window)), &mode) == 0;
    return known && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

int framesPerSecond() {
    constexpr int unseenRate = 10; // in the background, where nobody sees it, the game goes on slowly
    if (state.paused)
        return unseenRate;
    if (Device::verticalSync() > 0)
        return std::max(displayRate() / Device::verticalSync(), 1);
    return Device::targetFrameRate() > 0 ? Device::targetFrameRate() : displayRate();
}

// A frame that showed something new has usually waited for the display, and has no time left. Not every driver does
// that, so the rest is waited here. After a frame that showed nothing new, whatever the player does ends the wait.
void waitForNextFrame(double begun) {
    // Where the display does set the pace, this wait must not make the next frame late for it.
    const double spare = state.shownInFrame && Device::verticalSync() > 0 ? 0.001 : 0;
    const int milliseconds = int((1.0 / framesPerSecond() - spare - (Time::sinceStart() - begun)) * 1000);
    if (milliseconds <= 0)
        return;
    if (state.shownInFrame)
        SDL_Delay(Uint32(milliseconds));
    else
        SDL_WaitEventTimeout(nullptr, milliseconds);
}

bool drawsIntoMemory() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver == "offscreen" || driver == "dummy";
}

// Without a display the library falls back on drawing into memory, which is good only for who asked for it.
bool isUnseen() {
    const char *const asked = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    return drawsIntoMemory() && (!asked || SDL_GetCurrentVideoDriver() != std::string_view(asked));
}

// What fits on the screen, with a frame and a title bar.
glm::ivec2 fitting(glm::ivec2 size) {
    SDL_Rect usable;
    if (drawsIntoMemory() || SDL_GetDisplayUsableBounds(0, &usable) != 0 || SDL_RectEmpty(&usable))
        return size;
    return glm::clamp(glm::ivec2(usable.w, usable.h) - 100, size / 4, size);
}

} // namespace

void Window::open(const std::string &title, glm::ivec2 size) {
    // Fingers and mouse are told apart, and neither plays the other.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    constexpr unsigned flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || isUnseen())
        throw std::runtime_error("There is no display to open a window on.");
    if (!create(title.c_str(), fitting(size), flags))
        throw std::runtime_error(std::string("The graphics driver offers no OpenGL ES 3: ") + SDL_GetError());
    state.visible = true;
    followPace();
    measureScreen();
}

void Window::tellFailure(const std::string &title, const std::string &text) {
    std::fprintf(stderr, "%s can't run. %s\n", title.c_str(), text.c_str());
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

bool Window::isShown() {
    return state.visible && !state.paused;
}

void Window::run() {
    while (!Loop::wantsToQuit()) {
        const double begun = Time::sinceStart();
        state.shownInFrame = false;
        takeEvents();
        Loop::frame(Time::measureFrame());
        waitForNextFrame(begun);
    }
    Loop::quit();
}

void Window::followPace() {
    if (state.visible)
        SDL_GL_SetSwapInterval(Device::verticalSync());
}

void Window::showKeyboard(bool shown) {
    if (!state.visible || !SDL_HasScreenKeyboardSupport())
        return;
    if (shown)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

void Window::present() {
    SDL_GL_SwapWindow(state.window);
    state.shownInFrame = true;
}

bool Window::makeContext() {
    if (state.context)
        return true;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // they would make events of Ctrl+C, which nobody takes here
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && create("", {16, 16}, SDL_WINDOW_HIDDEN))
        return true;
    log::error(std::string("nothing can be drawn here: ") + SDL_GetError());
    return false;
}

int Window::contextLife() {
    return state.contextLife;
}

} // namespace engine
