/*
 * Tests how interface layers and the objects on them fit screens of many shapes, and the helpers
 * that measure and move rectangles. Most tests put an object on the UI layer with onLayer(),
 * change the screen or call a helper, and compare the place that onScreen() reads from its world
 * corners. The shape is set through Screen, and some elements follow it at once while others are
 * given a frame.
 */
#include "engine/draw/Canvas.h"
#include "core/effects/ScreenPlace.h"
#include "engine/device/Screen.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/EngineTest.h"
#include "ui/canvas/AspectRatio.h"
#include "ui/canvas/Bounds.h"
#include "ui/canvas/CameraFinder.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/canvas/ElementRectExtensions.h"
#include "ui/canvas/ImageFullscreener.h"
#include "ui/canvas/ObjectLayer.h"
#include "ui/canvas/RendererExtensions.h"
#include "ui/canvas/ScreenPosition.h"

using namespace engine;
using Layer = CanvasManager::Layer;

class CanvasTest : public EngineTest {
protected:
    static Ref<SceneObject> onLayer(const std::string &xml) {
        const auto made = build(xml);
        // The object must be on the layer before it is measured, as it takes its scale and safe
        // area from there.
        TransformExtensions::SetCanvasLayer(*made, Layer::UI);
        return made;
    }
    // In whole pixels.
    static Rect onScreen(const Ref<SceneObject> &object) {
        const auto corners = object->transform().worldCorners();
        // Corner 0 is the lower left and corner 2 the upper right. Rounding removes small scaling
        // errors, so that places can be compared exactly.
        const glm::vec2 min = glm::round(corners[0]), max = glm::round(corners[2]);
        return {min.x, min.y, max.x - min.x, max.y - min.y};
    }
};

TEST_F(CanvasTest, ShowsAWholeReferenceScreenInsideTheSafeAreaOfEveryShape) {
    const auto layer = CanvasManager::GetLayer(Layer::Modal);
    // Each pair is a screen size and the safe area within it, with margins on either side, at the
    // top or bottom, on several sides or nowhere, and shapes from very wide to very tall.
    const std::pair<glm::ivec2, Rect> screens[] = {
        {{1920, 1080}, {0, 0, 1920, 1080}},  {{2400, 1080}, {120, 40, 2160, 1040}},
        {{1440, 1080}, {0, 30, 1440, 1020}}, {{2560, 1080}, {0, 0, 2560, 1080}},
        {{1920, 1080}, {90, 0, 1830, 1080}}, {{1920, 1080}, {110, 0, 1700, 1080}},
        {{1920, 1080}, {0, 60, 1920, 1020}}, {{2000, 1080}, {110, 40, 1780, 1040}},
        {{1920, 1050}, {0, 0, 1920, 1050}},  {{900, 1200}, {0, 0, 900, 1200}},
        {{600, 1200}, {0, 0, 600, 1200}}};
    for (const auto &[size, safe] : screens) {
        Screen::setSize(size);
        Screen::setSafeArea(safe);
        // The canvas may grow beyond 1920 x 1080 but not shrink below it; one unit is allowed for
        // rounding.
        EXPECT_GE(CanvasManager::SizeDelta().x, 1919) << size.x;
        EXPECT_GE(CanvasManager::SizeDelta().y, 1079) << size.x;
        EXPECT_NEAR(onScreen(layer).x, safe.x, 1) << size.x;
        EXPECT_NEAR(onScreen(layer).top(), safe.top(), 1) << size.x;
        // Canvas space has its origin in the middle of the screen, so the upper right corner lies
        // half a width away: 1200 pixels on a screen 2400 wide.
        const glm::vec3 corner = CanvasManager::WorldToCanvasSpace(Layer::Modal, {size, 0});
        EXPECT_NEAR(corner.x * CanvasManager::PixelsPerUnit(), float(size.x) / 2, 1) << size.x;
        EXPECT_EQ(CanvasManager::LayerScale(Layer::Modal), 1);
    }
}

TEST_F(CanvasTest, MeasuresATallScreenByTheOtherAxis) {
    Screen::setSize({1080, 2400});
    Screen::setSafeArea({0, 0, 1080, 2310});
    const auto root = build(R"(<object><Canvas referenceResolution="1080 1920" match="1"/><CanvasManager/></object>)");
    // The safe area ends at 2310 of 2400, which leaves 90 at the top. The width fits exactly, so
    // pixels equal units and the reference height grows by the same 90, from 1920 to 2010.
    EXPECT_EQ(CanvasManager::Padding(), (Padding{.top = 90}));
    EXPECT_EQ(root->component<Canvas>()->match(), 0);
    EXPECT_EQ(root->component<Canvas>()->referenceResolution(), glm::vec2(1080, 2010));
}

