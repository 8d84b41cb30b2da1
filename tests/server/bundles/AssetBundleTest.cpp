/*
 * Bundles are loaded here from local folders, from a pretended web and from archives built in
 * memory. A test writes files and table rows, lets AssetBundleLoader work and reads the words its
 * callbacks left in notes. The table decides when a bundle loads, what it depends on and whether
 * the player meets its requirement. Later tests cover what builds on bundles: skins that replace
 * pictures, templates that refer to each other, and screens that are shown when their row is due.
 */
#include "server/bundles/AssetBundle.h"
#include "engine/audio/AudioClip.h"
#include "engine/object/Register.h"
#include "engine/value/Digest.h"
#include "server/bundles/AssetBundleLoader.h"
#include "server/bundles/AssetBundleSpriteLoader.h"
#include "server/bundles/Invocations.h"
#include "tests/support/AssetTest.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

namespace {

// As `tar` packs files.
std::string packed(const std::vector<std::pair<std::string, std::string>> &files) {
    std::string archive;
    for (const auto &[name, content] : files) {
        // Each file begins with a block of 512 bytes. The replacements below put in as many
        // characters as they take out, so the block keeps its length and the fields their places.
        std::string description(512, '\0');
        description.replace(0, name.size(), name);
        char size[12];
        // The size is written as eleven octal digits, and the closing zero fills the twelfth byte
        // of the buffer. 2000 bytes become 00000003720.
        std::snprintf(size, sizeof size, "%011zo", content.size());
        description.replace(124, 11, size, 11);
        // Type 5 marks a folder and type 0 a plain file.
        description[156] = name.ends_with('/') ? '5' : '0';
        description.replace(257, 5, "ustar");
        // Content is filled up to whole blocks: 2000 bytes leave 464 in the last one, so 48 zeros
        // follow. The outer remainder keeps a content that already fits from getting an empty
        // block.
        archive += description + content + std::string((512 - content.size() % 512) % 512, '\0');
    }
    // Two blocks of zeros mark the end of the archive.
    return archive + std::string(1024, '\0');
}

// Requirements are JSON written inside a JSON string, so these constants bring their own quotes.
// An empty list asks for nothing.
const char *const always = R"("[]")";
const char *const sixCoins =
    R"("[{\"type\":\"cell\",\"rowSet\":\"currencies\",\"rowKey\":2,\"column\":\"amount\",\"operator\":\">=\",\"target\":6}]")";

// Holds references to templates, so that the screens of a bundle can point to each other and to
// themselves.
struct Signpost : Component {
    REGISTERED;

    std::vector<Ref<Template>> next;
};
REGISTER(Signpost, Component) {
    field("next", &Signpost::next);
}

class AssetBundleTest : public AssetTest {
protected:
    // A line of the game table.
    static std::string line(const std::string &name, const std::string &loading,
                            const std::string &requirement = always, const std::string &dependencies = "[]",
                            const std::string &more = "") {
        // The requirement goes in as it is, while the dependencies get their quotes here. Whatever
        // is passed as more has to start with a comma.
        return R"({"name": ")" + name + R"(", "version": 1, "loading": ")" + loading +
               R"(", "sort_order": 0, "lang": "de",
            "req_ml": )" +
               requirement + R"(, "dependencies": ")" + dependencies + "\"" + more + "}";
    }
    static void bundle(const std::string &name) {
        put("bundles/" + name + "/1/Editor/" + name + "/hat.png", picture(8, 4));
    }
    AssetBundleLoader::Callback say(const std::string &word) {
        return [this, word] { notes += word + " "; };
    }
};

TEST_F(AssetBundleTest, HandsOutTheAssetsOfAFolder) {
    put("bundles/events/1/Editor/events/panels/Main.xml", R"(<object name="main"><Image sprite="hat"/></object>)");
    bundle("events");
    table("asset_bundles", R"({"1": )" + line("events", "Lazy") + "}");
    EXPECT_FALSE(AssetBundleLoader::LoadFromBundle<Sprite>("events", "hat"));
    AssetBundleLoader::LoadAssetBundle("events", say("there"));
    // A bundle in a local folder is ready within the call, so the word is there without a step of
    // the game.
    EXPECT_EQ(takeNotes(), "there ");

    // Neither the name of the bundle nor the path minds upper and lower case: the file is called
    // Main.xml.
    const auto panel = AssetBundleLoader::LoadFromBundle<SceneObject>("Events", "panels/main");
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->name(), "main(Clone)");
    const auto hat = AssetBundleLoader::LoadFromBundle<Sprite>("events", "hat");
    ASSERT_TRUE(hat);
    EXPECT_EQ(panel->component<Image>()->sprite(), hat) << "a screen finds the pictures beside it";
    EXPECT_NE(AssetBundleLoader::LoadFromBundle<SceneObject>("events", "panels_main"), panel);
    // The name exists, but as a picture; asking for another type gives nothing.
    EXPECT_FALSE(AssetBundleLoader::LoadFromBundle<AudioClip>("events", "hat"));
}

