/*
 * Checks the labels that show changing numbers, texts and countdowns, by reading the text on
 * screen after some simulated time. A test binds a piece of markup, drives the component that it
 * gets back, and lets play() or frame() carry the change to the label. Callbacks made by
 * counting() add to a shared count, which shows whether an ending was reported once, or not at
 * all.
 */
#include "core/time/ServerTime.h"
#include "engine/draw/CanvasGroup.h"
#include "tests/ui/rewards/RewardsTest.h"
#include "ui/text/CountdownLabel.h"
#include "ui/text/PolishingTextLoop.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;
using enum PolishingTextTween::AnimationMode;

class NumberLabelsTest : public RewardsTest {
protected:
    Ref<PolishingTextTween> label(const std::string &fields = "") {
        return bind("<Text/><CanvasGroup/><PolishingTextTween " + fields + "/>")->component<PolishingTextTween>();
    }
};

TEST_F(NumberLabelsTest, Formats) {
    const std::tuple<const char *, double, const char *> cases[] = {
        {"", 123456789, "123,456,789"},
        {R"(_thousandSeparator="false")", 1234567, "1234567"},
        {R"(_decimalPlaces="2")", 1234.5, "1,234.50"},
        {R"(_prefix="x" _suffix="!")", 2.5, "x3!"},
        {R"(_numberToHuman="true")", 12.4, "12"},
    };
    for (const auto &[fields, value, text] : cases) {
        label(fields)->process(value);
        EXPECT_EQ(shown(), text);
    }
}

TEST_F(NumberLabelsTest, CountsFromTheSecondValueOnAndTheNewestWins) {
    const auto number = label(R"(_duration="1")");
    number->setValue(10);
    // The first value has nothing to count from and appears at once. The next runs from 10 to 110
    // in 1 s, so it is near 60 halfway.
    EXPECT_EQ(shown(), "10");
    number->setValue(110, Default, counting());
    play(0.5);
    EXPECT_NEAR(number->value(), 60, 3);
    number->setValue(7, Never);
    play(1);
    EXPECT_EQ(shown(), "7");
    // The count that was cut short by 7 has still reported its end. One whose label is destroyed,
    // below, doesn't.
    EXPECT_EQ(calls, 1);

    number->setValue(50, Default, counting());
    bound->destroy();
    play(2);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(NumberLabelsTest, FollowsAnExpressionWhileThatIsSwitchedOn) {
    const auto number = label();
    number->process(json::decode(token("2", 1)));
    frame();
    EXPECT_EQ(shown(), "40");
    number->mmlAutoUpdateOff();
    // This is 2^24 + 1, the first whole number that a float can't hold, so the label shows it
    // rightly only if no float lies on the way.
    coins->set("amount", 16777217);
    play(0.5);
    EXPECT_EQ(shown(), "40");
    number->mmlAutoUpdateOn();
    play(0.5);
    EXPECT_EQ(shown(), "16,777,217");
    number->setMml(ml(token("1", 1)));
    coins->set("amount", 5);
    play(0.5);
    EXPECT_EQ(shown(), "0");
}

TEST_F(NumberLabelsTest, PanelIsHiddenAtZeroAlone) {
    const auto number = label(R"(_hidePanelIfZero="true")");
    const auto panel = bound->component<CanvasGroup>();
    for (const auto &[value, alpha] : {std::pair(5, 1), {-1, 1}, {0, 0}}) { // the first comes before the start
        number->setValue(value, Never);
        play(0.4);
        EXPECT_EQ(panel->alpha(), alpha) << value;
    }
    // Hiding goes by the number with its offset: 0 + 10 shows "10" and brings the panel back.
    number->setOffset(10);
    play(0.4);
    EXPECT_EQ(shown(), "10");
    EXPECT_EQ(panel->alpha(), 1);
}

TEST_F(NumberLabelsTest, LoopStopsAfterItsChangesAndNeverHangsOnEqualTexts) {
    const auto loop = bind(R"(<Text/><PolishingTextLoop _text="#v"/>)")->component<PolishingTextLoop>();
    loop->setText({"a", "b", "c"}, 2, 1, false);
    loop->loopText();
    EXPECT_EQ(shown(), "b");
    play(5);
    EXPECT_EQ(shown(), "c");
    // With equal texts there is no other one to change to, and loopText() has to return
    // nevertheless.
    loop->setText({"c", "c"}, -1, 1, true);
    loop->loopText();
    EXPECT_EQ(shown(), "c");
}

TEST_F(NumberLabelsTest, CountdownKeepsToTheServersClockAndEndsOnce) {
    const auto countdown = bind(R"(<Text/><CountdownLabel _text="#v"/>)")->component<CountdownLabel>();
    countdown->onEnded.listen(nobody, counting());
    countdown->setEnd(ServerTime::NowAccurate() + 62);
    play(1.1);
    // Of 62 s, 60.9 are left, and the label rounds them up to 61.
    EXPECT_EQ(shown(), "1m 1s");
    // The clock jumps past the end without passing through it, and the end must still be noticed,
    // once.
    clock.step(100);
    play(1);
    EXPECT_EQ(shown(), "0s");
    EXPECT_EQ(calls, 1);
}
