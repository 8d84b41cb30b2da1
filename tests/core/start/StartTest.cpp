// The start of the game as a player sees it, whatever the network and the game server do.
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/start/BootStrap.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/draw/Image.h"
#include "engine/net/Network.h"
#include "gameserver/hosting/LocalPlay.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "tests/support/GameTest.h"

#include <filesystem>

using namespace engine;

class StartTest : public GameTest {
protected:
    // Gives -1 once the bar is gone, which no real fill amount can be; the loop over the loading
    // screen ends on that.
    static float barOnScreen() {
        const auto fill = Scene::find("fill");
        return fill ? fill->component<Image>()->fillAmount() : -1;
    }
};

TEST_F(StartTest, LeadsFromTheFullBarToThePlayer) {
    int layers = 0;
    BootStrap::OnLayerComplete().listen(nobody, [&] { ++layers; });
    std::size_t underWay = 0, most = 0;
    BootStrap::OnOperationsChanged().listen(nobody, [&](const BootStrap::Operations &operations) {
        // The sizes are unsigned, so the smaller is taken from the larger to avoid wrapping below
        // zero. Operations must come and go one at a time.
        EXPECT_EQ(std::max(underWay, operations.size()) - std::min(underWay, operations.size()), 1u);
        underWay = operations.size();
        most = std::max(most, underWay);
    });
    start();
    // With a limit of 0, until() only asks whether the object is there now.
    EXPECT_TRUE(player.until("SharedLoading", 0));
    EXPECT_LT(barOnScreen(), 0.2f);
    float last = 0;
    // Goes frame by frame so that no backward move of the bar is missed. When the bar disappears,
    // last still holds its final value, which must be full. The time limit keeps a stuck start
    // from looping forever.
    for (; barOnScreen() >= 0; player.step(1.0 / 60)) {
        EXPECT_GE(barOnScreen(), last);
        last = barOnScreen();
        ASSERT_LT(Time::game(), 10) << player.tree();
    }
    EXPECT_EQ(last, 1);
    EXPECT_EQ(layers, 7);
    EXPECT_TRUE(BootStrap::Complete());
    EXPECT_EQ(underWay, 0u);
    EXPECT_GT(most, 1u) << "the operations of a layer run side by side";
    EXPECT_EQ(Game::Me()->name(), "Rosie");
    EXPECT_EQ(Game::Me()->level(), 3);
    // Looks the row up anew on every call, so it can be used again after the server's update
    // below.
    const auto coins = [] { return Game::Me()->getRowSet("currencies")->get({2})->getInt("amount"); };
    EXPECT_EQ(coins(), 1500);
    EXPECT_TRUE(player.until("buttonGuest"));
    // Pins the commands and their order: the tables come before the sign-in, and the player's rows
    // after it. A command added to the start has to be added here too.
    EXPECT_EQ(server.commands(),
              "TypesGetCachable sign-in LogSession GetMe PESaveKeys SetName SetImage LogAdvertisingId");
    EXPECT_EQ(complaints, std::vector<std::string>());

    // What the server changes is seen at once.
    server.answers["GetMe"] = R"({"code": 1, "ins": [{"0": "update", "meta": {"object": "user", "object_id": "7",
        "row_set": "currencies", "key": "2"}, "data": {"type": 2, "amount": 9}}]})";
    // The new amount comes in through the rows of the answer, so no callback is needed.
    ServerBase::GetMe(nullptr);
    player.step(1);
    EXPECT_EQ(coins(), 9);
}

TEST_F(StartTest, WaitsForTheNetwork) {
    Network::setReachable(false);
    start();
    ASSERT_TRUE(player.until("modalConnectionError"));
    // The network is still away, so this try must end in the same modal, without any command
    // having reached the server.
    player.tap("retry");
    ASSERT_TRUE(player.until("modalConnectionError")); // a new one
    EXPECT_EQ(server.commands(), "");
    Network::setReachable(true);
    player.step(0.3); // or it would be the second tap of a double tap
    player.tap("retry");
    EXPECT_TRUE(player.until("contextWelcome")) << player.tree();
    EXPECT_FALSE(player.until("modalConnectionError", 0));
}

