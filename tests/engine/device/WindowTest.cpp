/*
 * Pushes made-up SDL events into the queue, lets Window::run() work through them, and asks Input
 * what arrived: which keys went down, which text was typed, where the mouse is. The queue keeps
 * the order of the pushes, so the order of the helper calls in a test is the order in which the
 * events happen. Each test ends its batch with runOneFrame() and looks at Input afterwards.
 */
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

    static void text(SDL_EventType type, const char *text) {
        SDL_Event event{type};
        // Both kinds of event hold their text in arrays of the same size, so one sizeof serves for
        // either; longer text would be cut.
        SDL_strlcpy(type == SDL_TEXTEDITING ? event.edit.text : event.text.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
    }

    static void runOneFrame() {
        // The quit goes in last, so that run() meets everything pushed before it and then returns
        // instead of looping on.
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
    // A Latin sign names the key wherever it lies: the place of Q with the sign 'a' is "A", and
    // "ö" keeps its own name. With a sign of another script, the name comes from the place
    // instead.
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
    // The same place reports another sign on its way up. If the release were looked up by its
    // sign, "Z" would come up and "Y" would stay held.
    key(SDL_KEYDOWN, SDL_SCANCODE_Z, 'y');
    key(SDL_KEYUP, SDL_SCANCODE_Z, 'z');
    runOneFrame();
    EXPECT_TRUE(Input::wentDown("Y"));
    EXPECT_FALSE(Input::isKeyHeld("Y"));
}

TEST_F(WindowTest, ComposedTextComesBeforeTheKeyThatEndedIt) {
    struct Told {
        SDL_EventType type;
        const char *text;
    };
    struct Case {
        std::vector<Told> events; // of one frame, in which the player was composing
        const char *typed;
    };
    constexpr auto down = SDL_KEYDOWN, typed = SDL_TEXTINPUT, composing = SDL_TEXTEDITING;
    for (const auto &[events, expected] :
         {Case{{{down, " "}, {typed, " "}, {typed, "녕"}, {composing, ""}}, "녕 "},
          {{{down, " "}, {typed, " "}, {composing, ""}, {typed, "녕"}, {composing, ""}}, "녕 "},
          {{{down, " "}, {typed, " "}, {typed, "녕"}, {composing, ""}, {composing, "하"}, {typed, "하"}}, "녕 하"},
          {{{composing, "영"}, {typed, "녀"}, {composing, "아"}}, "녀"},
          {{{composing, ""}, {down, "a"}, {typed, "a"}, {down, "b"}, {typed, "b"}}, "ab"}, // cancelled
          {{{down, "a"}, {typed, "a"}, {down, "b"}, {typed, "b"}}, "ab"}}) {               // another window has it
        // Every case begins in the middle of a composition.
        text(SDL_TEXTEDITING, "녕");
        for (const Told &told : events)
            told.type == down ? key(down, SDL_SCANCODE_UNKNOWN, told.text[0]) : text(told.type, told.text);
        runOneFrame();
        EXPECT_EQ(Input::typedText(), expected);
        // Nothing typed in one case may reach the next; the test's clock is set again after the
        // reset.
        StaticState::resetAll();
        Time::setClock(&clock);
    }
    text(SDL_TEXTEDITING, "녕");
    // Return ends the composition, so this frame has only its text, and the key itself goes down
    // in the next one.
    key(SDL_KEYDOWN, SDL_SCANCODE_RETURN, SDLK_RETURN);
    text(SDL_TEXTINPUT, "녕");
    text(SDL_TEXTEDITING, "");
    runOneFrame();
    EXPECT_EQ(Input::typedText(), "녕");
    EXPECT_FALSE(Input::wentDown("Return"));
    frame();
    EXPECT_TRUE(Input::wentDown("Return"));
}

TEST_F(WindowTest, TheWheelTurnsWhereTheMouseIs) {
    ASSERT_TRUE(Window::makeContext());
    // The finger leaves a position far from the mouse, which the wheel's own coordinates must
    // replace.
    SDL_Event finger{SDL_FINGERDOWN}, wheel{SDL_MOUSEWHEEL};
    finger.tfinger.x = finger.tfinger.y = 0.9f;
    SDL_PushEvent(&finger);
    finger.type = SDL_FINGERUP;
    SDL_PushEvent(&finger);
    wheel.wheel.mouseX = 3; // of a window with 16 × 16 points
    wheel.wheel.mouseY = 7;
    SDL_PushEvent(&wheel);
    runOneFrame();
    // The middle of the point counts, from below: 3.5 / 16 of 1920 is 420, and 8.5 / 16 of 1080 is
    // 573.75.
    EXPECT_EQ(Input::mousePosition(), glm::vec2(420, 573.75f));
}
