/*
 * Builds sequences of tween steps on one shared object, plays them through frames driven by hand,
 * and compares what was reached, and when, with results worked out beforehand. A sequence starts
 * by itself once it is made, but nothing moves until frame or play lets time pass, so a test can
 * still add steps, pause it or kill it first. Callbacks made by tell and stamp write into one list
 * of strings, which shows the order of events and their times. Append and call use the end so far,
 * join shares the place of what was appended or called last, and insert names its own place.
 */
#include "tests/support/EngineTest.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/value/Enum.h"

#include <random>

using namespace engine;

namespace {

using Told = std::vector<std::string>;

class SequenceTest : public EngineTest {
protected:
    SequenceTest() { object->transform().makeRect(); }

    // When the sequence completes, in seconds from now.
    double lengthOf(Sequence sequence) {
        bool done = false;
        sequence.onComplete(nobody, [&] { done = true; });
        const double since = Time::game();
        // The clock runs on from case to case, hence the difference to its value at the start.
        // Time passes in frames of 0.01 s, so the result can't be finer than that. The limit of
        // 100 s lets a sequence that never completes fail its comparison instead of hanging the
        // run.
        while (!done && Time::game() - since < 100)
            frame(0.01);
        return Time::game() - since;
    }
    std::function<void()> tell(std::string text) {
        return [this, text] { told.push_back(text); };
    }
    // The time of the game with one decimal.
    std::function<void()> stamp(std::string text) {
        // Writes whole hundredths of a second: at 0.25 s, "piece" becomes "piece 25". Rounding
        // hides the small error of adding up many frames, without which exact strings couldn't be
        // compared.
        return [this, text] { told.push_back(text + " " + std::to_string(int(std::round(Time::game() * 100)))); };
    }

    // Must stay the first of these members: they are initialised in the order of their
    // declaration, and the group and the transform below are taken from this object.
    Ref<SceneObject> object = SceneObject::make("object");
    Ref<CanvasGroup> group = object->add<CanvasGroup>();
    Transform &transform = object->transform();
    std::vector<std::string> told;
};

} // namespace

