/*
 * Builds sequences of animation steps from markup, plays them by trigger, call or tag, and reads
 * the result from the position, the picture and the number of callbacks. Most tests use one step
 * that moves the object 100 to the right at an even pace, so x tells directly how much of it has
 * been played.
 */
#include "ui/animation/PolishingSequence.h"

#include "engine/draw/Image.h"
#include "tests/support/EngineTest.h"
#include "ui/lists/MonoChicklet.h"

using namespace engine;

class PolishingSequenceTest : public EngineTest {
protected:
    static Ref<PolishingSequence> make(const std::string &fields, const std::string &steps,
                                       const std::string &content = "") {
        return build("<object><PolishingSequence " + fields + "><_steps>" + steps + "</_steps></PolishingSequence>" +
                     content + "</object>")
            ->component<PolishingSequence>();
    }
    static float x(const Ref<PolishingSequence> &sequence) { return sequence->object().transform().localPosition().x; }

    const std::string manual = "_trigger='Manual' ";
    // Left open, so that a test can add attributes and close the tag itself. The step takes 1
    // unless told otherwise.
    const std::string stepRight = "<Step _tweenType='LocalMove' _vector3_1='100 0 0' _bool_1='true' ";
    int calls = 0;
    const std::function<void()> count = [this] { ++calls; };
};

TEST_F(PolishingSequenceTest, StepsFollowOrJoinAndThoseWithoutTheirElementAreLeftOut) {
    const std::string steps = stepRight + R"(/>
        <Step _tweenType="Fade" _attachMethod="Join" _delay="0.2" _duration="0.5"/>
        <Step _tweenType="Color" _color_1="#FF0000" _duration="0.5"/>)";
    const auto pictured = make(manual, steps, "<Image/>"), bare = make(manual, steps);
    const auto image = pictured->object().component<Image>();
    pictured->play(count);
    bare->play(count);
    // The joined fade runs from 0.2 to 0.7, so at 0.45 it is half done and the move is at 45. The
    // colour follows from 1 to 1.5. Without an Image just the move is left, so the bare sequence
    // calls back at 1 and the other at 1.5.
    play(0.45);
    EXPECT_NEAR(image->alpha(), 0.5f, 0.01f);
    EXPECT_NEAR(x(pictured), 45, 0.1f);
    play(0.56);
    EXPECT_EQ(calls, 1);
    play(0.5);
    EXPECT_EQ(image->colour(), Colour::rgb(0xFF0000));
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(PolishingSequenceTest, ChildrenStartByTheirPlaceAndTheLongestCallsBack) {
    const auto sequence = make(manual + "_target='Children'",
                               stepRight + "_delayType='SiblingIndexReverse' _delay='0.1' _delayFactor='0.05'/>",
                               "<object/><object/><object/><object/><object/>");
    sequence->play(count);
    // Child 4 starts after 0.1, child 0 after 0.1 + 4 * 0.05 = 0.3. At 1.2 the one has arrived and
    // the other is at 90; it arrives at 1.3, which is when the callback is due.
    play(1.2);
    EXPECT_NEAR(sequence->object().child(0)->transform().localPosition().x, 90, 0.1f);
    EXPECT_EQ(sequence->object().child(4)->transform().localPosition().x, 100);
    EXPECT_EQ(calls, 0);
    play(0.12);
    EXPECT_EQ(calls, 1);
}

TEST_F(PolishingSequenceTest, SecondPlayFollowsResetOptionAndKeepAlive) {
    const struct {
        const char *fields, *step;
        // The first play ends at 100. Half way through the second, 150 means a new move from 100
        // to 200, 100 means no further move, and 50 means the first move over again.
        float halfWay;
    } cases[] = {{"_resetOption='Yes'", "", 150},
                 {"_resetOption='No'", "", 100},
                 {"_resetOption='No'", "_autoKillMode='KeepAlive'", 50},
                 {"_loops='5'", "", 150}}; // an only step has its own count
    for (const auto &test : cases) {
        const auto sequence = make(manual + test.fields, stepRight + test.step + "/>");
        sequence->play();
        play(2.2);
        sequence->play();
        play(0.5);
        EXPECT_NEAR(x(sequence), test.halfWay, 0.1f) << test.fields << test.step;
    }
}

TEST_F(PolishingSequenceTest, FromStepEndsWhereItBelongsWhenPlayedAgainHalfWay) {
    const auto sequence = make("_trigger='Enabled'", stepRight + "_moveType='From'/>");
    EXPECT_EQ(x(sequence), 100);
    // Stopped at about 60 on the way from 100 to 0. The second play must take 0 as its end, not
    // the place where it was broken off.
    play(0.4);
    sequence->object().setActive(false);
    sequence->object().setActive(true);
    play(1.1);
    EXPECT_EQ(x(sequence), 0);
}

TEST_F(PolishingSequenceTest, RepeatedPlaysDontDrift) {
    for (const auto &[step, between] : {std::pair("/>", 0.5), std::pair("_autoKillMode='KeepAlive'/>", 1.2)}) {
        const auto sequence = make(manual, stepRight + step);
        for (int i = 0; i < 5; ++i) {
            sequence->play();
            play(between);
        }
        play(1);
        EXPECT_EQ(x(sequence), 100) << step;
    }
}

TEST_F(PolishingSequenceTest, EachTriggerHasItsMoment) {
    const std::pair<std::string, int> cases[] = {
        {"Created", 0}, {"Enabled", 0}, {"Started", 1}, {"AfterLayoutGroup", 1}, {"LateStart", 1}};
    for (const auto &[trigger, frames] : cases) {
        const auto sequence = make("_trigger='" + trigger + "'", stepRight + "_moveType='From'/>");
        EXPECT_EQ(x(sequence) > 0, frames == 0) << trigger;
        play(0.04);
        EXPECT_GT(x(sequence), 90) << trigger;
        play(1.1);
        EXPECT_EQ(x(sequence), 0) << trigger;
    }
    const auto inCell = make("_trigger='AddedToTray'", stepRight + "/>", "<MonoChicklet/>");
    // The value is read before wasAddedToTray is called: 0 shows that nothing played unasked, and
    // the second 100 that another call doesn't carry the object farther.
    for (const float reached : {0.0f, 100.0f, 100.0f}) {
        play(1.1);
        EXPECT_EQ(x(inCell), reached);
        inCell->object().component<MonoChicklet>()->wasAddedToTray();
    }
}

TEST_F(PolishingSequenceTest, TagsPlayStopAndCompleteTogether) {
    const auto quick = make(manual + "_tags='a,b'", stepRight + "/>");
    // The blank stays part of the tag, so "a" doesn't reach this sequence and " a" does. That is
    // why the first CompleteTag below leaves the count at 0, and why PlayTag finds nobody under
    // "a" once quick is gone and makes no call.
    const auto slow = make(manual + "_tags='b, a'", stepRight + "_duration='2'/>");
    PolishingSequence::PlayTag("b", count);
    play(1.5);
    PolishingSequence::StopTag("b");
    play(1);
    EXPECT_NEAR(x(slow), 75, 0.1f);
    PolishingSequence::CompleteTag("a", true);
    EXPECT_EQ(calls, 0);
    PolishingSequence::CompleteTag(" a", true);
    EXPECT_EQ(x(slow), 100);
    EXPECT_EQ(calls, 1);

    quick->object().destroy();
    PolishingSequence::PlayTag("a", count);
    play(2);
    EXPECT_EQ(calls, 1);
}
