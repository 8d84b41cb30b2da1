/*
 * Starts the run parameters under different distributions and checks where they come from: the
 * opening link, the link that led to the installation, or the address of the page around. launch()
 * sets the distribution, initializes and lets time pass, then returns what was logged to the
 * server. Links and notifications that come after the launch are heard through OnRealTimeParams
 * instead.
 */
#include "core/start/RunParameters.h"
#include "core/config/Config.h"
#include "engine/services/HostPage.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Json.h"
#include "platform/notifications/NotificationWrapper.h"
#include "tests/support/EngineTest.h"
#include "tests/support/ScriptedServer.h"

using namespace engine;
using Distribution = DistributionPlatform;

class RunParametersTest : public EngineTest {
protected:
    // What the launch with that link, or from that page, comes to. Empty when it never comes to an end.
    std::string launch(Distribution distribution) {
        Config::setDistributionPlatform(distribution);
        bool isDone = false;
        RunParameters::Initialize([&] { isDone = true; });
        // Twenty seconds are enough for the wait for a silent network to run out. The result "done
        // " with nothing behind it means that the start finished without parameters.
        play(20);
        return isDone ? "done " + server.parameter("LogRunParameters", "runParameters") : "";
    }

    ScriptedServer server;
    SocialNetwork &network = Service<SocialNetwork>::get();
};

TEST_F(RunParametersTest, ComeFromTheLinkThatOpenedTheGame) {
    // The link is read in pairs of name and value, beginning right after the scheme. The later ref
    // wins over 123, and "alone" has no partner and is left out. As this link has parameters, the
    // deferred one doesn't count.
    network.link = "pellwick://bonusCode/HOWDY/ref/123/ref/124/alone";
    network.deferredLink = "pellwick://ref/1";
    EXPECT_EQ(launch(Distribution::GooglePlay), R"(done {"bonusCode":"HOWDY","ref":"124"})");
    EXPECT_EQ(RunParameters::LaunchParam("ref"), "124");
    EXPECT_EQ(RunParameters::LaunchParam("source"), "");

    int calls = 0;
    // A second call answers at once, without another launch or another log entry.
    RunParameters::Initialize([&] { ++calls; });
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(server.count("LogRunParameters"), 1);
}

TEST_F(RunParametersTest, ComeFromTheLinkThatLedToTheInstallation) {
    network.deferredLink = "pellwick://ref/1";
    EXPECT_EQ(launch(Distribution::AppleAppStore), R"(done {"ref":"1"})");
}

TEST_F(RunParametersTest, ComeFromThePageAround) {
    // Pairs need exactly one equals sign, so z, w=a=b and v=b= are left out while key= stays with
    // an empty value. The later a wins, %20 is not decoded, and the second question mark and #top
    // do not get into the result.
    Service<HostPage>::get().where = "https://play.example/game??a=1&x=%20&z&w=a=b&a=2&v=b=&key=#top";
    EXPECT_EQ(launch(Distribution::FacebookCanvas), R"(done {"a":"2","x":"%20","key":""})");
}

TEST_F(RunParametersTest, DontWaitForANetworkThatNeverAnswers) {
    // Both overrides drop their callback, so the start can only end by its own time limit.
    struct Silent : SocialNetwork {
        void appLink(Owner, std::function<void(std::string)>) override {}
        void deferredAppLink(Owner, std::function<void(std::string)>) override {}
    };
    Service<SocialNetwork>::use(std::make_unique<Silent>());
    EXPECT_EQ(launch(Distribution::GooglePlay), "done ");
}

TEST_F(RunParametersTest, TellOfLinksAndNotificationsThatComeLater) {
    network.link = "pellwick://ref/1";
    launch(Distribution::GooglePlay);
    std::string heard;
    RunParameters::OnRealTimeParams().listen(nobody, [&](const ValueMap &news) { heard += json::encode(news); });
    // The link is looked at again when the game regains focus, so losing focus and getting it back
    // plays the player's return.
    const auto comeBack = [&](const std::string &link) {
        network.link = link;
        Loop::focus(false);
        Loop::focus(true);
        play(0.1);
    };
    // Only a changed link is news: the one from the launch stays unheard, and X is told once
    // although it comes twice. An empty link or a notification without data tells nothing.
    comeBack("pellwick://ref/1");
    comeBack("pellwick://bonusCode/X");
    comeBack("pellwick://bonusCode/X");
    comeBack("");
    NotificationWrapper::NotificationOpened({.data = {{"source", "push"}}, .body = {}});
    NotificationWrapper::NotificationOpened({});
    EXPECT_EQ(heard, R"({"bonusCode":"X"}{"source":"push"})");
    // Later news does not wipe out what the launch brought.
    EXPECT_EQ(RunParameters::LaunchParam("ref"), "1");
}
