/*
 * Places rectangles in parents that are sized, turned, scaled or mirrored and checks where they
 * end up on the screen. corners() writes the four corners as whole numbers, so that small errors
 * of the arithmetic do not count; points that need decimals go through expectNear(). Values are
 * read straight after others are set, with no frame in between, so a Transform has to be up to
 * date at once.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class TransformTest : public EngineTest {
protected:
    static Ref<SceneObject> box(const Ref<SceneObject> &parent, glm::vec2 size) {
        const auto object = SceneObject::make("box", parent);
        object->transform().makeRect();
        object->transform().setSizeDelta(size);
        return object;
    }

    // The corners on the screen: bottom left, top left, top right, bottom right.
    static std::string corners(const Ref<SceneObject> &object) {
        std::string text;
        for (const glm::vec3 &corner : object->transform().worldCorners())
            text += (text.empty() ? "" : ", ") + std::to_string(std::lround(corner.x)) + " " +
                    std::to_string(std::lround(corner.y));
        return text;
    }
};

void expectNear(glm::vec3 actual, glm::vec3 expected, float tolerance = 0.01f) {
    EXPECT_LT(glm::length(actual - expected), tolerance) << actual.x << " " << actual.y << " " << actual.z;
}

} // namespace

TEST_F(TransformTest, ARectangleHangsOnItsAnchors) {
    // Size is added to the distance between the anchors. With a margin, -20 and -40 leave 380 by
    // 160, which the pivot centres: 10 to 390 and 20 to 180. At the top the anchors lie at y 200,
    // so the upper edge is at 200 - 10 = 190 and the lower one at 160.
    struct Case {
        const char *what;
        glm::vec2 anchorMin, anchorMax, pivot, position, size;
        const char *corners;
    };
    // In a parent of 400 by 200 whose lower left corner is at 0 0.
    const Case cases[] = {
        {"in the middle", {.5f, .5f}, {.5f, .5f}, {.5f, .5f}, {0, 0}, {100, 50}, "150 75, 150 125, 250 125, 250 75"},
        {"the pivot moves it", {.5f, .5f}, {.5f, .5f}, {0, 1}, {0, 0}, {100, 50}, "200 50, 200 100, 300 100, 300 50"},
        {"fills", {0, 0}, {1, 1}, {.5f, .5f}, {0, 0}, {0, 0}, "0 0, 0 200, 400 200, 400 0"},
        {"fills but for a margin", {0, 0}, {1, 1}, {.5f, .5f}, {0, 0}, {-20, -40}, "10 20, 10 180, 390 180, 390 20"},
        {"parked above", {0, 1}, {1, 2}, {.5f, .5f}, {0, 0}, {0, 0}, "0 200, 0 400, 400 400, 400 200"},
        {"at the top", {0, 1}, {1, 1}, {.5f, 1}, {0, -10}, {0, 30}, "0 160, 0 190, 400 190, 400 160"},
    };
    const auto parent = box(nullptr, {400, 200});
    parent->transform().setPivot({0, 0});
    const auto child = box(parent, {0, 0});
    Transform &transform = child->transform();
    for (const Case &given : cases) {
        transform.setAnchors(given.anchorMin, given.anchorMax);
        transform.setPivot(given.pivot);
        transform.setAnchoredPosition(given.position);
        transform.setSizeDelta(given.size);
        EXPECT_EQ(corners(child), given.corners) << given.what;

        // Whatever a getter returns must bring the same place back when its setter gets it. The
        // odd offsets in between make sure that the restoring call has something to do.
        const glm::vec2 low = transform.offsetMin(), high = transform.offsetMax();
        transform.setOffsets({1, 2}, {3, 4});
        transform.setOffsets(low, high);
        transform.setLocalPosition(transform.localPosition());
        transform.setSize(transform.rect().size());
        EXPECT_EQ(corners(child), given.corners) << given.what << ", written back";
    }
}

TEST_F(TransformTest, ANewParentKeepsThePlaceOnTheScreen) {
    struct Case {
        const char *what;
        float angle;
        glm::vec3 scale;
    };
    // Every scale is equal in x and y but for the sign: under an uneven one a turned child would
    // be sheared, which no angle and scale of its own can make good.
    const Case parents[] = {
        {"plain", 0, {1, 1, 1}},      {"turned", 30, {1, 1, 1}},   {"scaled", 0, {2, 2, 2}},
        {"both", 200, {.5f, .5f, 1}}, {"mirrored", 0, {-1, 1, 1}}, {"mirrored and turned", 70, {-2, 2, 1}},
    };
    for (const Case &from : parents)
        for (const Case &to : parents) {
            SCOPED_TRACE(std::string(from.what) + " to " + to.what);
            const auto make = [&](const Case &given, glm::vec2 position) {
                const auto parent = box(nullptr, {300, 300});
                parent->transform().setAngle(given.angle);
                parent->transform().setLocalScale(given.scale);
                parent->transform().setAnchoredPosition(position);
                return parent;
            };
            const auto old = make(from, {500, 300}), next = make(to, {-40, 90});
            const auto child = box(old, {80, 40});
            child->transform().setAngle(15);
            child->transform().setAnchors({0, 0}, {1, 0});
            child->transform().setAnchoredPosition({11, 22});
            const std::string before = corners(child);
            child->setParent(next);
            EXPECT_EQ(corners(child), before);
            child->setParent(old);
            EXPECT_EQ(corners(child), before);
            // An exact comparison: going there and back must not leave the angle a little off.
            EXPECT_EQ(child->transform().angle(), 15);
            child->setParent(nullptr);
            EXPECT_EQ(corners(child), before);
        }
}

// Panels pop up from nothing, and are filled meanwhile.
TEST_F(TransformTest, AParentScaledToNothingSpoilsNoNumbers) {
    const auto panel = box(nullptr, {300, 300});
    // A scale of 0 cannot be divided out again, so the place asked for below cannot be kept. The
    // numbers just have to stay finite: once the panel is back at 1, the child lies around 0 0.
    panel->transform().setScale(0);
    const auto child = box(nullptr, {10, 10});
    child->setParent(panel);
    child->transform().setWorldPosition({50, 50, 0});
    panel->transform().setScale(1);
    EXPECT_EQ(corners(child), "-5 -5, -5 5, 5 5, 5 -5");
}

TEST_F(TransformTest, AnglesReadFrom0To360) {
    const auto parent = box(nullptr, {10, 10});
    const auto child = box(parent, {10, 10});
    // 1080 + 45 is three turns and 45. Adding 360 to -1e-6 rounds to 360 itself in a float,
    // outside the range, so it has to read as 0.
    for (const auto &[written, read] : {std::pair(0.0f, 0.0f), {360, 0}, {-90, 270}, {1080 + 45, 45}, {-1e-6f, 0}}) {
        child->transform().setAngle(written);
        EXPECT_EQ(child->transform().angle(), read);
        EXPECT_EQ(child->transform().worldAngles().z, read);
    }
    parent->transform().setAngle(300);
    child->transform().setAngle(100);
    EXPECT_EQ(child->transform().worldAngles().z, 40);
    child->transform().setWorldAngles({0, 0, 0});
    EXPECT_EQ(child->transform().angle(), 60);
    parent->transform().setLocalScale({-1, 1, 1});
    child->transform().setWorldAngles({0, 0, 0});
    EXPECT_EQ(corners(child), "5 -5, 5 5, -5 5, -5 -5"); // upright, and mirrored
    parent->transform().setLocalAngles({0, 180, 0});     // the back of a card
    parent->transform().setScale(1);
    child->transform().setWorldAngles({0, 0, 0});
    EXPECT_EQ(corners(child), "-5 -5, -5 5, 5 5, 5 -5");
}

TEST_F(TransformTest, PointsGoToTheScreenAndBack) {
    const auto parent = box(nullptr, {100, 100});
    parent->transform().setAnchoredPosition({300, 200});
    parent->transform().setAngle(90);
    parent->transform().setLocalScale({2, 3, 1});
    const auto child = box(parent, {10, 10});
    child->transform().setAnchoredPosition({5, 0});
    const Transform &transform = child->transform();
    // In the parent the point is 5 + 1, 1; scaled by 2 and 3 it is 12, 3; a quarter turn makes
    // that -3, 12, and 300, 200 is added. A direction leaves out both positions: 1, 1 becomes 2, 3
    // and then -3, 2.
    expectNear(transform.toWorld(glm::vec3(1, 1, 0)), {297, 212, 0});
    expectNear(transform.toLocal({297, 212, 0}), {1, 1, 0});
    expectNear(transform.directionToWorld({1, 1, 0}), {-3, 2, 0});
    expectNear(transform.directionToLocal({-3, 2, 0}), {1, 1, 0});
    // A tilted card is foreshortened; the finger still points at its plane.
    child->transform().setLocalAngles({0, 60, 0});
    const glm::vec3 seen = transform.toWorld(glm::vec3(4, 2, 0));
    // Only x and y of the point are passed on, so its depth has to be found again from the card's
    // plane.
    expectNear(glm::vec3(transform.screenToLocal(glm::vec2(seen)), 0), {4, 2, 0});
}

TEST_F(TransformTest, ACanvasScalesItsUnitsToTheScreen) {
    // A match of 0 follows the width and 1 the height, against 1920 by 1080. In between the two
    // ratios are multiplied as powers: at .5, 1440 by 1080 gives the square root of .75 * 1, about
    // .8660, and the size is the screen divided by that.
    struct Case {
        glm::ivec2 screen;
        float match, factor;
        glm::vec2 size;
    };
    const Case cases[] = {
        {{1920, 1080}, 0, 1, {1920, 1080}},
        {{1920, 1080}, .5f, 1, {1920, 1080}},
        {{1440, 1080}, 0, .75f, {1920, 1440}},
        {{1440, 1080}, 1, 1, {1440, 1080}},
        {{1440, 1080}, .5f, .8660f, {1662.77f, 1247.08f}},
        {{2400, 1080}, 0, 1.25f, {1920, 864}},
        {{2400, 1080}, 1, 1, {2400, 1080}},
        {{2400, 1080}, .5f, 1.1180f, {2146.63f, 965.98f}},
        {{3840, 2160}, 1, 2, {1920, 1080}},
    };
    const auto object = SceneObject::make("canvas");
    const auto canvas = object->add<Canvas>();
    const auto child = box(object, {0, 0});
    child->transform().setAnchors({0, 0}, {1, 1});
    for (const Case &given : cases) {
        canvas->setMatch(given.match);
        Screen::setSize(given.screen);
        EXPECT_NEAR(canvas->scaleFactor(), given.factor, 1e-3f);
        expectNear(glm::vec3(canvas->size(), 0), glm::vec3(given.size, 0), 0.1f);
        expectNear(glm::vec3(child->transform().rect().size(), 0), glm::vec3(given.size, 0), 0.1f);
        const std::string width = std::to_string(given.screen.x), height = std::to_string(given.screen.y);
        EXPECT_EQ(corners(child), "0 0, 0 " + height + ", " + width + " " + height + ", " + width + " 0");
    }
}
