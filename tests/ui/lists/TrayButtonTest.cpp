/*
 * Checks that a button inside a list tells a tap from a drag: a press that stays in place clicks,
 * while one that moves scrolls the list.
 */
#include "ui/lists/TrayButton.h"

#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "tests/ui/lists/ListTest.h"

using namespace engine;

using TrayButtonTest = ListTest;

TEST_F(TrayButtonTest, ADragMovesTheListAndNeverClicksNorKeepsItHeld) {
    show("", "", "<object size='400 900'><HitArea/><TrayButton/></object>");
    const auto button = screen->componentBelow<TrayButton>();
    int clicks = 0;
    button->click.listen(nobody, [&] { ++clicks; });
    const auto height = [&] { return tray->chicklets()->transform().anchoredPosition().y; };
    // Presses in the middle of the screen, moves by way, runs meanwhile with the finger still
    // down, then releases and lets the list settle.
    const auto press = [&](float way, const std::function<void()> &meanwhile) {
        const glm::vec2 middle = glm::vec2(Screen::size()) / 2.0f;
        Input::pointerPressed(0, middle);
        frame();
        Input::pointerMoved(0, middle + glm::vec2(0, way));
        play(0.2);
        meanwhile();
        Input::pointerReleased(0, middle + glm::vec2(0, way));
        play(1);
    };
    press(0, [] {});
    press(100, [] {});
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(height(), 50);
    // The button goes in the middle of the drag, and the list must not stay held by it.
    press(100, [&] { button->object().destroy(); });
    EXPECT_NEAR(height(), 0, 0.5) << "the empty list swings back";
}