// Flights and pop-ups as the game builds them, with the lengths that their callers count on.
TEST_F(SequenceTest, LengthsFollowFromThePlacesOfTheSteps) {
    constexpr float d = 1; // the flight's duration
    struct Case {
        const char *name;
        Sequence sequence;
        double length;
    };
    // The second step starts at 0.1 and takes hold seconds. The two joins start with it and end
    // after a third of that, so they don't lengthen anything. With a hold of 2 the last pair
    // starts at 2.1 and ends at 2.3.
    const auto notAllowedMark = [&](float hold) {
        return Sequence::make()
            .append(scale(object, 0.1f, 0.1f))
            .append(moveWorldY(object, 0, hold).ease(Ease::OutBack))
            .join(fade(group, 1, hold / 3))
            .join(scale(object, 1, hold / 3))
            .append(fade(group, 0, 0.2f))
            .join(moveWorldY(object, 100, 0.2f).relative());
    };
    // Functions rather than finished sequences, because each would start playing as soon as time
    // passes. Made all at once, the later ones would be over or half done when their turn to be
    // measured comes.
    const std::function<Case()> cases[] = {
        [&] {
            // The joined fade starts at 0.33 and ends at 1.33, later than the movement it was
            // joined to. The next append waits for that later end, which gives 1.33 + 0.1 = 1.43.
            // The inserted rotation ends at 1 and changes nothing.
            return Case{"burst, suck and fade",
                        Sequence::make()
                            .append(scale(object, 1.2f, 0.33f * d))
                            .join(moveWorld(object, {5, 5, 0}, 0.33f * d).relative())
                            .append(moveWorld(object, {0, 0, 0}, 0.33f * d))
                            .join(fade(group, 0, d))
                            .append(scale(object, 0, 0.1f * d))
                            .insert(0, rotate(object, {0, 0, 0}, d)),
                        1.43};
        },
        [&] {
            return Case{"not allowed", notAllowedMark(2), 2.3};
        },
        [&] {
            // The spin inserted at 0 lasts until 1 and so moves the end from 0.3 to 1, where the
            // next scale begins. That ends at 1.5, the joined spin of 1.3 s at 2.8, and the last
            // scale at 3.2.
            return Case{"celebration",
                        Sequence::make()
                            .call(nobody, tell("twinkle"))
                            .append(fade(group, 1, 0.3f))
                            .join(scale(object, 1, 0.3f))
                            .call(nobody, stamp("sparkles"))
                            .insert(0, spin(object, -360, 1))
                            .append(scale(object, 0.2f, 0.5f))
                            .join(scale(object, 1, 0.4f))
                            .append(moveWorldX(object, 50, 1.2f))
                            .join(spin(object, -360, 1.3f))
                            .call(nobody, tell("bingo"))
                            .append(scale(object, 0, 0.4f)),
                        3.2};
        },
        [&] {
            // The delay comes once, before the first round, and isn't repeated: 0.2 + 3 × 0.5 =
            // 1.7.
            return Case{"loops and delay", Sequence::make().wait(0.5f).delay(0.2f).loops(3), 1.7};
        },
        [&] {
            // A step's own delay is part of the room it takes: 0.25 + 0.5, then 0.25 of waiting.
            return Case{"a delay inside its place",
                        Sequence::make().append(scale(object, 1, 0.5f).delay(0.25f)).wait(0.25f), 1};
        },
        [&] {
            Sequence outer = Sequence::make();
            // Takes 0.1 + 2 × 0.5 = 1.1 when it is appended, so the outer wait lies from 1.1 to
            // 1.2. Growing a round to 0.7 makes it 0.1 + 2 × 0.7 = 1.5, past that wait, and the
            // outer length follows.
            Sequence inner = Sequence::make().wait(0.5f).loops(2).delay(0.1f);
            outer.append(inner).wait(0.1f);
            inner.wait(0.2f); // grows inside: what follows keeps its place
            return Case{"nested", outer, 1.5};
        },
    };
    for (const auto &make : cases) {
        const Case each = make();
        SCOPED_TRACE(each.name);
        EXPECT_NEAR(each.sequence.length(), each.length, 1e-5);
        // Allows half a frame and a little more, since a completion can only be noticed at the end
        // of a frame.
        EXPECT_NEAR(lengthOf(each.sequence), each.length, 0.0051);
    }
}

TEST_F(SequenceTest, ABurstIsHiddenBeforeItsSequenceEnds) {
    Sequence::make()
        .append(scale(object, 1.2f, 0.33f))
        .append(moveWorld(object, {0, 0, 0}, 0.33f))
        .append(scale(object, 0, 0.1f))
        .insert(0, rotate(object, {0, 0, 0}, 1))
        .onComplete(nobody, stamp("end"));
    // The shrinking ends at 0.33 + 0.33 + 0.1 = 0.76, so at 0.75 something must still be visible,
    // and one frame later nothing. The rotation keeps the sequence itself going until 1.
    for (int i = 0; i < 75; ++i)
        frame(0.01);
    EXPECT_GT(transform.localScale().x, 0);
    frame(0.01);
    EXPECT_EQ(transform.localScale().x, 0);
    play(1);
    EXPECT_EQ(told, Told{"end 100"});
}

TEST_F(SequenceTest, PiecesThatPopInOneAfterAnotherEndTogetherWithTheLast) {
    // The delays are 0, 0.15 and 0.3 s, and each piece takes 0.25 s after its own.
    for (int i = 0; i < 3; ++i)
        scale(SceneObject::make("piece"), 1, 0.25f).delay(float(i) * 0.15f).onComplete(nobody, stamp("piece"));
    for (int i = 0; i < 60; ++i)
        frame(0.01);
    EXPECT_EQ(told, (Told{"piece 25", "piece 40", "piece 55"}));
}

