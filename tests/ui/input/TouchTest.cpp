/*
 * Pointer events are fed straight into Input, and a frame lets the code under test take them up,
 * so a press or move without a following frame has no effect yet. From there the tests read the
 * touch manager's view of fingers and rays, the swipes that reach a carousel, and the movement of
 * a panned object. Distances are in pixels and chosen close to the limits that separate a tap from
 * a drag or a swipe from a mere movement.
 */
#include "core/config/Config.h"
#include "engine/device/Screen.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"
#include "tests/support/EngineTest.h"
#include "ui/canvas/ObjectLayer.h"
#include "ui/input/DragPanels.h"
#include "ui/input/ICarousel.h"
#include "ui/input/PanCamera.h"
#include "ui/input/PanSceneObject.h"

using namespace engine;

namespace {

// Notes the swipes that DragPanels, placed on the same object, reports to it, and offers its first
// child as the panel to be held during a drag.
class TestCarousel : public Component, public ICarousel {
    REGISTERED;

public:
    Ref<SceneObject> panelInFront() const override { return object().child(0); }
    void dragTap(SwipeDirection swipe) override { swipes += enumName(swipe); }

    std::string swipes;
};

// Without members to register, this just lets the XML create the component by its name.
REGISTER(TestCarousel, Component) {}

} // namespace

class TouchTest : public EngineTest {
protected:
    TouchTest() { Config::setDistributionPlatform(DistributionPlatform::GooglePlay); }

    void move(int finger, glm::vec2 to) {
        Input::pointerMoved(finger, to);
        frame();
    }
    // Takes taps around the screen's lower left corner, on no canvas.
    static Ref<SceneObject> ground() { return build("<object size='2000 2000'><HitArea/></object>"); }
};

TEST_F(TouchTest, FollowsOneFingerAndHoldsItStillDuringAPinch) {
    const auto touches = build("<object><BaseTouchManager/></object>")->component<BaseTouchManager>();
    Input::pointerPressed(0, {100, 100});
    frame();
    // A twentieth of a pixel is a finger's tremble and stays a tap.
    move(0, {100.05f, 100});
    EXPECT_EQ(touches->currentTouch()->touchType(), BaseTouchManager::TouchType::Tap);
    move(0, {130, 100});
    // Back at the start, yet still a drag: once a touch has become one, it remains so. The delta
    // covers the last frame alone, hence -30 and not 0.
    move(0, {100, 100});
    EXPECT_EQ(touches->currentTouch()->touchType(), BaseTouchManager::TouchType::Drag);
    EXPECT_FLOAT_EQ(touches->currentTouch()->updateDeltaInches().x * Screen::dotsPerInch(), -30);
    EXPECT_NEAR(touches->currentTouch()->movementSpeed(), 1000, 1);

    Input::pointerPressed(1, {300, 100});
    frame();
    move(0, {60, 100});
    // The fingers were 200 apart and are now 240. The location stays the middle at which the pinch
    // began, (100 + 300) / 2 = 200, although the middle has moved to 180.
    EXPECT_FLOAT_EQ(touches->zoomSpeed(), 40);
    EXPECT_EQ(touches->zoomLocation(), glm::vec3(200, 100, 0));
    Input::pointerReleased(0, {60, 100});
    Input::pointerReleased(1, {300, 100});
    frame();
    EXPECT_EQ(touches->currentTouch(), nullptr);
    // The finger was at 60 when lifted, but moves made during the pinch do not count for the
    // single touch.
    EXPECT_EQ(touches->lastTouch()->position(), glm::vec2(100, 100));
    EXPECT_EQ(touches->zoomLocation(), glm::vec3(0));
}

TEST_F(TouchTest, RaysHitTheWorldButNotThroughTheInterface) {
    const auto touches = build("<object><BaseTouchManager/></object>")->component<BaseTouchManager>();
    const auto world = ground();
    Input::pointerPressed(0, {100, 100});
    frame();
    EXPECT_EQ(touches->raycast().object, world);
    // The second argument is a mask with one bit per layer. The ground starts in layer 0, which is
    // bit value 1, so 2 misses it until it is moved to layer 1.
    EXPECT_FALSE(touches->raycast(nullptr, 2));
    Helpers::SetLayerRecursively(*world, 1);
    EXPECT_TRUE(touches->raycast(nullptr, 2) && !touches->raycast(nullptr, 1));
    Input::pointerPressed(1, {3900, 100}); // the middle between the two lies beside the ground
    frame();
    // The first finger's ray still hits; just the one through the middle, at x = 2000, finds
    // nothing.
    EXPECT_EQ(touches->raycastAll().size(), 1u);
    EXPECT_TRUE(touches->raycastAllZoomLocation().empty());
    Input::pointerReleased(1, {3900, 100});
    // A canvas with a hit area over the whole screen takes the touch, so the ground beneath must
    // no longer be found.
    build("<object><Canvas/><object at='fill'><HitArea/></object></object>");
    move(0, {101, 100});
    EXPECT_FALSE(touches->raycast2D());
    EXPECT_TRUE(touches->raycastAll().empty());
}

