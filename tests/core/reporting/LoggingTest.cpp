/*
 * Checks who gets the game's log lines and how they are written. A listener collects each line
 * behind the number of its level, so one comparison covers level, text and order.
 */
#include "core/reporting/Logging.h"

#include "tests/support/ServerTest.h"

using namespace engine;

TEST(LoggingTest, StaysSilentWithoutAPlayer) {
    EXPECT_FALSE(Helpers::isLogged(Helpers::LogServer));
}

using PlayersLogTest = ServerTest;

TEST_F(PlayersLogTest, IsPrintedForThoseWhoWishIt) {
    std::vector<std::string> lines;
    log::listen([&](const std::string &text, const std::string &, LogLevel level) {
        lines.push_back(std::to_string(int(level)) + text);
    });
    // Each pass logs before it sets its column, so "silence" is still swallowed with verbose_all
    // set. Only verbose, set last, lets the lines below through.
    for (const char *wish : {"", "verbose_all", "verbose"}) {
        Helpers::LogError("silence");
        row()->set(wish, 1);
    }
    Helpers::LogFormat("{0} of {1}", {3, "5"});
    Helpers::LogWarningFormat("{7}", {});
    Helpers::LogErrorFormat("no {0}", {"hat"});
    Helpers::Dump({{"a", 1}});
    EXPECT_TRUE(Helpers::NullCheck(nullptr, "Hat"));
    Helpers::LogError("");
    EXPECT_EQ(lines, (std::vector<std::string>{"33 of 5", "2{7}", "0no hat", "3a :: 1", "3Hat is null!", "0"}));

    lines.clear();
    // The ü takes two bytes, so the first piece has 1023 characters but 1024 bytes: pieces are
    // measured in characters and no letter is torn apart.
    Helpers::LogLongString(std::string(1022, 'x') + "üz");
    EXPECT_EQ(lines, (std::vector<std::string>{"3" + std::string(1022, 'x') + "ü", "3z"})) << "in pieces of 1023";
}