TEST_F(StartTest, NeedsTheNetworkForItsPlayerToo) {
    int layers = 0;
    BootStrap::OnLayerComplete().listen(nobody, [&] {
        // Comparing with exactly 2 cuts the network once; later layers leave it alone after the
        // test has restored it. The loss falls between the tables and the sign-in.
        if (++layers == 2) // the tables have come
            Network::setReachable(false);
    });
    start();
    EXPECT_TRUE(player.until("modalConnectionError", 60)) << player.tree();
    EXPECT_FALSE(Game::Context());
    Network::setReachable(true);
    player.tap("retry");
    EXPECT_TRUE(player.until("contextWelcome")) << player.tree();
    EXPECT_EQ(Game::Me()->name(), "Rosie");
}

// What comes instead of a good answer to a command.
struct Trouble {
    // Becomes the last part of the test's name, so it must be unique and made of letters, digits
    // or underscores.
    const char *name;
    const char *command; // empty: the sign-in
    const char *answer;  // none: silence
    int status = 200;
};

class TroubledStartTest : public StartTest, public testing::WithParamInterface<Trouble> {};

// The player may try again, and gets in when the server is well.
TEST_P(TroubledStartTest, EndsWithAnotherTry) {
    const Trouble &trouble = GetParam();
    // A copy of the good answers, taken before one is spoilt, so that the server can recover
    // halfway through the test.
    const auto well = server.answers;
    // Without an answer the good one stays in place but is delayed forever, so the game has to
    // give up waiting by itself.
    if (trouble.answer)
        server.answers[trouble.command] = trouble.answer;
    else
        server.delays[trouble.command] = std::numeric_limits<float>::infinity();
    server.status = trouble.status;
    start();
    ASSERT_TRUE(player.until("modalConnectionError", 120)) << player.tree();
    EXPECT_FALSE(Game::Context());

    // The server must be well before the tap, or the new try would run into the same trouble.
    server.answers = well;
    server.delays.clear();
    server.status = 200;
    player.tap("retry");
    EXPECT_TRUE(player.until("contextWelcome", 60)) << player.tree();
    EXPECT_FALSE(player.until("modalConnectionError", 0));
    EXPECT_EQ(Game::Me()->name(), "Rosie");
}

// Neither a status of 200 nor a code of 1 is enough to get in: a foreign HTML page, a list instead
// of an object and a sign-in with an empty auth must all lead to the modal. The troubles strike at
// the sign-in, the tables and the player's rows, so each of these can be tried again.
INSTANTIATE_TEST_SUITE_P(, TroubledStartTest,
                         testing::Values(Trouble{"Refusal", "", R"({"code": 0})"},
                                         Trouble{"PlayerWithoutKey", "", R"({"code": 1, "userId": "7", "auth": ""})"},
                                         Trouble{"SomebodyElsesPage", "", "<html>Welcome to our hotel network</html>"},
                                         Trouble{"List", "", "[7]"}, Trouble{"ServerError", "", "{}", 503},
                                         Trouble{"Silence", "", nullptr},
                                         Trouble{"NoTables", "TypesGetCachable", "<html>"},
                                         Trouble{"NoRows", "GetMe", nullptr},
                                         Trouble{"RefusedRows", "GetMe", R"({"code": 0})"}),
                         [](const auto &trouble) { return trouble.param.name; });

