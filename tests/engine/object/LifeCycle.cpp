/*
 * Checks when components get their callbacks, and what becomes of references, delays and routines
 * when an object is hidden, destroyed or replaced by a scene load. Each Witness writes "name
 * moment" to story at every callback and then runs the plot filed in plots under the same words,
 * so a test can act from inside a callback. told() returns the story so far and empties it. The
 * callbacks that destroy() causes come in the next frame(), hence the frames between a step and
 * its check.
 */
#include "engine/object/Register.h"
#include "engine/object/Routine.h"
#include "engine/object/Waiting.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

std::vector<std::string> story;
std::map<std::string, std::function<void(Component &)>> plots; // what a witness does at a moment, by "name moment"

std::string told() {
    std::string text;
    for (const std::string &line : std::exchange(story, {}))
        text += (text.empty() ? "" : ", ") + line;
    return text;
}

// Tells every callback that it gets.
class Witness : public Component {
    REGISTERED;

public:
    void created() override { tell("created"); }
    void enabled() override { tell("enabled"); }
    void started() override { tell("started"); }
    void update() override { tell("update"); }
    void lateUpdate() override { tell("late"); }
    void disabled() override { tell("disabled"); }
    void destroyed() override { tell("destroyed"); }

    void addOne() { ++count; }

    Ref<SceneObject> friendly;
    Ref<Witness> colleague;
    int count = 0;

private:
    void tell(const std::string &moment) {
        const std::string line = std::string(object().name()) + " " + moment;
        story.push_back(line);
        if (const auto plot = plots.find(line); plot != plots.end())
            plot->second(*this);
    }
};
REGISTER(Witness, Component) {
    field("friendly", &Witness::friendly);
    field("colleague", &Witness::colleague);
    field("count", &Witness::count);
    method("count", &Witness::addOne);
}

class LifeCycle : public EngineTest {
protected:
    // Both are shared by the whole process, so one test's plots would otherwise act in the next.
    LifeCycle() {
        story.clear();
        plots.clear();
    }

    Ref<SceneObject> witness(const char *name, const Ref<SceneObject> &parent = nullptr) {
        const Ref<SceneObject> object = SceneObject::make(name, parent);
        object->add<Witness>();
        return object;
    }

    // "family" with "first" (hidden) and "second" (refers to first), as a template has them.
    Ref<SceneObject> familyPrototype() {
        // Nothing in a prototype wakes: its witnesses tell nothing, and only those of a copy do.
        const auto family = SceneObject::makePrototype("family");
        const auto first = SceneObject::makePrototype("first", family);
        const auto second = SceneObject::makePrototype("second", family);
        for (const auto &object : {family, first, second})
            object->add<Witness>();
        first->setActive(false);
        second->component<Witness>()->friendly = first;
        second->component<Witness>()->colleague = family->component<Witness>();
        second->component<Witness>()->count = 7;
        return family;
    }
};

} // namespace

TEST_F(LifeCycle, CallbacksComeInOrder) {
    const auto parent = witness("parent");
    witness("child", parent);
    EXPECT_EQ(told(), "parent created, parent enabled, child created, child enabled");
    frame();
    // Each phase passes through all objects before the next begins: both start, both update, and
    // only then comes the first late update.
    EXPECT_EQ(told(), "parent started, child started, parent update, child update, parent late, child late");
    parent->setActive(false);
    EXPECT_EQ(told(), "parent disabled, child disabled");
    frame();
    EXPECT_EQ(told(), "");
    parent->setActive(true);
    EXPECT_EQ(told(), "parent enabled, child enabled");
    // Calls nothing at once. The next frame disables parent and child first, and only then tells
    // both that they are destroyed.
    parent->destroy();
    EXPECT_EQ(told(), "");
    frame();
    EXPECT_EQ(told(), "parent disabled, child disabled, parent destroyed, child destroyed");
}

TEST_F(LifeCycle, WhatIsHiddenWakesWhenItIsFirstShown) {
    const auto prototype = familyPrototype();
    const auto family = SceneObject::copy(prototype);
    EXPECT_EQ(told(), "family(Clone) created, family(Clone) enabled, second created, second enabled");
    frame();
    told();
    family->child("first")->setActive(true);
    EXPECT_EQ(told(), "first created, first enabled");
    prototype->destroy();
}

TEST_F(LifeCycle, ACopyRefersToItself) {
    const auto prototype = familyPrototype();
    const auto family = SceneObject::copy(prototype);
    const auto second = family->child("second")->component<Witness>();
    EXPECT_EQ(second->friendly, family->child("first"));
    EXPECT_EQ(second->colleague, family->component<Witness>());
    EXPECT_EQ(second->count, 7);
    prototype->destroy();
    EXPECT_TRUE(second->friendly.exists());
}

