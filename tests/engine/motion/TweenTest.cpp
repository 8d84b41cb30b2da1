/*
 * Drives single tweens through frames of chosen length and compares the values on the way and at
 * the end with worked-out numbers, then does the same for how they complete, repeat, obey their
 * controls and react to objects that go away. A movement is only set up by its call; it reads its
 * start when it begins and writes its values as frames pass. One object, made anew with its
 * transform for each test, is moved throughout, and callbacks from tell record in a shared list
 * what was heard and in which order.
 */
#include "tests/support/EngineTest.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"

using namespace engine;

namespace {

class Picture : public Graphic {
    REGISTERED;

protected:
    // Adds nothing to the mesh: the tests only need a graphic whose colour and alpha can be
    // changed and read.
    void fill(Mesh &, const Rect &) override {}
};
REGISTER(Picture, Graphic) {}

class TweenTest : public EngineTest {
protected:
    Ref<SceneObject> make(bool isRect = true) {
        const Ref<SceneObject> object = SceneObject::make("object");
        if (isRect)
            object->transform().makeRect();
        return object;
    }
    // How long until the flag is set, in frames of a hundredth of a second.
    template <class Condition> double secondsUntil(Condition condition) {
        // The condition is asked before each frame, so one that holds already gives 0. After 2000
        // frames, or 20 s, the count is returned as it is, and a tween that never ends fails the
        // comparison instead of hanging.
        int frames = 0;
        for (; !condition() && frames < 2000; ++frames)
            frame(0.01);
        return frames / 100.0;
    }

    // Has to stand before the transform, which refers into it and is initialised after it.
    Ref<SceneObject> object = make();
    Transform &transform = object->transform();
    std::vector<std::string> told;
    std::function<void()> tell(std::string text) {
        return [this, text] { told.push_back(text); };
    }
};

using Told = std::vector<std::string>;

} // namespace

