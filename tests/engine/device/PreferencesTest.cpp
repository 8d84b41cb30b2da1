/*
 * Checks that preferences and the device's id survive restarts, other windows and disks that fail.
 * A change is kept in memory at first and is written with a frame, with save or at exit, merged
 * into what the file holds by then. That is why most tests set something, run a frame and then
 * read the file or call restart. Other windows are played by writing the files directly.
 */
#include "engine/device/Preferences.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "tests/support/EngineTest.h"
#include "tests/support/FullDisk.h"
#include "tests/support/RefusingDisk.h"

#include <filesystem>
#include <optional>
#include <unistd.h>

using namespace engine;

namespace {

class PreferencesTest : public EngineTest {
protected:
    PreferencesTest() { Folder::setPersistent(home.path("player")); }

    // The process ends and begins again.
    void restart() {
        StaticState::resetAll();
        Time::setClock(&clock);
        Folder::setPersistent(home.path("player"));
    }

    struct Home {
        // The process number keeps test runs that go on at the same time out of each other's
        // folders.
        std::string root = std::filesystem::temp_directory_path() / ("preferences-" + std::to_string(::getpid()));
        ~Home() { std::filesystem::remove_all(root); }
        std::string path(const std::string &name) const { return root + "/" + name; }
    } home;
};

} // namespace

TEST_F(PreferencesTest, OutliveTheProcess) {
    EXPECT_EQ(Preferences::integer("vibrate", 1), 1);
    Preferences::set("vibrate", 0);
    Preferences::set("volume", 0.25f);
    Preferences::set("appleUserId", "ünique");
    Preferences::set("gone", 1);
    Preferences::remove("gone");
    const std::string device = Device::uniqueId();
    // Lets the changes reach the file, as the restart would lose what is only in memory.
    frame();
    restart();
    EXPECT_EQ(Preferences::integer("vibrate", 1), 0);
    EXPECT_EQ(Preferences::number("volume"), 0.25f);
    EXPECT_EQ(Preferences::text("appleUserId", "NONE"), "ünique");
    // The stored value is text, so asking for a number gives the default.
    EXPECT_EQ(Preferences::integer("appleUserId", 5), 5);
    EXPECT_FALSE(Preferences::has("gone"));
    EXPECT_EQ(Device::uniqueId(), device);
}

TEST_F(PreferencesTest, KeepWhatAnotherWindowHasChanged) {
    for (const char *name : {"ours", "theirs", "dropped"})
        Preferences::set(name, 1);
    frame();
    // The other window has changed one entry and added another. Writing all that this one
    // remembers would set theirs back to 1 and lose new, so only its own two changes may go in.
    Folder::persistent().write("preferences.json", R"({"ours":1,"theirs":2,"dropped":1,"new":3})");
    Preferences::set("ours", 4);
    Preferences::remove("dropped");
    frame();
    EXPECT_EQ(Folder::persistent().read("preferences.json"), R"({"ours":4,"theirs":2,"new":3})");
}

