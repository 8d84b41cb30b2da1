/*
 * Effects are built from XML or by their factories, time is moved on with play() or frame(), and
 * position, scale, colour or child order is read at chosen moments. The moments matter: many lie
 * just before or after a change, so altering an effect's duration will break them. Several tests
 * end by checking that `complaints` is empty, which covers effects that lose their text, their
 * sprites or their parent while they run.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/EngineTest.h"
#include "ui/effects/GlintSparkleAnimation.h"
#include "ui/effects/ParallaxLayer.h"
#include "ui/effects/Parallaxer.h"
#include "ui/effects/SharedAnimatedClock.h"
#include "ui/effects/SharedConfetti.h"
#include "ui/effects/SharedConfettiImage.h"

using namespace engine;

class EffectsTest : public EngineTest {};

TEST_F(EffectsTest, GlintSweepsThenFlashesAndCanDoSoAgain) {
    const auto card = build("<use template='effects/glint' looping='false'/>");
    const auto glint = card->component<GlintSparkleAnimation>();
    const Transform &stripe = card->child("window/stripe")->transform(), &star = card->child("star")->transform();
    const glm::vec3 start = stripe.localPosition();
    int plays = 0;
    glint->setCallback([&] { ++plays; });
    for (const int round : {1, 2}) {
        glint->animateSparkle();
        // Read without a frame in between: starting must put the stripe back at once, which
        // matters in round 2, when it rests at the far end.
        EXPECT_EQ(stripe.localPosition(), start);
        play(0.8);
        // The sweep ends at the mirror image of its start, and just then the star is at its
        // largest, twice its size.
        EXPECT_EQ(stripe.localPosition(), -start);
        EXPECT_NEAR(star.localScale().x, 2, 0.01f);
        play(3);
        EXPECT_EQ(star.localScale().x, 0);
        EXPECT_EQ(plays, round);
    }
}

TEST_F(EffectsTest, EmptyGlintStillLoops) {
    int plays = 0;
    // There is neither stripe nor star to animate. A round must still take its time, about a
    // second, so that 3.5 seconds hold three of them and not one per frame.
    build("<object><GlintSparkleAnimation _playAtStart='true' _looping='true'/></object>")
        ->component<GlintSparkleAnimation>()
        ->setCallback([&] { ++plays; });
    play(3.5);
    EXPECT_EQ(plays, 3);
}

TEST_F(EffectsTest, SparkleIsBackAtItsOriginWithItsSixthPlaceAndThenEveryFifth) {
    // Minimum and maximum are equal throughout, which takes the chance out of the timing.
    const auto sparkle = build(R"(<object x="40" y="50"><Image/><AnimatedSparkle fadeTimeMin="0.2" fadeTimeMax="0.2"
        showTimeMin="0.2" showTimeMax="0.2" startDelayMin="0" startDelayMax="0" delayMin="0.4" delayMax="0.4"/></object>)");
    const auto image = sparkle->component<Image>();
    std::vector<int> atOrigin;
    // Counting starts at 2 because the sparkle moves on as soon as it has faded: what is read
    // after the first fade is already its second place.
    for (int place = 2; place <= 12; ++place) {
        while (image->alpha() < 1)
            frame();
        while (image->alpha() > 0)
            frame();
        // Exact equality is meant. The return goes to the very origin, so small errors cannot add
        // up over the rounds.
        if (sparkle->transform().anchoredPosition() == glm::vec2(40, 50))
            atOrigin.push_back(place);
    }
    EXPECT_EQ(atOrigin, (std::vector{6, 11}));
}

TEST_F(EffectsTest, FireworkRisesBurstsInItsColourAndGoes) {
    const auto rocket =
        build("<use template='effects/firework' x='100' y='200' delay='1' offset='50' colour='Green'/>");
    const auto animator = rocket->component<AnimationController>();
    play(1);
    // The start lies 50 to the side of the target and 1500 below it: 100 + 50 = 150 and 200 - 1500
    // = -1300. The delay has just run out, so it has not risen yet.
    EXPECT_EQ(rocket->transform().anchoredPosition(), glm::vec2(150, -1300));
    play(0.7);
    // On the way up the state is named after the colour, in lower case. The burst takes over once
    // the target is reached.
    EXPECT_EQ(animator->state(), "green");
    play(0.12);
    EXPECT_EQ(animator->state(), "burst");
    EXPECT_EQ(rocket->transform().anchoredPosition(), glm::vec2(100, 200));
    play(1.4);
    EXPECT_TRUE(animator->hasPlayedToEnd());
    play(0.1);
    // The rocket removes itself shortly after its last animation, so the animator must not be
    // asked after this.
    EXPECT_FALSE(rocket);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(EffectsTest, ConfettiCoversAScreenOfAnySizeAndTakesItsPiecesAlong) {
    // Set before the confetti is made, since the pieces spread over the width the screen has; the
    // rightmost is expected close to 960.
    Screen::setSize({960, 540});
    const auto confetti = SharedConfetti::Make(nullptr, {"sprites/confetti/confetti_red"}, 0.5f, 4, 8, 4, 1, -1);
    const auto pieces = Scene::all<SharedConfettiImage>();
    ASSERT_EQ(pieces.size(), 28u);
    play(9);
    float right = 0;
    for (const auto &piece : pieces) {
        const Transform &place = piece->object().transform();
        right = std::max(right, place.worldPosition().x);
        // At the end the pieces have fallen out of sight, 50 below the lower edge.
        EXPECT_NEAR(place.worldPosition().y, -50, 0.1f);
        EXPECT_EQ(place.localScale(), pieces[0]->object().transform().localScale());
    }
    EXPECT_NEAR(right, 960, 3);
    confetti->object().destroy();

    const auto holder = SceneObject::make("holder");
    // Both share a holder. Destroying the first must take its pieces out of it, and the second,
    // without sprites, puts none in, so no children remain.
    const auto first = SharedConfetti::Make(holder, {"confetti/confetti_red"}, 0.5f, 4, 2, 1, -1, 1);
    const auto second = SharedConfetti::Make(holder, {}, 0.5f, 4, 8, 4, -1, 1);
    first->object().destroy();
    play(0.1);
    EXPECT_EQ(holder->childCount(), 0u);
    holder->destroy();
    frame();
    // The second has to go with its holder, without being destroyed itself and without a
    // complaint.
    EXPECT_FALSE(second);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(EffectsTest, ClockFillsItsColoursByTurns) {
    const auto dial = SharedAnimatedClock::Make()->object().child("dial");
    // The two colours swap places after a second. Child 1 is the one being filled, half way after
    // 0.5 seconds, and child 0 behind it stays full.
    for (const std::string_view front : {"purple", "blue", "purple"}) {
        play(0.5);
        EXPECT_EQ(dial->child(1)->name(), front);
        EXPECT_NEAR(dial->child(1)->component<Image>()->fillAmount(), 0.5f, 0.05f);
        EXPECT_EQ(dial->child(0)->component<Image>()->fillAmount(), 1);
        play(0.5);
    }
}

TEST_F(EffectsTest, ColourWavePaintsALetterEveryTwentiethOfASecond) {
    const auto text = build(R"(<object size="900 100"><Text text="abcd efghi"/>
        <CustomVertexColorizer _fromColor="#FF0000" _toColor="#0000FF"/></object>)")
                          ->component<Text>();
    const auto letters = [&](std::uint32_t rgb) {
        const auto painted = [&](const auto &vertex) { return vertex.colour == Colour::rgb(rgb).packed(); };
        // A letter is drawn with 4 vertices, so painted vertices are divided by 4. The space has
        // none to count, which leaves 9 letters of 10 characters.
        return std::ranges::count_if(text->mesh().vertices, painted) / 4;
    };
    play(0.48);
    EXPECT_EQ(letters(0xFF0000), 9);
    // At a twentieth of a second per letter, these 0.1 seconds are enough for two letters of the
    // second colour.
    play(0.1);
    EXPECT_EQ(letters(0x0000FF), 2);
    // The text shrinks while the wave is somewhere behind its new end, and at last there is no
    // letter left to paint.
    for (const char *shorter : {"a", ""}) {
        text->setText(shorter);
        play(0.2);
    }
    EXPECT_TRUE(complaints.empty());
}

TEST_F(EffectsTest, LayersPanByTheNumberInTheirName) {
    const auto scenery = build(R"(<object><Parallaxer/><object name="layer_1000"/><object name="layer_-500"/>
        <object name="layer_"/><object name="layer"/><object name="sky_1000"/></object>)");
    frame();
    // setPan sets the pan and pan() adds to it, 100 in all. A layer moves against it by its number
    // in thousandths: 1000 gives -100 and -500 gives +50. Names without a number or without the
    // "layer_" prefix stay at 0.
    scenery->component<Parallaxer>()->setPan({60, 0, 0});
    scenery->component<Parallaxer>()->pan({40, 0, 0});
    std::vector<float> places;
    for (const SceneObject *layer : scenery->rawChildren())
        places.push_back(layer->transform().worldPosition().x);
    EXPECT_EQ(places, (std::vector<float>{-100, 50, 0, 0, 0}));
}

TEST_F(EffectsTest, PatternRollsRoundAndRound) {
    const auto layer = build(R"(<object name="layer"><RawImage window="0.5 0 2 3"/>
        <ParallaxLayer _parallaxSpeed="2" _autoLoopPatternImage="#layer"/></object>)");
    play(3.02);
    // Only the vertical offset may roll; the sideways offset and the size must remain as they were
    // given.
    const Rect window = layer->component<RawImage>()->window();
    EXPECT_NEAR(window.y, -0.5f, 0.001f);
    EXPECT_EQ(window, (Rect{0.5f, window.y, 2, 3}));
    layer->component<ParallaxLayer>()->updatePositionHorizontal(10);
    // The distance times the speed: 10 * 2.
    EXPECT_EQ(layer->transform().localPosition().x, 20);
}

TEST_F(EffectsTest, StripHasTheCellsForItsWayAndFollowsAtItsSpeed) {
    // At half speed, 1976 comes to 988 or 2.6 cells and gets 3; 1900 comes to exactly 2.5 and gets
    // 2. For 100 it is far less than one, but a strip has at least one cell.
    const std::pair<std::string, std::size_t> cases[] = {{"1976", 3}, {"1900", 2}, {"100", 1}}; // cells of 380
    for (const auto &[width, cells] : cases) {
        const auto view = build(R"(<object name="view" size="50 50"><ScrollView content="#content" horizontal="true"/>
            <object name="content" height="50" width=")" +
                                width + R"("/>
            <object name="strip"><MonoTray ChickletTemplateDefault="dev/animationCactus"/>
                <PolishingScrollParallaxTray _followRect="#view" targetWidth="#content" _tray="#strip"
                                             _parallaxSpeed="0.5" _startOnCreate="true"/></object></object>)");
        EXPECT_EQ(view->child("strip")->childCount(), cells);
        // The content moves by -20, so the strip at speed 0.5 follows by -10.
        view->child("content")->transform().setAnchoredPosition({-20, 0});
        frame();
        EXPECT_FLOAT_EQ(view->child("strip")->transform().localPosition().x, -10);
    }
}
