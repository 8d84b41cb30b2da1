/*
 * Runs command steps with fields read from data, as a scene would hold them, and checks which
 * commands reach the server and whether the callback component hears of the answer. Sending
 * happens in run(), while the callback comes during play().
 */
#include "server/commands/InstantiateServerCommand.h"

#include "engine/object/Register.h"
#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

class Shelf : public Component {
    REGISTERED;

public:
    void refresh() { ++refreshed; }
    int refreshed = 0;
};
REGISTER(Shelf, Component) {
    method("refresh", &Shelf::refresh);
}

} // namespace

TEST_F(ServerTest, AuthoredStepsSendCommands) {
    const Ref<SceneObject> object = SceneObject::make("shelf");
    const Ref<Shelf> shelf = object->add<Shelf>();
    const auto send = [&](const std::string &className, const std::string &method) {
        const auto step = object->add<InstantiateServerCommand>();
        const ValueMap fields = {
            {"_className", className}, {"_callbackComponent", Ref<Object>(shelf)}, {"_callbackMethod", method}};
        // A failed ASSERT_TRUE leaves just this lambda, so the test would go on with the next
        // step.
        ASSERT_TRUE(readFields(*step, fields, sceneContext()));
        step->run(nullptr);
    };
    send("ServerBase.EventSync", "refresh");
    send("Server.ClubInfo", "");
    // A method the component lacks brings no complaint, unlike the unknown class name below.
    send("ServerBase.TermsAccept", "missing");
    EXPECT_TRUE(complaints.empty());
    send("ServerBase.Unheard", "refresh");
    EXPECT_EQ(complaints.size(), 1u);
    play(1);
    EXPECT_EQ(commands(), "EventSync ClubInfo TermsAccept");
    EXPECT_EQ(shelf->refreshed, 1);
    send("ServerBase.EventSync", "refresh");
    // The target goes between sending and answer, so the count must stay at the 1 from Unheard.
    object->destroy();
    play(1);
    EXPECT_EQ(complaints.size(), 1u) << "nobody is left to call";
}
