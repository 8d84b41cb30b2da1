#pragma once

#include "engine/base/Owner.h"
#include "engine/motion/Ease.h"
#include "engine/motion/LoopKind.h"
#include "engine/motion/MovedValue.h"
#include "engine/motion/Swing.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

// One tween or sequence as the frame sees it; the game holds it as a Tween or Sequence. Everything follows from its
// position in time, so that it can also be sent back, to its end or round again.
struct Movement {
    struct Callback {
        Owner owner;
        std::function<void()> run;
    };
    // A number that only functions of the game can read and write.
    struct Number {
        Owner owner;
        std::function<double()> read;
        std::function<void(double)> write;
        double from = 0;
        double to = 0;
    };

    bool runs() const { return !over && !parent && !paused && !held && !complete; }
    double length() const; // delay and all rounds; infinite when it has no end
    void moveTo(double seconds, bool silent = false);
    void moveBackTo(double seconds);
    void rewind();
    // Runs no callback from now on, nor do its steps.
    void kill();

    // Reads the start values, once.
    void begin();
    // Puts the target where the tween was told to go; the way leads from there to where it is now.
    void turnRound();
    // The window has another shape: what flies, and what it flies to, lie elsewhere.
    void aimAgain();
    // Whether what it changes no longer exists.
    bool isGone() const;
    // Whether it, or one of its steps, still has something to change or somebody to tell.
    bool isOfUse() const;

    void insertStep(Movement &step, double at);
    // The length has changed: a sequence around it makes room.
    void resized();

    // --- Read in every frame ---
    bool over : 1 = false;     // ended for good or killed; its memory goes after the step
    bool paused : 1 = false;   // by hand
    bool held : 1 = false;     // by pausing everything
    bool complete : 1 = false; // at its end, which has been told
    bool begun : 1 = false;    // the start values are read
    bool sequence : 1 = false;
    bool unscaled : 1 = false;
    bool kept : 1 = false;
    bool relative : 1 = false;
    bool snapped : 1 = false;
    bool shortest : 1 = false; // of two ways round a circle
    bool killed : 1 = false;
    bool listed : 1 = false; // among the running ones
    LoopKind loopKind = LoopKind::Restart;
    Ease ease = Ease::Linear;
    MovedValue value = MovedValue::Nothing;
    Axes axes = axes::all;
    Movement *parent = nullptr; // the sequence that moves it
    std::uint32_t since = 0;    // the frame in which it began to run: time counts from the one after
    float delay = 0;
    int loops = 1;
    double position = 0; // seconds since its beginning, the delay included
    double duration = 0; // of one round
    Ref<Object> target;
    glm::vec4 start{0};
    glm::vec4 end{0};
    int carried = 0; // rounds of the sequences around it that add up

    std::unique_ptr<Swing> swing; // instead of the straight way
    std::unique_ptr<Number> number;
    std::unique_ptr<std::function<glm::vec3()>> aim;
    std::shared_ptr<Callback> updated;
    std::vector<std::shared_ptr<Callback>> completed;

    // --- Of a sequence: its steps by their place in time ---
    Movement *firstStep = nullptr;
    Movement *lastStep = nullptr;
    double newestPlace = 0; // where the step added last begins
    double inner = 0;       // how far into a round the steps are
    std::int64_t round = 0;

    // --- Of a step ---
    Movement *previous = nullptr;
    Movement *next = nullptr;
    double place = 0;

    std::uint32_t slot = 0;
    std::uint32_t generation = 0;
    int holders = 0; // Sequence handles: an ended sequence can still be added to

private:
    struct Moment {
        std::int64_t round;
        double seconds; // within the round
    };

    Moment moment() const;
    void write(const Moment &moment);
    glm::vec4 valueAt(float part, std::int64_t rounds) const;
    void runSteps(const Moment &moment, bool silent);
    void runStepsTo(double seconds, bool silent);
    void turn(int rounds);
    void carry(int rounds);
    void grow(double roundLength);
    double innerAt(std::int64_t inRound, double seconds) const;
    void finish(bool silent);
    void tell(const std::shared_ptr<Callback> &callback) const;
    void settleWay();
};

} // namespace engine