TEST_F(TweenTest, EveryKindStartsWhereItIsAndEndsExactly) {
    const Ref<SceneObject> parent = make();
    parent->transform().setWorldPosition({100, 50, 0});
    object->setParent(parent);
    const Ref<Picture> picture = object->add<Picture>();
    const Ref<CanvasGroup> group = object->add<CanvasGroup>();
    const Ref<SceneObject> other = make();
    const Ref<Image> image = other->add<Image>();
    const Ref<LayoutElement> element = other->add<LayoutElement>();
    double number = 2;

    struct Case {
        const char *name;
        std::function<Tween()> make;
        std::function<glm::vec4()> read;
        glm::vec4 half, end;
    };
    // The order matters: the cases move the same objects one after another, and each starts from
    // what the last one left. For example, moveWorldX leaves the world position at (0, 70, 5),
    // which under the parent at (100, 50, 0) is (-100, 20, 5) locally, the start of moveLocal. A
    // case put in between changes the expected values of those after it.
    const Case cases[] = {
        {"moveWorld",
         [&] {
             return moveWorld(object, {300, 70, 5}, 1);
         },
         [&] { return glm::vec4(transform.worldPosition(), 0); },
         {150, 35, 2.5f, 0},
         {300, 70, 5, 0}},
        {"moveWorldX",
         [&] { return moveWorldX(object, 0, 1); },
         [&] { return glm::vec4(transform.worldPosition(), 0); },
         {150, 70, 5, 0},
         {0, 70, 5, 0}},
        {"moveLocal",
         [&] {
             return moveLocal(object, {0, 0}, 1);
         },
         [&] { return glm::vec4(transform.localPosition(), 0); },
         {-50, 10, 5, 0},
         {0, 0, 5, 0}},
        {"moveLocalY",
         [&] { return moveLocalY(picture, 8, 1); },
         [&] { return glm::vec4(transform.localPosition(), 0); },
         {0, 4, 5, 0},
         {0, 8, 5, 0}},
        {"moveAnchored",
         [&] {
             return moveAnchored(object, {-700, 8}, 1);
         },
         [&] { return glm::vec4(transform.anchoredPosition(), 0, 0); },
         {-350, 8, 0, 0},
         {-700, 8, 0, 0}},
        {"scale",
         [&] { return scale(object, 3, 1); },
         [&] { return glm::vec4(transform.localScale(), 0); },
         {2, 2, 2, 0},
         {3, 3, 3, 0}},
        {"scaleX",
         [&] { return scaleX(object, -1, 1); },
         [&] { return glm::vec4(transform.localScale(), 0); },
         {1, 3, 3, 0},
         {-1, 3, 3, 0}},
        {"rotate the shortest way",
         [&] {
             // From 0 to 300 the shorter way is 60 degrees backwards, which passes 330.
             return rotate(object, {0, 0, 300}, 1);
         },
         [&] { return glm::vec4(transform.localAngles(), 0); },
         {0, 0, 330, 0},
         {0, 0, 300, 0}},
        {"rotateFully",
         [&] {
             // Goes all the way from 300 to 1080. The middle is 690, read as 330, and the end is
             // three full turns, read as 0.
             return rotateFully(object, {0, 0, 1080}, 1);
         },
         [&] { return glm::vec4(transform.localAngles(), 0); },
         {0, 0, 330, 0},
         {0, 0, 0, 0}},
        {"spin",
         [&] { return spin(object, -540, 1); },
         [&] { return glm::vec4(transform.localAngles(), 0); },
         {0, 0, 90, 0},
         {0, 0, 180, 0}},
        {"resize",
         [&] {
             return resize(object, {200, 50}, 1);
         },
         [&] { return glm::vec4(transform.rect().size(), 0, 0); },
         {150, 75, 0, 0},
         {200, 50, 0, 0}},
        {"movePivotY",
         [&] { return movePivotY(object, 1, 1); },
         [&] { return glm::vec4(transform.pivot(), 0, 0); },
         {0.5f, 0.75f, 0, 0},
         {0.5f, 1, 0, 0}},
        {"moveAnchors",
         [&] {
             return moveAnchors(object, {0, 0}, {1, 1}, 1);
         },
         [&] { return glm::vec4(transform.anchorMin(), transform.anchorMax()); },
         {0.25f, 0.25f, 0.75f, 0.75f},
         {0, 0, 1, 1}},
        {"tint",
         [&] {
             return tint(picture, {0, 0, 0, 0}, 1);
         },
         [&] { return glm::vec4(picture->colour().red, 0, 0, picture->alpha()); },
         {0.5f, 0, 0, 0.5f},
         {0, 0, 0, 0}},
        {"fade a graphic",
         [&] { return fade(picture, 1, 1); },
         [&] { return glm::vec4(picture->colour().red, 0, 0, picture->alpha()); },
         {0, 0, 0, 0.5f},
         {0, 0, 0, 1}},
        {"fade a group", [&] { return fade(group, 0, 1); }, [&] { return glm::vec4(group->alpha()); }, glm::vec4(0.5f),
         glm::vec4(0)},
        {"fill", [&] { return fill(image, 0, 1); }, [&] { return glm::vec4(image->fillAmount()); }, glm::vec4(0.5f),
         glm::vec4(0)},
        {"preferHeight",
         [&] { return preferHeight(element, 300, 1); },
         [&] { return glm::vec4(element->preferredWidth(), element->preferredHeight(), 0, 0); },
         {-1, 200, 0, 0},
         {-1, 300, 0, 0}},
        {"tween",
         [&] {
             // Large enough to show lost digits: the middle of 2 and 1e9 is 500000001, which a
             // float can't hold.
             return tween(
                 nobody, [&] { return number; }, [&](double now) { number = now; }, 1e9, 1);
         },
         [&] { return glm::vec4(float(number)); }, glm::vec4(500000001), glm::vec4(1e9f)},
    };
    for (const Case &each : cases) {
        SCOPED_TRACE(each.name);
        // With a linear ease half of the time is half of the way, so the expected middle is the
        // mean of start and end.
        each.make().ease(Ease::Linear);
        frame(0.5);
        // The allowed error grows with the size of the values. For the numbers near 5e8 it is
        // about 1000, for the small ones about 0.001.
        EXPECT_LT(glm::distance(each.read(), each.half), 1e-3f + 1e-6f * glm::length(each.half));
        frame(0.5);
        EXPECT_LT(glm::distance(each.read(), each.end), 1e-4f);
    }
    // The comparison in the loop went through floats. This one is made in double and must match
    // exactly.
    EXPECT_EQ(number, 1e9);
}