TEST_F(SequenceTest, StepsRunAtTheirPlaces) {
    // Joining to an empty sequence starts at 0. The callback sits at 0.2, the end so far, and the
    // next join starts there too and ends at 0.3. The insert from 0.1 to 0.15 leaves that end
    // alone, so the nested sequence runs from 0.3 to 0.4. Where times are equal, the step's
    // completion comes before the callback after it, and the nested callback before the outer end.
    Sequence::make()
        .join(scale(object, 2, 0.2f).onComplete(nobody, stamp("first")))
        .call(nobody, stamp("callback"))
        .join(moveAnchoredX(object, 5, 0.1f).onComplete(nobody, stamp("with the callback")))
        .insert(0.1f, moveAnchoredY(object, 5, 0.05f).onComplete(nobody, stamp("inserted")))
        .append(Sequence::make().wait(0.1f).call(nobody, stamp("nested")))
        .onComplete(nobody, stamp("end"));
    EXPECT_TRUE(told.empty());
    for (int i = 0; i < 50; ++i)
        frame(0.01);
    EXPECT_EQ(told, (Told{"inserted 15", "first 20", "callback 20", "with the callback 30", "nested 40", "end 40"}));
}

// A long frame must not let a step begin before what comes earlier has happened.
TEST_F(SequenceTest, ALongFramePlaysEverythingInOrder) {
    Sequence::make()
        .append(moveAnchoredX(object, 10, 0.1f))
        .call(nobody,
              [this] {
                  transform.setAnchoredPosition({100, 0});
              })
        .append(moveAnchoredX(object, 10, 0.1f).relative())
        .onComplete(nobody, tell("end"));
    frame(5);
    EXPECT_EQ(transform.anchoredPosition().x, 110);
    EXPECT_EQ(told, Told{"end"});
}

TEST_F(SequenceTest, GoneTargetsKeepTheirTime) {
    const Ref<SceneObject> gone = SceneObject::make("gone");
    Sequence sequence =
        Sequence::make().append(scale(gone, 2, 0.5f).onComplete(nobody, tell("step"))).append(scale(object, 2, 0.5f));
    // The first step has lost its target before it began. It still fills its half second, so the
    // second one isn't moved forward, but its own completion isn't told.
    gone->destroy();
    EXPECT_NEAR(lengthOf(sequence), 1, 1e-4);
    EXPECT_EQ(transform.localScale().x, 2);
    EXPECT_TRUE(told.empty());
    EXPECT_TRUE(complaints.empty());
}

TEST_F(SequenceTest, AnEmptySequenceCompletesOnTheNextUpdate) {
    // Completion waits for an update even with nothing to play, so a chain can go on adding steps
    // and callbacks after make without missing it.
    Sequence::make().onComplete(nobody, tell("end"));
    EXPECT_TRUE(told.empty());
    frame();
    EXPECT_EQ(told, Told{"end"});
}

TEST_F(SequenceTest, StepsAddedAfterTheEndBeginThen) {
    Sequence spinning = Sequence::make().delay(0.2f).onComplete(nobody, stamp("end"));
    play(60);
    // The sequence ended at 0.2, but the new steps count from now, 60 s, and not from that old
    // end. It completes a second time at 61, and the same callback is told again.
    spinning.append(scale(object, 2, 1)).join(spin(object, 90, 0.5f));
    play(0.5);
    EXPECT_NEAR(transform.angle(), 90, 1e-3f);
    play(0.5);
    EXPECT_EQ(transform.localScale().x, 2);
    EXPECT_EQ(told, (Told{"end 20", "end 6100"}));

    // Also in its own completion, and never after it was killed.
    spinning.onlyOnComplete(nobody, [&] {
        // Two entries are there already. Each completion adds a wait and one more entry until
        // there are four, so the sequence continues itself twice and then stays ended.
        if (told.size() < 4)
            spinning.wait(1).call(nobody, tell("again"));
    });
    // Adds no time but wakes the ended sequence, so that it completes once more and the new
    // callback gets its first turn.
    spinning.wait(0);
    play(5);
    EXPECT_EQ(told.size(), 4);
    spinning.wait(1);
    spinning.kill();
    // A step handed to a killed sequence must not run on its own either: with no duration it would
    // otherwise set the scale to 5 in the next frame.
    spinning.append(scale(object, 5, 0));
    play(1);
    EXPECT_EQ(transform.localScale().x, 2);
}

