// The way between the game and the server inside it, while answers are late, get lost or come from somebody else: the
// game must end with what the server has.
#include "contract/Profiles.h"
#include "core/config/Config.h"
#include "engine/net/Network.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "server/commands/catalogue/TutorialCommands.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class WayTest : public StagedGameTest, public testing::WithParamInterface<bool> {
protected:
    // What happens to one post. The server does it all the same, unless a hotel's page comes in place of its answer.
    struct Fate {
        float delay = 0.1f;
        bool isLost = false;
        bool isPage = false;
    };
    using Policy = std::function<Fate(const std::string &command, int nth)>;

    void enter(const std::string &options) {
        perform("options " + options);
        stage.run();
        Config::setBatchServerRequests(GetParam());
    }

    void intercept(Policy policy) {
        Network::serve(Config::HostName, [this, server = *Network::server(Config::HostName),
                                          policy = std::move(policy)](const HttpMessage &request) {
            const std::string command(request.field("c"));
            const Fate fate = policy(command, ++_posts[command]);
            HttpAnswer answer = fate.isPage ? HttpAnswer{.content = "<html>Welcome to our hotel"} : server(request);
            if (fate.isLost)
                answer = {.status = 0, .content = {}};
            answer.delay = fate.delay;
            return answer;
        });
    }

private:
    std::map<std::string, int> _posts;
};

INSTANTIATE_TEST_SUITE_P(, WayTest, testing::Bool(),
                         [](const auto &test) { return test.param ? "InBatches" : "SideBySide"; });

} // namespace

TEST_P(WayTest, TwoPurchasesLeaveTheTrueBalance) {
    constexpr int coins = 2;
    for (const Fate &first : {Fate{.delay = 1.5f}, Fate{.isLost = true}}) {
        enter("--player regular --template contexts/contextMain");
        perform("wait 4; own currencies 2 2000; wait 1");
        intercept([&](const std::string &command, int nth) {
            return nth == 1 && (command == "ShopBuy" || command == "Batch") ? first : Fate();
        });
        Server::StatsLog("anything", 1, nullptr); // what follows waits for it
        for (int i = 0; i < 2; ++i)
            ServerBase::ShopBuy(601, nullptr);
        perform("wait 4");
        EXPECT_EQ(held("currencies", "2"), 1360);
        EXPECT_EQ(shown(coins), 1360);
    }
}

// The player undoes quickly, and the first answers are the last to come.
TEST_P(WayTest, QuickUndosLeaveTheTrueStock) {
    enter("--level 940 --player seasoned");
    perform("play 0; wait 2");
    intercept([](const std::string &command, int nth) {
        return Fate{.delay = command != "GamePowerupUse" || nth > 2 ? 0.1f : nth == 1 ? 3.0f : 1.5f};
    });
    for (int i = 0; i < 3; ++i)
        perform("tap run1; wait 0.6; tap buttonUndo; wait 0.3");
    perform("wait 8");
    EXPECT_EQ((*Game::Me())["power_ups"]->getOrCreate({10})->getInt("amount"), held("power_ups", "10"));
}

// What is won while the answers to several undos are on their way isn't lost to the counter's own guess.
TEST_P(WayTest, WhatIsWonBetweenTwoUndosStays) {
    enter("--level 940 --player seasoned");
    perform("play 0; wait 2");
    intercept([](const std::string &command, int nth) {
        return Fate{.delay = command == "GamePowerupUse" && nth == 1 ? 3.0f : 0.1f};
    });
    for (int i = 0; i < 3; ++i)
        perform("tap run1; wait 0.6; tap buttonUndo; wait 0.3");
    perform("own power_ups 10 50; wait 5");
    EXPECT_EQ(held("power_ups", "10"), 48);
    EXPECT_EQ((*Game::Me())["power_ups"]->getOrCreate({10})->getInt("amount"), 48);
}

// A tutorial's start passes the queue by. Its answer brings the player's row too, because time has passed.
TEST_P(WayTest, AnAnswerBesideTheQueueBringsNothingOldBack) {
    enter("--player regular --template contexts/contextMain");
    perform("wait 4; skip 5m");
    intercept([](const std::string &command, int) { return Fate{.delay = command == "TutorialStart" ? 1.5f : 0.1f}; });
    ServerBase::TutorialStart("tutorial_wild", "", nullptr);
    ServerBase::SetName("Maisie", ProfileMethod::ByPlayer, nullptr);
    perform("wait 1");
    EXPECT_EQ(Game::Me()->name(), "Maisie");
    perform("wait 2");
    EXPECT_EQ(Game::Me()->name(), "Maisie");
}
