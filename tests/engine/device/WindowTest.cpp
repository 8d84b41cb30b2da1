#include "engine/device/Window.h"

#include "engine/input/Input.h"
#include "tests/support/EngineTest.h"

#include <SDL.h>

using namespace engine;

namespace {

// Feeds the window what the system would tell it, without a display.
class WindowTest : public EngineTest {
protected:
    WindowTest() { SDL_InitSubSystem(SDL_INIT_EVENTS); }
    ~WindowTest() override { SDL_QuitSubSystem(SDL_INIT_EVENTS); }

    static void key(SDL_EventType type, SDL_Scancode place, SDL_Keycode sign) {
        SDL_Event event{type};
        event.key.keysym.scancode = place;
        event.key.keysym.sym = sign;
        SDL_PushEvent(&event);
    }

    static void runOneFrame() {
        SDL_Event event{SDL_QUIT};
        SDL_PushEvent(&event);
        Window::run();
    }
};

} // namespace

TEST_F(WindowTest, KeysAreNamedForTheirLatinSigns) {
    struct Case {
        SDL_Scancode place;
        SDL_Keycode sign;
        const char *name;
    };
    const Case cases[] = {
        {SDL_SCANCODE_Q, 'a', "A"}, // a French keyboard
        {SDL_SCANCODE_SEMICOLON, U'ö', "ö"},
        {SDL_SCANCODE_C, U'с', "C"}, // Russian
        {SDL_SCANCODE_V, U'ω', "V"},
        {SDL_SCANCODE_X, U'ס', "X"},
        {SDL_SCANCODE_D, U'्', "D"}, // in Hindi, a mark
        {SDL_SCANCODE_1, '1', "1"},
        {SDL_SCANCODE_LCTRL, SDLK_LCTRL, "Left Ctrl"},
        {SDL_SCANCODE_AC_BACK, SDLK_AC_BACK, "Escape"},
    };
    for (const Case &each : cases)
        key(SDL_KEYDOWN, each.place, each.sign);
    runOneFrame();
    for (const Case &each : cases)
        EXPECT_TRUE(Input::wentDown(each.name)) << each.name;
}

TEST_F(WindowTest, AKeyComesUpAfterTheLayoutHasChanged) {
    key(SDL_KEYDOWN, SDL_SCANCODE_Z, 'y');
    key(SDL_KEYUP, SDL_SCANCODE_Z, 'z');
    runOneFrame();
    EXPECT_TRUE(Input::wentDown("Y"));
    EXPECT_FALSE(Input::isKeyHeld("Y"));
}
