/*
 * Pins down the order in which state machines leave, enter and report, first for a scene component
 * whose states have objects to show, then for a plain machine without a scene. The door's states
 * and a listener write into one shared string, so a single text comparison fixes the order of
 * exits, entries and reports together. The fixture empties that string, and a test takes out
 * whatever it doesn't want to compare. The rest is about what outlasts a state: listeners, owners,
 * waiting hooks, running clips and followers.
 */
#include "core/states/StateMachine.h"
#include "core/states/MonoAnimStateMachine.h"
#include "core/states/WhileIn.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::string events;

// A door of the saloon.
class Door : public MonoAnimStateMachine {
    REGISTERED;

public:
    struct StateOpen;
    struct StateShut;
    struct StateStuck;  // shuts at once
    struct StateHidden; // has no object

    using MonoStateMachine::bindToStateMachine;
};

// Writes "+" with the name and the parameter "by" on entry and "-" with the name on exit, so
// entering StateShut with "by" as "Hand" gives "+ShutHand ". The name is the class name without
// its first five letters, "State".
struct Noted : MonoStateMachine::ParentState<Door> {
    void enter(const ValueMap &parameters) override {
        events += "+" + name() + std::string(parameters["by"].text()) + " ";
    }
    void exit() override {
        EXPECT_TRUE(exited());
        // The door has three child objects; a "!" in the text would mean that they were no longer
        // all there when the state was left.
        events += "-" + name() + (_m->object().childCount() == 3 ? " " : "! "); // also while it is destroyed
    }
    std::string name() const { return std::string(ClassInfo::of(*this).shortName().substr(5)); }
};
struct Door::StateOpen : Noted {
    void onFrame() override { _m->toState<StateShut>(); }
};
struct Door::StateShut : Noted {};
struct Door::StateHidden : Noted {};
struct Door::StateStuck : Noted {
    void enter(const ValueMap &parameters) override {
        Noted::enter(parameters);
        toState<StateShut>();
    }
};

REGISTER(Door, MonoAnimStateMachine) {
    state<StateOpen>("StateOpen");
    state<StateShut>("StateShut");
    state<StateStuck>("StateStuck");
    state<StateHidden>("StateHidden");
}

class MonoStateMachineTest : public EngineTest {
protected:
    MonoStateMachineTest() {
        events.clear();
        door->onStateChanged.listen(nobody, [](const auto &state, const auto &old) {
            // The cast relies on every state of Door deriving from Noted; a new state has to do so
            // too.
            const auto name = [](const auto &state) { return state ? static_cast<Noted &>(*state).name() : "none"; };
            events += "(" + name(old) + ">" + name(state) + ") ";
        });
    }
    static Ref<Door> make() {
        return build(R"(
            <object name="door">
                <Door _stateObjects="#StateOpen, #StateShut, #StateStuck"/>
                <object name="StateOpen"/>
                <object name="StateShut"/>
                <object name="StateStuck"/>
            </object>)")
            ->component<Door>();
    }
    std::string shown() const {
        std::string names;
        for (std::size_t i = 0; i < door->object().childCount(); ++i)
            if (door->object().child(i)->isShown())
                names += door->object().child(i)->name();
        return names;
    }
    static std::string takeEvents() { return std::exchange(events, {}); }

    Ref<Door> door = make();
};

} // namespace

TEST_F(MonoStateMachineTest, ShowsTheObjectOfTheStateThatItEnters) {
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(door->inWords(), "");
    const auto first = door->toState<Door::StateShut>({{"by", "Hand"}});
    EXPECT_EQ(takeEvents(), "+ShutHand (none>Shut) ");
    EXPECT_EQ(shown(), "StateShut");
    EXPECT_EQ(door->inWords(), "StateShut");
    // Entering the state that the door is already in is a full change, with an exit, a new state
    // and a report.
    const auto second = door->toState<Door::StateShut>();
    EXPECT_NE(first, second);
    EXPECT_TRUE(first->exited());
    EXPECT_EQ(takeEvents(), "-Shut +Shut (Shut>Shut) ");

    EXPECT_EQ(door->toStateByIndex(0), door->state());
    EXPECT_EQ(shown(), "StateOpen");
    frame(); // its own step leads out of it
    EXPECT_EQ(takeEvents(), "-Shut +Open (Shut>Open) -Open +Shut (Open>Shut) ");

    door->toState<Door::StateHidden>();
    EXPECT_EQ(shown(), "");
    // StateHidden has no object to show, so stateObject() still gives that of the state before.
    EXPECT_EQ(door->stateObject()->name(), "StateShut");
    takeEvents();
    // Four states are registered but only three state objects are listed, so index 3 finds
    // nothing. It fails silently, whereas an unknown name leaves a complaint.
    EXPECT_FALSE(door->toStateByIndex(3));
    EXPECT_FALSE(door->toStateByName("StateLost"));
    EXPECT_EQ(complaints, std::vector<std::string>{"Door has no state \"StateLost\""});
    EXPECT_EQ(takeEvents(), "");
    door->object().destroy();
    frame();
    EXPECT_EQ(takeEvents(), "-Hidden ");
}