TEST_F(TweenTest, EasesBeginAtNothingAndEndWithAll) {
    // Walks through all eases by number and so relies on Flash being the last of them.
    for (int i = 0; i <= int(Ease::Flash); ++i) {
        const Ease ease = Ease(i);
        SCOPED_TRACE(enumName(ease));
        EXPECT_EQ(eased(ease, 0), 0);
        EXPECT_EQ(eased(ease, 1), 1);
        // Close to its ends an ease must be close to its end values, with no jump. The tolerance
        // leaves room for steep ones: InCirc at 1 - 0.0001 is still about 0.014 short of 1.
        EXPECT_NEAR(eased(ease, 1e-4f), 0, 0.02f);
        EXPECT_NEAR(eased(ease, 1 - 1e-4f), 1, 0.02f);
    }
    struct Case {
        const char *name;
        float part, done;
    };
    // One known value for each of several shapes, such as 1 - 0.5² = 0.75 for OutQuad and 4 ×
    // 0.25³ = 0.0625 for InOutCubic. OutBack is past 1 here because it overshoots before it
    // settles.
    for (const Case &each : {Case{"OutQuad", 0.5f, 0.75f},
                             {"InOutCubic", 0.25f, 0.0625f},
                             {"OutSine", 0.5f, 0.70711f},
                             {"InCirc", 0.6f, 0.2f},
                             {"OutBack", 0.5f, 1.08770f},
                             {"InBounce", 0.5f, 0.234375f},
                             {"Flash", 0.3f, 0.3f}})
        EXPECT_NEAR(eased(*parseEnum<Ease>(each.name), each.part), each.done, 1e-5f) << each.name;
}

TEST_F(TweenTest, StartsAreReadWhenAStepBegins) {
    moveAnchoredX(object, 100, 1).ease(Ease::Linear).delay(0.5f);
    frame(0.25);
    transform.setAnchoredPosition({50, 7});
    // Covers the last 0.25 s of the delay and half of the movement. The start is the 50 set during
    // the delay, so x is halfway between 50 and 100, and y isn't touched.
    frame(0.75);
    EXPECT_EQ(transform.anchoredPosition(), glm::vec2(75, 7));

    // Comes from there at once, before its delay, and goes to where it was.
    motion::kill(object);
    moveAnchoredX(object, 2000, 1).from().delay(1);
    EXPECT_EQ(transform.anchoredPosition().x, 2000);
    frame(1);
    EXPECT_EQ(transform.anchoredPosition().x, 2000);
    frame(1);
    EXPECT_EQ(transform.anchoredPosition().x, 75);

    // Relative to the present 75, so it jumps to 70 at once, without waiting for a frame.
    moveAnchoredX(object, -5, 1).relative().from();
    EXPECT_EQ(transform.anchoredPosition().x, 70);
}

TEST_F(TweenTest, TimesAreExact) {
    for (const float duration : {0.25f, 0.5f, 0.66f, 2.3f, 7.0f}) {
        bool done = false;
        const double since = Time::game();
        moveAnchoredX(object, 1, duration).onComplete(nobody, [&] { done = true; });
        while (!done)
            frame(0.01);
        // The tolerance is a hundredth of a frame, so no duration may take one frame too many. As
        // a float, 0.66 is slightly more than 66 frames of 0.01 s, and yet the 66th has to
        // complete it.
        EXPECT_NEAR(Time::game() - since, duration, 1e-4);
    }
    bool done = false;
    // Without a duration the value and the completion still wait for the next frame and don't
    // happen inside the call.
    scale(object, 2, 0).onComplete(nobody, [&] { done = true; });
    EXPECT_FALSE(done);
    frame(0.01);
    EXPECT_TRUE(done);
    EXPECT_EQ(transform.localScale().x, 2);
}

