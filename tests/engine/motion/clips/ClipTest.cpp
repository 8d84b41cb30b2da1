/*
 * Plays clips, state machines and tweens on a small scene and compares transforms, told messages
 * and end callbacks after hand-picked time steps. ClipTest sets up a chest with a lid below it,
 * and a controller and a listener on the chest. Its tests parse JSON through read(), start a clip
 * by controller or ClipPlayer, then move time with frame(). AnimationControllerTest puts a set of
 * states on that same controller, so its tests set parameters and let a frame carry out the
 * transitions.
 */
#include "tests/support/EngineTest.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/AuthoredTween.h"
#include "engine/motion/clips/ClipPlayer.h"
#include "engine/object/Register.h"

using namespace engine;

namespace {

using Told = std::vector<std::string>;

class Listener : public Component {
    REGISTERED;

public:
    void hear(std::string text) { told.push_back(text); }

    Told told;
};
// The string is the name that the "calls" in the clips use, so it has to match their "hear".
REGISTER(Listener, Component) {
    method("hear", &Listener::hear);
}

class ClipTest : public EngineTest {
protected:
    // Gives the lid what the first test's tracks change: a rect for "anchoredPosition", a
    // CanvasGroup for "alpha" and an Image for "colour".
    ClipTest() {
        lid->transform().makeRect();
        lid->add<CanvasGroup>();
        lid->add<Image>();
    }
    ~ClipTest() override {
        // Malformed JSON leaves an empty Ref in the list, hence the check before destroying.
        for (const Ref<Clip> &clip : clips)
            if (clip)
                clip->destroy();
    }
    Ref<Clip> read(std::string_view json) { return clips.emplace_back(Clip::parse(json, "test.json")); }

    std::vector<Ref<Clip>> clips;

    // Members are initialised in the order they are declared, so the chest has to come before the
    // lid and the components made from it.
    Ref<SceneObject> chest = SceneObject::make("chest");
    Ref<SceneObject> lid = SceneObject::make("lid", chest);
    Ref<Listener> listener = chest->add<Listener>();
    Ref<AnimationController> controller = chest->add<AnimationController>();
};

} // namespace

TEST_F(ClipTest, KeysChangeObjectsByPath) {
    // The path "" is the controller's own object and "lid" its child. "nobody" matches no object
    // and "unknown" no method of the listener, yet the rest has to play on.
    const Ref<Clip> clip = read(R"({
        "objects": {
            "": { "scale": [[0, 1], [1, 2, 3]] },
            "lid": {
                "anchoredPosition": [[0.5, 0, 0], [1, 10, 20, "OutQuad"]],
                "rotation": [[0, 0], [1, -720]],
                "alpha": [[0, 1], [0.5, 0], [1, 0.5]],
                "colour": [[0, "#000000"], [1, "#FF0000"]],
                "active": [[0, true], [0.75, false]]
            },
            "nobody": { "scale": [[0, 1]] }
        },
        "calls": [[0, "hear", "begins"], [0.5, "hear", "middle"], [0.6, "unknown"], [1, "hear", "ends"]]
    })");
    // No length is given, so it comes from the latest time used, 1.
    EXPECT_EQ(clip->length(), 1);
    int ends = 0;
    controller->play(clip, nobody, [&] { ++ends; });
    frame(0.25);
    // A quarter of the way, x is 1 + 0.25 * 1 and y is 1 + 0.25 * 2. The rotation is -720 * 0.25 =
    // -180, which reads back as 180.
    EXPECT_EQ(chest->transform().localScale(), glm::vec3(1.25f, 1.5f, 1));
    EXPECT_EQ(lid->transform().angle(), 180);
    EXPECT_EQ(lid->component<CanvasGroup>()->alpha(), 0.5f);
    EXPECT_EQ(lid->component<Image>()->colour().red, 0.25f);
    EXPECT_EQ(listener->told, Told{"begins"});
    frame(0.5);
    // At 0.75 the lid is halfway between its keys at 0.5 and 1. OutQuad makes that 1 - 0.5 * 0.5 =
    // 0.75 of the way, so 7.5 and 15; the ease stands at the key it leads to.
    EXPECT_EQ(lid->transform().anchoredPosition(), glm::vec2(7.5f, 15));
    EXPECT_FALSE(lid->isShown());
    EXPECT_EQ(ends, 0);
    frame(0.25);
    EXPECT_EQ(chest->transform().localScale(), glm::vec3(2, 3, 1));
    EXPECT_EQ(listener->told, (Told{"begins", "middle", "ends"}));
    EXPECT_EQ(ends, 1);
    frame(1);
    EXPECT_EQ(ends, 1);
}

