/*
 * Runs action sequences built from markup and reads their effect from a shared text log, from
 * fields and from one object's visibility. The fixture turns a list of items into named objects,
 * refers to them in order from an ActionSequence and lets one frame start it. Bell and Visit are
 * small registered classes for the items to call by name. A plain animation queue, which needs no
 * scene, is checked with the same log.
 */
#include "core/actions/ActionSequence.h"
#include "core/states/AnimationQueue.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

// Bell, Visit and the queue test append here. The fixture clears it once for a test, not for each
// play, and the queue test has to clear it itself.
std::string calls;

class Bell : public Component {
    REGISTERED;

public:
    static void ringAll(bool loud) { calls += loud ? "ALL " : "all "; }
    void ring(int times, float pitch) { calls += std::to_string(times) + "x" + convert::toText(pitch) + " "; }
    std::string tone = "C";
};
class Visit : public Registered {
    REGISTERED;

public:
    explicit Visit(std::string who) { calls += who + " "; }
};
// Items find members by these texts, so a member left out here can't be reached from markup.
REGISTER(Bell, Component) {
    method("ringAll", &Bell::ringAll);
    method("ring", &Bell::ring);
    field("tone", &Bell::tone);
}
REGISTER(Visit, Registered) {
    constructor<Visit, std::string>();
}

class ActionSequenceTest : public EngineTest {
protected:
    ActionSequenceTest() { calls.clear(); }

    // The items are components of the objects "a", "b" …, in this order.
    Ref<SceneObject> play(const std::vector<std::string> &items) {
        std::string objects;
        std::string order;
        for (const std::string &item : items) {
            // Each earlier item added three characters such as "#a,", so the length divided by
            // three is the item's index: at length 6 the third item becomes "c". One letter has
            // room for 26 items.
            const std::string name(1, char('a' + order.size() / 3));
            objects += "<object name=\"" + name + "\">" + item + "</object>";
            order += "#" + name + ",";
        }
        // An empty list has no trailing comma to take off.
        if (!order.empty())
            order.pop_back();
        const auto object = build("<object name=\"scene\"><Bell/><object name=\"last\"/><ActionSequence "
                                  "_playOnStart=\"true\" sequence=\"" +
                                  order + "\"/>" + objects + "</object>");
        // The sequence plays on start, so it needs a frame before its effects can be seen.
        frame();
        return object;
    }
    // Put at the end of a sequence, this tells whether the end was reached: "last" is hidden only
    // then.
    const std::string hideLast = R"(<SetSceneObjectValue _target="#last" active="false"/>)";
};

} // namespace

TEST_F(ActionSequenceTest, RunsItsItemsInOrder) {
    // Index 1 picks ring, the second choice, and "3, 1.5" becomes an int and a float. The bare
    // CallStaticMethod and the InstantiateClass without args log nothing, yet they don't stop the
    // items after them.
    const auto scene =
        play({R"(<CallComponentMethod _component="#scene" _choices="ringAll, ring" _choiceIndex="1" args="3, 1.5"/>)",
              R"(<CallStaticMethod _className="Bell" _choices="ringAll" args="true"/>)", R"(<CallStaticMethod/>)",
              R"(<InstantiateClass _className="Visit" args="Ann"/>)", R"(<InstantiateClass _className="Visit"/>)",
              R"(<SetComponentValue component="#scene" propertyName="tone" _value="G"/>)", hideLast});
    EXPECT_EQ(calls, "3x1.5 ALL Ann ");
    EXPECT_EQ(scene->component<Bell>()->tone, "G");
    EXPECT_FALSE(scene->child("last")->isShown());
    EXPECT_TRUE(complaints.empty());
    play({});
}

TEST_F(ActionSequenceTest, EndsWhereAnItemCantDoItsWork) {
    // Bell has no sing, ring takes two values and is not static, Nobody is no class, Visit has a
    // single constructor, and there is no field mood.
    const char *broken[] = {R"(<CallComponentMethod _component="#scene" _choices="sing"/>)",
                            R"(<CallComponentMethod _component="#scene" _choices="ring" args="3"/>)",
                            R"(<CallStaticMethod _className="Nobody" _choices="ringAll"/>)",
                            R"(<CallStaticMethod _className="Bell" _choices="ring" args="1, 2"/>)",
                            R"(<InstantiateClass _className="Visit" _choiceIndex="1" args="Ann"/>)",
                            R"(<InstantiateClass _className="Visit" _choices="Visit"/>)",
                            R"(<SetComponentValue component="#scene" propertyName="mood"/>)"};
    for (const char *item : broken) {
        complaints.clear();
        // "last" staying visible shows that the sequence stopped at the broken item before it.
        EXPECT_TRUE(play({item, hideLast})->child("last")->isShown()) << item;
        EXPECT_EQ(complaints.size(), 1u) << item;
    }
    // The log was not cleared between the items, so this covers the whole loop: no method ran with
    // unfit arguments.
    EXPECT_EQ(calls, "");
}

TEST_F(ActionSequenceTest, ReachesFieldsByTheirNames) {
    const auto scene = play({hideLast});
    const auto bell = scene->component<Bell>();
    ActionSequence::SetField(*bell, "tone", "F");
    // An unknown name leaves the object as it was.
    ActionSequence::SetField(*bell, "mood", "sad");
    EXPECT_EQ(bell->tone, "F");
    const Component &item = *scene->child("a")->component<ActionItem>();
    // The reference is found by field name and must also fit the type asked for; a wrong type or a
    // missing field gives null.
    EXPECT_EQ(ActionSequence::GetReference<SceneObject>(item, "_target"), scene->child("last"));
    EXPECT_FALSE(ActionSequence::GetReference<Bell>(item, "_target"));
    EXPECT_FALSE(ActionSequence::GetReference<Bell>(item, "nothing"));
}

TEST(AnimationQueueTest, RunsWhatItsInitLinedUp) {
    struct Deal : AnimationQueue {
        void init() override {
            // Each step has to call doNext itself, or the following one would not start. The card
            // is captured by value because the step runs after the loop has moved on.
            for (const char card : {'a', 'b'})
                _animations.push([this, card] {
                    calls += card;
                    doNext();
                });
        }
    } deal;
    calls.clear();
    deal.runAnimation([] { calls += '.'; });
    // A queue without steps goes straight to its callback.
    AnimationQueue().runAnimation([] { calls += '!'; });
    EXPECT_EQ(calls, "ab.!");
}

TEST_F(ActionSequenceTest, CommonActionsFindTheirTargetByName) {
    const auto scene = play({R"(<CallStaticMethod _className="CommonActions" _choices="SetSceneObjectActive" )"
                             R"(args="last, false"/>)"});
    EXPECT_FALSE(scene->child("last")->isActive());
}