TEST_F(TweenTest, LoopsRestartGoBackOrAddUp) {
    struct Case {
        LoopKind kind;
        std::array<float, 4> atQuarters; // after 0.25, 1.25 and 2.25 rounds, and at the end of the third
    };
    // Going back, the second round runs from 100 to 0 and has 75 after its first quarter; the
    // third goes forward again and ends at 100. Adding up starts each round where the last one
    // ended, so three rounds reach 300.
    for (const Case &each : {Case{LoopKind::Restart, {25, 25, 25, 100}},
                             {LoopKind::BackAndForth, {25, 75, 25, 100}},
                             {LoopKind::AddUp, {25, 125, 225, 300}}}) {
        transform.setAnchoredPosition({0, 0});
        const Tween tween = moveAnchoredX(object, 100, 1).ease(Ease::Linear).loops(3, each.kind);
        EXPECT_EQ(tween.length(), 3);
        frame(0.25);
        EXPECT_NEAR(transform.anchoredPosition().x, each.atQuarters[0], 1e-3f);
        frame(1);
        EXPECT_NEAR(transform.anchoredPosition().x, each.atQuarters[1], 1e-3f);
        frame(1);
        EXPECT_NEAR(transform.anchoredPosition().x, each.atQuarters[2], 1e-3f);
        // Passes the end at 3 s by a quarter of a second. The value must stop at the end exactly
        // and not run past it.
        frame(1);
        EXPECT_EQ(transform.anchoredPosition().x, each.atQuarters[3]);
        EXPECT_TRUE(tween.isComplete());
    }
    const Tween forever = spin(object, 360, 1).loops(-1);
    frame(100.25);
    EXPECT_TRUE(forever.isRunning());
    EXPECT_EQ(forever.length(), std::numeric_limits<double>::infinity());
}

TEST_F(TweenTest, CompletionsComeInOrderOfCreationAfterTheLastValue) {
    // The text shows the scale at the moment of the callback: exactly 2, so the last value is
    // written before the completion is told.
    scale(object, 2, 0.5f).onComplete(nobody, [this] { told.push_back(std::to_string(transform.localScale().x)); });
    moveAnchoredX(object, 1, 0.5f).onComplete(nobody, tell("second")).onComplete(nobody, tell("also"));
    // Replaces the callbacks set so far, whereas a second onComplete, as in the line above, is
    // told in addition.
    moveAnchoredY(object, 1, 0.5f).onComplete(nobody, tell("lost")).onlyOnComplete(nobody, tell("third"));
    frame(0.5);
    EXPECT_EQ(told, (Told{"2.000000", "second", "also", "third"}));
}

TEST_F(TweenTest, CompletionsMayDoAnything) {
    Tween killed = scale(object, 2, 1).onComplete(nobody, tell("killed"));
    const Ref<SceneObject> other = make();
    // Runs in the middle of an update. The tween after it is due in the same frame, but its target
    // has just been destroyed, so "gone" is never told. The killed one stays silent as well.
    moveAnchoredX(other, 1, 0.5f).onComplete(nobody, [&] {
        killed.kill();
        object->destroy();
        // Movements made during an update wait for the next one even without a duration: none of
        // the thousand is told in this frame, all of them in the next.
        for (int i = 0; i < 1000; ++i)
            moveAnchoredX(other, 2, 0).onComplete(nobody, tell("new"));
    });
    moveAnchoredX(object, 1, 0.5f).onComplete(nobody, tell("gone"));
    frame(0.5);
    EXPECT_EQ(told, Told());
    frame(0.5);
    EXPECT_EQ(told.size(), 1000);
    EXPECT_TRUE(complaints.empty());

    // An exception from a callback becomes one complaint and goes no further, and the tween after
    // it is still told in the same frame.
    moveAnchoredX(other, 1, 0.5f).onComplete(nobody, [] { throw std::runtime_error("broken"); });
    moveAnchoredX(other, 1, 0.5f).onComplete(nobody, tell("goes on"));
    frame(0.5);
    EXPECT_EQ(told.back(), "goes on");
    EXPECT_EQ(complaints.size(), 1);
}

