/*
 * Presses, drags and releases a button with simulated fingers and checks what it reports and how
 * it is scaled. The usual screen puts the button in a scrolling list and sends its handlers to a
 * diary, so the order of events can be compared as one string. Press, wobble, pulse and screen
 * transitions all work on the same scale, and many tests check that one of them gives way to
 * another and that the right scale is left at the end.
 */
#include "ui/animation/AnimButton.h"

#include "engine/input/Input.h"
#include "engine/motion/Motion.h"
#include "engine/object/Register.h"
#include "tests/support/EngineTest.h"
#include "ui/animation/PolishingTransition.h"

using namespace engine;

// Writes down what a button tells it.
class ButtonDiary : public Component {
    REGISTERED;

public:
    void note(const std::string &event) { events += event + " "; }

    std::string events;
};

// Makes note callable by name, which handlers such as "#screen.note(click)" in the markup depend
// on.
REGISTER(ButtonDiary, Component) {
    method("note", &ButtonDiary::note);
}

class AnimButtonTest : public EngineTest {
protected:
    // A button of 300 by 100 in the middle of a list.
    void show(const std::string &fields = "") {
        screen = build(R"xml(
            <object name="screen"><Canvas/><ButtonDiary/>
                <object name="list" size="800 800"><ScrollView content="#content" inertia="false"/>
                    <object name="content" size="800 3000"><PolishingTransition autoPlay="false"/>
                        <object name="button" size="300 100"><Image/>
                            <AnimButton click="#screen.note(click)" _afterClick="#screen.note(after)"
                                        _pointerDown="#screen.note(down)" _pointerUp="#screen.note(up)" )xml" +
                       fields + "/></object></object></object></object>");
        button = screen->child("list/content/button");
        frame();
        middle = button->transform().worldPosition();
    }
    void press(glm::vec2 point) {
        Input::pointerPressed(0, point);
        frame();
    }
    void release(glm::vec2 point) {
        Input::pointerReleased(0, point);
        frame();
    }
    // Reading empties the diary, so an expected string covers just what happened since the
    // previous call.
    std::string events() const { return std::exchange(screen->component<ButtonDiary>()->events, {}); }
    glm::vec3 size() const { return button->transform().localScale(); }

    static constexpr const char *withHold = "_pointerHold='#screen.note(hold)'";
    Ref<SceneObject> screen;
    Ref<SceneObject> button;
    glm::vec2 middle{0};
};

TEST_F(AnimButtonTest, TapSqueezesInItsOwnFrameFiresOnceAndWobblesBack) {
    show();
    press(middle);
    EXPECT_LT(size().y, 0.96f);
    release(middle);
    // Comes while the tap is still being animated and must not add a second click to the string
    // below.
    button->component<Button>()->submit();
    EXPECT_EQ(events(), "down up click after ");
    play(0.14);
    EXPECT_GT(size().y, 1);
    play(1);
    EXPECT_EQ(size(), glm::vec3(1));
    EXPECT_TRUE(complaints.empty());
}

TEST_F(AnimButtonTest, LongPressAtTheEdgeClicksThoughTheButtonShrankAway) {
    show();
    // A point 2 inside the corner. At 0.85 a button of 300 by 100 draws its edges in by 22.5 and
    // 7.5, so the finger is then outside the picture, and the release must still click. Taking 4
    // off again gives a point 2 outside the full button, where a press does nothing.
    const glm::vec2 edge = glm::vec2(button->transform().worldCorners()[0]) + 2.0f;
    press(edge);
    play(1);
    EXPECT_FLOAT_EQ(size().y, 0.85f);
    release(edge);
    EXPECT_EQ(events(), "down up click after ");
    play(1.1);
    press(edge - 4.0f);
    EXPECT_EQ(events(), "");
}

TEST_F(AnimButtonTest, HoldTakesThePlaceOfOneClick) {
    show(withHold);
    press(middle);
    // Long enough for the hold, which uses up the click of this press. The next press lasts 0.3,
    // too short for a hold, and clicks again.
    play(2);
    release(middle);
    EXPECT_EQ(events(), "down hold up ");
    press(middle);
    play(0.3);
    release(middle);
    play(1);
    EXPECT_EQ(events(), "down up click after ");
}

TEST_F(AnimButtonTest, DragScrollsTheListAndNeitherClicksNorHolds) {
    show(withHold);
    press(middle);
    Input::pointerMoved(0, middle + glm::vec2(0, 200));
    play(1);
    release(middle + glm::vec2(0, 200));
    EXPECT_GT(button->transform().worldPosition().y, middle.y + 150);
    EXPECT_EQ(events(), "down up ");
    // The list has carried the button along, so the old point would miss it.
    middle = button->transform().worldPosition();
    press(middle);
    release(middle);
    EXPECT_EQ(events(), "down up click after ");
}

