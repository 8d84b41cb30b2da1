// The programs that users start, as they start them: the game in a window, played with the mouse by what the screen
// shows, and the game server, over the network.
#include "engine/device/Folder.h"
#include "tests/programs/Desktop.h"
#include "tests/support/Certificate.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <arpa/inet.h>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

class ProgramsTest : public testing::Test {
protected:
    ProgramsTest() {
        char made[] = "/tmp/pellwick-programs-XXXXXX";
        home = ::mkdtemp(made);
    }
    ~ProgramsTest() override { fs::remove_all(home); }

    std::string write(const std::string &name, const std::string &text) const {
        std::ofstream(home + "/" + name) << text;
        return home + "/" + name;
    }

    // Looks at the screen until it shows what is waited for.
    template <class Condition> static bool soon(Condition condition) {
        const auto end = std::chrono::steady_clock::now() + Process::patience;
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return true;
    }

    // Runs the game server, and plays on it: usually as a new player who signs in, as far as the first game.
    void
    serve(const std::string &scheme, const std::vector<std::string> &options, const Process::Environment &client,
          const std::string &play = "until buttonGuest\ntap buttonGuest\ntap buttonAccept\nuntil modalPreGameInfo") {
        std::vector<std::string> words{"gameserver", "--port", freePort(), "--players", home + "/players.db"};
        words.insert(words.end(), options.begin(), options.end());
        Process server(words, {{"XDG_DATA_HOME", home}});
        const std::string address = scheme + "://localhost:" + words[2];
        ASSERT_TRUE(server.prints("players connect to " + address)) << server.printed();
        Process player({"stage", "--server", address, write("player.txt", play)}, client);
        EXPECT_EQ(player.end(), 0) << player.printed();
        EXPECT_TRUE(server.isRunning()) << server.printed();
    }

    std::string home; // a folder that goes with the test

    // The server wants to be told. Nobody else is given the same one for a while.
    static std::string freePort() {
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{
            .sin_family = AF_INET, .sin_port = 0, .sin_addr = {::inet_addr("127.0.0.1")}, .sin_zero = {}};
        socklen_t length = sizeof address;
        ::bind(socket, reinterpret_cast<sockaddr *>(&address), length);
        ::getsockname(socket, reinterpret_cast<sockaddr *>(&address), &length);
        ::close(socket);
        return std::to_string(ntohs(address.sin_port));
    }
};

// The one button of a screen that goes on.
std::vector<Desktop::Shape> greenButtons(const Desktop &desktop) {
    auto shapes = desktop.find([](Desktop::Colour colour) {
        return colour.green > 130 && colour.green > colour.red + 50 && colour.green > colour.blue + 50;
    });
    std::erase_if(shapes, [](const Desktop::Shape &shape) { return shape.size().x < 200 || shape.size().y < 60; });
    return shapes;
}

// Those that lie face up on the table, above the piles.
std::vector<Desktop::Shape> cardsOnTable(const Desktop &desktop) {
    auto shapes = desktop.find([](Desktop::Colour colour) {
        return std::min({colour.red, colour.green, colour.blue}) > 235;
    });
    std::erase_if(shapes, [](const Desktop::Shape &shape) {
        return shape.size().x < 100 || shape.size().x > 200 || shape.size().y < 160 || shape.high.y > 600;
    });
    return shapes;
}

} // namespace

TEST_F(ProgramsTest, TheGameIsPlayedWithTheMouse) {
    const std::string device = home + "/pellwick", screen = home + "/screen";
    fs::create_directory(screen);
    // Three cards are all of that level, and each fits on the one to its left.
    Process before({"stage", "--data", device, "--level", "914", write("before.txt", "wait 1")});
    ASSERT_EQ(before.end(), 0) << before.printed();

    const Desktop desktop(screen);
    const char *const sanitizer = std::getenv("ASAN_OPTIONS");
    Process game({"pellwick"}, {{"DISPLAY", desktop.name()},
                                {"XDG_DATA_HOME", home},
                                {"SDL_VIDEODRIVER", ""},
                                // With a display, the system's libraries leak what they keep for it.
                                {"ASAN_OPTIONS", (sanitizer ? sanitizer : "") + std::string(":detect_leaks=0")}});
    ASSERT_TRUE(soon([&] {
        if (const auto buttons = greenButtons(desktop); !buttons.empty())
            desktop.click(buttons.front().centre());
        return cardsOnTable(desktop).size() == 3 || !game.isRunning();
    }));
    ASSERT_TRUE(game.isRunning()) << game.printed();
    // Cards that fly hide others, so what counts is the button that a player sees only after a game.
    EXPECT_TRUE(soon([&] {
        if (const auto cards = cardsOnTable(desktop); !cards.empty())
            desktop.click(cards.front().centre());
        return !greenButtons(desktop).empty();
    }));
    desktop.closeWindow();
    EXPECT_EQ(game.end(), 0) << game.printed();
    EXPECT_FALSE(fs::exists(device + "/players.db-wal")) << "a home that can only be read then shows the player";

    Process after({"stage", "--data", device, "--template", "contexts/contextMain",
                   write("after.txt", "wait 2\nrow stats wins c = 1")});
    EXPECT_EQ(after.end(), 0) << after.printed();
}