TEST_F(CanvasTest, LayersShowWhenAskedForAndTheLastOutlivesTheScene) {
    const auto layer = CanvasManager::GetLayerQuiet(Layer::UI);
    EXPECT_FALSE(layer->isActive());
    CanvasManager::GetLayer(Layer::UI);
    CanvasManager::LayerOff(Layer::UI);
    // Switching off is counted: after two calls the first LayerOn() is not enough, and even
    // GetLayer(), which showed the layer before, leaves it hidden.
    CanvasManager::LayerOff(Layer::UI);
    CanvasManager::LayerOn(Layer::UI);
    EXPECT_FALSE(CanvasManager::GetLayer(Layer::UI)->isActive());
    CanvasManager::LayerOn(Layer::UI);
    EXPECT_TRUE(layer->isActive());

    const auto lasting = CanvasManager::GetLayer(Layer::DoNotDestroy);
    Scene::load();
    frame();
    // The reference turns empty because loading a scene destroys the ordinary layers.
    EXPECT_FALSE(layer);
    EXPECT_TRUE(lasting && CanvasManager::GetLayer(Layer::DoNotDestroy) == lasting);
}

TEST_F(CanvasTest, ElementsEscapeTheMarginsAndFollowTheScreen) {
    const auto shade = onLayer(R"(<object at="fill"><IgnoreSafeArea/>
        <object name="inside" at="left"><ConformParentSafeArea _fixHorizontal="true"/></object></object>)");
    const auto sized = onLayer(R"(<object><IgnoreSafeArea _setWithDimensions="true"/></object>)");
    const auto picture = onLayer(R"(<object><Image sprite="icons/coin"/><ImageFullscreener/></object>)");
    const auto square =
        onLayer(R"(<object><Image sprite="icons/coin"/><ImageFullscreener _perserveAspect="true"/></object>)");
    // The elements settle on the old screen first, so the checks below prove that they follow a
    // change and do not just start out right.
    frame();
    Screen::setSize({2400, 1080});
    Screen::setSafeArea({120, 0, 2280, 1060});
    picture->component<ImageFullscreener>()->fixTheSize(); // once more changes nothing
    EXPECT_EQ(onScreen(shade), (Rect{0, 0, 2400, 1080}));
    EXPECT_EQ(onScreen(sized), (Rect{0, 0, 2400, 1080}));
    EXPECT_EQ(onScreen(picture), (Rect{0, 0, 2400, 1080}));
    // Keeping its shape, the square picture must be 2400 high to cover the width. Centred on a
    // height of 1080, it begins at (1080 - 2400) / 2 = -660.
    EXPECT_EQ(onScreen(square), (Rect{0, -660, 2400, 2400}));
    // The child goes back inside the margin that its parent has left, so it starts at 120 again.
    EXPECT_NEAR(onScreen(shade->child("inside")).x, 120, 3);
}

TEST_F(CanvasTest, SceneryReachesTheEdgesOfAVeryWideScreen) {
    const auto land = onLayer("<object at='bottom' size='2560 900'><WideScenery/></object>");
    const auto sky = onLayer("<object at='bottom' size='2560 900'><WideScenery _onlySideways='true'/></object>");
    frame();
    // The scenery is wider than the screen and centred, so (2560 - 1920) / 2 = 320 hangs over on
    // each side.
    EXPECT_EQ(onScreen(land), (Rect{-320, 0, 2560, 900}));
    Screen::setSize({3840, 1080});
    frame();
    // To reach both edges it grows by 3840 / 2560 = 1.5, which makes the height 1350. With
    // _onlySideways the height stays at 900.
    EXPECT_EQ(onScreen(land), (Rect{0, 0, 3840, 1350}));
    EXPECT_EQ(onScreen(sky), (Rect{0, 0, 3840, 900}));
}

TEST_F(CanvasTest, OnATallScreenAnObjectFillsItsOtherPlace) {
    const auto page = onLayer(R"(<object at="fill">
        <object name="wide" size="780 780"><object name="picture" at="fill"><TallScreenPlace _tall="#tall"/></object></object>
        <object name="tall" size="1010 1010"/>
    </object>)");
    const auto picture = page->child("wide")->child("picture");
    // The wide screen comes up again after the tall one, to show that the picture also returns to
    // its first place.
    for (const auto &[screen, width] :
         {std::pair(glm::ivec2(1920, 1080), 780), {{1920, 1440}, 1010}, {{2400, 1080}, 780}}) {
        Screen::setSize(screen);
        frame();
        EXPECT_EQ(onScreen(picture).width, width) << screen.x << " x " << screen.y;
    }
}

TEST_F(CanvasTest, WhatIsAlignedWithTheScreenLeavesTheSafeArea) {
    Screen::setSize({1920, 1080});
    Screen::setSafeArea({110, 0, 1700, 1080});
    // The safe area runs from 110 to 1810, and the ribbon must reach the real edges at 0 and 1920.
    for (const auto &[side, edge] : {std::pair("Left", 0), {"Right", 1920}}) {
        const auto ribbon = onLayer("<object at='" + std::string(edge == 0 ? "left" : "right") +
                                    "'><ScreenAlignment _alignTo='Middle" + side + "'/></object>");
        frame();
        EXPECT_EQ(edge == 0 ? onScreen(ribbon).x : onScreen(ribbon).right(), edge) << side;
    }
}

