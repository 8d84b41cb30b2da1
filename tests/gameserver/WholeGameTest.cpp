// The game itself and its own game server in one process, as players have them: what the player owns after each step,
// and whatever may happen to the connection, the process and the files.
#include "contract/AnswerCode.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/reporting/ErrorLog.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/player/User.h"
#include "data/rows/DeviceFile.h"
#include "engine/device/Folder.h"
#include "engine/net/Network.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "gameserver/hosting/LocalPlay.h"
#include "postgame/report/KeptReport.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "tests/gameserver/Client.h"
#include "tests/support/Driver.h"
#include "tests/support/EngineTest.h"
#include "tests/support/FullDisk.h"
#include "ui/modals/MonoModal.h"

#include <filesystem>
#include <fstream>

using namespace engine;

namespace fs = std::filesystem;

namespace {

// Between `start` and `end` lies one run of the game; `folder` outlasts it, so the next `start`
// finds what the last run has saved. The handler that `start` puts before the server uses up
// `astray`, `lost` and `diesAfter` to break a single command at a chosen point.
class WholeGameTest : public EngineTest {
protected:
    WholeGameTest() { fs::remove_all(folder); }
    ~WholeGameTest() override {
        // The game has to end before its folder is deleted, or it could still write there.
        end();
        fs::remove_all(folder);
    }

    // A process begins, and ends.
    void start() {
        player.emplace();
        // Has to come before the server and the scene, which take their files from this folder.
        Folder::setPersistent(folder);
        gameserver::servePlayersOfThisDevice(host);
        // Takes a copy of the handler that was just registered and then registers itself under the
        // same host. Without the copy there would be nothing left to pass requests on to.
        Network::serve(host, [this, server = *Network::server(host)](const auto &request) {
            // A command may also travel inside a batch, where it is found by its name in the text;
            // then the whole batch goes astray. The server sees none of it, and status 0 stands
            // for a broken connection.
            if (request.field("c") == astray || request.field("batches").find(astray) != std::string_view::npos) {
                astray = nothing;
                return HttpAnswer{.status = 0, .content = {}};
            }
            HttpAnswer answer = server(request);
            // The server has finished the command here, but the game hasn't got the answer.
            if (request.field("c") == diesAfter)
                ::raise(SIGKILL);
            // The command took effect and only its answer is spoilt. Clearing `lost` first lets
            // the repeated request through.
            if (request.field("c") == lost) {
                lost = nothing;
                answer.status = 0;
            }
            return answer;
        });
        Scene::setContent([] { Template::load("scene")->make(); });
        Scene::load();
        ASSERT_TRUE(player->until("contextWelcome", 30)) << player->tree();
        player->step(1);
    }
    void end() {
        Scene::clear();
        Folder::persistent().remove("nothing"); // returns when the disk has everything
        // Makes the next `start` in this process begin like a new one, with nothing remembered
        // outside the files.
        StaticState::resetAll();
        player.reset();
    }

    // The code of the answer, once it is there; -1 when ten seconds bring none.
    template <class Command, class... Arguments> int ask(const Arguments &...arguments) {
        const auto code = std::make_shared<int>(-1); // the answer may come after the wait
        Command(arguments..., [code, this](const ServerRequest::Ref &request) {
            *code = request->code();
            // Answers that name a game update `game`, and `win` and `lose` put it into their
            // reports, so a test can report the same game twice by calling `win` twice.
            if (request->parsed().map().has("started"))
                game = convert::toText(request->parsed()["started"]);
        });
        for (int i = 0; *code == -1 && i < 100; ++i)
            player->step(0.1);
        return *code;
    }
    int win(int coins) {
        player->step(3); // or the server wouldn't believe it
        return ask<Server::GameAfterWin>(
            GameResult{.points = 12000, .cardsRemaining = 3, .coinsFound = coins, .started = game});
    }
    int lose(int coins) {
        player->step(3);
        return ask<Server::GameAfterLoss>(
            GameResult{.points = 500, .lossReason = 1, .coinsFound = coins, .started = game});
    }