TEST_F(ProgramsTest, ASignalEndsTheStageAfterItHasDrawn) {
    Process stage({"stage", "--pictures", home, "--data", home + "/player", "--template", "dev/gallery",
                   write("picture.txt", "shot gallery.png\ntree\nwait 100000")});
    ASSERT_TRUE(stage.nextLine());
    stage.send(SIGTERM);
    EXPECT_EQ(stage.end(), -1) << stage.printed();
    EXPECT_FALSE(stage.isRunning());
}

TEST_F(ProgramsTest, TheGameServerHasAPlayer) {
    serve("http", {}, {});
}

TEST_F(ProgramsTest, TheGameServerTellsPlayersItsNameHoweverThatWasGiven) {
    for (const auto &[given, host] : {std::pair{"http://town.example", "town.example"},
                                      {"town.example:8080", "town.example"},
                                      {"https://[2001:db8::1]:8080/", "[2001:db8::1]"},
                                      {"::1", "[::1]"}}) {
        const std::string port = freePort();
        Process server({"gameserver", "--port", port, "--players", home + "/players.db", "--host", given},
                       {{"XDG_DATA_HOME", home}});
        EXPECT_TRUE(server.prints("players connect to http://" + std::string(host) + ":" + port)) << server.printed();
    }
}

TEST_F(ProgramsTest, TheGameServerRefusesOptionsThatLackAName) {
    for (const auto &[option, given, complaint] : {std::tuple{"--host", "", "\"\" has no name"},
                                                   {"--host", "http://", "\"http://\" has no name"},
                                                   {"--host", "[]:8080", "\"[]:8080\" has no name"},
                                                   {"--players", "", "--players needs the name of a file"}}) {
        Process server({"gameserver", "--port", freePort(), option, given}, {{"XDG_DATA_HOME", home}});
        EXPECT_TRUE(server.prints(complaint)) << server.printed();
        EXPECT_EQ(server.end(), 1);
    }
}

TEST_F(ProgramsTest, AGameServerThatIsStoppedLeavesNothingBesideThePlayersFile) {
    struct Case {
        const char *starter;
        int ignored, signal, again; // 0 is no signal
    };
    const std::string program = engine::Folder::installation().path("gameserver"), changes = home + "/players.db-wal";
    for (const auto &[starter, ignored, signal, again] : {Case{"env", 0, SIGINT, 0},
                                                          {"env", 0, SIGTERM, SIGTERM},
                                                          {"env", 0, SIGHUP, SIGHUP}, // as a closed terminal does
                                                          {"nohup", SIGHUP, SIGTERM, 0}}) {
        Process server({starter, program, "--port", freePort(), "--players", home + "/players.db"},
                       {{"XDG_DATA_HOME", home}});
        ASSERT_TRUE(server.prints("players connect to")) << server.printed();
        server.send(ignored);
        EXPECT_EQ(server.printed().find("stopping"), std::string::npos);
        EXPECT_TRUE(fs::exists(changes));
        server.send(signal);
        server.send(again);
        EXPECT_EQ(server.end(), 0) << server.printed();
        EXPECT_FALSE(fs::exists(changes));
    }
}

TEST_F(ProgramsTest, AGameServerThatStillOpensThePlayersFileEndsAtOnce) {
    const std::string players = write("players.db", "");
    fs::permissions(players, fs::perms::owner_all);
    const int file = ::open(players.c_str(), O_RDWR | O_CLOEXEC);
    struct flock all = {};
    all.l_type = F_WRLCK;
    ASSERT_EQ(::fcntl(file, F_SETLK, &all), 0); // the server waits for whoever has it
    Process server({"gameserver", "--port", freePort(), "--players", players}, {{"XDG_DATA_HOME", home}});
    ASSERT_TRUE(soon([&] { return fs::status(players).permissions() != fs::perms::owner_all; })) << "it opens it";
    server.send(SIGTERM);
    EXPECT_EQ(server.end(), -1) << server.printed();
    ::close(file);
}

TEST_F(ProgramsTest, TheGameServerHasAPlayerOverHttps) {
    const Certificate certificate;
    const std::string file = write("certificate.pem", certificate.text);
    const std::vector<std::string> secure{"--certificate", file, "--key", write("key.pem", certificate.key)};
    serve("https", secure, {{"SSL_CERT_FILE", file}});
    serve("https", secure, {}, "until modalUnknownTown 60"); // a friend who hasn't got the file
}