TEST_F(AssetBundleTest, DownloadsOnceAndKeepsWhatHasTheRightDigest) {
    const std::string archive = packed({{"./", ""}, {"./hat.png", picture(8, 4)}});
    const std::string address = std::string("/") + Config::AppPackage + "/hats/1/Editor/hats";
    const auto rows = [&](const std::string &hash) {
        return R"({"1": )" + line("hats", "Lazy", always, "[]", R"(, "hash": ")" + hash + "\"") + "}";
    };
    web[address] = archive;
    // The digest doesn't match what the web delivers, so the load has to end in the failure
    // callback.
    table("asset_bundles", rows(digest::sha256("another")));
    AssetBundleLoader::LoadAssetBundle("hats", nullptr, say("refused"));
    playUntil([&] { return !notes.empty(); });
    EXPECT_EQ(takeNotes(), "refused ");

    table("asset_bundles", rows(digest::sha256(archive)));
    std::string events;
    AssetBundleLoader::OnBundleDownloadStarted().listen(nobody, [&](const auto &name) { events += "+" + name; });
    AssetBundleLoader::OnBundleDownloadCompleted().listen(nobody, [&](const auto &name) { events += "-" + name; });
    AssetBundleLoader::LoadAssetBundle("hats", say("first"));
    // The second request comes while the first is still downloading. It joins that download, so
    // both words arrive but the events are raised once.
    AssetBundleLoader::LoadAssetBundle("hats", say("second"));
    playUntil([&] { return !notes.empty(); });
    EXPECT_EQ(takeNotes(), "first second ");
    EXPECT_EQ(events, "+hats-hats");
    EXPECT_TRUE(AssetBundleLoader::LoadFromBundle<Sprite>("hats", "hat"));
    // One download was refused and one accepted. The refused archive was not kept, or the second
    // would not have been needed.
    EXPECT_EQ(downloads, (std::vector<std::string>{address, address}));
    EXPECT_EQ(Folder::persistent().read("bundleCache/hats/1"), archive);
}

TEST_F(AssetBundleTest, RefusesDamagedArchives) {
    const std::string archive = packed({{"hat.png", std::string(2000, 'x')}});
    EXPECT_TRUE(AssetBundle::ofArchive(archive));
    // In turn: nothing at all, a web page, an archive cut off after 512 of its 2000 bytes of
    // content, a size that is not octal, and bytes without a valid header.
    for (const std::string &damaged : {std::string(), std::string("<html>"), archive.substr(0, 1024),
                                       std::string(archive).replace(124, 3, "zzz"), std::string(600, 'x')})
        EXPECT_FALSE(AssetBundle::ofArchive(damaged));

    // A damaged picture in a sound archive must fail alone and leave its neighbours usable.
    const auto hats =
        AssetBundle::ofArchive(packed({{"torn.png", picture(8, 4).substr(0, 40)}, {"whole.png", picture(8, 4)}}));
    EXPECT_FALSE(hats->load<Sprite>("torn"));
    EXPECT_TRUE(hats->load<Sprite>("whole"));
}

TEST_F(AssetBundleTest, AGroupAlwaysEnds) {
    for (const char *name : {"a", "b", "c"})
        bundle(name);
    // Two that need each other, one below 0 in the order, and one that doesn't exist.
    table("asset_bundles", R"({"1": )" + line("a", "Lazy", always, "[2,3,99]") + R"(, "2": )" +
                               line("b", "Lazy", always, "[1]") + R"(, "3": )" +
                               line("c", "Lazy", always, "[]", R"(, "sort_order": -1)") + "}");
    // The missing dependency 99 is passed over and doesn't make the group fail, and the circle of
    // a and b is loaded once: three bundles, one callback.
    AssetBundleLoader::LoadAssetBundle("a", say("a"), say("failed"));
    EXPECT_EQ(takeNotes(), "a ");
    EXPECT_EQ(AssetBundleLoader::bundlesLoaded(), 3);
    // A missing bundle that is asked for by name is a failure, unlike a missing dependency.
    AssetBundleLoader::LoadAssetBundle("nowhere", say("never"), say("unknown"));
    EXPECT_EQ(takeNotes(), "unknown ");
}

