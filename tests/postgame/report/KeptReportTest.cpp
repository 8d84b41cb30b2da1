/*
 * Checks the report of a won game that is kept on disk until it is forgotten or sent: repeated
 * tries while the disk refuses, a last one on exit, and care for what other windows have kept.
 * keep goes through KeptReport, keepInAnotherWindow writes the same file directly, and onDisk
 * reads it back. As they share one file, the order of the calls decides what is found there.
 */
#include "postgame/report/KeptReport.h"

#include "data/rows/DeviceFile.h"
#include "engine/value/Convert.h"
#include "tests/support/RefusingDisk.h"
#include "tests/support/ServerTest.h"

#include <filesystem>

using namespace engine;

namespace {

class KeptReportTest : public ServerTest {
protected:
    static constexpr const char *file = "unreported/7.json";

    static void keep(const std::string &game, const std::string &coins) {
        KeptReport::keep("GameAfterWin", {{"coinsFound", coins}, {"started", game}});
    }
    // Goes past KeptReport, so this process does not know the game as its own. The form has no
    // coins, hence texts such as "110:  coins".
    static void keepInAnotherWindow(const std::string &game) {
        DeviceFile::write(file, {{"command", "GameAfterWin"}, {"form", ValueMap{{"started", game}}}});
    }
    // Such as "100: 40 coins".
    static std::string onDisk() {
        // A missing file gives empty texts, so ":  coins" stands for no report.
        const Value form = DeviceFile::read(file)["form"];
        return convert::toText(form["started"]) + ": " + convert::toText(form["coinsFound"]) + " coins";
    }
};

TEST_F(KeptReportTest, IsNotedUntilTheDiskHasIt) {
    keep("100", "40");
    EXPECT_EQ(onDisk(), "100: 40 coins");
    {
        // The disk refuses until the end of this block. The older 40 coins must survive the failed
        // tries.
        const RefusingDisk disk;
        keep("100", "45");
        play(6);
        EXPECT_EQ(onDisk(), "100: 40 coins");
    }
    // No new keep is needed: the waiting report of 45 coins is written by a later try.
    play(6);
    EXPECT_EQ(onDisk(), "100: 45 coins");
    KeptReport::forget("100");
    play(6);
    EXPECT_EQ(onDisk(), ":  coins");
}

TEST_F(KeptReportTest, GetsALastTryWhenTheGameIsClosed) {
    // In this style GoogleTest runs the program anew for the child process instead of continuing
    // in a bare fork, which suits a program with threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const std::string folder = Folder::installation().path("reportOfAClosedGame");
    const auto winAndClose = [&] {
        Folder::setPersistent(folder);
        {
            // A block of its own, because std::exit does not destroy local objects. Without it the
            // disk would still refuse during the last try.
            const RefusingDisk disk;
            keep("100", "40");
            EXPECT_EQ(onDisk(), ":  coins");
        }
        std::exit(0);
    };
    EXPECT_EXIT(winAndClose(), testing::ExitedWithCode(0), "");
    // The child had its own copy of this setting, so the parent has to choose the folder again to
    // read what was written.
    Folder::setPersistent(folder);
    EXPECT_EQ(onDisk(), "100: 40 coins");
    std::filesystem::remove_all(folder);
}

TEST_F(KeptReportTest, LeavesWhatAnotherWindowHasKeptOfALaterGame) {
    keepInAnotherWindow("90");
    {
        const RefusingDisk disk;
        keep("100", "40");
        onDisk();
    }
    // Game 110 started later than the waiting 100. Neither the next try, nor keeping 100 again,
    // nor forgetting it may touch that report.
    keepInAnotherWindow("110");
    play(6);
    keep("100", "45");
    KeptReport::forget("100");
    EXPECT_EQ(onDisk(), "110:  coins");
    // A game later than 110 may replace it.
    keep("120", "5");
    EXPECT_EQ(onDisk(), "120: 5 coins");
}

TEST_F(KeptReportTest, IsSentByOtherWindowsAlone) {
    keep("100", "40");
    int ends = 0;
    KeptReport::send([&] { ++ends; });
    // For a report of this window's own game send calls back at once and sends no command.
    EXPECT_EQ(ends, 1) << "this window reports it itself";
    EXPECT_EQ(commands(), "");

    keepInAnotherWindow("110");
    KeptReport::send([&] { ++ends; });
    play(0.5);
    // The other window's report goes to the server first, and the callback follows. Afterwards it
    // is gone, so the third send again ends at once.
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(commands(), "GameAfterWin");
    KeptReport::send([&] { ++ends; });
    EXPECT_EQ(ends, 3) << "nothing is left";
}

} // namespace