TEST_F(SequenceTest, PausedOnesWaitForTheirStart) {
    Sequence sequence = Sequence::make().append(scale(object, 2, 0.5f));
    sequence.pause();
    play(1);
    EXPECT_EQ(transform.localScale().x, 1);
    sequence.play();
    play(0.5);
    EXPECT_EQ(transform.localScale().x, 2);
}

TEST_F(SequenceTest, RoundsRepeatTheirSteps) {
    struct Case {
        LoopKind kind;
        float scaleAtHalf, xAtHalf; // in the middle of the second round
        std::size_t callbacks;      // in three rounds
    };
    // A round takes 1 s, with the callback at its middle. Going back plays the second round in
    // reverse and skips the callback, which leaves two of three. Adding up starts the second round
    // from scale 2 and x 10, so its middle has 2 + 1 = 3 and 10 + 5 = 15.
    for (const Case &each :
         {Case{LoopKind::Restart, 2, 5, 3}, {LoopKind::BackAndForth, 2, 5, 2}, {LoopKind::AddUp, 3, 15, 3}}) {
        SCOPED_TRACE(enumName(each.kind));
        told.clear();
        // The kinds share one object, and the round before has left it elsewhere.
        transform.setScale(1);
        transform.setAnchoredPosition({0, 0});
        Sequence sequence = Sequence::make()
                                .append(scale(object, 2, 0.5f))
                                .call(nobody, tell("middle"))
                                .insert(0, moveAnchoredX(object, 10, 1).ease(Ease::Linear))
                                .loops(3, each.kind);
        frame(0.9);
        // Crosses the end of the first round at 1 and stops at 1.5, so one frame has to finish a
        // round and play half of the next.
        frame(0.6);
        EXPECT_EQ(transform.localScale().x, each.scaleAtHalf);
        EXPECT_NEAR(transform.anchoredPosition().x, each.xAtHalf, 1e-3f);
        frame(1.5);
        EXPECT_EQ(told.size(), each.callbacks);
        EXPECT_TRUE(sequence.isComplete());
    }
}

TEST_F(SequenceTest, RestartGoesBackToTheFirstStart) {
    Sequence pulse =
        Sequence::make().wait(0.5f).append(scale(object, 2, 0.5f)).append(scale(object, 0, 0.5f)).loops(-1);
    // Many rounds of 1.5 s later, the restart must bring back the scale of 1 from before the first
    // round and not the 0 at which a round ends. The opening wait is then played again, and 2 is
    // reached after 1 s.
    play(100.9);
    pulse.restart();
    EXPECT_EQ(transform.localScale().x, 1);
    play(0.4);
    EXPECT_EQ(transform.localScale().x, 1);
    play(0.6);
    EXPECT_NEAR(transform.localScale().x, 2, 1e-3f);
}

TEST_F(SequenceTest, AnEaseSpreadsTheWholeLength) {
    Sequence::make()
        .append(moveAnchoredX(object, 10, 0.5f).ease(Ease::Linear))
        .append(moveAnchoredX(object, 20, 0.5f).ease(Ease::Linear))
        .ease(Ease::OutQuad);
    // At half time OutQuad gives 1 - 0.5² = 0.75, so the steps stand at 0.75 s: halfway through
    // the second one, between 10 and 20.
    frame(0.5);
    EXPECT_NEAR(transform.anchoredPosition().x, 15, 1e-3f);
    frame(0.5);
    EXPECT_EQ(transform.anchoredPosition().x, 20);
}

TEST_F(SequenceTest, EndlessStepsMakeItEndless) {
    Sequence sequence = Sequence::make().append(spin(object, 360, 1).loops(-1)).call(nobody, tell("never"));
    EXPECT_EQ(sequence.length(), std::numeric_limits<double>::infinity());
    // There is no end to jump to, so this leaves the sequence running and the callback behind the
    // endless step is never reached.
    sequence.complete();
    play(10);
    EXPECT_TRUE(sequence.isRunning());
    EXPECT_TRUE(told.empty());
}

