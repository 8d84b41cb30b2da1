// The programs that users start, as they start them: the game in a window, played with the mouse by what the screen
// shows, and the game server, over the network.
#include "tests/programs/Desktop.h"
#include "tests/support/Certificate.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <arpa/inet.h>
#include <chrono>
#include <cstdlib>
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
    template <class Condition> static bool soon(Condition condition, int seconds = 60) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return true;
    }

    // Runs the game server, and signs a new player in on it, as far as the first game.
    void serve(const std::string &scheme, const std::vector<std::string> &options, const Process::Environment &client) {
        std::vector<std::string> words{"gameserver", "--port", freePort(), "--players", home + "/players.db"};
        words.insert(words.end(), options.begin(), options.end());
        Process server(words, {{"XDG_DATA_HOME", home}});
        const std::string address = scheme + "://localhost:" + words[2];
        ASSERT_TRUE(server.prints("players connect to " + address)) << server.printed();
        const std::string script =
            write("newPlayer.txt", "until buttonGuest\ntap buttonGuest\ntap buttonAccept\nuntil modalPreGameInfo\n");
        Process player({"stage", "--server", address, script}, client);
        EXPECT_EQ(player.end(), 0) << player.printed();
        EXPECT_TRUE(server.isRunning()) << server.printed();
    }

    std::string home; // a folder that goes with the test

private:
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
    // Three cards lie on that level's table, and each fits on the one before.
    Process stage({"stage", "--data", home + "/pellwick", "--level", "902", write("begin.txt", "wait 1")});
    ASSERT_EQ(stage.end(), 0) << stage.printed();

    const Desktop desktop;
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
    for (std::size_t left = 3; left > 0; --left) {
        ASSERT_TRUE(soon([&] {
            if (cardsOnTable(desktop).size() == left) // until the deal is over, a click does nothing
                desktop.click(cardsOnTable(desktop).front().centre());
            return cardsOnTable(desktop).size() < left;
        })) << left;
    }
    desktop.closeWindow();
    EXPECT_EQ(game.end(), 0) << game.printed();
}

TEST_F(ProgramsTest, TheGameServerHasAPlayer) {
    serve("http", {}, {});
}

TEST_F(ProgramsTest, TheGameServerHasAPlayerOverHttps) {
    const Certificate certificate;
    const std::string file = write("certificate.pem", certificate.text);
    serve("https", {"--certificate", file, "--key", write("key.pem", certificate.key)}, {{"SSL_CERT_FILE", file}});
}