TEST_F(TouchTest, OnlyAQuickFlatSwipeFromInsideTurnsThePage) {
    const auto screen = build("<object><Canvas/><object size='800 600'><TestCarousel/><DragPanels/>"
                              "<object at='fill'><CanvasGroup/></object></object></object>");
    const auto carousel = screen->componentBelow<TestCarousel>();
    const auto panel = screen->componentBelow<CanvasGroup>();
    struct Case {
        glm::vec2 from, way;
        int frames;
        bool holdsPanel;
        const char *swipes;
    };
    const glm::vec2 middle = carousel->object().transform().worldPosition();
    // In turn: two good swipes, the second slightly slanted; one too slow; one too short; one too
    // steep at 100 up for 250 across, which does not even hold the panel; and one that starts in
    // the screen's corner.
    for (const Case &each : {Case{middle, {250, 0}, 15, true, "Right"},
                             {middle, {-250, 30}, 15, true, "Left"},
                             {middle, {250, 0}, 50, true, ""},
                             {middle, {150, 0}, 5, true, ""},
                             {middle, {250, 100}, 15, false, ""},
                             {{10, 10}, {250, 0}, 15, true, ""}}) {
        carousel->swipes.clear();
        Input::pointerPressed(0, each.from);
        frame();
        for (int step = 1; step <= each.frames; ++step)
            move(0, each.from + each.way * float(step) / float(each.frames));
        // While a swipe holds the panel, it lets taps through, so that lifting the finger does not
        // press something on it. Afterwards it must take taps again, whether the page turned or
        // not.
        EXPECT_EQ(panel->blocksTaps(), !each.holdsPanel);
        Input::pointerReleased(0, each.from + each.way);
        play(0.3);
        EXPECT_EQ(carousel->swipes, each.swipes) << each.way.x << " in " << each.frames;
        EXPECT_TRUE(panel->blocksTaps());
    }
}

TEST_F(TouchTest, ASwipeOnADialogTurnsNoPageBehindIt) {
    const auto screen = build("<object><Canvas/><object size='800 600'><TestCarousel/><DragPanels/>"
                              "<object at='fill'><HitArea/></object></object>"
                              "<object name='shade' at='fill'><HitArea/></object></object>");
    const auto carousel = screen->componentBelow<TestCarousel>();
    const glm::vec2 from = carousel->object().transform().worldPosition(), to = from + glm::vec2(250, 0);
    // The covered case has to come first: `swipes` is not cleared between rounds, so a "Right"
    // from the open case would remain.
    for (const bool isCovered : {true, false}) {
        screen->child("shade")->setActive(isCovered);
        Input::pointerPressed(0, from);
        frame();
        move(0, to);
        Input::pointerReleased(0, to);
        play(0.1);
        EXPECT_EQ(carousel->swipes, isCovered ? "" : "Right");
    }
}

TEST_F(TouchTest, PanningFollowsTheFingerAndGlidesOut) {
    ground();
    const auto target = SceneObject::make("target");
    const auto x = [&] { return target->transform().localPosition().x; };
    PanSceneObject pan(RayCast::everyLayer, target, {100, 100});
    // Moves the time on without a frame, so that the pan has a duration from which a speed can be
    // worked out.
    clock.step(0.01);
    pan.panTo({102, 100});
    pan.applyMoment();
    // The finger moved it by 2, and letting go adds a first glide of 3 at once. The glide then
    // shrinks to nine tenths per frame: 3 * 0.9 = 2.7.
    EXPECT_NEAR(x(), 2 + 3, 0.01);
    frame();
    EXPECT_NEAR(x(), 2 + 3 + 2.7, 0.01);
    play(1);
    const float rest = x();
    // Without ground under the finger there is no point in the world to follow, so the target
    // stays where it is.
    pan.panTo({5000, 100}); // off the ground
    play(1);
    EXPECT_EQ(x(), rest);

    // A camera goes against the finger, times the speed for each axis: 10 to the right at speed 2
    // gives -20. The speed upwards is 0, so the 30 pixels up leave no inertia.
    PanCamera view(RayCast::everyLayer, {100, 100}, PanCamera::DimensionMode::TwoD, {2, 0, 0}, target);
    view.panTo({110, 130});
    EXPECT_NEAR(x(), rest - 20, 0.01);
    EXPECT_EQ(view.inertia().y, 0);
}