TEST_F(MonoStateMachineTest, AStateMayLeadOnAtOnce) {
    door->toState<Door::StateOpen>();
    takeEvents();
    EXPECT_FALSE(door->toState<Door::StateStuck>()); // it ended in another
    // StateStuck moves on within its own enter(), so the inner change is complete and reported
    // before the outer one. Both reports name Shut as the new state, the one that the door is in
    // by then; only the old states differ.
    EXPECT_EQ(takeEvents(), "-Open +Stuck -Stuck +Shut (Stuck>Shut) (Open>Shut) ");
    EXPECT_EQ(shown(), "StateShut");
}

// A row often changes in the very frame in which a screen goes, while the state is still in memory.
TEST_F(MonoStateMachineTest, CallbacksOfAStateEndWhenItIsLeftOrItsMachineDestroyed) {
    Event<> rowChanged;
    int calls = 0;
    const auto callback = [&] { ++calls; };
    const auto enter = [&] {
        const auto entered = door->toState<Door::StateShut>();
        rowChanged.listen(entered.get(), callback);
        rowChanged.listen(nobody, whileIn(*entered, callback));
        return entered;
    };
    // Both states are kept in memory on purpose: callbacks have to end with the state, not with
    // its memory. The second entry leaves the first, so the next raise adds two calls, not four.
    const auto left = enter();
    rowChanged.raise();
    EXPECT_EQ(calls, 2);
    const auto last = enter();
    rowChanged.raise();
    EXPECT_EQ(calls, 4);
    door->object().destroy();
    rowChanged.raise();
    frame();
    rowChanged.raise();
    EXPECT_EQ(calls, 4);
}

TEST_F(MonoStateMachineTest, ItsHookHoldsChangesUp) {
    Hook &hook = door->hookBeforeStateChange();
    EXPECT_FALSE(door->toState<Door::StateShut>()); // but it has happened
    EXPECT_TRUE(door->isIn<Door::StateShut>());
    Hook::Ref waiting;
    hook.add(nobody, [&](const Hook::Ref &run) { waiting = run; });
    door->toState<Door::StateHidden>();
    waiting->halt();
    EXPECT_TRUE(door->isIn<Door::StateShut>());
    // The parameters wait along with the change, so "Wind" reaches enter() only after resume().
    door->toState<Door::StateHidden>({{"by", "Wind"}});
    takeEvents();
    waiting->resume();
    EXPECT_EQ(takeEvents(), "-Shut +HiddenWind (Shut>Hidden) ");
    door->toState<Door::StateShut>();
    door->object().destroy();
    frame();
    waiting->resume(); // too late for anything
}

TEST_F(MonoStateMachineTest, FollowsAnotherMachine) {
    const Ref<Door> other = make();
    other->toState<Door::StateShut>();
    // The map leads StateShut to StateHidden, and a state that isn't in it leads to the default,
    // StateStuck. The other machine is in StateShut already, so binding alone moves the door.
    door->bindToStateMachine(other, &ClassInfo::of<Door::StateStuck>(),
                             {{&ClassInfo::of<Door::StateShut>(), &ClassInfo::of<Door::StateHidden>()}});
    EXPECT_TRUE(door->isIn<Door::StateHidden>());
    other->toState<Door::StateOpen>();
    EXPECT_TRUE(door->isIn<Door::StateShut>()); // by way of the default
    door->object().destroy();
    frame();
    other->toState<Door::StateHidden>();
}

TEST_F(MonoStateMachineTest, MissingStateObjectsAreReported) {
    const auto porch = SceneObject::make("porch");
    const auto parsed = Template::parse(
        R"(<object name="gate"><Door><_stateObjects><item/></_stateObjects></Door></object>)", "gate.xml");
    complaints.clear();
    parsed->make(porch);
    EXPECT_EQ(complaints, std::vector<std::string>{"porch.gate(Clone) HAS A MISSING STATE!"});
    delete parsed.get();
}