TEST_F(TweenTest, OwnersThatHaveGoneHearNothing) {
    const Ref<SceneObject> owner = make();
    // The owner belongs to this one callback. When it goes, only its callback falls silent; the
    // movement and the other callback carry on.
    moveAnchoredX(object, 1, 0.5f).onComplete(owner.get(), tell("owner")).onComplete(nobody, tell("free"));
    double number = 0;
    // Here the owner belongs to the tween itself. Once it is gone the number is never written, and
    // even the callback that belongs to nobody isn't told.
    tween(
        owner.get(), [] { return 0; }, [&](double now) { number = now; }, 1, 0.5f)
        .onComplete(nobody, tell("number"));
    owner->destroy();
    frame(0.5);
    EXPECT_EQ(told, Told{"free"});
    EXPECT_EQ(number, 0);
}

TEST_F(TweenTest, TheOneMadeLastWins) {
    moveAnchoredX(object, 100, 1).ease(Ease::Linear);
    // No time passes, but the movement begins and reads its start. Both therefore start from x = 0
    // before either has moved it, and half of the way to -100 is exactly -50.
    frame(0);
    moveAnchoredX(object, -100, 0.5f).ease(Ease::Linear);
    frame(0);
    frame(0.25);
    EXPECT_EQ(transform.anchoredPosition().x, -50);
    frame(0.25);
    EXPECT_EQ(transform.anchoredPosition().x, -100);
    // The second one is over, so the first, which has been running underneath all the time, shows
    // again at 0.75 × 100.
    frame(0.25);
    EXPECT_EQ(transform.anchoredPosition().x, 75);
}

TEST_F(TweenTest, TimeIsTheGamesUnlessUnscaled) {
    Time::setScale(0.5f);
    moveAnchoredX(object, 100, 1).ease(Ease::Linear);
    moveAnchoredY(object, 100, 1).ease(Ease::Linear).unscaled();
    object->setActive(false); // hidden ones go on
    // Half a second passes as a quarter of a second in the game, which gives 25 for x. The
    // unscaled one gets the full half second and reaches 50.
    frame(0.5);
    EXPECT_EQ(transform.anchoredPosition(), glm::vec2(25, 50));
}

TEST_F(TweenTest, KeptTweensCanBeRestartedFromTheirFirstStart) {
    for (const bool kept : {false, true}) {
        transform.setAnchoredPosition({10, 0});
        Tween tween = moveAnchoredX(object, 110, 1).ease(Ease::Linear).delay(0.5f).onComplete(nobody, tell("end"));
        if (kept)
            tween.keep();
        frame(1.5);
        EXPECT_TRUE(tween.isComplete());
        // Puts the object somewhere else, to show that a restart goes from the first start of 10
        // and not from here.
        transform.setAnchoredPosition({500, 0});
        tween.restart();
        EXPECT_EQ(tween.isRunning(), kept);
        frame(1);
        // The restart repeats the delay of 0.5 s, and half a second of movement leads from 10 to
        // 60. Without keep the restart does nothing, and x stays at 500.
        EXPECT_EQ(transform.anchoredPosition().x, kept ? 60 : 500);
        frame(0.5);
        // A kept tween stays available after its end; the other is given up when it completes.
        EXPECT_EQ(tween.isActive(), kept);
    }
    // One end without keep, two with it.
    EXPECT_EQ(told.size(), 3);
}