TEST_F(StartTest, ARefusedSignInSignsNobodyOut) {
    enter();
    server.answers[""] = R"({"code": 0})";
    // The callback must stay uncalled when the server refuses, hence the failure inside it.
    Marrowen::GetAuthority(Marrowen::AuthorityType::Server).authenticate([](const auto &) { FAIL(); });
    EXPECT_TRUE(player.until("modalConnectionError"));
    ServerBase::GetMe(nullptr);
    player.step(1);
    // The command still carries the key of the first sign-in, which the refusal must not take
    // away.
    EXPECT_EQ(server.parameter("GetMe", "auth"), "key");
}

TEST_F(StartTest, IsPatientWithASlowServer) {
    // The three requests follow one another, so their delays add up to 12 s. After 10 s the
    // loading screen is still there, and by 15 s the player is in. Slowness alone must bring
    // neither the error modal nor a second GetMe.
    server.delays = {{"TypesGetCachable", 3}, {"", 5}, {"GetMe", 4}};
    start();
    player.step(10);
    EXPECT_TRUE(player.until("SharedLoading", 0));
    EXPECT_TRUE(player.until("contextWelcome", 5));
    EXPECT_EQ(server.count("GetMe"), 1);
}

TEST_F(StartTest, StopsOldVersions) {
    std::string opened;
    Device::setOpener([&](const std::string &address) { opened = address; });
    Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
    server.answers["TypesGetCachable"] = R"({"code": 0, "old_version": 1})";
    start();
    ASSERT_TRUE(player.until("modalOldVersion"));
    player.tap("update");
    // Even a minute after the tap the modal stays and no further command follows: the way to the
    // store doesn't let an old version in.
    player.step(60);
    EXPECT_NE(opened.find(Config::AppPackage), std::string::npos);
    EXPECT_TRUE(player.until("modalOldVersion", 0));
    EXPECT_EQ(server.commands(), "TypesGetCachable");
}

TEST_F(StartTest, StopsOldVersionsOnDesktopsWithoutAButtonToAStore) {
    Config::setDistributionPlatform(DistributionPlatform::Dev);
    server.answers["TypesGetCachable"] = R"({"code": 0, "old_version": 1})";
    start();
    ASSERT_TRUE(player.until("modalOldDesktopVersion"));
    EXPECT_FALSE(player.until("update", 1));
}

TEST_F(StartTest, TellsThoseWhoAreBannedForHowLong) {
    // The answer brings the server's own time, and the rest of the ban is counted from that: 3600
    // s show as 1h, and a minute later 3540 s show as 59m.
    const auto ban = [](std::int64_t until) {
        return R"({"code": 0, "time": 1800000000, "ban_reason": "<b>bad</b> words", "user_banned": )" +
               std::to_string(until) + "}";
    };
    server.answers["GetMe"] = ban(1'800'000'000 + 3600);
    start();
    ASSERT_TRUE(player.until("modalUserBanned"));
    EXPECT_TRUE(player.shows("reason", "banned for: <b>bad</b> words"));
    EXPECT_TRUE(player.shows("time", "1h"));
    player.step(60);
    EXPECT_TRUE(player.shows("time", "59m"));
    EXPECT_FALSE(Game::Context());
}

// The game's own server, as players have it.
TEST_F(StartTest, FindsTheSamePlayerAgain) {
    // mkdtemp writes the final name over the six X's, so the path has to be a string that can be
    // changed.
    std::string folder = std::filesystem::temp_directory_path() / "players-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    std::string players;
    // Each pass plays one run of the game with a driver of its own. The static state is reset at
    // its end, so folder and server are set up again and only the files in the folder carry over.
    // The same id twice means that the second run found the first one's player.
    for (int i = 0; i < 2; ++i) {
        Driver player;
        Folder::setPersistent(folder);
        gameserver::servePlayersOfThisDevice(Config::HostName);
        start();
        ASSERT_TRUE(player.until("contextWelcome"));
        players += Game::Me()->id() + " ";
        Scene::clear();
        StaticState::resetAll(); // the process ends
    }
    EXPECT_EQ(players, "1001 1001 ");
    std::filesystem::remove_all(folder);
}