TEST_F(MonoStateMachineTest, StatesHaveTheirOwnClips) {
    const auto creak = Clip::parse(R"({"objects": {"": {"rotation": [[0, 0], [0.5, 90]]}}})", "creak.json");
    // The state's name is found although it is written in lower case here.
    const ValueMap clips{{"_stateName", "statehidden"}, {"_anims", ValueMap{{"creak", Value(Ref<Object>(creak))}}}};
    ASSERT_TRUE(door->classInfo().field("_stateAnimClips")->set(*door, ValueList{clips}, sceneContext()));
    int done = 0;
    const auto count = [&] { ++done; };
    door->toState<Door::StateShut>();
    // Without a clip the callback comes at once, so whoever waits for the end isn't left waiting.
    EXPECT_FALSE(door->runStateAnim("creak", count));
    EXPECT_EQ(done, 1);
    door->object().child("StateShut")->setName("StateHidden");
    door->toState<Door::StateHidden>();
    EXPECT_FALSE(door->runStateAnim("", count));
    EXPECT_TRUE(door->runStateAnim("creak", count));
    play(0.4);
    EXPECT_TRUE(door->player().isPlaying());
    EXPECT_EQ(done, 2);
    play(0.2);
    EXPECT_EQ(done, 3);

    // Leaving the state doesn't cut its clip off. After 0.2 + 0.2 seconds the clip of 0.5 seconds
    // still runs, and the third step brings the callback.
    door->runStateAnim("creak", count);
    play(0.2);
    door->toState<Door::StateShut>();
    play(0.2);
    EXPECT_EQ(done, 3);
    play(0.2);
    EXPECT_EQ(done, 4) << "the clip of a state that was left";
    delete creak.get();
}

namespace {

struct Lamp : StateMachine {
    struct StateDark : ParentState<Lamp> {
        void lateAnswer() { _m->toState<StateDark>(); }
    };
    struct StateLit : State {
        void enter() override { machine<Lamp>().toState<StateDark>(); }
    };
};

} // namespace

TEST(StateMachineTest, PlainMachinesTellInTheOrderOfTheirChanges) {
    Lamp lamp;
    const auto dark = lamp.toState<Lamp::StateDark>();
    std::vector<std::pair<StateMachine::StateRef, StateMachine::StateRef>> changes;
    lamp.onStateChanged.listen(nobody, [&](const auto &state, const auto &old) { changes.emplace_back(state, old); });
    const auto lit = lamp.toState<Lamp::StateLit>();
    ASSERT_EQ(changes.size(), 2u);
    // StateLit leads on while it is entered, so the change from Lit comes first and the one from
    // Dark second. Lit is never reported as the new state.
    EXPECT_EQ(changes[0], std::pair(lamp.state(), StateMachine::StateRef(lit)));
    EXPECT_EQ(changes[1], std::pair(lamp.state(), StateMachine::StateRef(dark)));
    EXPECT_TRUE(dark->exited() && lit->exited());
    const auto last = lamp.state();
    lamp.dispose();
    EXPECT_TRUE(last->exited());
    EXPECT_FALSE(lamp.state());
    EXPECT_EQ(changes.size(), 2u);
}

TEST(StateMachineTest, WhatComesAfterItsEndIsStopped) {
    auto lamp = std::make_unique<Lamp>();
    const auto last = lamp->toState<Lamp::StateDark>();
    // An owner made from a state exists until the state is left, even if the state itself is still
    // in memory.
    const Owner owner = last;
    EXPECT_TRUE(owner.exists());
    lamp->dispose();
    EXPECT_FALSE(owner.exists());
    last->lateAnswer(); // it still reaches its machine
    EXPECT_TRUE(lamp->state());
    lamp.reset();
    EXPECT_THROW(last->lateAnswer(), NullReference);
}

TEST(StateMachineTest, AStateMayHaveItsMachineDropped) {
    // Static, because a local class can't use the ordinary variables of the function around it.
    static std::unique_ptr<Lamp> lamp;
    struct StateBroken : StateMachine::State {
        void enter() override { lamp.reset(); }
    };
    lamp = std::make_unique<Lamp>();
    // The machine is destroyed within its own toState, after which it may not report; the call
    // still returns the state.
    lamp->onStateChanged.listen(nobody, [](const auto &, const auto &) { ADD_FAILURE(); });
    EXPECT_TRUE(lamp->toState<StateBroken>());
}
