/*
 * Checks how rows of the device's own player reach a file per row set and come back. A change
 * starts a two-minute wait, and what has gathered by then is written together; pausing or quitting
 * the app writes at once. A write also raises cloud_save_sequence, by which the tests count
 * writes. restart() hands the object empty row sets, which makes it read its files again. The
 * fixture signs in first because notes() and flushes() go through Game::DeviceMe().
 */
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "engine/device/Folder.h"
#include "tests/data/DataTest.h"

#include <filesystem>

using namespace engine;

namespace {

class DeviceFileTest : public DataTest {
protected:
    DeviceFileTest() { signIn(); }

    void signIn() {
        MarrowenAuthorityDevice::Singleton().authenticate({}, [](const ValueMap &) {});
        Game::setDeviceMe(MarrowenAuthorityDevice::Singleton().me());
    }
    // The same device, another day.
    void restart() { notes()->marrowenObject().setNativeData({{"notes", ValueMap()}, {"users", ValueMap()}}); }

    std::shared_ptr<MarrowenRowSet> notes() { return Game::DeviceMe()->getRowSet("notes"); }
    int flushes() { return Game::DeviceMe()->getInt("cloud_save_sequence"); }
    std::optional<std::string> stored() { return files.read(name); }

    const Folder &files = Folder::persistent();
    const std::string name = "deviceAuthority/Dev/user_A1/notes.json";
};

} // namespace

TEST_F(DeviceFileTest, WritesAllChangesTwoMinutesAfterTheFirst) {
    notes()->getOrCreate({1})->set("text", "a");
    play(100);
    notes()->getOrCreate({2})->set("text", "b");
    // 100 + 19 = 119 seconds after the first change, one short of the wait; the play(2) below
    // makes it 121. The change at 100 doesn't start the wait anew.
    play(19);
    EXPECT_FALSE(stored());
    play(2);
    ASSERT_TRUE(stored());
    EXPECT_EQ(flushes(), 1);
    EXPECT_TRUE(files.read("deviceAuthority/Dev/user_A1/users.json")->ends_with(R"({"":{"cloud_save_sequence":1}})"));
    const std::string body = R"({"1":{"type":"1","text":"a"},"2":{"type":"2","text":"b"}})";
    EXPECT_TRUE(stored()->ends_with("\n" + body)) << *stored();
    EXPECT_EQ(stored()->find('\n'), 32u) << "a digest stands in front";

    restart();
    EXPECT_EQ(json::encode(notes()->nativeData()), body);
}

TEST_F(DeviceFileTest, WritesAtOnceWhenThePlayerLeaves) {
    notes()->getOrCreate({1});
    play(30);
    Marrowen::onAppPause();
    EXPECT_TRUE(stored());
    EXPECT_EQ(flushes(), 1);
    // Long past the two minutes that began with the change: the write on pause has used that wait
    // up.
    play(240);
    Marrowen::onAppQuit();
    EXPECT_EQ(flushes(), 1) << "there was nothing more to write";
}

TEST_F(DeviceFileTest, SetsADamagedFileAside) {
    notes()->getOrCreate({1})->set("text", "precious");
    Marrowen::onAppPause();
    std::string content = *stored();
    // Both words have eight letters and the JSON stays valid, so it takes the digest to show this
    // change.
    content.replace(content.find("precious"), 8, "worthles");
    for (const std::string &damaged : {content, content.substr(0, 50), std::string(), std::string("no line")}) {
        SCOPED_TRACE(damaged);
        ASSERT_TRUE(files.write(name, damaged));
        complaints.clear();
        restart();
        EXPECT_EQ(notes()->count(), 0u);
        EXPECT_EQ(complaints.size(), 1u);
        EXPECT_EQ(files.read(name + ".damaged"), damaged);
    }
    notes()->getOrCreate({2});
    Marrowen::onAppPause();
    restart();
    EXPECT_EQ(notes()->count(), 1u) << "the next change replaces the file";
}

TEST_F(DeviceFileTest, TriesAgainWhenTheDiskTakesNothing) {
    std::filesystem::create_directories(files.path(name)); // a folder stands in the way
    notes()->getOrCreate({1});
    Marrowen::onAppPause();
    EXPECT_FALSE(stored());
    files.remove(name);
    // The failed write left the change waiting, so it gets another try within two minutes.
    play(121);
    EXPECT_TRUE(stored());
}
