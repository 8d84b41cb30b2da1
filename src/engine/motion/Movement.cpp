/*
 * Runs a tween or a sequence along its own clock. moveTo sets the position, moment splits it into
 * round and seconds, and then either write puts a blended value on the target or runSteps passes
 * the time down to the steps, which are movements themselves. Start values are read at the first
 * write, not at creation. Callbacks can kill, rewind or extend the movement that tells them, so
 * the flags are looked at again after each call out.
 */
#include "engine/motion/Movement.h"

#include "engine/base/Log.h"
#include "engine/motion/Movements.h"

#include <cmath>
#include <limits>

namespace engine {

namespace {

constexpr double endless = std::numeric_limits<double>::infinity();
// Frame times are added up: the end must not be missed by a rounding error.
constexpr double tolerance = 1e-5;
// A shorter round can't be repeated for ever.
constexpr double shortestRound = 1e-4;

// Brings the angle to between -180 and 180: 270 becomes 270 - 360 = -90.
float shortestWay(float degrees) {
    return degrees - 360 * std::round(degrees / 360);
}

// A jump travels to its end, whereas the other swings come back to where they began.
bool swingsInPlace(const Movement &movement) {
    return movement.swing && movement.swing->kind != Swing::Kind::Jump;
}

// Puts the target back to where it rests, if this movement or one of its steps is shaking it.
void calm(const Movement &movement, Object &target) {
    // Only then does start hold the resting place and the target possibly stand away from it.
    const bool isUnderWay = movement.begun && !movement.over && !movement.complete && movement.position > 0;
    if (isUnderWay && swingsInPlace(movement) && movement.target.get() == &target)
        writeMoved(movement.value, target, movement.axes, movement.start);
    for (const Movement *step = movement.firstStep; step; step = step->next)
        calm(*step, target);
}

} // namespace

// --- Time ---

double Movement::length() const {
    // The delay counts once, the duration once a round: delay 1, duration 2 and 3 loops make 7.
    // Rounds that are too short count as a single one, even if they should go on for ever.
    if (loops == 0 || loops == 1 || duration < shortestRound)
        return double(delay) + duration;
    return loops < 0 ? endless : double(delay) + duration * loops;
}

// With delay 1, duration 2 and 3 loops, position 4.5 is 3.5 seconds in: round 1, 1.5 seconds. At
// the very end it is the last round in full, {2, 2}, and not the start of a round that doesn't
// exist.
Movement::Moment Movement::moment() const {
    const double seconds = std::max(position - double(delay), 0.0);
    if (position >= length())
        return {std::max(loops, 1) - 1, duration};
    if (seconds < duration)
        return {0, seconds};
    const auto whole = std::int64_t(seconds / duration);
    return {whole, seconds - double(whole) * duration};
}

// Goes forward and ends the movement when its length is reached; silent leaves out the callbacks.
void Movement::moveTo(double seconds, bool silent) {
    if (over)
        return;
    const double last = length();
    position = seconds >= last - tolerance ? last : seconds;
    // Nothing is read or written during the delay, so the start is the value found when the delay
    // is over. Time passes even if the target is gone, so that the movement still finishes.
    if (position >= double(delay) && !isGone()) {
        if (sequence)
            runSteps(moment(), silent);
        else
            write(moment());
        if (updated && !silent && !over)
            tell(updated);
    }
    // What was told meanwhile may have killed this, sent it back or given it more steps.
    if (!over && !complete && position >= length())
        finish(silent);
}

// Goes back without callbacks. Clearing complete lets the movement finish again later; what hasn't
// begun has nothing to undo.
void Movement::moveBackTo(double seconds) {
    complete = false;
    position = seconds;
    if (!begun || over)
        return;
    if (sequence)
        runSteps(moment(), true);
    else if (!isGone())
        write(moment());
}

// The steps go from last to first, so where several change the same value, the earliest writes
// last and its start remains.
void Movement::rewind() {
    complete = false;
    position = inner = 0;
    round = carried = 0;
    for (Movement *step = lastStep; step; step = step->previous)
        step->rewind();
    if (begun && !sequence && !isGone())
        write(moment());
}

// A step must outlive its end because its sequence may repeat it, and a kept movement because it
// may be restarted.
void Movement::finish(bool silent) {
    complete = true;
    over = !parent && !kept;
    if (silent || isGone())
        return;
    // Counted by index, since a callback may add another to the list while it runs; a kill stops
    // the rest.
    for (std::size_t i = 0; i < completed.size() && !killed; ++i)
        tell(completed[i]);
}

void Movement::tell(const std::shared_ptr<Callback> &callback) const {
    const auto held = callback; // it may be replaced while it runs
    if (!held->owner.exists())
        return;
    // Holds the owner until the call has returned, even if the callback gives up the last other
    // reference.
    const auto owner = held->owner.hold();
    guarded(held->run);
}

void Movement::kill() {
    over = killed = true;
    for (Movement *step = firstStep; step; step = step->next)
        step->kill();
}

// --- Values ---

bool Movement::isGone() const {
    // A movement without number or value, such as a sequence or a mere wait, has nothing to lose
    // and is never gone.
    return number ? !number->owner.exists() : value != MovedValue::Nothing && !target.exists();
}

// True while something could still be noticed: a value on a living target, a callback with a
// living owner, or such a thing in a step.
bool Movement::isOfUse() const {
    if ((value != MovedValue::Nothing || number) && !isGone())
        return true;
    if (updated && updated->owner.exists())
        return true;
    for (const auto &callback : completed)
        if (callback->owner.exists())
            return true;
    for (const Movement *step = firstStep; step; step = step->next)
        if (step->isOfUse())
            return true;
    return false;
}

// Runs at the first write, so a later step starts from what the earlier ones have left behind.
void Movement::begin() {
    if (begun)
        return;
    // A shake that begins amid another must not take that one's swing for the place to return to.
    if (swingsInPlace(*this))
        Movements::all().each([this](const Movement &other) { calm(other, *target); });
    // Set after the others are calmed: calm passes over what hasn't begun, and this movement's own
    // start isn't read yet.
    begun = true;
    if (number) {
        guarded([this] { number->from = number->read(); });
        if (relative)
            number->to += number->from;
    } else if (value != MovedValue::Nothing) {
        start = readStart(value, *target);
        // With both ends alike the curve stays flat, and only the swing moves the target.
        if (swingsInPlace(*this))
            end = start;
        else if (relative)
            end += start;
        settleWay();
    }
}

// The end is written exactly as it was given, so it is the start that is counted the other way round the circle.
void Movement::settleWay() {
    // From 350 to 10 the way is -340, the shortest is 20, so the start becomes -10 and the end
    // stays 10.
    if (shortest)
        for (int axis = 0; axis < 3; ++axis)
            start[axis] = end[axis] - shortestWay(end[axis] - start[axis]);
}

// Makes the given value the start and the present one the end, and shows the start at once.
// Relative, at 100 with 20 given, it runs from 120 to 100. It counts as begun afterwards, or begin
// would read the start again.
void Movement::turnRound() {
    if (sequence || isGone())
        return;
    begun = false;
    if (number) {
        const double given = number->to;
        number->to = number->read();
        number->from = relative ? number->to + given : given;
        number->write(number->from);
    } else {
        const glm::vec4 given = end;
        end = readStart(value, *target);
        start = relative ? end + given : given;
        settleWay();
        writeMoved(value, *target, axes, start);
    }
    begun = true;
}

void Movement::aimAgain() {
    for (Movement *step = firstStep; step; step = step->next)
        step->aimAgain();
    if (!aim || complete || over || isGone())
        return;
    // The goal comes from a callback and may have moved, so it is asked for again.
    guarded([this] { end = {(*aim)(), 0}; });
    if (!begun)
        return;
    constexpr float justBefore = 0.05f; // the end, and a way that is over in a moment can't be made up for
    const float done = eased(ease, duration < shortestRound ? 1 : float(moment().seconds / duration));
    // The swing is taken off because valueAt adds it again.
    const glm::vec4 now = readMoved(value, *target) - (swing ? swing->at(done) : glm::vec4(0));
    // Finds the start from which the curve passes through the present value: at 6, half done, with
    // a new end of 10, it is (6 - 5) / 0.5 = 2. Close to the end the divisor would be nearly 0, so
    // the present value is used.
    start = std::abs(1 - done) < justBefore ? now : (now - end * done) / (1 - done);
}

// A finished change gives the end itself, free of rounding errors. Each added round shifts the
// result by the whole way: from 0 to 10, half through with 2 rounds behind it, gives 5 + 20 = 25.
glm::vec4 Movement::valueAt(float part, std::int64_t rounds) const {
    const float done = eased(ease, part);
    glm::vec4 now = done == 1 ? end : start + (end - start) * done;
    if (rounds > 0)
        now += (end - start) * float(rounds);
    if (swing)
        now += swing->at(done);
    return snapped ? glm::round(now) : now;
}

void Movement::write(const Moment &moment) {
    begin();
    float part = duration < shortestRound ? 1 : float(moment.seconds / duration);
    // Odd rounds run backwards through the same curve.
    if (loopKind == LoopKind::BackAndForth && moment.round % 2 == 1)
        part = 1 - part;
    // Rounds carried over from the sequence add to those the movement has made itself.
    const std::int64_t rounds = carried + (loopKind == LoopKind::AddUp ? moment.round : 0);
    if (!number) {
        if (value != MovedValue::Nothing)
            writeMoved(value, *target.get(), axes, valueAt(part, rounds));
        return;
    }
    const double way = number->to - number->from;
    const float done = eased(ease, part);
    const double now = (done == 1 ? number->to : number->from + way * double(done)) + way * double(rounds);
    const auto owner = number->owner.hold();
    guarded([&] { number->write(snapped ? std::round(now) : now); });
}

// --- Steps of a sequence ---

void Movement::insertStep(Movement &step, double at) {
    // Keeps the list sorted by place. A step goes behind those with the same place, so equal ones
    // run in the order they were added.
    step.parent = this;
    step.place = newestPlace = at;
    Movement *before = lastStep;
    while (before && before->place > at)
        before = before->previous;
    step.previous = before;
    step.next = before ? before->next : firstStep;
    (step.previous ? step.previous->next : firstStep) = &step;
    (step.next ? step.next->previous : lastStep) = &step;
    grow(at + step.length());
}

// Passes a new length upwards; grow calls this in turn, so it reaches the outermost sequence.
void Movement::resized() {
    if (parent)
        parent->grow(place + length());
}

// A running sequence stays where it is in its present round.
void Movement::grow(double roundLength) {
    complete = false;
    if (roundLength <= duration)
        return;
    // In round 2, growing from 3 to 5 seconds moves position 7 to 11, which is still 1 second into
    // that round.
    position += double(round) * (roundLength - duration);
    duration = roundLength;
    resized();
}

// Turns time in a round into time for the steps, so the sequence's own ease and direction act on
// the clock and not on values. The clamp is for Back and Elastic, which would leave the round.
double Movement::innerAt(std::int64_t inRound, double seconds) const {
    if (loopKind == LoopKind::BackAndForth && inRound % 2 == 1)
        seconds = duration - seconds;
    if (ease == Ease::Linear || duration < shortestRound || duration == endless)
        return seconds;
    return duration * std::clamp(double(eased(ease, float(seconds / duration))), 0.0, 1.0);
}

// Rounds are crossed one at a time, so that steps in between reach their ends and tell their
// callbacks. Going from round 0 to 2 finishes round 0, plays all of round 1, then enters round 2.
void Movement::runSteps(const Moment &moment, bool silent) {
    begun = true;
    while (round != moment.round && !over) {
        const int rounds = moment.round > round ? 1 : -1;
        runStepsTo(innerAt(round, rounds > 0 ? duration : 0), silent);
        turn(rounds);
    }
    if (!over)
        runStepsTo(innerAt(round, moment.seconds), silent);
}

// Restart takes the steps back silently. BackAndForth needs no jump, because one round ends at the
// inner time where the next begins.
void Movement::turn(int rounds) {
    round += rounds;
    if (loopKind == LoopKind::AddUp) {
        carry(rounds);
        inner = rounds > 0 ? 0 : duration;
    } else if (loopKind == LoopKind::Restart) {
        runStepsTo(innerAt(round, rounds > 0 ? 0 : duration), true);
    }
    // Nobody would notice it any more, and nothing else would ever end it.
    if (!parent && loops < 0 && !isOfUse())
        kill();
}

// The steps begin their next round where they ended the last.
void Movement::carry(int rounds) {
    for (Movement *step = firstStep; step; step = step->next) {
        step->complete = rounds < 0;
        step->position = rounds > 0 ? 0 : step->length();
        // A step that adds up over 3 loops has gone its way 3 times, so the next round starts 3
        // ways further on; others count once.
        step->carried += rounds * (step->loopKind == LoopKind::AddUp ? std::max(step->loops, 1) : 1);
        if (step->sequence) {
            step->round = 0;
            step->inner = 0;
            step->carry(rounds);
        }
    }
}

// Forward, the steps run in order of place and finished ones are left alone. Backward, they run
// from the last to the first, so that the earliest step has the final word on a shared value.
void Movement::runStepsTo(double seconds, bool silent) {
    const bool back = seconds < inner;
    inner = seconds;
    if (!back) {
        // Looks at over each time, since a step's callback may kill the sequence.
        for (Movement *step = firstStep; step && step->place <= seconds + tolerance && !over; step = step->next)
            if (!step->complete)
                step->moveTo(std::max(seconds - step->place, step->position), silent);
        return;
    }
    for (Movement *step = lastStep; step; step = step->previous) {
        const bool reached = step->complete || step->position > 0;
        // Steps that lie wholly before the new time stay finished. The tolerance gives steps
        // without length some width, so that they can be undone as well.
        if (reached && seconds - step->place < std::max(step->length(), tolerance))
            step->moveBackTo(std::max(seconds - step->place, 0.0));
    }
}

} // namespace engine