TEST_F(AssetBundleTest, LoadsEachBundleInItsTime) {
    for (const char *name : {"start", "behind", "german", "lazy", "rich"})
        bundle(name);
    table("asset_bundles", R"({"1": )" + line("start", "Bootstrap") + R"(, "2": )" + line("behind", "Background") +
                               R"(, "3": )" + line("german", "Language") + R"(, "4": )" + line("lazy", "Lazy") +
                               R"(, "5": )" + line("rich", "Bootstrap", sixCoins) + "}");
    // The callback notes how many bundles are loaded at that moment. It has to be 1, so the start
    // doesn't wait for the background.
    AssetBundleLoader::LoadForBootstrap([this] { notes += std::to_string(AssetBundleLoader::bundlesLoaded()); });
    EXPECT_EQ(takeNotes(), "1") << "the background comes after the start";
    EXPECT_TRUE(AssetBundleLoader::BundleExists("behind"));
    AssetBundleLoader::LoadForLanguage("de", say("a"));
    // The bundle is already loaded, but the second caller must hear back as well.
    AssetBundleLoader::LoadForLanguage("de", say("b"));
    EXPECT_EQ(takeNotes(), "a b ");
    EXPECT_TRUE(AssetBundleLoader::BundleExists("german"));
    EXPECT_FALSE(AssetBundleLoader::BundleExists("lazy"));

    EXPECT_FALSE(AssetBundleLoader::BundleExists("rich"));
    // Of the five rows, rich doesn't count as long as its requirement is not met. This also leaves
    // one for the bootstrap.
    EXPECT_EQ(AssetBundleLoader::bundlesAvailable(), 4);
    EXPECT_EQ(AssetBundleLoader::bundlesAvailable(AssetBundleLoader::LoadingType::Bootstrap), 1);
    // Exactly six coins satisfy the requirement, which asks for at least six.
    user("7")->getRowSet("currencies")->getOrCreate({2})->set("amount", 6);
    play(3);
    EXPECT_TRUE(AssetBundleLoader::BundleExists("rich")) << "loaded once the player meets its requirement";
}

TEST_F(AssetBundleTest, CleansOnlyItsOwnFolders) {
    const Folder &folder = Folder::persistent();
    for (const char *file : {"bundleCache/old/1", "bundleCache/kept/1", "precious/coins"})
        folder.write(file, "x");
    // The rows with an unmet requirement are to be cleaned. From the cache folder, "../precious"
    // would lead to a folder outside it, and an empty name would mean the cache itself, with the
    // kept bundle in it.
    table("asset_bundles", R"({"1": )" + line("old", "Lazy", sixCoins) + R"(, "2": )" + line("kept", "Lazy") +
                               R"(, "3": )" + line("../precious", "Lazy", sixCoins) + R"(, "4": )" +
                               line("", "Lazy", sixCoins) + "}");
    AssetBundleLoader::CleanCache();
    EXPECT_FALSE(folder.exists("bundleCache/old"));
    EXPECT_TRUE(folder.exists("bundleCache/kept/1"));
    EXPECT_TRUE(folder.exists("precious/coins"));
}

TEST_F(AssetBundleTest, ASkinReplacesPictures) {
    put("bundles/dusk/1/Editor/dusk/play/green.png", picture(30, 10));
    table("asset_bundles", R"({"1": )" + line("dusk", "Bootstrap") + "}");
    table("settings", R"({"1": {"name": "active_skin", "value": "dusk"}})");
    AssetBundleLoader::LoadForBootstrap(nullptr);
    const auto texture = Texture::decode(picture(1, 1));
    const auto green = Sprite::make(texture, "green");
    // Both objects show the same sprite, one pixel wide. The skin has a green.png just in its
    // folder play, so the object of that name gets the picture of width 30 and quit keeps its own.
    for (const char *const name : {"play", "quit"}) {
        const auto shown = image();
        shown->object().setName(name);
        shown->setSprite(green);
        shown->object().add<AssetBundleSpriteLoader>();
        // The conversion to a string makes this compare the letters and not two pointers.
        EXPECT_EQ(widthOf(shown), name == std::string("play") ? 30 : 1);
    }
    // The sprite uses the texture and therefore goes first.
    green->destroy();
    texture->destroy();
}