TEST_F(AnimButtonTest, ItsListIsFreeOnceAllFingersHaveLeft) {
    show();
    const auto content = screen->child("list/content");
    content->transform().setSizeDelta({800, 800}); // it gives way to a finger, and swings back
    const auto height = [&] { return content->transform().anchoredPosition().y; };
    const glm::vec2 below = middle - glm::vec2(0, 60);
    const auto drag = [&](int finger) {
        Input::pointerPressed(finger, middle);
        frame();
        Input::pointerMoved(finger, below);
        frame();
    };
    const auto lift = [&](int finger) {
        Input::pointerReleased(finger, below);
        play(1);
    };
    // Both fingers press the same button, but the diary gets a single down and a single up.
    // Lifting the first leaves the list pulled by more than 10; it swings back to 0 after the
    // second.
    drag(1);
    drag(2);
    lift(1);
    EXPECT_LT(height(), -10) << "the other finger still holds it";
    lift(2);
    EXPECT_NEAR(height(), 0, 0.5);
    EXPECT_EQ(events(), "down up ");

    drag(1);
    button->setActive(false);
    frame();
    button->setActive(true);
    lift(1);
    EXPECT_EQ(events(), "down up ") << "a row that is shown anew under the finger isn't tapped";
    EXPECT_NEAR(height(), 0, 0.5);
}

TEST_F(AnimButtonTest, SwitchedOffItDoesNothing) {
    show("interactable='false'");
    press(middle);
    release(middle);
    EXPECT_EQ(size(), glm::vec3(1));
    EXPECT_EQ(events(), "");
}

TEST_F(AnimButtonTest, HiddenUnderTheFingerItComesBackAtRest) {
    show(withHold);
    press(middle);
    // The release comes while the button is hidden and leaves no up in the diary. Neither the
    // squeeze nor the pending hold may survive: after the play the scale is 1, and the next tap
    // works in full.
    button->setActive(false);
    release(middle);
    button->setActive(true);
    play(1);
    EXPECT_EQ(size(), glm::vec3(1));
    press(middle);
    release(middle);
    EXPECT_EQ(events(), "down down up click after ");
}

TEST_F(AnimButtonTest, MirroredPulseRestsDuringPressesAndGoesOnAfterTheWobble) {
    show("flip='true' animateScale='true'");
    play(1);
    // flip shows as a negative x, so the pulse reaches -1.1 and a held press rests at -0.85. A
    // pulse still running under the finger would disturb the second value.
    EXPECT_NEAR(size().x, -1.1f, 0.01f);
    press(middle);
    release(middle);
    press(middle); // in the middle of the wobble
    play(2);
    EXPECT_FLOAT_EQ(size().x, -0.85f);
    release(middle);
    play(2);
    EXPECT_NEAR(size().x, -1.1f, 0.01f);
}

TEST_F(AnimButtonTest, PulseGivesWayToTransitions) {
    show("animateScale='true'");
    const auto transition = screen->componentBelow<PolishingTransition>();
    transition->playExit();
    play(2);
    EXPECT_EQ(size().y, 0);
    transition->playEnter();
    play(1.26);
    EXPECT_NEAR(size().y, 1.1f, 0.01f);
}

TEST_F(AnimButtonTest, ButtonThatSendsItsScreenAwayStaysAwayWithIt) {
    show("animateScale='true'");
    const auto transition = screen->componentBelow<PolishingTransition>();
    // The release falls at the start of the exit, shortly after it, or well into it. A wobble back
    // to full size would bring the button up again on a screen that has gone, hence the 0 after 3
    // more.
    for (const double untilRelease : {0.0, 0.1, 1.0}) {
        press(middle);
        transition->playExit();
        play(untilRelease);
        release(middle);
        play(3);
        EXPECT_EQ(size().y, 0) << untilRelease;
        transition->playEnter();
        play(1.26);
        EXPECT_NEAR(size().y, 1.1f, 0.01f);
    }
}

TEST_F(AnimButtonTest, GoesOnMovingWhileItIsTapped) {
    show();
    // These two run at the same time as the squeeze and the wobble. A tap that stopped all motion
    // of the button, not just that of its scale, would leave it short of its size and place.
    resize(button, {400, 120}, 0.5f);
    moveAnchoredY(button, 30, 0.5f);
    press(middle);
    release(middle);
    play(1);
    EXPECT_EQ(events(), "down up click after ");
    EXPECT_EQ(button->transform().sizeDelta(), glm::vec2(400, 120));
    EXPECT_EQ(button->transform().anchoredPosition().y, 30);
}

TEST_F(AnimButtonTest, KeepsItsAuthoredScaleThroughPressesTransitionsAndCopies) {
    screen = build(R"(<object><Canvas/>
        <object name="panel"><PolishingTransition enterVariant="All At Once"/>
            <use template="ui/button" name="small" scale="0.5"><AnimButton flip="true"/></use>
            <use template="ui/button" name="late" scale="0.5" hidden="true"/>
        </object></object>)");
    button = screen->child("panel/small");
    const auto scaleOf = [](const Ref<SceneObject> &object) { return glm::vec2(object->transform().localScale()); };
    play(0.1);
    // Shown after the panel's pop has begun, it must still end at its own 0.5.
    screen->child("panel/late")->setActive(true); // amid the pop
    play(1);
    EXPECT_EQ(scaleOf(screen->child("panel/late")), glm::vec2(0.5f));
    EXPECT_EQ(scaleOf(button), glm::vec2(-0.5f, 0.5f));

    button->component<AnimButton>()->scaleButtonDown();
    play(1);
    EXPECT_FLOAT_EQ(size().y, 0.5f * 0.85f);
    // Copied while squeezed to 0.425, the copy must get the authored 0.5 and not the scale of that
    // moment.
    EXPECT_EQ(scaleOf(SceneObject::copy(button, screen)), glm::vec2(-0.5f, 0.5f));
    button->component<AnimButton>()->scaleButtonUp();
    play(1.1);
    EXPECT_EQ(scaleOf(button), glm::vec2(-0.5f, 0.5f));
}
