/*
 * Checks the files of a Folder: their content and age, the limits of its paths, and what is left
 * after a full disk, a killed process or a second window. Writing goes through a draft called
 * save.new, which is renamed over the file when complete. Part of the work is done in the
 * background, and a read or exists waits for it, so several of these calls are there for the order
 * and not only for their result.
 */
#include "engine/device/Folder.h"
#include "tests/support/EngineTest.h"

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/file.h>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>

using namespace engine;

class FolderTest : public EngineTest {
protected:
    const Folder &folder = Folder::persistent();
};

TEST_F(FolderTest, KeepsFilesAndTheirAges) {
    EXPECT_FALSE(folder.read("a/b/rows.json"));
    // The length is given because the text has a zero byte in it, where a plain literal would end
    // after 13 bytes.
    const std::string bytes("first\r\nsecond\0third", 19);
    ASSERT_TRUE(folder.write("a/b/rows.json", bytes));
    EXPECT_EQ(folder.read("a/b/rows.json"), bytes);
    // The slash in front is ignored, and the carriage return doesn't belong to the line.
    EXPECT_EQ(folder.firstLine("/a/b/rows.json"), "first");
    EXPECT_TRUE(folder.exists("a/b/"));
    clock.step(604'800);
    EXPECT_NEAR(clock.utc() - *folder.lastWriteTime("a/b/rows.json"), 604'800, 0.001);
    EXPECT_FALSE(folder.read("a/b")) << "a folder is no file";
    folder.remove("a");
    EXPECT_FALSE(folder.exists("a"));
}

TEST_F(FolderTest, ReachesNothingOutside) {
    ASSERT_TRUE(folder.write("inside/file", "mine"));
    const Folder inside(folder.path("inside"));
    ASSERT_TRUE(folder.write("file", "not mine"));
    using namespace std::string_view_literals;
    // The suffix sv keeps the zero byte and what follows it. Cut off there, the last path would be
    // a harmless "file".
    for (const std::string_view path : {"../file"sv, "x/../../file"sv, ".."sv, "file\0/../../file"sv}) {
        EXPECT_FALSE(inside.exists(path));
        EXPECT_FALSE(inside.read(path));
        EXPECT_FALSE(inside.write(path, "changed"));
        inside.remove(path);
    }
    // These all name the folder itself, which must not be removed: the file in it is read below.
    for (const std::string_view path : {"", "/", ".", "x/.."})
        inside.remove(path);
    EXPECT_EQ(folder.read("file"), "not mine");
    EXPECT_EQ(inside.read("x/../file"), "mine");
}

TEST_F(FolderTest, AFullDiskLeavesTheOldContent) {
    ASSERT_TRUE(folder.write("save", "old"));
    ASSERT_EQ(folder.read("save"), "old");
    // Going beyond the limit raises this signal, which would end the process. Ignored, it lets the
    // write fail with an error instead.
    const auto previous = std::signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited;
    getrlimit(RLIMIT_FSIZE, &unlimited);
    // Only the soft limit is lowered, to 100 bytes, so that it can be raised again.
    const rlimit full{100, unlimited.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool isWritten = folder.write("save", std::string(1000, 'x'));
    folder.writeLarge("save", std::string(1000, 'x'));
    folder.exists("save"); // waits for the disk
    setrlimit(RLIMIT_FSIZE, &unlimited);
    std::signal(SIGXFSZ, previous);
    frame();
    EXPECT_FALSE(isWritten);
    EXPECT_EQ(folder.read("save"), "old");
    EXPECT_EQ(complaints.size(), 2u);
}

TEST_F(FolderTest, AKillLeavesTheOldContentOrTheNew) {
    ASSERT_TRUE(folder.write("save", "old"));
    ASSERT_EQ(folder.read("save"), "old");
    // What a process leaves that was killed between writing and renaming.
    std::ofstream(folder.path("save.new")) << "ne";
    EXPECT_EQ(folder.read("save"), "old");
    // The draft left behind must not get in the way or leak into the content. The read that
    // follows waits for the rename, so the draft is looked for only then.
    ASSERT_TRUE(folder.write("save", "new"));
    EXPECT_EQ(folder.read("save"), "new");
    EXPECT_FALSE(std::filesystem::exists(folder.path("save.new")));
}

TEST_F(FolderTest, TwoWindowsChangeAFileInTurn) {
    const auto add = [](const auto &text) { return text.value_or("") + "+ours"; };
    ASSERT_TRUE(folder.write("save", "old"));
    ASSERT_EQ(folder.read("save"), "old");
    const std::string draft = folder.path("save.new");
    const int theirs = ::open(draft.c_str(), O_WRONLY | O_CREAT, 0600);
    // A lock of this kind belongs to the opened file, so it holds off the folder too, although
    // both are in one process.
    ASSERT_EQ(::flock(theirs, LOCK_EX), 0);
    EXPECT_FALSE(folder.update("save", add)) << "the other window's disk hangs";
    EXPECT_EQ(complaints.size(), 1u);
    std::thread other([&] {
        EXPECT_EQ(::write(theirs, "theirs", 6), 6);
        // The locked draft becomes the file itself. Whoever waited for the lock has to read the
        // file again, or "theirs" would be lost.
        EXPECT_EQ(std::rename(draft.c_str(), folder.path("save").c_str()), 0);
        ::close(theirs);
    });
    EXPECT_TRUE(folder.update("save", add));
    other.join();
    EXPECT_EQ(folder.read("save"), "theirs+ours");

    // Returning nothing means that no change is wanted, which counts as success.
    EXPECT_TRUE(folder.update("save", [](const auto &) { return std::nullopt; }));
    // The exception reaches the caller, and neither a draft nor a change may stay behind.
    EXPECT_THROW(folder.update("save", [](const auto &) -> std::string { throw std::runtime_error("no"); }),
                 std::runtime_error);
    EXPECT_FALSE(folder.exists("save.new"));
    EXPECT_EQ(folder.read("save"), "theirs+ours");
}