    static int number(const char *rowSet, const char *key, const char *column) {
        const auto row = (*Game::Me())[rowSet]->get({key});
        // A missing row gives -1, so that it can't be mistaken for an amount of 0.
        return row ? row->getInt(column) : -1;
    }
    // Coins, undos, wins and streak: what the player sees, which must be what the server has.
    std::string belongings() {
        const auto list = [] {
            return std::to_string(number("currencies", "2", "amount")) + " coins, " +
                   std::to_string(number("power_ups", "10", "amount")) + " undos, " +
                   std::to_string(number("stats", "wins", "c")) + " wins, " +
                   std::to_string(number("users", "", "streak")) + " in a row";
        };
        // The first list is what the game has reckoned by itself, the second what it holds after
        // GetMe has brought the server's rows. Each call thus also checks that the two agree.
        const std::string seen = list();
        EXPECT_EQ(ask<ServerBase::GetMe>(), 1);
        EXPECT_EQ(list(), seen);
        return seen;
    }

    gameserver::GameServer::Setup secondWindow() const {
        // Opens the same players.db as the running game, as another window on this device would.
        return {.assets = Folder::resources().path("gameserver"),
                .players = folder + "/players.db",
                .signature = Client::signature,
                .chat = "",
                .isInsideGame = true};
    }

    // Beside the program, so that a process that a test starts finds it too.
    std::string folder = Folder::installation().path(std::string("wholeGame") +
                                                     testing::UnitTest::GetInstance()->current_test_info()->name());
    // A test that plays elsewhere has to change this together with Config::setServer, and before
    // `start`, since the server is registered under this name.
    std::string host = Config::HostName;
    std::optional<Driver> player;
    std::string game; // what the server calls the newest
    static constexpr const char *nothing = "nothing";
    std::string astray = nothing;    // that command doesn't reach the server the first time
    std::string lost = nothing;      // the next answer to that command never arrives
    std::string diesAfter = nothing; // the process, when that command is done and nobody knows yet
};

} // namespace

TEST_F(WholeGameTest, PaysEachGameOnce) {
    start();
    EXPECT_EQ(belongings(), "200 coins, 5 undos, 0 wins, 0 in a row");
    EXPECT_EQ(ask<Server::GameBefore>(), 1);
    EXPECT_EQ(ask<Server::GamePowerupUse>(10, 1), 1);
    EXPECT_EQ(belongings(), "200 coins, 4 undos, 0 wins, 0 in a row");
    lost = "GameAfterWin";
    EXPECT_EQ(win(45), 1);
    EXPECT_EQ(lost, nothing) << "the answer got lost, and the game asked again";
    // The win reached the server twice and was paid once: 200 + 45 = 245.
    EXPECT_EQ(belongings(), "245 coins, 4 undos, 1 wins, 1 in a row");
    EXPECT_EQ(win(45), AnswerCode::Claimed) << "it was counted";

    EXPECT_EQ(ask<Server::GameBefore>(), 1);
    lost = "GameAfterLoss";
    EXPECT_EQ(lose(-30), 1);
    // A loss that is repeated takes its coins once as well: 245 - 30 = 215, and the streak ends.
    EXPECT_EQ(belongings(), "215 coins, 4 undos, 1 wins, 0 in a row");

    // Undos are bought for coins when there are none left; whoever gives up has to pay them.
    EXPECT_EQ(ask<Server::GameBefore>(), 1);
    for (int i = 0; i < 4; ++i)
        ask<Server::GamePowerupUse>(10, 1);
    // All undos are used up, so this one is on credit. Its answer gets lost too, and the repeated
    // request must not add a second undo to the debt.
    lost = "GamePowerupUse";
    EXPECT_EQ(ask<Server::GamePowerupUse>(10, 1), 1);
    EXPECT_EQ(belongings(), "215 coins, 0 undos, 1 wins, 0 in a row");
    lost = "GameQuit";
    EXPECT_EQ(ask<Server::GameQuit>(0, 0, 0, 0, 0, 1, 0, 0, game), 1);
    // The one undo on credit costs 10 coins, 215 - 10 = 205. Had either repeated command counted
    // twice, less would be left.
    EXPECT_EQ(belongings(), "205 coins, 0 undos, 1 wins, 0 in a row");
}

TEST_F(WholeGameTest, PaysThePrizesOfAGameAlsoWhenOneReportGoesAstray) {
    start();
    ask<Server::GameBefore>();
    ServerBase::Null{nullptr}; // what follows has to wait for it
    astray = "GamePhase1Prize";
    // Nobody waits for this answer, so the win is reported while the prize is still under way. The
    // prize has to be sent again and still count for the game that the win closes.
    Server::GamePhase1Prize(1, nullptr);
    EXPECT_EQ(win(45), 1);
    EXPECT_EQ(astray, nothing);
    player->step(1);
    EXPECT_EQ(number("currencies", "7", "amount"), 1);
}