TEST_F(TweenTest, ControlsDoWhatTheySay) {
    Tween tween = moveAnchoredX(object, 100, 1).ease(Ease::Linear).onComplete(nobody, tell("end"));
    frame(0.25);
    tween.pause();
    frame(0.5);
    EXPECT_EQ(transform.anchoredPosition().x, 25);
    EXPECT_FLOAT_EQ(tween.elapsed(), 0.25f);
    tween.play();
    frame(0.25);
    EXPECT_EQ(transform.anchoredPosition().x, 50);
    // Returns to the start and stays there: the next frame doesn't move it until it is played
    // again.
    tween.rewind();
    frame(0.25);
    EXPECT_EQ(transform.anchoredPosition().x, 0);
    // Jumps to the end without telling the completion. Called without an argument, as below, it
    // tells it at once, with no frame in between.
    tween.complete(false);
    EXPECT_EQ(transform.anchoredPosition().x, 100);
    EXPECT_TRUE(told.empty());

    tween = moveAnchoredX(object, 0, 1).onComplete(nobody, tell("end"));
    tween.complete();
    EXPECT_EQ(told, Told{"end"});
    tween = moveAnchoredX(object, 100, 1).onComplete(nobody, tell("end"));
    // Leaves the value where it is and tells nothing, unlike complete.
    tween.kill();
    frame(1);
    EXPECT_EQ(transform.anchoredPosition().x, 0);
    EXPECT_EQ(told.size(), 1);
    // A handle without a tween can be asked too, and answers no to both.
    EXPECT_FALSE(Tween().isActive());
    EXPECT_FALSE(Tween().isComplete());
}

TEST_F(TweenTest, TargetsAreReachedButNotSequencesWithAStepOnThem) {
    const Ref<Picture> picture = object->add<Picture>();
    // The fade has the picture as its target, not the object that carries it, so calls for the
    // object pass it by.
    const Tween lone = scale(object, 2, 1), looks = fade(picture, 0, 1);
    const Sequence merely = Sequence::make().append(scaleX(object, 2, 1));
    // Having a step on the object doesn't make it the target of the sequence; on does.
    const Sequence own = Sequence::make().append(scaleX(object, 2, 1)).on(object);
    motion::pause(object);
    EXPECT_EQ((std::array{lone.isRunning(), looks.isRunning(), merely.isRunning(), own.isRunning()}),
              (std::array{false, true, true, false}));
    motion::resume(object);
    EXPECT_TRUE(lone.isRunning() && own.isRunning());
    motion::kill(object);
    EXPECT_EQ((std::array{lone.isActive(), looks.isActive(), merely.isActive(), own.isActive()}),
              (std::array{false, true, true, false}));
}

TEST_F(TweenTest, WhatRunsCanBeRead) {
    const auto coin = SceneObject::make("coin"), chest = SceneObject::make("chest");
    moveLocalX(coin, 10, 1).ease(Ease::Linear);
    // Paused and so not listed, neither now nor at the end, although it still exists.
    moveLocalY(coin, 10, 1).pause();
    Sequence::make().append(scale(chest, 2, 0.5f)).call(nobody, [] {});
    play(0.26);
    // The share is of each one's own length: 0.26 of 1 s is 26 %, and of 0.5 s it is 52 %. Steps
    // stand indented below their sequence.
    EXPECT_EQ(motion::inWords(),
              (std::vector<std::string>{"coin: LocalPosition, 26 %", "Sequence, 52 %", "  chest: Scale, 52 %"}));
    play(1);
    EXPECT_TRUE(motion::inWords().empty());
}

TEST_F(TweenTest, PauseAllStopsWhatThereIs) {
    const Tween running = scaleX(object, 2, 1);
    Tween paused = scaleY(object, 2, 1);
    paused.pause();
    motion::pauseAll();
    const Tween later = moveAnchoredX(object, 2, 1);
    EXPECT_FALSE(running.isRunning());
    EXPECT_TRUE(later.isRunning());
    // Resumes only what pauseAll stopped. The tween paused by itself before that stays paused.
    motion::resumeAll();
    EXPECT_TRUE(running.isRunning());
    EXPECT_FALSE(paused.isRunning());
}