TEST_F(PreferencesTest, AChangeInTheLastFrameIsKept) {
    // In this style the child runs the test program anew, so it has another process number and
    // another home. The folder below is therefore one that parent and child both find.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const std::string folder = Folder::installation().path("preferencesOfALastFrame");
    const auto playAndQuit = [&](int value) {
        Folder::setPersistent(folder);
        Preferences::set("musicMute", value);
        Preferences::save();
        // Set after saving and with no frame to follow, so only the exit itself can still write
        // it.
        Preferences::set("soundMute", value);
        std::exit(0);
    };
    EXPECT_EXIT(playAndQuit(1), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(playAndQuit(2), testing::ExitedWithCode(0), "") << "with settings of an earlier start";
    Folder::setPersistent(folder);
    EXPECT_EQ(Preferences::integer("musicMute"), 2);
    EXPECT_EQ(Preferences::integer("soundMute"), 2);
    std::filesystem::remove_all(folder);
}

TEST_F(PreferencesTest, AChangeIsNotedUntilTheDiskHasIt) {
    Preferences::set("musicMute", 1);
    Preferences::set("soundMute", 1);
    frame();
    // Both values have reached the file here, so they no longer count as changes of this window.
    const auto before = Folder::persistent().read("preferences.json"); // waits for the disk
    {
        const RefusingDisk disk;
        Preferences::set("musicMute", 2);
        Preferences::set("vibrate", 0);
        frame();
        EXPECT_EQ(Folder::persistent().read("preferences.json"), before);
    }
    Folder::persistent().write("preferences.json", R"({"musicMute":1,"soundMute":3})"); // by another window
    // The write takes along vibrate, which the disk had refused. It leaves soundMute at the other
    // window's 3, because this window's 1 was saved long ago.
    Preferences::set("musicMute", 4);
    frame();
    EXPECT_EQ(Folder::persistent().read("preferences.json"), R"({"musicMute":4,"soundMute":3,"vibrate":0})");
    {
        const FullDisk disk;
        Preferences::set("vibrate", 5);
        frame();
    }
    // No new change is made: the failed write has to be repeated by itself within these frames.
    frame(10);
    EXPECT_EQ(Folder::persistent().read("preferences.json"), R"({"musicMute":4,"soundMute":3,"vibrate":5})");
    EXPECT_EQ(std::exchange(complaints, {}).size(), 2u);
}

TEST_F(PreferencesTest, ADeviceStaysWhoItIsAfterAStartOnAFullDisk) {
    for (const bool isRefusedAtTheEnd : {false, true}) {
        std::string id;
        {
            // Just one of the two is created, and it goes on failing until the end of the block.
            std::optional<FullDisk> full;
            std::optional<RefusingDisk> refusing;
            // The casts to void are needed because the two calls return different types.
            isRefusedAtTheEnd ? void(refusing.emplace()) : void(full.emplace());
            id = Device::uniqueId();
            EXPECT_FALSE(Folder::persistent().exists("device.id"));
        }
        // The id was only in memory so far. It has to be written in these frames, or the restart
        // would make a new one.
        frame(10);
        restart();
        EXPECT_EQ(Device::uniqueId(), id);
        // The next round has to start without an id again.
        Folder::persistent().remove("device.id");
        restart();
    }
    std::string id;
    {
        const FullDisk full;
        id = Device::uniqueId();
    }
    // The file is taken by the time the disk works again. This process keeps the id it has already
    // given out, and the next start takes the one in the file.
    Folder::persistent().write("device.id", "another window's");
    frame(10);
    EXPECT_EQ(Device::uniqueId(), id);
    restart();
    EXPECT_EQ(Device::uniqueId(), "another window's");
    complaints.clear();
}

TEST_F(PreferencesTest, ADeviceIsItselfAgainOnceItsNameCanBeRead) {
    const std::string id = Device::uniqueId(), file = Folder::persistent().path("device.id");
    restart();
    ASSERT_EQ(Device::uniqueId(), id);
    std::filesystem::permissions(file, std::filesystem::perms::none);
    const uid_t user = ::geteuid();
    constexpr uid_t somebody = 65534;
    // Permissions don't hold back this user, so the test goes on as another one. The folders are
    // handed over because that one has to be able to write in them.
    if (user == 0) { // who may read everything
        for (const std::string &folder : {home.root, home.path("player")})
            ASSERT_EQ(::chown(folder.c_str(), somebody, somebody), 0);
        ASSERT_EQ(::seteuid(somebody), 0);
    }
    restart();
    const std::string meanwhile = Device::uniqueId();
    EXPECT_NE(meanwhile, id);
    restart();
    // The id made in the meantime has to be kept somewhere else than in the unreadable file.
    EXPECT_EQ(Device::uniqueId(), meanwhile) << "not somebody new at every start";
    // Comes before the permissions are changed, which the other user may not do to this file.
    ASSERT_EQ(::seteuid(user), 0);
    std::filesystem::permissions(file, std::filesystem::perms::owner_read);
    restart();
    EXPECT_EQ(Device::uniqueId(), id);
}

TEST_F(PreferencesTest, ADamagedFileIsSetAside) {
    Folder::persistent().write("preferences.json", "{\"vibrate\":0,");
    EXPECT_EQ(Preferences::integer("vibrate", 1), 1);
    Preferences::set("vibrate", 2);
    frame();
    restart();
    EXPECT_EQ(Preferences::integer("vibrate"), 2);
    // The content that couldn't be parsed is kept under another name, so saving the new value
    // doesn't destroy it.
    EXPECT_EQ(Folder::persistent().read("preferences.damaged"), "{\"vibrate\":0,");
}

TEST_F(PreferencesTest, TheDeviceOpensOnlyAddresses) {
    std::vector<std::string> opened;
    // Addresses are collected here instead of being opened.
    Device::setOpener([&](const std::string &address) { opened.push_back(address); });
    for (const char *address : {"https://a.example/x?y='$(z)'", "HTTP://b.example", "mailto:help@c.example",
                                "file:///etc", "/bin/sh", "--help", "javascript:1", ""})
        Device::open(address);
    // The first three pass: the scheme may be in capitals, and quotes or a dollar sign in the
    // address are no obstacle. Other schemes, paths, options and the empty text are dropped.
    EXPECT_EQ(opened.size(), 3u);
}