TEST_F(AssetBundleTest, ItsScreensMayNameEachOther) {
    // Hen needs egg, and egg needs hen and itself. Loading has to resolve this circle without an
    // end in sight for a plain recursion.
    auto fair = AssetBundle::ofArchive(packed({{"hen.xml", "<object><Signpost next='egg'/></object>"},
                                               {"egg.xml", "<object><Signpost next='hen, egg'/></object>"}}));
    const Ref<Template> hen = fair->load<Template>("hen");
    EXPECT_TRUE(hen->problems().empty());
    EXPECT_TRUE(fair->load<Template>("egg")->problems().empty());
    fair.reset();
    // The templates belong to the bundle. Their references to each other must not keep them alive
    // once it is gone.
    EXPECT_FALSE(hen.exists());
}

TEST_F(AssetBundleTest, ShowsTheScreensThatAreDueHere) {
    for (const char *const name : {"due", "early", "late", "seen", "poor", "owned", "elsewhere"})
        put(std::string("templates/") + name + ".xml", std::string("<object name=\"") + name + "\"/>");
    const auto row = [](const std::string &name, const std::string &more) {
        return "{\"template\": \"" + name + "\", \"unique_name\": \"" + name + "\", " + more + "}";
    };
    const std::string here = R"("placement": "lobby", "max_invokes": 1, )",
                      open = R"("start_time": 5, "end_time": 0, )", free = R"("req_ml": "[]", "anti_req_ml": "[]")";
    // Each row after the first breaks one condition: not begun, already over, shown often enough,
    // six coins missing, excluded by its own counter-requirement, or meant for another place. An
    // end_time of 0 sets no end, so due is shown.
    table("asset_bundle_invocations",
          R"({"1": )" + row("due", here + open + free) + R"(, "2": )" +
              row("early", here + R"("start_time": 9000000000, "end_time": 0, )" + free) + R"(, "3": )" +
              row("late", here + R"("start_time": 5, "end_time": 6, )" + free) + R"(, "4": )" +
              row("seen", here + open + free) + R"(, "5": )" +
              row("poor", here + open + R"("anti_req_ml": "[]", "req_ml": )" + sixCoins) + R"(, "6": )" +
              row("owned", here + open + R"("req_ml": "[]", "anti_req_ml": "1")") + R"(, "7": )" +
              row("elsewhere", R"("placement": "shop", "max_invokes": 1, )" + open + free) + "}");
    // One showing is already recorded, which reaches the max_invokes of 1.
    user("7")->personal()->set("abi_seen", 1);
    user("7")->personal()->set("abi_late_exp", 6);
    AssetBundleLoader::Invocations("lobby", say("shown"));
    EXPECT_EQ(takeNotes(), "shown ");
    play(1);
    // The screen that was shown and the one whose time is over are each reported to the server.
    EXPECT_EQ(commands(), "AssetBundleInvoked AssetBundleInvokerExpired");
    EXPECT_TRUE(Scene::find("due"));
    for (const char *const name : {"early", "late", "seen", "poor", "owned", "elsewhere"})
        EXPECT_FALSE(Scene::find(name)) << name;
}

TEST_F(AssetBundleTest, WaitsForTheBundleOfADialogAndPassesOverMissingOnes) {
    const std::string archive = packed({{"offer.xml", R"(<object name="offer"><MonoModal/></object>)"}});
    web[std::string("/") + Config::AppPackage + "/sale/1/Editor/sale"] = archive;
    table("asset_bundles",
          R"({"1": )" + line("sale", "Lazy", always, "[]", R"(, "hash": ")" + digest::sha256(archive) + "\"") + "}");
    ValueMap rows;
    // The second and third sources name a bundle and a template in it. The first template and the
    // bundle gone don't exist, so both rows have to be passed over for the third to get its turn.
    for (const char *const source : {"missing", R"(["gone","offer"])", R"(["sale","offer"])"})
        rows.set(std::to_string(rows.size()), ValueMap{{"template", source},
                                                       {"unique_name", source},
                                                       {"placement", "lobby"},
                                                       {"max_invokes", 1},
                                                       {"req_ml", "[]"},
                                                       {"anti_req_ml", "[]"}});
    table("asset_bundle_invocations", json::encode(rows));
    AssetBundleLoader::Invocations("lobby", say("shown"));
    playUntil([] { return AssetBundleLoader::BundleExists("sale"); });
    // The dialog is open by now, but the callback waits until it is closed.
    EXPECT_EQ(takeNotes(), "");
    Scene::first<MonoModal>()->close();
    EXPECT_EQ(takeNotes(), "shown ");
}

} // namespace