// A process that ends in the middle of a command has done all of it or nothing.
TEST_F(WholeGameTest, SurvivesItsOwnDeath) {
    // GoogleTest then runs the program anew for the death test instead of only forking this
    // process.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The first game is paid as usual. In the second the process dies while the server is still at
    // work, or, with `isDone`, after the win is done and before the answer arrives.
    const auto playTwice = [&](bool isDone) {
        start();
        ask<Server::GameBefore>();
        win(40);
        ask<Server::GameBefore>();
        if (isDone)
            diesAfter = "GameAfterWin";
        // Both commands are one transaction, and the server prints the report in the middle of it.
        Config::setBatchServerRequests(true);
        log::listen([](const std::string &text, const auto &, auto) {
            if (text.find("last words") != std::string::npos)
                ::raise(SIGKILL);
        });
        if (!isDone)
            nextFrame([] { ServerBase::ErrorLog("last words", 0, {}, nullptr); });
        win(100);
    };
    EXPECT_EXIT(playTwice(false), testing::KilledBySignal(SIGKILL), "");
    start();
    // 200 + 40: the interrupted win has left no trace, so its game is still open and can be paid
    // below.
    EXPECT_EQ(belongings(), "240 coins, 5 undos, 1 wins, 1 in a row");
    EXPECT_EQ(win(100), 1) << "the game still waits for its pay";
    EXPECT_EQ(belongings(), "340 coins, 5 undos, 2 wins, 2 in a row");
    end();

    // The second case starts from a new player again, or its sums would go on from 340.
    fs::remove_all(folder);
    EXPECT_EXIT(playTwice(true), testing::KilledBySignal(SIGKILL), "");
    start();
    // 200 + 40 + 100: the win was kept although its answer never arrived, so reporting it again
    // brings nothing.
    EXPECT_EQ(belongings(), "340 coins, 5 undos, 2 wins, 2 in a row");
    EXPECT_EQ(win(100), 0) << "it was paid";
}

