// What the start-up does on the side.
#include "core/config/Config.h"
#include "data/rows/MarrowenAuthorityDevice.h"
#include "engine/device/Folder.h"
#include "engine/services/AdvertisingId.h"
#include "engine/services/Attribution.h"
#include "engine/services/HostPage.h"
#include "progression/tournaments/TournamentSync.h"
#include "tests/support/GameTest.h"

using namespace engine;

class StartOperationsTest : public GameTest {
protected:
    // The columns are pasted between the braces of the row, so they have to be JSON members
    // without braces of their own; an empty string makes an empty row. Call it before enter(),
    // because the start already asks for GetMe.
    void setPersonal(const std::string &columns) {
        server.answers["GetMe"] = R"({"code": 1, "ins": [{"0": "update", "meta": {"object": "user", "object_id": "7",
            "row_set": "personal", "key": ""}, "data": {)" +
                                  columns + "}}]}";
    }
};

struct CacheCase {
    // The columns of the player's personal row, in the form that setPersonal() takes.
    const char *personal;
    bool isCleared;
};

class ClearCacheTest : public StartOperationsTest, public testing::WithParamInterface<CacheCase> {};

// The script's tables say that caches from before 100 are old.
TEST_P(ClearCacheTest, EmptiesOldCaches) {
    // One file lies deep inside the image cache and one outside it, to show that the emptying
    // reaches subfolders but stays within imageCache.
    Folder::persistent().write("imageCache/deep/hat.png", "picture");
    Folder::persistent().write("other.json", "{}");
    setPersonal(GetParam().personal);
    enter();
    // The server is told the running version when the cache was emptied, and gets no ClearCache
    // version otherwise.
    EXPECT_EQ(server.parameter("ClearCache", "version"), GetParam().isCleared ? "1.7.1" : "");
    EXPECT_EQ(Folder::persistent().exists("imageCache/deep/hat.png"), !GetParam().isCleared);
    EXPECT_TRUE(Folder::persistent().exists("other.json"));
}

// The cache survives only if the row names the running version, 1.7.1, and the last clearing is
// not below 100. Thus 99 is too old, and both 1.6.9 and 2.0.0 count as another version. Unreadable
// values and missing columns also lead to clearing.
INSTANTIATE_TEST_SUITE_P(, ClearCacheTest,
                         testing::Values(CacheCase{R"("version": "1.7.1", "last_cleared_cache": 100)", false},
                                         CacheCase{R"("version": "1.7.1", "last_cleared_cache": 99)", true},
                                         CacheCase{R"("version": "1.6.9", "last_cleared_cache": 100)", true},
                                         CacheCase{R"("version": "2.0.0", "last_cleared_cache": 100)", true},
                                         CacheCase{R"("version": "one.two", "last_cleared_cache": "soon")", true},
                                         CacheCase{"", true}));

TEST_F(StartOperationsTest, TellTheServerHowTheDeviceIsKnownElsewhere) {
    Service<AdvertisingId>::get().id = "ad";
    Service<Attribution>::get().attributionId = "install";
    enter();
    player.step(10);
    EXPECT_EQ(server.parameter("LogAdvertisingId", "adId"), "ad");
    EXPECT_EQ(server.parameter("InstallAttributionMap", "attributionId"), "install");
    // The attribution is sent once, although ten more seconds have passed since the start.
    EXPECT_EQ(server.count("InstallAttributionMap"), 1);
}

TEST_F(StartOperationsTest, FetchesTournamentsWhereTheirTableHasRows) {
    std::string &tables = server.answers["TypesGetCachable"];
    // The last closing bracket ends the list of tables, so the new table is put in just before it,
    // with a comma to part it from those already there.
    tables.insert(tables.rfind(']'), R"(, {"0": "TypeSet", "table": "tournaments", "data": {"1": {"id": 1}}})");
    server.answers["Tournament1Sync"] = R"({"code": 1, "tournaments": [{"id": 5, "type": 1}], "joins": []})";
    enter();
    // The tournament is there without any further step, so the start has fetched it already. The
    // count below shows that adding TournamentSync doesn't ask a second time.
    EXPECT_TRUE(Scene::find("contextWelcome")->add<TournamentSync>()->findCurrentTournamentByType(1));
    player.step(1);
    EXPECT_EQ(server.count("Tournament1Sync"), 1);
}

TEST_F(StartOperationsTest, KeepsTheDevicesRowsWhenThePageCloses) {
    Config::setDistributionPlatform(DistributionPlatform::FacebookCanvas);
    enter();
    MarrowenAuthorityDevice::Singleton().addDef("user", {{"notes", ValueList()}});
    const auto notes = MarrowenAuthorityDevice::Singleton().get("A1", "user")->getRowSet("notes");
    notes->getOrCreate({""});
    // No time passes between this and the check, so the rows have to be written within the event
    // itself.
    Service<HostPage>::get().onUnload.raise();
    EXPECT_TRUE(Folder::persistent().exists(notes->deviceAuthorityInternalFileName()));
}
