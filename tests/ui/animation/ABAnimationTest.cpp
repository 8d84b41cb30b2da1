/*
 * Flies pieces of art to a goal and checks how long a flight lasts, where the piece is on the way,
 * and where and how large it lands. A flight or burst is given a Sequence and gives one back, so a
 * test can read its length or hook a completion before play lets time pass. Bursts make their own
 * pieces on the topmost canvas layer, where flying and made count them. The registry test stands
 * apart: it ties names to objects and needs no time.
 */
#include "ui/animation/ABAnimation.h"

#include "engine/device/Screen.h"
#include "engine/draw/Image.h"
#include "tests/support/EngineTest.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;
using namespace ABAnimation;

class ABAnimationTest : public EngineTest {
protected:
    static std::size_t flying() {
        return CanvasManager::GetLayer(CanvasManager::Layer::TopMost)->componentsBelow<Image>().size();
    }
    static std::size_t made() {
        return CanvasManager::GetLayer(CanvasManager::Layer::TopMost)->componentsBelow<Image>(true).size();
    }

    const glm::vec3 start{200, 100, 0};
    const glm::vec3 goal{1000, 700, 0};
    bool done = false;
};

TEST_F(ABAnimationTest, EveryFlightHasItsLengthAndLands) {
    const struct {
        Flight *flight;
        // The length for a duration of 1. The flights are run with 2, so SimpleMove must take
        // 0.66; the longest, BurstSuckFade, takes 2.86 and so fits in the 3 played below.
        double length;
        float lastScale;
    } kinds[] = {{Anim_SimpleMove, 0.33, 1},   {Anim_ArcUp, 1, 1},
                 {Anim_ArcDown, 1, 1},         {Anim_TossUp, 1, 1},
                 {Anim_CurveUp, 1, 1},         {Anim_TossArcUp, 1, 1},
                 {Anim_SlideFade, 1, 1.3f},    {Anim_LiftMovePlace, 0.76, 0},
                 {Anim_BurstSuck, 1, 0},       {Anim_BurstSuckFade, 1.43, 0},
                 {Anim_BurstFade, 1.1, 0},     {Anim_PopFly, 0.99, 0.5f},
                 {Anim_PopFly3D, 0.99, 0.25f}, {Anim_PopFly3D_Mild, 1, 0.25f},
                 {Anim_FountainFly3D, 1.3, 0}};
    for (const auto &kind : kinds) {
        // kind has to stay a reference, as its index is worked out from its address in the array.
        SCOPED_TRACE(&kind - kinds);
        const Piece piece = SpriteMaker("icons/coin");
        EXPECT_NEAR(kind.flight(SetUpArt(piece, start), piece, goal, 2).length(), 2 * kind.length, 1e-4);
        play(3);
        // BurstFade ends near its start, up to 107 away, instead of at the goal.
        const bool stays = kind.flight == Anim_BurstFade;
        EXPECT_LT(glm::distance(piece->transform().worldPosition(), stays ? start : goal), stays ? 107 : 0.01f);
        EXPECT_FLOAT_EQ(piece->transform().localScale().x, kind.lastScale);
        piece->destroy();
        kind.flight(Sequence::make(), piece, goal, 2); // harmless
    }
    EXPECT_TRUE(complaints.empty());
}

// To a counter in the corner, which keeps its distance to the edges.
TEST_F(ABAnimationTest, APieceInTheAirLandsWhereTheWindowHasMovedItsTarget) {
    const Piece counter = SceneObject::make("counter", CanvasManager::GetLayer(CanvasManager::Layer::UI));
    counter->transform().makeRect();
    counter->transform().setAnchors({1, 1}, {1, 1});
    counter->transform().setAnchoredPosition({-200, -100});
    for (Flight *flight :
         {Anim_SimpleMove, Anim_ArcUp, Anim_TossUp, Anim_TossArcUp, Anim_BurstSuck, Anim_PopFly3D_Mild})
        for (const double moment : {0.1, 0.5}) {
            Screen::setSize({1920, 1080});
            const Piece piece = SpriteMaker("icons/coin");
            Sequence whole = flight(SetUpArt(piece, start), piece, counter, 1);
            // Lengths differ, so the moment is a share of the whole: for SimpleMove 0.5 means
            // 0.165. None of these flights is longer than 1, so the 1 played after the resize is
            // enough to land.
            play(moment * whole.length());
            Screen::setSize({1024, 768});
            play(1);
            EXPECT_LT(glm::distance(piece->transform().worldPosition(), counter->transform().worldPosition()), 1)
                << moment;
            piece->destroy();
        }
}

