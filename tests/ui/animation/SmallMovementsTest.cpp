/*
 * Checks the small interface movements one by one: endless animations and their groups, picture
 * sequences, texture scrolling, bar fills, pulses and cells that change with their place. Each
 * test builds its objects from markup, lets a stretch of time pass and reads the resulting
 * transform, picture or fill. Where callbacks matter, they write into a string or list, so that
 * one comparison covers both their number and their order.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Resources.h"
#include "tests/support/EngineTest.h"
#include "ui/animation/AnimationMediator.h"
#include "ui/animation/PolishingImageFill.h"
#include "ui/animation/PolishingPopObject.h"
#include "ui/animation/PolishingUvRect.h"
#include "ui/animation/SimpleSpriteAnimatorUI.h"

using namespace engine;

class SmallMovementsTest : public EngineTest {};

TEST_F(SmallMovementsTest, EndlessKindsKeepTheirPace) {
    // All run with a duration of 2 and a delay of 1. Rotation ignores the delay: 0.5 seconds is a
    // quarter turn, 270, and 20.5 is the same after ten whole turns. Fading and scaling wait in
    // every round, which thus takes 3 seconds: FadeInOut is full at 1 + 1 = 2, and ScaleInOut at 3
    // + 1 + 1 = 5.
    const struct {
        std::string kind;
        double at;
        float angle, size, alpha;
    } cases[] = {{"InfiniteRotate", 0.5, 270, 1, 1},
                 {"InfiniteRotate", 20.5, 270, 1, 1},
                 {"InfiniteRotateReverse", 20.5, 90, 1, 1},
                 {"FadeInOut", 0.9, 0, 1, 0},
                 {"FadeInOut", 2, 0, 1, 1},
                 {"FadeInOut", 3.9, 0, 1, 0},
                 {"Pulse", 3, 0, 1.05f, 1},
                 {"ScaleInOut", 3.9, 0, 0, 1},
                 {"ScaleInOut", 5, 0, 1, 1},
                 {"Bob", 6, 335, 1, 1}};
    for (const auto &test : cases) {
        SCOPED_TRACE(test.kind + " at " + std::to_string(test.at));
        const auto thing = build("<object><CanvasGroup/><QuickAnimation _duration='2' _delay='1' _anim='" + test.kind +
                                 "'/></object>");
        frame();
        play(test.at);
        EXPECT_NEAR(thing->transform().angle(), test.angle, 0.1f);
        EXPECT_NEAR(thing->transform().localScale().x, test.size, 0.01f);
        EXPECT_NEAR(thing->component<CanvasGroup>()->alpha(), test.alpha, 0.01f);
    }
}

TEST_F(SmallMovementsTest, FadeNeedsExactlyOneThingToFade) {
    // The first object has nothing to fade and the second has two candidates. Each earns one
    // complaint, and the image keeps its alpha instead of one being picked.
    build("<object><QuickAnimation _anim='FadeInOut'/></object>");
    const auto both = build("<object><Image/><CanvasGroup/><QuickAnimation _anim='FadeInOut'/></object>");
    play(0.2);
    EXPECT_EQ(complaints.size(), 2u);
    EXPECT_EQ(both->component<Image>()->alpha(), 1);
}

TEST_F(SmallMovementsTest, GroupsRestartOnceAndInTheOrderAsked) {
    const auto inGroup = [](const std::string &group) {
        return build("<object><QuickAnimation _anim='Pulse' _syncronizationGroup='" + group + "'/></object>");
    };
    const auto asked = inGroup("a"), other = inGroup("c");
    std::string raised;
    AnimationMediator::OnSyncronizeAnimations().listen(nobody, [&](const std::string &group) { raised += group; });
    play(0.5);
    // The repeated b counts once and keeps its first place, so the listener hears "ba". Only the
    // pulse of group a begins again at size 1; group c was not asked for and stays at its peak.
    for (const char *group : {"b", "a", "b"})
        AnimationMediator::DispatchSyncronizeAnimations(group);
    frame();
    EXPECT_EQ(raised, "ba");
    EXPECT_NEAR(asked->transform().localScale().x, 1, 0.001f);
    EXPECT_NEAR(other->transform().localScale().x, 1.05f, 0.001f);
}

TEST_F(SmallMovementsTest, FramesGoRoundAndOnFromWhereTheyStopped) {
    const auto coin = build(R"(<object><Image/>
        <SimpleSpriteAnimatorUI _time="0.2" _sprites="icons/coin, icons/gem, icons/star"/></object>)");
    const auto image = coin->component<Image>();
    // Half of the 0.2 seconds passes before each look, which puts the checks at 0.1, 0.3, 0.5 and
    // 0.7, in the middle of a picture and clear of the changes.
    for (const char *shown : {"icons/coin", "icons/gem", "icons/star", "icons/coin"}) {
        play(0.1);
        EXPECT_EQ(image->sprite(), Resources::load<Sprite>(shown)) << shown;
        play(0.1);
    }
    coin->component<SimpleSpriteAnimatorUI>()->stopAnimation();
    play(1);
    // The loop ended at 0.8 seconds, just as the gem came up for the second time, and stopping
    // holds it there.
    EXPECT_EQ(image->sprite(), Resources::load<Sprite>("icons/gem"));
    coin->component<SimpleSpriteAnimatorUI>()->startAnimation();
    // Starting again shows the next picture at once, without a frame in between.
    EXPECT_EQ(image->sprite(), Resources::load<Sprite>("icons/star"));
}

TEST_F(SmallMovementsTest, TextureWindowMovesOneSideAtATime) {
    const auto sky = build(R"(<object name="sky"><RawImage window="0 0 1 0.5"/>
        <PolishingUvRect _image="#sky" _scaleY="2"/></object>)");
    const auto scroller = sky->component<PolishingUvRect>();
    // The horizontal move takes 2 seconds. The vertical one has no duration and is multiplied by
    // _scaleY, so 0.5 arrives as 1.
    scroller->playX(1, 2);
    scroller->playY(0.5f, 0);
    play(1);
    scroller->pauseActiveTweens();
    play(1);
    // One second of movement covers half the way to 1; the second that passed during the pause
    // adds nothing.
    EXPECT_NEAR(sky->component<RawImage>()->window().x, 0.5f, 0.001f);
    scroller->playActiveTweens();
    play(1.1);
    EXPECT_EQ(sky->component<RawImage>()->window(), (Rect{1, 1, 1, 0.5f}));
}

TEST_F(SmallMovementsTest, BarSkipsItsFirstFillAndEveryFillCallsBack) {
    const auto bar = build("<object name='bar'><Image/><PolishingImageFill _image='#bar' _animMode='1'/></object>");
    const auto filler = bar->component<PolishingImageFill>();
    std::vector<float> seen;
    const auto look = [&] { seen.push_back(bar->component<Image>()->fillAmount()); };
    // The first value is set without animation and calls back at once, giving 0.25. The second has
    // only started when look() is called directly, so 0.25 is seen again; its own callback then
    // sees 0.75, and the reset sees 0.
    filler->setValue(0.25f, look);
    filler->setValue(0.75f, look);
    look();
    play(0.6);
    filler->resetFill(look);
    EXPECT_EQ(seen, (std::vector{0.25f, 0.25f, 0.75f, 0.0f}));
}

TEST_F(SmallMovementsTest, PulsesTellOfEachBeginningAndEnd) {
    const auto star = SceneObject::make("star");
    std::string told;
    // The settings are chained before play(). Brackets mark the beginning and end of a step and
    // the dot the end of all, so the string also proves that the last step reports its end before
    // the whole does.
    PolishingPopObject::Make()
        .setTargetObj(star)
        .setAmount(2)
        .setOnStepBeginCallback([&] { told += "("; })
        .setOnStepDoneCallback([&] { told += ")"; })
        .setAllDoneCallback([&] { told += "."; })
        .play();
    play(2.2);
    EXPECT_EQ(told, "()(");
    play(0.12);
    EXPECT_EQ(told, "()().");
    EXPECT_FLOAT_EQ(star->transform().localScale().x, 0.98f);
}

TEST_F(SmallMovementsTest, CellsChangeByTheirDistanceFromTheHotSpot) {
    // The size falls from 1.2 at the hot spot to 1 at 200 units. With Linear, 100 units is half
    // way, 1.1. Pow squares the distance: 0.5 becomes 0.25, leaving 1 + 0.75 x 0.2 = 1.15. Sqrt
    // turns 50 units, a quarter, into a half, again 1.1. Rotation minds the side: it is 21 in the
    // middle, half way between the z values 1 and 41, and the full 41 far to the left.
    const struct {
        std::string fields;
        int x;
        float size, angle;
    } cases[] = {{"_ease='Linear'", 0, 1.2f, 0},
                 {"_ease='Linear'", -100, 1.1f, 0},
                 {"_ease='Pow'", 100, 1.15f, 0},
                 {"_ease='Sqrt'", 50, 1.1f, 0},
                 {"", 500, 1, 0},
                 {"_applyTo='LocalRotation'", -500, 1, 41},
                 {"_applyTo='LocalRotation'", 0, 1, 21}};
    for (const auto &test : cases) {
        const auto cell = build("<object><Canvas/><object><ScrollView horizontal='true'/><object x='" +
                                std::to_string(test.x) + "'><PolishingChicklet " + test.fields +
                                R"( _hotSpot="TrayMid" _distanceThresold="200" _vector3Min="1 1 1"
                                _vector3Max="1.2 1.2 41"/></object></object></object>)")
                              ->child(0)
                              ->child(0);
        frame();
        EXPECT_NEAR(cell->transform().localScale().x, test.size, 0.001f) << test.fields << test.x;
        EXPECT_NEAR(cell->transform().angle(), test.angle, 0.1f) << test.fields << test.x;
    }
}