TEST_F(ClipTest, MistakesAreNamedAndLeftOut) {
    EXPECT_FALSE(read("{"));
    EXPECT_FALSE(read("[]"));
    const Ref<Clip> clip = read(R"({
        "objects": { "": {
            "scael": [[0, 1]],
            "scale": [[0, 1], ["late", 2], [1], [1, 2, "Bouncy"], [2, 3]],
            "sprite": [[0, "no/such"]], "active": [[0, 1]], "position": [[0, 1]] } },
        "calls": [[1], [0.5, "hear", "x"]]
    })");
    // Two for the texts that give no clip, then one each for "scael", the "late" key, the key [1],
    // "Bouncy", the sprite, the number for "active", the single number for "position" and the call
    // [1].
    EXPECT_EQ(complaints.size(), 2 + 8);
    EXPECT_TRUE(complaints.back().ends_with(": no call is [1]"));
    // Only "scale" keeps usable keys, and its last one at 2 sets the length.
    EXPECT_EQ(clip->tracks().size(), 1);
    EXPECT_EQ(clip->length(), 2);
}

TEST_F(ClipTest, LoopsNeverEndAndLongFramesAreHarmless) {
    const Ref<Clip> clip = read(R"({ "loop": true, "length": 1,
        "objects": { "": { "scale": [[0, 0], [1, 1]] } }, "calls": [[0.5, "hear", "tick"]] })");
    controller->play(clip, nobody, [&] { FAIL(); });
    frame(1.25);
    // The time wraps at the length: 1.25 is 0.25 into the second pass, with one tick behind it.
    EXPECT_EQ(chest->transform().localScale().x, 0.25f);
    EXPECT_EQ(listener->told.size(), 1);
    frame(100.5);
    EXPECT_EQ(chest->transform().localScale().x, 0.75f);
    // The time is now 101.75, so 101 more ticks have gone by, but just two of them are told. A
    // long frame doesn't make up for all the passes it skips.
    EXPECT_EQ(listener->told.size(), 3);
}

class AnimationControllerTest : public ClipTest {
protected:
    AnimationControllerTest() {
        // Transitions are tried in the order listed: "opening" goes to "golden" if both conditions
        // hold, else on to "opened" without any. "always" applies whatever the state is.
        states = AnimationStates::parse(R"({
            "parameters": { "colour": 0, "lit": false, "open": "trigger", "leave": "trigger" },
            "states": {
                "closed": { "next": [{ "to": "opening", "when": "open" }] },
                "opening": { "next": [{ "to": "golden", "when": { "colour": 2, "lit": true } }, { "to": "opened" }] },
                "golden": {},
                "opened": { "next": [{ "to": "closed", "when": "open" }] },
                "left": {}
            },
            "always": [{ "to": "left", "when": "leave" }]
        })",
                                        "chest.json");
        controller->setStates(states);
    }
    // The states aren't among the clips that the base class destroys, so they are destroyed here.
    ~AnimationControllerTest() override { states->destroy(); }

    Ref<AnimationStates> states;
};

TEST_F(AnimationControllerTest, ParametersLeadFromStateToState) {
    struct Case {
        std::function<void()> set;
        std::string_view state;
    };
    // The cases build on each other, since one controller goes through them all. The first "open"
    // passes through "opening" to "opened" within a single frame and is used up by that; otherwise
    // it would lead straight on to "closed".
    const Case cases[] = {
        {[] {}, "closed"},
        {[&] { controller->setTrigger("no such trigger"); }, "closed"},
        {[&] { controller->setTrigger("open"); }, "opened"},
        {[&] { controller->setTrigger("open"); }, "closed"},
        {[&] { controller->setInteger("colour", 2); }, "closed"},
        {[&] { controller->setFlag("lit", true); }, "closed"},
        {[&] { controller->setTrigger("open"); }, "golden"},
        {[&] { controller->setTrigger("leave"); }, "left"},
    };
    for (const Case &each : cases) {
        each.set();
        frame();
        EXPECT_EQ(controller->state(), each.state);
    }
    EXPECT_TRUE(complaints.empty());
}

TEST_F(AnimationControllerTest, WhatIsSetWhileHiddenCountsLater) {
    chest->setActive(false);
    // A hidden controller doesn't change its state, but it keeps the trigger until it is shown
    // again.
    controller->setTrigger("leave");
    frame();
    EXPECT_EQ(controller->state(), "closed");
    chest->setActive(true);
    frame();
    EXPECT_EQ(controller->state(), "left");
}

TEST_F(AnimationControllerTest, TheEndIsKnownOnceNoTriggerPends) {
    EXPECT_FALSE(controller->hasPlayedToEnd());
    frame();
    EXPECT_TRUE(controller->hasPlayedToEnd());
    controller->setTrigger("leave");
    // A pending trigger might still lead on, so the end isn't known until a frame has dealt with
    // it.
    EXPECT_FALSE(controller->hasPlayedToEnd());
    frame();
    EXPECT_TRUE(controller->hasPlayedToEnd());
    controller->setTrigger("open"); // which leads nowhere from here
    frame();
    EXPECT_TRUE(controller->hasPlayedToEnd());
}