// Still running when the test ends: whatever the callbacks hold must go without harm.
TEST_F(SequenceTest, CallbacksMayHoldTheirOwnSequence) {
    Sequence sequence = Sequence::make().wait(5);
    sequence.onComplete(nobody, [sequence]() mutable { sequence.restart(); });
    Sequence ended = Sequence::make();
    // The sequence already counts as complete while its own completion is being told.
    ended.onComplete(nobody, [ended, this]() mutable { told.push_back(ended.isComplete() ? "ended" : "running"); });
    play(1);
    EXPECT_EQ(told, Told{"ended"});
}

// Whatever callbacks do to the movements around them, nothing breaks and everything comes to its end.
TEST_F(SequenceTest, CallbacksMayDoAnythingToEverything) {
    // A fixed seed, so that the generator gives the same numbers in each run.
    std::mt19937 random(5);
    const auto below = [&](std::size_t count) { return random() % count; };
    std::array<Ref<SceneObject>, 6> objects;
    std::array<Sequence, 6> sequences;
    // The budget counts refused calls too. Once it is spent, callbacks return at once and start
    // nothing new, which lets what is left run out. The depth bounds calls that set off further
    // calls within the same one.
    int depth = 0, left = 20'000;
    const std::function<void()> act = [&] {
        if (--left < 0 || depth > 5)
            return;
        ++depth;
        // A reference to the slot, so that case 0 replaces what later calls find. The slots start
        // out empty, and the other cases are also tried with such an empty target.
        Ref<SceneObject> &target = objects[below(6)];
        Sequence &sequence = sequences[below(6)];
        const float seconds = float(below(4)) * 0.02f;
        switch (below(12)) {
        case 0:
            if (target)
                target->destroy();
            target = SceneObject::make("target");
            break;
        case 1:
            // Rounds are 0, 1 or 2 and never endless, or the final check for running sequences
            // couldn't hold.
            sequence = Sequence::make().wait(seconds).call(nobody, act).loops(int(below(3)), LoopKind(below(3)));
            break;
        case 2:
            sequence.kill();
            break;
        case 3:
            sequence.complete(below(2) == 0);
            break;
        case 4:
            sequence.keep().restart();
            break;
        case 5:
            // Both may be the same sequence, or the other may already be a step somewhere, perhaps
            // of one that holds this one.
            sequence.append(sequences[below(6)]);
            break;
        case 6:
            motion::kill(target);
            break;
        case 7:
            sequence.onlyOnComplete(nobody, act).on(target);
            break;
        case 8:
            sequence.insert(seconds, scale(target, 2, seconds).onUpdate(nobody, act));
            break;
        default:
            moveLocal(target, {1, 2}, seconds).onComplete(nobody, act).delay(seconds);
        }
        --depth;
    };
    for (Sequence &sequence : sequences)
        sequence = Sequence::make();
    while (left > 0) {
        act();
        frame();
    }
    play(5);
    EXPECT_TRUE(complaints.empty());
    for (const Sequence &sequence : sequences)
        EXPECT_FALSE(sequence.isRunning());
}

TEST_F(SequenceTest, StepsObeyTheirSequence) {
    Tween step = scale(object, 2, 1).ease(Ease::Linear);
    Tween killed = moveAnchoredX(object, 100, 1);
    Sequence sequence = Sequence::make().append(step).join(killed);
    frame(0.5);
    step.pause();
    step.restart();
    // Steps can't be controlled through their own handles once a sequence has them. Both go on to
    // 0.75 s, which gives 1 + 0.75 and 0.75 × 100.
    killed.kill();
    frame(0.25);
    EXPECT_EQ(transform.localScale().x, 1.75f);
    EXPECT_EQ(transform.anchoredPosition().x, 75);
    frame(0.25);
    EXPECT_TRUE(sequence.isComplete());
}

TEST_F(SequenceTest, EndlessOnesEndWithTheirTargets) {
    const Ref<SceneObject> gone = SceneObject::make("gone");
    const Sequence sequence = Sequence::make().append(scale(gone, 2, 0.5f)).wait(0.5f).loops(-1);
    play(2);
    EXPECT_TRUE(sequence.isRunning());
    gone->destroy();
    // A little more than one round of 1 s. Repeating for a target that is gone has no end of its
    // own, so the sequence is dropped instead of being kept going.
    play(1.1);
    EXPECT_FALSE(sequence.isActive());
}