TEST_F(LifeCycle, AParentHidesItsChildBeforeItWakes) {
    // A parent wakes before its children, so it can still hide second here. That child then gets
    // neither created nor enabled.
    plots["family(Clone) created"] = [](Component &self) { self.object().child("second")->setActive(false); };
    const auto prototype = familyPrototype();
    SceneObject::copy(prototype);
    EXPECT_EQ(told(), "family(Clone) created, family(Clone) enabled");
    prototype->destroy();
}

TEST_F(LifeCycle, ACallbackMayDestroyItsOwnObject) {
    for (const char *moment : {"created", "enabled", "started", "update", "disabled"}) {
        SCOPED_TRACE(moment);
        plots.clear();
        plots[std::string("doomed ") + moment] = [](Component &self) { self.object().destroy(); };
        const auto other = witness("other");
        const auto doomed = witness("doomed");
        frame();
        // In the "disabled" round nothing has ended the object yet. It is destroyed from here, and
        // its plot then calls destroy() again on an object already dying. In the other rounds it
        // is gone by now.
        if (doomed.exists())
            doomed->destroy();
        frame();
        EXPECT_FALSE(doomed.exists());
        EXPECT_TRUE(other.exists());
        other->destroy();
    }
    EXPECT_EQ(complaints.size(), 0u);
}

TEST_F(LifeCycle, ReferencesReadAsNoneAtOnce) {
    const auto parent = witness("parent");
    const auto child = witness("child", parent);
    const auto component = child->component<Witness>();
    plots["child destroyed"] = [&](Component &self) {
        EXPECT_FALSE(child.exists());
        EXPECT_EQ(child->name(), "child"); // its own end may still use it
        EXPECT_EQ(self.object().parent(), nullptr);
        EXPECT_FALSE(Scene::find("child").exists());
    };
    parent->destroy();
    EXPECT_FALSE(parent.exists());
    // Only the parent was destroyed, yet references to the child and its component read as none at
    // once, before any frame has run.
    EXPECT_EQ(component, nullptr);
    EXPECT_THROW(component->count = 1, NullReference);
    EXPECT_FALSE(Scene::find("child").exists());
    frame();
    EXPECT_EQ(told().substr(0, 14), "parent created");
    EXPECT_TRUE(complaints.empty());
}

TEST_F(LifeCycle, WhatIsAddedToTheDyingNeverWakes) {
    plots["doomed update"] = [](Component &self) {
        self.object().destroy();
        self.object().add<Witness>();
    };
    // Switching a component off and on would otherwise bring enabled. On a dying object it must
    // stay silent, so the story holds a single round of callbacks.
    plots["doomed destroyed"] = [](Component &self) {
        const Ref<Witness> late = self.object().add<Witness>();
        late->setEnabled(false);
        late->setEnabled(true);
    };
    witness("doomed");
    frame();
    frame();
    EXPECT_EQ(told(),
              "doomed created, doomed enabled, doomed started, doomed update, doomed disabled, doomed destroyed");
    EXPECT_TRUE(complaints.empty());
}

TEST_F(LifeCycle, ASceneThatRisesAgainAndAgainStillEnds) {
    // Each phoenix makes another as it goes, so a load that waited for an empty scene would never
    // finish. The load gives up on that with one complaint and still sets the content.
    plots["phoenix destroyed"] = [&](Component &) { witness("phoenix"); };
    bool isLoaded = false;
    Scene::setContent([&] { isLoaded = true; });
    witness("phoenix");
    Scene::load();
    frame();
    EXPECT_TRUE(isLoaded);
    EXPECT_EQ(complaints.size(), 1u);
    plots.clear();
}

TEST_F(LifeCycle, PathsAndMessagesReachWhatIsActive) {
    const auto list = witness("list");
    const auto hidden = witness("cell", list), shown = witness("cell", list);
    const auto first = witness("button", hidden), second = witness("button", shown);
    hidden->setActive(false);
    // hidden was made first and its path is the same, so a search that did not skip inactive
    // objects would find first instead of second.
    for (const char *path : {"list/cell/button", "/list/cell/button", "button"})
        EXPECT_EQ(Scene::find(path), second) << path;
    EXPECT_FALSE(Scene::find("list/cell/absent").exists());

    // A message reaches a disabled component as long as its object is active, so second counts to
    // 1 and first, under a hidden parent, stays at 0.
    second->component<Witness>()->setEnabled(false);
    list->send("count");
    EXPECT_EQ(first->component<Witness>()->count, 0);
    EXPECT_EQ(second->component<Witness>()->count, 1);
    list->send("unheard of");
}

TEST_F(LifeCycle, AFailingCallbackStopsNothingElse) {
    plots["first update"] = [](Component &) { Ref<SceneObject>()->destroy(); };
    witness("first");
    witness("second");
    frame();
    EXPECT_NE(told().find("second update, first late"), std::string::npos);
    ASSERT_EQ(complaints.size(), 1u);
    EXPECT_TRUE(complaints[0].starts_with("NullReferenceException"));
}