TEST_F(TweenTest, ASceneLoadKeepsOnlyWhatMovesPersistentObjects) {
    const Ref<SceneObject> persistent = make();
    persistent->setPersistent();
    // Not marked itself, but it survives the load as the child of a persistent object.
    const Ref<SceneObject> child = SceneObject::make("child", persistent);
    scale(object, 2, 0.5f).onComplete(nobody, tell("old"));
    Sequence::make().wait(0.5f).call(nobody, tell("no target"));
    // One step on a surviving object is enough to keep the whole sequence. The step of the lost
    // object still takes its 0.5 s, so "both" comes in the same frame as "persistent", and first
    // because it was made first.
    Sequence::make().append(scale(object, 2, 0.5f)).append(scale(child, 2, 0)).onComplete(nobody, tell("both"));
    scale(child, 2, 0.5f).onComplete(nobody, tell("persistent"));
    Scene::load();
    frame(0.1);
    EXPECT_FALSE(object.exists());
    frame(0.5);
    EXPECT_EQ(told, (Told{"both", "persistent"}));
}

TEST_F(TweenTest, SwingsReturnToWhereTheyBegan) {
    transform.setLocalPosition({10, 20, 0});
    float farthest = 0;
    const auto watch = [&] {
        const glm::vec2 off = glm::vec2(transform.localPosition()) - glm::vec2(10, 20);
        // Keeps the larger of the two offsets, not their distance, and adds the angle to the same
        // measure, so one limit of 25 serves for places and degrees alike.
        farthest = std::max({farthest, std::abs(off.x), std::abs(off.y)});
        if (const auto angle = transform.angle(); angle != 0)
            farthest = std::max(farthest, std::min(angle, 360 - angle));
    };
    struct Case {
        const char *name;
        Tween tween;
        float least, most;
    };
    const std::function<Tween()> kinds[] = {
        [&] { return shakePosition(object, 1, 25, {.vibrato = 25, .randomness = 25}); },
        [&] { return shakeAnchored(object, 0.04f, 25, {.vibrato = 8}); }, // two swings at least
        [&] { return shakeRotation(object, 1.5f, 25, {.vibrato = 20, .randomness = 20, .fadeOut = false}); },
        [&] {
            return punchPosition(object, {25, 0, 0}, 1, 4, 0.5f);
        },
        [&] {
            // Jumps to where it stands already, so only the height of 25 is left to measure.
            return jump(object, {10, 20, 0}, 25, 2, 1);
        },
    };
    for (const auto &kind : kinds) {
        SCOPED_TRACE(&kind - kinds);
        farthest = 0;
        const Tween tween = kind().onUpdate(nobody, watch);
        // The longest kind takes 1.5 s.
        EXPECT_LT(secondsUntil([&] { return tween.isComplete(); }), 1.6);
        EXPECT_LE(farthest, 25.01f);
        // Without a lower limit, a shake that doesn't move at all would pass.
        EXPECT_GT(farthest, 5);
        EXPECT_EQ(transform.localPosition(), glm::vec3(10, 20, 0));
        EXPECT_EQ(transform.angle(), 0);
    }
}

TEST_F(TweenTest, OverlappingShakesEndWhereTheFirstBegan) {
    // One that outlasts the first, one that ends before it, one that moves the same place by its
    // anchored position, and one for the angle.
    const std::function<void()> laterOnes[] = {
        [&] { shakePosition(object, 1, 25); },
        [&] { shakePosition(object, 0.2f, 25); },
        [&] { shakeAnchored(object, 1, 25); },
        [&] { shakeRotation(object, 1, 25); },
    };
    transform.setLocalPosition(glm::vec3(10, 20, 0));
    for (const auto &later : laterOnes) {
        SCOPED_TRACE(&later - laterOnes);
        Sequence::make().append(shakePosition(object, 1, 25));
        shakeRotation(object, 1, 25);
        // The later shake begins while the first has the object out of place. If it took that
        // place as its own start, it would bring the object back there and not to (10, 20, 0).
        play(0.34);
        later();
        play(2);
        EXPECT_EQ(transform.localPosition(), glm::vec3(10, 20, 0));
        EXPECT_EQ(transform.angle(), 0);
    }
}