TEST_F(ABAnimationTest, CurvesBendAsTheirNamesSay) {
    // A straight line would be at (600, 400) half way. The two arcs follow a quarter ellipse:
    // ArcUp has come 200 + 800 * 0.293 = 434.3 across and 100 + 600 * 0.707 = 524.3 up, and
    // ArcDown swaps the two shares.
    const std::pair<Flight *, glm::vec2> halfWay[] = {{Anim_ArcUp, {434.3f, 524.3f}},
                                                      {Anim_ArcDown, {765.7f, 275.7f}},
                                                      {Anim_TossUp, {900, 175}},
                                                      {Anim_CurveUp, {600, 550}},
                                                      {Anim_TossArcUp, {600, 950}}};
    for (const auto &[flight, place] : halfWay) {
        const Piece piece = SpriteMaker("icons/coin");
        flight(SetUpArt(piece, start), piece, goal, 1);
        play(0.5);
        EXPECT_LT(glm::distance(glm::vec2(piece->transform().worldPosition()), place), 1) << place.x;
    }
}

TEST_F(ABAnimationTest, BurstStartsItsPiecesInTurnAndEndsWithTheLast) {
    Burst_Sprite(Sequence::make(), Anim_BurstSuck, "icons/coin", start, goal, 10, 1, 0.1f).onComplete(nobody, [&] {
        done = true;
    });
    // Pieces start at 0, 0.1 and so on up to 0.9. At 0.88 nine are out, at 0.92 all ten. The last
    // one lands at 1.9, so 1.88 is too early for the completion and 1.92 is past it.
    play(0.88);
    EXPECT_EQ(flying(), 9u);
    const auto first = CanvasManager::GetLayer(CanvasManager::Layer::TopMost)->componentBelow<Image>();
    EXPECT_EQ(first->object().transform().localScale().x, 0);
    play(0.04);
    EXPECT_EQ(flying(), 10u);
    play(0.96);
    EXPECT_FALSE(done);
    play(0.04);
    EXPECT_TRUE(done);
    EXPECT_EQ(made(), 0u);
}

TEST_F(ABAnimationTest, LandedPiecesAreTheCallersAndThoseOfAKilledBurstGo) {
    std::vector<Piece> landed;
    Sequence burst = Burst_Sprite(Sequence::make(), Anim_ArcUp, "icons/coin", start, goal, 5, 1, 1, 2,
                                  [&](const Piece &piece) { landed.push_back(piece); });
    // Pieces land at 1, 2, 3 and so on. By 2.5 two are with the caller and the third is in the
    // air; the kill removes that one and must leave the two.
    play(2.5);
    burst.kill();
    play(0.1);
    ASSERT_EQ(landed.size(), 2u);
    EXPECT_EQ(landed[1]->transform().localScale().x, 2);
    EXPECT_EQ(made(), 2u);
}

TEST_F(ABAnimationTest, BurstWithoutArtShowsNothingAndStillEnds) {
    Sequence all = Burst_Sprite(Sequence::make(), Anim_ArcUp, "icons/coin", start, goal, 0, 1, 0);
    EXPECT_EQ(all.length(), 0);
    Burst_Sprite(all, Anim_ArcUp, "icons/unknown", start, "nowhere", 1, 1, 0);
    Burst_Model(all, Anim_ArcUp, "unknown", start, goal, 3, 1, 0).onComplete(nobody, [&] { done = true; });
    play(0.5);
    for (const auto &image : Scene::all<Image>())
        EXPECT_FALSE(image->isEnabled());
    play(0.6);
    EXPECT_TRUE(done);
}

TEST_F(ABAnimationTest, RegistryKeepsTheLastObjectOfAName) {
    const Piece first = SceneObject::make("first"), second = SceneObject::make("second");
    PRegister("card", first);
    PRegister("card", second);
    PDestroy("card");
    PDestroy("card");
    EXPECT_TRUE(first && !second && !PExists("card"));

    PRegister("card", first);
    first->destroy();
    // Destroying an object leaves its name behind with an empty Ref, so PExists alone doesn't
    // prove that there is something to use. PGetOrCreate fills such an entry anew.
    EXPECT_TRUE(PExists("card") && !PGet("card"));
    const Piece made = PGetOrCreate("card", Template::load("cards/back"));
    EXPECT_EQ(PGetOrCreate("card", nullptr), made);
    PDeregister("card");
    EXPECT_TRUE(made && !PExists("card"));
}

TEST_F(ABAnimationTest, MissingArtIsOneLineInTheLogAndStillCallsBack) {
    Burst_Sprite(Sequence::make(), Anim_BurstSuck, "icons/unknown", start, goal, 10, 1, 0.1f)
        .onComplete(nobody, [this] { done = true; });
    Burst_Model(Sequence::make(), Anim_ArcUp, "effects/unknown", start, goal, 10, 1, 0.1f);
    play(2);
    EXPECT_TRUE(done);
    // One line for each burst, not for each of its 10 pieces.
    EXPECT_EQ(complaints.size(), 2u);
}
