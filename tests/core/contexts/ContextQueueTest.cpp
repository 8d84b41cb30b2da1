/*
 * Checks the order in which a context runs its queued steps, tells its states that they are ready
 * and lets interruptors take over the screen. The small classes log their calls to one text, which
 * the tests take piece by piece. Steps run first, on the next frame; readiness and interruptors
 * follow once the queue is through.
 */
#include "core/contexts/ContextQueue.h"
#include "core/contexts/ContextInteruptors.h"
#include "core/contexts/ContextState.h"
#include "engine/object/Register.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::string events;

class Queue : public ContextQueue {
    REGISTERED;

public:
    void addSteps() override {
        for (const char *name : {"offer", "notice"})
            addStep({name, [name](const std::function<void()> &done) {
                         events += std::string(name) + " ";
                         done();
                     }});
    }
};
class Lobby : public ContextState {
    REGISTERED;

public:
    void ready() override { events += "ready "; }
};
struct Visitor : ContextInteruptors::Interuptor {
    explicit Visitor(bool waits) : waits(waits) {}
    // Answers true once at most: the exchange clears the flag, so this visitor isn't let in again
    // unless it knocks.
    bool shouldInterupt() override { return std::exchange(waits, false); }
    void handle(std::function<void()> callback) override {
        events += "handle ";
        // The callback is kept, not called, so the visitor stays until the test calls leave.
        leave = std::move(callback);
    }
    void on() override { events += "on "; }
    void off() override { events += "off "; }
    void knock() { interupt(); }

    bool waits;
    std::function<void()> leave;
};
class Porch : public ContextInteruptors {
    REGISTERED;

public:
    void registerInteruptors() override {
        addInteruptor(first);
        addInteruptor(second);
    }
    std::shared_ptr<Visitor> first = std::make_shared<Visitor>(false);
    std::shared_ptr<Visitor> second = std::make_shared<Visitor>(true);
};
REGISTER(Queue, ContextQueue) {}
REGISTER(Lobby, ContextState) {}
REGISTER(Porch, ContextInteruptors) {}

class ContextQueueTest : public EngineTest {
protected:
    ContextQueueTest() { events.clear(); }
    // Empties the log as it reads it, so an expectation sees only what came since the last one.
    static std::string take() { return std::exchange(events, {}); }

    Ref<SceneObject> context = SceneObject::make("context");
    // Needs context, which is declared above it and therefore made first.
    Ref<Queue> queue = context->add<Queue>();
};

} // namespace

TEST_F(ContextQueueTest, HooksHoldOrSkipSteps) {
    Hook::Ref waiting;
    // Keeping the run without resuming it holds the queue at this step; halting, as for "notice",
    // skips the step but lets the queue go on.
    queue->getHook("offer").add(nobody, [&](const Hook::Ref &run) { waiting = run; });
    queue->getHook("notice").add(nobody, [](const Hook::Ref &run) { run->halt(); });
    context->add<Lobby>();
    frame();
    EXPECT_EQ(take(), "");
    waiting->resume();
    EXPECT_EQ(take(), "offer ready ");
    EXPECT_TRUE(queue->completed());
    // The queue is already through, so readiness comes at once, without a frame.
    context->add<Lobby>(); // comes late
    EXPECT_EQ(take(), "ready ");
}

TEST_F(ContextQueueTest, OneAtATimeTakesOverTheIdleScreen) {
    const auto porch = context->add<Porch>();
    EXPECT_EQ(take(), "");
    frame();
    EXPECT_EQ(take(), "offer notice handle ");
    porch->first->knock(); // somebody is there
    EXPECT_EQ(take(), "");
    porch->second->leave();
    // Both interruptors hear that the screen is free, not just the one that left.
    EXPECT_EQ(take(), "on on ");
    // The same knock was ignored while the second visitor was in; now the screen is idle, so both
    // are told "off" before it is handled.
    porch->first->knock();
    EXPECT_EQ(take(), "off off handle ");
    // The context goes while a visitor is still in and its callback uncalled; the frame after that
    // must pass quietly.
    context->destroy();
    frame();
}