TEST_F(AnimationControllerTest, OtherStatesBeginWithTheirFirst) {
    controller->setTrigger("leave");
    frame();
    const Ref<AnimationStates> fewer = AnimationStates::parse(R"({ "states": { "only": {} } })", "fewer.json");
    controller->setStates(fewer);
    // No frame is needed: the new states take effect at once, and the old state "left" is
    // forgotten.
    EXPECT_EQ(controller->state(), "only");
    fewer->destroy();
}

TEST_F(ClipTest, AClipGoesOnWhileItKeepsItsOwnObjectOff) {
    const Ref<Clip> blink =
        read(R"({ "length": 4, "objects": { "": { "active": [[0, true], [1, false], [2, true], [3, false]] } } })");
    int ends = 0;
    lid->add<AnimationController>()->play(blink, nobody, [&] { ++ends; });
    // The clip has switched off the very object its controller sits on and still has to go on, or
    // the key at 2 would never come.
    frame(1);
    EXPECT_FALSE(lid->isShown());
    chest->setActive(false); // that isn't the clip's doing
    // These ten seconds don't count, as the parent is off. If they did, the clip of length 4 would
    // be over; instead the next frame brings it to 2.
    frame(10);
    chest->setActive(true);
    frame(1);
    EXPECT_TRUE(lid->isShown());
    frame(1);
    EXPECT_EQ(ends, 0);
    frame(1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(lid->isShown());
}

TEST_F(ClipTest, WhatReplacesAClipThatKeepsItsObjectOffPlays) {
    const Ref<Clip> blink = read(R"({ "length": 4, "objects": { "": { "active": [[0, false], [3, true]] } } })");
    ClipPlayer player;
    player.setUp(lid, {{"blink", blink}, {"rest", read(R"({ "length": 1 })")}});
    player.play("blink");
    frame(1);
    EXPECT_FALSE(lid->isShown());
    int ends = 0;
    player.play("rest", nobody, [&] { ++ends; });
    frame(1);
    // "rest" has no "active" track, so the lid is shown again because "blink" was replaced before
    // its key at 3.
    EXPECT_TRUE(lid->isShown());
    EXPECT_EQ(ends, 1);
}

TEST_F(ClipTest, APlayerReplacesItsClip) {
    ClipPlayer player;
    player.setUp(lid, {{"idle", read(R"({ "loop": true, "objects": { "": { "scale": [[0, 1], [1, 2]] } } })")},
                       {"wake", read(R"({ "objects": { "": { "scale": [[0, 3], [1, 4]] } } })")}});
    // Nothing here added a controller to the lid; setUp() did.
    EXPECT_TRUE(lid->component<AnimationController>().exists());
    Told told;
    const auto tell = [&](std::string text) { return [&told, text] { told.push_back(text); }; };
    // An unknown name gives false, but the callback still runs, and at once, so whoever waits for
    // the end isn't left waiting.
    EXPECT_FALSE(player.play("missing", nobody, tell("at once")));
    EXPECT_EQ(told, Told{"at once"});
    EXPECT_TRUE(player.play("wake", nobody, tell("never")));
    frame(0.5);
    // Replacing a clip drops its callback, which is why "never" isn't told.
    EXPECT_TRUE(player.play("idle", nobody, tell("never")));
    EXPECT_TRUE(player.isLooping());
    frame(5.5);
    // "idle" began anew when played: 5.5 seconds in passes of length 1 leave 0.5, halfway from 1
    // to 2.
    EXPECT_EQ(lid->transform().localScale().x, 1.5f);
    player.play("wake", nobody, tell("awake"));
    EXPECT_EQ(player.length(), 1);
    frame(1);
    EXPECT_FALSE(player.isPlaying());
    EXPECT_EQ(told, (Told{"at once", "awake"}));
}

TEST_F(ClipTest, TweensCanBeAuthored) {
    const Ref<AuthoredTween> tween = chest->add<AuthoredTween>();
    EXPECT_TRUE(readFields(
        *tween, {{"change", "scale"}, {"to", "2"}, {"ease", "Linear"}, {"loops", "-1"}, {"loopKind", "BackAndForth"}},
        sceneContext()));
    const Transform &transform = chest->transform();
    // A frame without time lets the tween start, so that the next one counts in full.
    frame(0);
    frame(0.5);
    EXPECT_EQ(transform.localScale(), glm::vec3(1.5f));
    tween->pause();
    frame(0.25);
    EXPECT_EQ(transform.localScale().x, 1.5f);
    tween->play();
    frame(0);
    frame(0.75);
    // The pause took no time, so 0.5 + 0.75 = 1.25 have been played. That is 0.25 into the way
    // back from 2 to 1.
    EXPECT_EQ(transform.localScale().x, 1.75f);

    tween->setAutoPlay(false);
    const Ref<SceneObject> copy = SceneObject::copy(chest);
    // The copy was made at scale 1.75; from 1 any movement would show. It stays there, since it
    // took over that it doesn't play by itself.
    copy->transform().setScale(1);
    play(1);
    EXPECT_EQ(copy->transform().localScale().x, 1);
    EXPECT_TRUE(complaints.empty());
}