TEST_F(LifeCycle, ASceneLoadKeepsWhatIsPersistent) {
    Scene::setContent([&] { witness("new"); });
    witness("old");
    const auto kept = witness("kept");
    kept->setPersistent();
    bool nextFrameRan = false, delayRan = false;
    // Set before the load and owned by nobody, so the load does not drop it; it runs once its
    // second has passed.
    after(1, nobody, [&] { delayRan = true; });
    Scene::load();
    nextFrame([&] { nextFrameRan = true; });
    frame();
    EXPECT_FALSE(Scene::find("old").exists());
    EXPECT_TRUE(kept.exists());
    told();
    frame();
    // kept started in the frame before, so only new starts now. kept updates first, as it was
    // there before new.
    EXPECT_EQ(told(), "new started, kept update, new update, kept late, new late");
    EXPECT_TRUE(nextFrameRan);
    play(1);
    EXPECT_TRUE(delayRan);
}

TEST_F(LifeCycle, TheNextFrameTakesOnlyWhatWaited) {
    std::string order;
    nextFrame([&] {
        order += "a";
        nextFrame([&] { order += "d"; });
    });
    nextFrame([&] {
        order += "b";
        throw std::runtime_error("broken");
    });
    nextFrame([&] { order += "c"; });
    frame();
    // The exception from b ends the round, so c waits a frame. It keeps its place before d, which
    // was queued only while a ran.
    EXPECT_EQ(order, "ab");
    frame();
    EXPECT_EQ(order, "abcd");
}

TEST_F(LifeCycle, DelaysComeLaterAndInOrder) {
    std::string order;
    const auto owner = witness("owner");
    after(0, nobody, [&] { order += "a"; });
    after(0.1f, owner.get(), [&] { order += "gone"; });
    after(0.1f, nobody, [&] { order += "c"; });
    // A negative delay counts as none but does not jump the queue: b still follows a, and both
    // wait for the next frame.
    after(-1, nobody, [&] { order += "b"; });
    auto cancelled = after(0.1f, nobody, [&] { order += "cancelled"; });
    EXPECT_EQ(order, "");
    frame();
    EXPECT_EQ(order, "ab");
    owner->destroy();
    cancelled.cancel();
    play(0.2);
    EXPECT_EQ(order, "abc");
}

namespace {
Routine count(std::string &order, Ref<SceneObject> object) {
    order += "1";
    co_await engine::frame();
    order += "2";
    co_await seconds(0.1f);
    order += "3";
    // The routine runs on after this until it next waits. There it ends with its object, and
    // "never" is not reached.
    object->destroy();
    co_await engine::frame();
    order += "never";
}
} // namespace

TEST_F(LifeCycle, RoutinesWaitPauseAndEndWithTheirObject) {
    std::string order;
    const auto object = witness("object");
    object->component<Witness>()->run(count(order, object));
    EXPECT_EQ(order, "1");
    frame();
    EXPECT_EQ(order, "12");
    object->setActive(false);
    // Half a second is more than the 0.1 that the routine waits for, so it would have gone on if
    // hiding had not paused it.
    play(0.5);
    EXPECT_EQ(order, "12");
    object->setActive(true);
    play(0.5);
    EXPECT_EQ(order, "123");
}

namespace {
Routine guard(Witness &witness, int &ended) {
    struct Leave {
        Witness &witness;
        int &ended;
        // Runs when the suspended routine is thrown away. It reads the component, so the routine
        // has to end while the component is still alive for ended to become 7.
        ~Leave() { ended = witness.count; }
    } leave{witness, ended};
    witness.count = 7;
    co_await seconds(100);
}

Routine wait(std::function<bool()> condition, std::string &order) {
    co_await until(std::move(condition));
    order += "never";
}
} // namespace

TEST_F(LifeCycle, RoutinesEndBeforeTheirComponent) {
    int ended = 0;
    const auto object = witness("object");
    object->component<Witness>()->run(guard(*object->component<Witness>(), ended));
    object->destroy();
    EXPECT_EQ(ended, 0);
    frame();
    EXPECT_EQ(ended, 7);
}

TEST_F(LifeCycle, AFailingConditionEndsItsRoutineAlone) {
    std::string order;
    const auto component = witness("object")->component<Witness>();
    component->run(wait([] { return Ref<SceneObject>()->isActive(); }, order));
    component->run(count(order, witness("other")));
    frame();
    frame();
    // One complaint after two frames: the failed condition is not asked again, and the other
    // routine on the same component still gets from 1 to 2.
    EXPECT_EQ(order, "12");
    EXPECT_EQ(complaints.size(), 1u);
}