TEST_F(WholeGameTest, StartsWithAnyDamagedFile) {
    start();
    ask<Server::GameBefore>();
    win(45);
    player->step(1);
    end();
    std::vector<std::string> files;
    for (const auto &entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            files.push_back(fs::relative(entry.path(), folder));
    // Lies beside the folder and not in it, so it survives when the folder is deleted and restored
    // for each case.
    const std::string sound = folder + ".sound";
    fs::remove_all(sound);
    fs::copy(folder, sound, fs::copy_options::recursive);
    // Each file is damaged alone, once emptied and once holding JSON that breaks off.
    for (const std::string &file : files)
        for (const std::string damage : {"", "\x01{\"rubbish\": ["}) {
            SCOPED_TRACE(file + " holds \"" + damage + "\"");
            fs::remove_all(folder);
            fs::copy(sound, folder, fs::copy_options::recursive);
            // Opening the stream cuts the file to nothing, so an empty `damage` leaves an empty
            // file.
            std::ofstream(fs::path(folder) / file, std::ios::binary) << damage;
            start();
            EXPECT_EQ(Game::Me()->id(), "1001");
            const bool hasPlayers = file != "players.db";
            // Only the loss of players.db may cost the player anything: a new player then starts
            // with 200 coins and gets the same number, 1001. With another file damaged, 200 + 45
            // are still there.
            EXPECT_EQ(number("currencies", "2", "amount"), hasPlayers ? 245 : 200);
            end();
        }
    fs::remove_all(sound);
}

TEST_F(WholeGameTest, StartsOnAFullDisk) {
    for (const rlim_t room : {0, 5000, 20000}) {
        SCOPED_TRACE(room);
        start();
        EXPECT_EQ(fs::status(folder + "/players.db").permissions(), fs::perms::owner_read | fs::perms::owner_write);
        ask<Server::GameBefore>();
        win(45);
        end();
        // An optional, so that the disk can get room again in the middle of a run.
        std::optional<FullDisk> full(std::in_place, room);
        start();
        EXPECT_EQ(belongings(), "245 coins, 5 undos, 1 wins, 1 in a row");
        // A little room may let some commands through before one can't be saved. With no room at
        // all even the first must fail, which the check inside the loop makes sure of.
        while (ask<Server::GameBefore>() == 1)
            EXPECT_GT(room, 0) << "what can't be kept isn't done";
        ASSERT_TRUE(player->until("modalNoRoom"));

        // The player makes room, and goes on in the same run.
        full.reset();
        player->tap("retry");
        // The retry has to send the waiting GameBefore again, or there would be no game for this
        // win to close.
        EXPECT_EQ(win(45), 1);
        end();
        start();
        // Read after a new start, so the 245 + 45 coins come from the file and not from memory.
        EXPECT_EQ(belongings(), "290 coins, 5 undos, 2 wins, 2 in a row");
        end();
        fs::remove_all(folder);
    }
}

TEST_F(WholeGameTest, KeepsAPlayerWhoCameFirstOnAFullDisk) {
    for (const rlim_t room : {0, 5000, 20000, 50000}) {
        SCOPED_TRACE(room);
        {
            // The disk is full only while the game starts. The new player can't be saved at that
            // time, and has to reach the file later, with the first things that can be kept.
            const FullDisk full(room);
            start();
        }
        ask<Server::GameBefore>();
        EXPECT_EQ(win(45), 1);
        end();
        start();
        EXPECT_EQ(belongings(), "245 coins, 5 undos, 1 wins, 1 in a row");
        end();
        fs::remove_all(folder);
    }
}

TEST_F(WholeGameTest, PaysAGameOnceThoughTheDiskFillsUpInIt) {
    start();
    ask<Server::GameBefore>();
    {
        const FullDisk full;
        // -1 means that no answer came at all: the game holds the report back and asks the player
        // for room, instead of taking the win as refused.
        EXPECT_EQ(win(45), -1);
        ASSERT_TRUE(player->until("modalNoRoom"));
    }
    player->tap("retry");
    player->step(1);
    // The held report was sent again after the retry and paid once, 200 + 45.
    EXPECT_EQ(belongings(), "245 coins, 5 undos, 1 wins, 1 in a row");
}

TEST_F(WholeGameTest, TellsWhenATownCanSaveNothing) {
    Config::setServer("http://friends.example:8080");
    // Config::setServer takes the whole address, the network only the host and port; both must
    // name the same server.
    host = "friends.example:8080";
    start();
    ask<Server::GameBefore>();
    {
        const FullDisk full;
        EXPECT_EQ(win(45), -1);
        // The disk that is full belongs to the town's server and not to the player, so another
        // message appears than for a game on this device.
        ASSERT_TRUE(player->until("modalFullTown"));
    }
    player->tap("retry");
    player->step(1);
    EXPECT_EQ(belongings(), "245 coins, 5 undos, 1 wins, 1 in a row");
}

// The player makes room and starts the game anew, while the old window still waits.
TEST_F(WholeGameTest, AWindowThatWaitedForRoomTakesNothingFromTheNextOne) {
    start();
    ask<Server::GameBefore>();
    {
        const FullDisk full;
        EXPECT_EQ(win(45), -1);
        ASSERT_TRUE(player->until("modalNoRoom"));
    }
    gameserver::GameServer server(secondWindow());
    Client next(server);
    // This client plays as the same player from the same database while the first window still
    // holds its unpaid report of 45 coins.
    next.start();
    next.report("GameAfterWin", {{"coinsFound", "45"}}); // which the device has kept
    next.ask("GameBefore");
    next.report("GameAfterWin", {{"coinsFound", "100"}});
    // Opens a third game, which must still be open after the old window has sent its report.
    next.ask("GameBefore");
    {
        const FullDisk fullAgain;
        player->tap("retry");
        player->step(30);
        // The retry finds the disk full once more, so the old window has to ask again and keep its
        // report.
        ASSERT_TRUE(player->until("modalNoRoom"));
    }
    player->tap("retry");
    player->step(1);
    // 200 + 45 + 100: the late report adds nothing to what the second window was paid for that
    // game.
    EXPECT_EQ(belongings(), "345 coins, 5 undos, 2 wins, 2 in a row") << "the old report was paid already";
    EXPECT_EQ(next.report("GameAfterWin", {{"coinsFound", "10"}})["code"].integer(), 1) << "it was still being played";
}

TEST_F(WholeGameTest, ASecondWindowThatStartsOnAFullDiskGoesOnOnceThereIsRoom) {
    start();
    ask<Server::GameBefore>();
    win(45);
    std::optional<FullDisk> full(std::in_place);
    gameserver::GameServer server(secondWindow());
    Client second(server);
    second.start();
    // Starting and reading work without room; the coins come from what the first window saved.
    EXPECT_EQ(second.coins(), 245);
    full.reset();
    // The same server takes commands again as soon as there is room, without a new start.
    EXPECT_EQ(second.ask("GameBefore")["code"].integer(), 1);
}

TEST_F(WholeGameTest, TopsACurrencyUpOnceThePlayerAgrees) {
    start();
    std::string ends;
    const auto agreeTo = [&](int refills) {
        // The price is a condition on a cell: the amount in row 10 of the currencies has to be at
        // least `refills`.
        const ValueMap price{{"type", "cell"},     {"rowSet", "currencies"}, {"rowKey", "10"},
                             {"column", "amount"}, {"operator", ">="},       {"target", refills}};
        // The first callback notes that the price was met, the second that it wasn't, so `ends`
        // also shows if one is called twice.
        const ResolveML resolution(
            MarrowenML::Make(ValueList{price}), [&] { ends += '+'; }, [&] { ends += '-'; });
        MonoModal::CloseAll();
        ends.clear(); // the closed question has counted as a no
        resolution.topUpConfirm();
        player->step(1);
        MonoModal::CloseAll(); // the message that the gems don't suffice
        return ends + " " + std::to_string(number("currencies", "10", "amount")) + " refills, " +
               std::to_string(number("currencies", "1", "amount")) + " gems";
    };
    EXPECT_EQ(agreeTo(1), "+ 1 refills, 12 gems");
    EXPECT_EQ(agreeTo(2), "- 1 refills, 12 gems") << "the gems don't suffice, and none were bought";
    ResolveML::topUpRules() = ResolveML::TopUpRules::FillGap;
    // FillGap buys only what is missing: with 1 refill there and 2 wanted, one is bought, for 12 -
    // 4 = 8 gems.
    EXPECT_EQ(agreeTo(2), "+ 2 refills, 4 gems");
    (*Game::Me())["currencies"]->get({1})->set("amount", 100);
    // The 100 gems were set only in the game's own rows, so it tries to buy. The server refuses,
    // and the game shows the true 4 gems again.
    EXPECT_EQ(agreeTo(12), "- 2 refills, 4 gems") << "the server knows better";
}

TEST_F(WholeGameTest, PlaysOnAnotherServer) {
    EXPECT_FALSE(Config::setServer("friends.example"));
    EXPECT_TRUE(Config::setServer("http://friends.example:8080/"));
    host = "friends.example:8080";
    start();
    EXPECT_EQ(Game::Me()->id(), "1001");
    EXPECT_EQ(Config::ArtFolder(), "http://friends.example:8080/clients/art/");
}

// Its window was killed, or still stands there.
TEST_F(WholeGameTest, ANewGameLeavesTheWinThatAnotherWindowHasYetToReport) {
    start();
    ask<Server::GameBefore>();
    player->step(3);
    ValueMap form;
    // Builds by hand the file that another window leaves for a win it couldn't report: the command
    // and its form, under the player's number.
    for (const auto &[key, value] : Server::GameAfterWin::Form({.coinsFound = 40, .started = game}))
        form.set(key, value);
    DeviceFile::write("unreported/1001.json", {{"command", "GameAfterWin"}, {"form", form}});
    Game::Singleton()->reloadScene("contextPlay");
    ASSERT_TRUE(player->until("modalPreGameInfo"));
    // Starting a new game first sends the report that was found, so its 40 coins are paid before
    // the old game is replaced.
    EXPECT_EQ(belongings(), "240 coins, 5 undos, 1 wins, 1 in a row");
}

// The first player of every server has the same number.
TEST_F(WholeGameTest, ReportsAKilledGameOnlyToItsOwnServer) {
    start();
    ask<Server::GameBefore>();
    // Kept while playing on the device's own server, and the run ends before the report is sent.
    KeptReport::keep("GameAfterWin", Server::GameAfterWin::Form({.coinsFound = 40, .started = game}));
    end();
    Config::setServer("http://friends.example:8080");
    host = "friends.example:8080";
    start();
    // Player 1001 of the other server is somebody else, so the report has to stay where it is and
    // pay nothing here.
    EXPECT_EQ(belongings(), "200 coins, 5 undos, 0 wins, 0 in a row");
    end();
    host = Config::HostName;
    start();
    // Back on the first server the report is still there and is paid, 200 + 40.
    EXPECT_EQ(belongings(), "240 coins, 5 undos, 1 wins, 1 in a row");
}

TEST_F(WholeGameTest, StartsWithoutAFolder) {
    folder = "/proc/pellwick"; // where nobody can make files
    start();
    // Nothing can be saved here, but the game starts all the same, with the belongings of a new
    // player.
    EXPECT_EQ(belongings(), "200 coins, 5 undos, 0 wins, 0 in a row");
}
