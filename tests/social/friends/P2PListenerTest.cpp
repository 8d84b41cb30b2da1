/*
 * Raises messages from other players on a staged lobby and checks which of them turn into toasts,
 * when, and at what cost in requests. A message is built and raised as if it had arrived by
 * socket, and its sender is handed back for inspection. Toasts come one at a time, so a check
 * waits for one to appear, reads it and waits until it has made room for the next.
 */
#include "social/friends/P2PListener.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/object/Scene.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/chat/P2PMessage.h"
#include "server/requests/ServerRequest.h"
#include "social/friends/SharedToast.h"
#include "tools/stage/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class P2PListenerTest : public testing::Test {
protected:
    P2PListenerTest() {
        stage.perform("options --template contexts/contextMain --player regular");
        stage.perform("wait 1");
    }
    static std::shared_ptr<User> receive(const std::string &cmd, const std::string &sender = "7") {
        const auto message = std::make_shared<SocketManager::P2PMessage>(ValueMap{{"cmd", cmd}, {"from", sender}});
        SocketManager::OnP2PMessage().raise(message);
        return message->from();
    }
    static std::size_t toasts() { return Scene::all<SharedToast>().size(); }
    // The count of one shows that toasts don't overlap. The last wait outlasts this toast, so
    // calls in a row walk through the queue.
    void expectToast(const std::string &words) {
        stage.perform("wait 1.5");
        EXPECT_EQ(toasts(), 1u);
        stage.perform("expect sharedToast " + words);
        stage.perform("wait 3.6");
    }

    stage::Stage stage;
};

} // namespace

// Five messages make three toasts: DANCE is unknown, and the second HI of the same sender adds
// nothing while the first one waits.
TEST_F(P2PListenerTest, ShowsOneAfterTheOtherAndDropsWhatItDoesNotKnow) {
    const auto sender = receive("ONLINE");
    for (const char *cmd : {"HI", "DANCE", "HI", "HIB"})
        receive(cmd);
    EXPECT_EQ(sender->getInt("last_request"), ServerTime::Now());
    for (const char *words : {"is online", "says hi!", "says hi back!"})
        expectToast(words);
    EXPECT_EQ(toasts(), 0u);
    // A message from a stranger must not create a friends row.
    EXPECT_FALSE((*Game::Me())["friends"]->get({"7"}));
}

// Two pauses need two ends: after the first one the toast still waits.
TEST_F(P2PListenerTest, PausesNest) {
    P2PListener::PauseToasts();
    P2PListener::PauseToasts();
    receive("HI");
    P2PListener::UnpauseToasts();
    EXPECT_EQ(toasts(), 0u);
    P2PListener::UnpauseToasts();
    expectToast("says hi!");
}

TEST_F(P2PListenerTest, WaitsForTheEndOfAPayoutHoweverThatComes) {
    ModalItemReceived::Make(MarrowenML::Make("[]"));
    receive("HI");
    stage.perform("wait 1");
    EXPECT_EQ(toasts(), 0u);
    stage.perform("tap modalItemReceived/claim");
    stage.perform("gone modalItemReceived");
    expectToast("says hi!");

    // This time the dialog goes with its scene, unclaimed, and the pause it caused has to end all
    // the same.
    ModalItemReceived::Make(MarrowenML::Make("[]"));
    stage.perform("open contexts/contextMain");
    receive("HIB");
    expectToast("says hi back!");
}

TEST_F(P2PListenerTest, ListensOnlyToWhomAndWhenThePlayerWants) {
    const auto relation = (*Game::Me())["friends"]->getOrCreate({"7"});
    for (const auto &[state, cmd] : {std::pair{"Blocked", "FREQ"}, {"Asked", "MSG"}, {"Pending", "HI"}}) {
        relation->set("state", state);
        receive(cmd);
        EXPECT_EQ(toasts(), 0u) << state;
    }
    // The setting works the other way round from its name: 1 silences toasts and 0 lets them
    // through.
    Game::Me()->personal()->set("enabled_toast", 1);
    receive("FREQ");
    EXPECT_EQ(toasts(), 0u);
    Game::Me()->personal()->set("enabled_toast", 0);
    // The relation is still Pending, which silenced HI above but doesn't stop a FREQ.
    receive("FREQ");
    stage.perform("wait 1.2");
    // There is no such request any more.
    stage.perform("tap sharedToast/StateAction");
    stage.perform("until modalMessage");
}

TEST_F(P2PListenerTest, AsksTheServerForWhatAWaitingToastTellsOf) {
    // Lets the lobby's own requests end, so that they aren't counted below.
    stage.perform("wait 5");
    int asked = 0, underWay = 0;
    // The event tells how many requests are under way. Only rises count: 0, 1, 2, 1, 0 makes two.
    const auto counter = ServerRequest::OnActiveRequestCountChanged().add(
        nobody, [&](int now) { asked += now > std::exchange(underWay, now); });
    // Reading the count also resets it, so each call covers just what came since the one before.
    const auto expectAsked = [&](int times, const char *why) {
        stage.perform("wait 6");
        EXPECT_EQ(std::exchange(asked, 0), times) << why;
    };
    receive("MSG", "8");
    expectAsked(1, "its toast came at once");
    P2PListener::PauseToasts();
    receive("MSG", "9");
    stage.perform("wait 1");
    P2PListener::UnpauseToasts();
    expectAsked(1, "its toast came soon");

    // Stays in force to the end of the test, so whatever follows happens without a toast.
    P2PListener::PauseToasts();
    (*Game::Me())["friends"]->getOrCreate({"7"})->set("state", "Blocked");
    receive("FREQ", "7");
    expectAsked(0, "from a blocked player");
    // Four messages share one request. 7 is still blocked, and 8 comes twice.
    for (const char *sender : {"7", "8", "9", "8"})
        receive("FREQ", sender);
    expectAsked(1, "several at once");
    receive("FREQ", "8");
    expectAsked(1, "another while the first one's toast waits");
    // ONLINE needs no request, but the time is noted on the sender even though toasts are paused.
    const auto first = receive("ONLINE", "8"), second = receive("ONLINE", "9");
    expectAsked(0, "who is online");
    EXPECT_GT(first->getInt("last_request"), 0);
    EXPECT_GT(second->getInt("last_request"), 0);
    EXPECT_EQ(toasts(), 0u);
}

// The first toast is destroyed with its scene and the second is still queued. Neither may block or
// reappear later, nor may the MSG that came during play.
TEST_F(P2PListenerTest, AToastThatGoesWithItsSceneHoldsNothingUp) {
    receive("HI");
    receive("HIB");
    stage.perform("open contexts/contextPlay");
    receive("MSG");
    EXPECT_EQ(toasts(), 0u);
    stage.perform("open contexts/contextMain");
    EXPECT_EQ(toasts(), 0u);
    receive("MSG");
    stage.perform("wait 1.2");
    stage.perform("tap sharedToast/toast");
    stage.perform("until modalMessages");
}
