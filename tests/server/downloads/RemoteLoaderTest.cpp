/*
 * Checks how pictures and clips are fetched by address, shared between callers, and kept in memory
 * and on disk. The tests fill a pretend web with content, ask the loaders for addresses and let
 * time pass with play(). They then compare the words left by callbacks, the paths that were
 * downloaded and the width of the picture shown. Reading the notes or the downloads also empties
 * them, so a later check sees just what came since.
 */
#include "engine/value/Digest.h"
#include "server/downloads/RemoteAudioLoader.h"
#include "server/downloads/RemoteImageLoader.h"
#include "tests/support/AssetTest.h"

using namespace engine;

namespace {

const std::string host = "https://content.pellwick.example";

class RemoteLoaderTest : public AssetTest {
protected:
    // The picture at "/3" is 3 wide, and so on, so a width tells which address an image shows.
    RemoteLoaderTest() {
        for (const int width : {1, 2, 3, 4})
            web["/" + std::to_string(width)] = picture(width, 1);
    }
    // The words are joined in the order of the calls, so a comparison checks the order as well as
    // the number of callbacks.
    std::function<void()> say(const std::string &word) {
        return [this, word] { notes += word + " "; };
    }
    std::string downloaded() {
        std::string all;
        for (const std::string &path : std::exchange(downloads, {}))
            all += path + " ";
        return all;
    }
};

TEST_F(RemoteLoaderTest, OneDownloadServesAllWhoWait) {
    // Five requests share one download. The image destroyed before the answer loses its callback,
    // while the request with no image at all still gets its own.
    const auto first = image(), gone = image(), last = image();
    RemoteImageLoader::LoadImage(first, host + "/1", say("first"));
    RemoteImageLoader::LoadImage(gone, host + "/1", say("gone"));
    RemoteImageLoader::Preload(host + "/1", say("preloaded"));
    RemoteImageLoader::LoadImage(nullptr, host + "/1", say("none"));
    RemoteImageLoader::LoadImage(last, host + "/1", say("last"));
    gone->object().destroy();
    play(1);
    EXPECT_EQ(takeNotes(), "first preloaded none last ");
    EXPECT_EQ(downloaded(), "/1 ");
    EXPECT_EQ(widthOf(first), 1);
    EXPECT_EQ(first->sprite(), last->sprite());
    // No play() follows these two calls: a picture in memory and a name that is no web address
    // both call back at once.
    RemoteImageLoader::Preload(host + "/1", say("again"));
    RemoteImageLoader::LoadImage(first, "ui/button", say("no address"));
    EXPECT_EQ(takeNotes(), "again no address ");
}

TEST_F(RemoteLoaderTest, AnImageShowsWhatWasAskedForLast) {
    web["/later"] = picture(2, 1);
    const auto shown = image();
    RemoteImageLoader::Preload(host + "/1");
    play(1);
    // "/1" is in memory already while "/later" still has to travel. Its late arrival must not
    // replace the picture asked for after it.
    RemoteImageLoader::LoadImage(shown, host + "/later");
    RemoteImageLoader::LoadImage(shown, host + "/1");
    play(1);
    EXPECT_EQ(widthOf(shown), 1);
}

TEST_F(RemoteLoaderTest, TriesAgainAfterAFailure) {
    const auto shown = image();
    // Nothing is served here yet, so this callback is dropped. The failure must not be remembered,
    // or the second request would never reach the new picture.
    RemoteImageLoader::LoadImage(shown, host + "/new", say("too early"));
    play(1);
    web["/new"] = picture(3, 1);
    RemoteImageLoader::LoadImage(shown, host + "/new", say("there"));
    play(1);
    EXPECT_EQ(takeNotes(), "there ");
    EXPECT_EQ(widthOf(shown), 3);
}

TEST_F(RemoteLoaderTest, AStrangersAddressHoldsNothingUp) {
    web["/drawing"] = R"(<svg width="8" height="8"><rect width="8" height="8"/></svg>)";
    // One column wider than the 2048 by 2048 pictures that the memory test loads with success.
    web["/huge"] = picture(2049, 2048);
    // This answer comes after 1000 seconds, far beyond the 31 played, yet "/1", asked for last,
    // must still get its turn.
    Network::serve("slow.example", [](const HttpMessage &) { return HttpAnswer{200, picture(1, 1), 1000}; });
    for (const std::string &address : {host + "/drawing", host + "/huge", std::string("https://slow.example/1")})
        RemoteImageLoader::Preload(address, say(address));
    RemoteImageLoader::Preload(host + "/1", say("harmless"));
    play(31);
    EXPECT_EQ(takeNotes(), "harmless ");
}

TEST_F(RemoteLoaderTest, DownloadsAFewAtATime) {
    table("settings", R"({"1": {"name": "concurrent_image_loads", "value": "3"}})");
    for (const char *path : {"/1", "/2", "/3", "/4"})
        RemoteImageLoader::Preload(host + path);
    frame();
    EXPECT_EQ(downloaded(), "/1 /2 /3 ");
    play(1);
    EXPECT_EQ(downloaded(), "/4 ");
}

TEST_F(RemoteLoaderTest, TheDiskKeepsPicturesForAWeek) {
    // The file is named after the digest of the whole address, host included.
    const auto file = "imageCache/" + digest::md5(host + "/2");
    RemoteImageLoader::Preload(host + "/1", nullptr, false);
    RemoteImageLoader::Preload(host + "/2", nullptr, true);
    playUntil([&] { return Folder::persistent().exists(file); });
    EXPECT_FALSE(Folder::persistent().exists("imageCache/" + digest::md5(host + "/1"))) << "nobody wanted it kept";
    EXPECT_TRUE(Folder::persistent().read(file)->starts_with("\x89PNG"));

    const auto shown = image();
    // LoadFromDisk tells at once whether there is a file to use, but the picture itself appears
    // during play().
    EXPECT_FALSE(RemoteImageLoader::LoadFromDisk(shown, host + "/1"));
    EXPECT_TRUE(RemoteImageLoader::LoadFromDisk(shown, host + "/2"));
    play(1);
    EXPECT_EQ(widthOf(shown), 2);
}

TEST_F(RemoteLoaderTest, OldAndDamagedFilesAreLoadedAgain) {
    // The kept pictures are 9 wide and those on the web 1 to 3, so the width tells where a picture
    // came from. A file one second short of a week is used and gives 9; at exactly a week "/2" is
    // downloaded and gives 2. A fresh file that holds no picture is replaced from the web as well
    // and gives 3.
    const auto widthFrom = [&](const std::string &path, const std::string &kept, int age) {
        const auto file = "imageCache/" + digest::md5(host + path);
        Folder::persistent().write(file, kept);
        // The age counts from the time the disk noted for the file, so it has to be written before
        // the clock is set.
        clock.setUtc(*Folder::persistent().lastWriteTime(file) + age);
        const auto shown = image();
        RemoteImageLoader::LoadImage(shown, host + path, nullptr, true);
        EXPECT_EQ(widthOf(shown), 0) << "nothing is unpacked within the frame";
        play(1);
        return widthOf(shown);
    };
    EXPECT_EQ(widthFrom("/1", picture(9, 1), RemoteImageLoader::Week - 1), 9);
    EXPECT_EQ(widthFrom("/2", picture(9, 1), RemoteImageLoader::Week), 2);
    EXPECT_EQ(widthFrom("/3", "no picture", 0), 3);
}

TEST_F(RemoteLoaderTest, MemoryKeepsTheNewestPicturesAndThoseInUse) {
    const auto hidden = image();
    // An image on an inactive object still counts as a user of its picture.
    hidden->object().setActive(false);
    RemoteImageLoader::LoadImage(hidden, host + "/1");
    RemoteImageLoader::Preload(host + "/2");
    const std::string large = picture(2048, 2048);
    for (const char *path : {"/a", "/b", "/c", "/d"}) {
        web[path] = large;
        RemoteImageLoader::Preload(host + path);
    }
    play(1);
    // Empties the list, so that the check below sees just the second round. There "/1" is in use
    // and "/d" is new, and "/2" alone was given up for the large pictures.
    downloaded();
    for (const char *path : {"/1", "/2", "/d"})
        RemoteImageLoader::Preload(host + path);
    play(1);
    EXPECT_EQ(downloaded(), "/2 ");
    EXPECT_EQ(widthOf(hidden), 1);
}

TEST_F(RemoteLoaderTest, ClipsComeByAddressSettingAndFile) {
    table("settings", R"({"12": {"name": "song", "value": ")" + host + R"(/song"}})");
    // Content that can't be played still yields a clip, of length 0. It isn't written to disk,
    // although the first call asks for that.
    web["/song"] = "no sound at all";
    std::vector<Ref<AudioClip>> clips;
    const auto collect = [&](const Ref<AudioClip> &clip) { clips.push_back(clip); };
    RemoteAudioLoader::LoadClip(collect, host + "/song", true);
    // "12" is the id of a setting whose value is the address above, so both calls share one
    // download and one clip.
    RemoteAudioLoader::LoadClip(collect, "12");
    play(1);
    ASSERT_EQ(clips.size(), 2u);
    EXPECT_EQ(clips[0], clips[1]);
    EXPECT_EQ(clips[0]->length(), 0);
    EXPECT_EQ(downloaded(), "/song ");
    EXPECT_FALSE(Folder::persistent().exists("audioCache/" + digest::md5(host + "/song")));
    RemoteAudioLoader::LoadClip(collect, "12");
    EXPECT_EQ(clips.size(), 3u);

    // A path that is neither an address nor a setting is requested from the server under that same
    // path.
    RemoteAudioLoader::LoadClip(collect, "music/dusk.ogg");
    play(1);
    ASSERT_FALSE(posts.empty());
    EXPECT_EQ(posts.back().path, "/music/dusk.ogg");
}

} // namespace