TEST_F(CanvasTest, FindsPlacesOfEveryKind) {
    const auto purse = onLayer(R"(<object name="purse" at="bottomLeft" size="200 100"/>)");
    const glm::vec3 middle(100, 50, 0);
    // Names in a list are tried in turn; there is no bag, so the purse is found.
    EXPECT_EQ(ScreenPosition(R"(["bag", "purse"])").position(), middle);
    EXPECT_EQ(ScreenPosition::Create(Ref<Object>(purse)).position(), middle);
    EXPECT_EQ(ScreenPosition::Create(Value::of(middle)).position(), middle);
    // With no fallback set, a name that is not found gives the origin.
    EXPECT_EQ(ScreenPosition("bag").position(), glm::vec3(0));

    onLayer(R"(<object name="saddle"/>)");
    ScreenPosition::DefaultFallbackLocation() = {"bag", "saddle"};
    // A missing name, a list that cannot be read and a value of the wrong kind all end at the
    // saddle, in the middle of the screen.
    for (const ScreenPosition &lost : {ScreenPosition("bag"), ScreenPosition("[broken"), ScreenPosition::Create(7)})
        EXPECT_EQ(lost.position(), glm::vec3(960, 540, 0));

    const ScreenPosition followed = purse;
    purse->transform().setAnchoredPosition({10, 0});
    EXPECT_EQ(followed.position().x, 110);
    purse->destroy();
    // After the object is gone its last known place remains, so an effect on its way there still
    // has a target.
    EXPECT_EQ(followed.position().x, 110);
}

TEST_F(CanvasTest, MeasuresAndMovesRectangles) {
    const auto card =
        onLayer(R"(<object size="200 100" scale="2"><Image/><object x="200"><HitArea/></object></object>)");
    const Rect before = onScreen(card);
    const Box drawn = Helpers::Bounds(card, Helpers::BoundingMethod::Mesh, true);
    // Extents are half sizes: 200 x 100 at scale 2 gives 200 and 100. Brought back into the card's
    // own space they are 100 and 50.
    EXPECT_EQ(drawn.extents, glm::vec3(200, 100, 0));
    EXPECT_EQ(Helpers::InverseTransformBounds(card->transform(), drawn).extents, glm::vec3(100, 50, 0));
    EXPECT_EQ(Helpers::Bounds(card, Helpers::BoundingMethod::Collider2D, true).extents.x, 350);
    EXPECT_EQ(Helpers::Bounds(nullptr, Helpers::BoundingMethod::Mesh, true).extents, glm::vec3(0));
    // Changing the pivot alone would shift the card, so the helper has to move it back by the same
    // amount.
    ElementRectExtensions::SetPivot(card, {0, 0});
    EXPECT_EQ(onScreen(card), before);
    EXPECT_EQ(Helpers::getRelativeHeight(*card), 200);
    // The plane is given by its normal and a point on it, here y + z = 7, so at y = 4 the depth is
    // 3. A plane seen edge on has no single depth, and the result is empty.
    EXPECT_EQ(Helpers::ScreenToPoint({{0, 1, 1}, {0, 0, 7}}, {3, 4}), glm::vec3(3, 4, 3));
    EXPECT_FALSE(Helpers::ScreenToPoint({{0, 1, 0}, {0, 0, 7}}, {3, 4})) << "seen edge on";
}

TEST_F(CanvasTest, SnapsAListToACellBelowItsWindow) {
    // The cell lies 900 below the top of a window only 300 high. The content is 2000 long, so the
    // cell can be scrolled right up to the top edge.
    const auto view = onLayer(R"(<object size="400 300"><ScrollView content="#content" horizontal="false"/>
        <object name="content" at="top" size="400 2000"><object name="cell" at="top" y="-900"/></object></object>)");
    const auto cell = view->child("content/cell");
    EXPECT_TRUE(RendererExtensions::IsBelowOf(*cell, *view));
    EXPECT_FALSE(RendererExtensions::IsVisibleFrom(*cell, *view));
    EXPECT_TRUE(RendererExtensions::IsBelowOf(*cell, *view, CameraFinder::UI()));
    RendererExtensions::SnapTo(*view->component<ScrollView>(), *cell);
    EXPECT_EQ(onScreen(cell).top(), onScreen(view).top());
}

TEST_F(CanvasTest, SortingLiftsAnObjectWithoutMovingIt) {
    const auto card = onLayer(R"(<object x="300" size="200 100"><Image/></object>)");
    const Rect before = onScreen(card);
    SpriteSortingExtensions::SetSortingRecursive(*card, 9);
    // The card had no Canvas in its markup. It gets its own, which comes last in the list, and
    // adding it must not change the card's place or size.
    EXPECT_EQ(Canvas::all().back(), card->component<Canvas>());
    EXPECT_EQ(onScreen(card), before);
}

TEST(AspectRatioTest, ReducesToSmallNumbers) {
    // 1920 and 1080 are both divided by 120, which gives 16:9.
    EXPECT_TRUE(AspectRatio(1920, 1080).Equals(AspectRatio("16:9")));
    EXPECT_TRUE(AspectRatio(2400, 1080).Equals(AspectRatio("20:9")));
    // A height of zero must not lead to a division by it; it simply stays zero.
    EXPECT_EQ(AspectRatio(1920, 0).height, 0);
}
