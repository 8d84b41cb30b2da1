/*
 * Checks how the type tables get from the server into memory and into typeData.json, and from
 * there into the next start. A load brings in the kept file first, so its tables are usable before
 * the answer comes, and sends their hashes with the request. Once the answer's instructions have
 * run, the file is written anew under the hashes that the answer names. After a first load,
 * another one just calls back unless it is forced.
 */
#include "data/tables/TypeDataLoader.h"
#include "core/config/Config.h"
#include "data/tables/TypeSelect.h"
#include "engine/device/Folder.h"
#include "engine/net/Network.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class TypeDataLoaderTest : public EngineTest {
protected:
    // What the next request tells of the tables stands in `asked` then.
    void serve(const std::string &answer) {
        Network::serve(Config::HostName, [this, answer](const HttpMessage &request) {
            asked.clear();
            for (const HttpField &field : request.fields)
                if (field.name.ends_with("_hash"))
                    asked += field.name + "=" + field.content + " ";
            return HttpAnswer{200, answer};
        });
    }
    // Half a second is enough for the request, its answer and the writing of the file, so tests
    // can look at the results right after this.
    void load(bool force = false) {
        TypeDataLoader([this] { ++loads; }, force);
        play(0.5);
    }
    static std::string kept() { return Folder::persistent().read("typeData.json").value_or("none"); }

    static constexpr auto twoTables = R"({"code": 1, "hashes": {"levels": "l1", "texts": "t1"}, "ins": [
        {"0": "ObjDef", "object": "user", "rowSets": {"currencies": ["type"]}},
        {"0": "TypeSet", "table": "levels", "data": {"1": {"id": 1, "name": "Canyon"}}},
        {"0": "TypeSet", "table": "texts", "data": {"1": {"id": 1, "en": "Play"}}}]})";
    static constexpr auto twoTablesKept = R"({"type":{"levels":{"hash":"l1","data":{"1":{"id":1,"name":"Canyon"}}},)"
                                          R"("texts":{"hash":"t1","data":{"1":{"id":1,"en":"Play"}}}},)"
                                          R"("defs":{"user":{"currencies":["type"]}},"deviceDefs":{}})";

    std::string asked;
    int loads = 0;
};

TEST_F(TypeDataLoaderTest, TheFirstStartFetchesEverythingAndKeepsIt) {
    serve(twoTables);
    EXPECT_FALSE(TypeDataLoader::Loaded());
    TypeDataLoader([this] { ++loads; });
    // Loaded() is true as soon as a load has begun; with nothing kept, the file reads "{}" until
    // the answer's tables are there.
    EXPECT_TRUE(TypeDataLoader::Loaded());
    EXPECT_EQ(kept(), "{}");
    play(0.5);
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(asked, "");
    EXPECT_EQ(kept(), twoTablesKept);
    load();
    EXPECT_EQ(loads, 2); // at once, without another request
    EXPECT_TRUE(complaints.empty());
}

TEST_F(TypeDataLoaderTest, LaterStartsFetchOnlyWhatHasChanged) {
    Folder::persistent().write("typeData.json", twoTablesKept);
    serve(
        R"({"code": 1, "hashes": {"levels": "l2"}, "ins": [{"0": "TypeSet", "table": "levels", "data": {"2": {}}}]})");
    TypeDataLoader(nullptr);
    EXPECT_EQ(TypeSelect::Select("levels", 1)->getString("name"), "Canyon"); // before any answer
    play(0.5);
    EXPECT_EQ(asked, "levels_hash=l1 texts_hash=t1 ");
    EXPECT_TRUE(TypeSelect::Exists("texts")); // until the process ends
    // The answer's hashes leave out texts, so the file drops it. Row 2 came without an id and got
    // one from its key.
    EXPECT_EQ(kept(), R"({"type":{"levels":{"hash":"l2","data":{"2":{"id":"2"}}}},)"
                      R"("defs":{"user":{"currencies":["type"]}},"deviceDefs":{}})");
    // A table made by an instruction has no hash in memory, although the file has "l2". After the
    // forced load below it has one.
    EXPECT_EQ(TypeSelect::Select("levels")->hash(), "");
    serve(R"({"code": 1, "hashes": {"levels": "l2"}})");
    load(true);
    EXPECT_EQ(TypeSelect::Select("levels")->hash(), "l2");
}

TEST_F(TypeDataLoaderTest, AppendedRowsAreKeptUnderTheNewHash) {
    Folder::persistent().write("typeData.json", twoTablesKept);
    serve(
        R"({"code": 1, "hashes": {"levels": "l2"}, "ins": [{"0": "TypeAppend", "table": "levels", "data": {"2": {}}}]})");
    load();
    const Value levels = json::decode(kept())["type"]["levels"];
    EXPECT_EQ(levels["hash"].text(), "l2");
    EXPECT_EQ(levels["data"].map().size(), 2u);
}

TEST_F(TypeDataLoaderTest, ARefusalLeavesTheKeptTables) {
    Folder::persistent().write("typeData.json", twoTablesKept);
    // A code of 0 leaves the file as it was, yet the callback still runs.
    serve(R"({"code": 0})");
    load();
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(kept(), twoTablesKept);
}

TEST_F(TypeDataLoaderTest, TheGameStartsWithoutANetwork) {
    Folder::persistent().write("typeData.json", twoTablesKept);
    Network::setReachable(false);
    // No time is played here: without a network the callback runs before the constructor returns.
    TypeDataLoader([this] { ++loads; });
    EXPECT_EQ(loads, 1);
    EXPECT_TRUE(TypeSelect::Exists("levels"));
}

TEST_F(TypeDataLoaderTest, DamagedTablesAreFetchedAgain) {
    // The cut leaves JSON that can't be read. That makes one complaint, and the request carries no
    // hashes, as on a first start.
    Folder::persistent().write("typeData.json", std::string_view(twoTablesKept).substr(0, 100));
    serve(twoTables);
    load();
    EXPECT_EQ(complaints.size(), 1u);
    EXPECT_EQ(asked, "");
    EXPECT_EQ(kept(), twoTablesKept);
}

// Old rows under new hashes would never be asked for again.
TEST_F(TypeDataLoaderTest, TablesWhoseNewRowsGotLostAreFetchedAgain) {
    Folder::persistent().write("typeData.json", twoTablesKept);
    serve(R"({"code": 1, "hashes": {"levels": "l2", "texts": "t2"}, "ins": [
        {"0": "TypeSet", "table": "texts", "data": {"1": {"id": 1, "en": "Go"}}},
        {"0": "update", "meta": {}},
        {"0": "TypeSet", "table": "levels", "data": {"1": {"id": 1, "name": "Ridge"}}}]})");
    // The update without its meta breaks off the instructions after texts has come and before
    // levels. So texts is kept under "t2" while levels stays at "l1", and the next load asks with
    // that old hash.
    load();
    EXPECT_EQ(loads, 1);
    load(true);
    EXPECT_EQ(asked, "levels_hash=l1 texts_hash=t2 ");
}

TEST_F(TypeDataLoaderTest, TablesAreKeptOnceTheirRowsAreThere) {
    serve(twoTables);
    // While responses are held back the callback runs but the instructions don't. Writing the file
    // at that point would keep hashes without their rows.
    const auto release = ServerRequest::ProcessResponsesPause();
    load();
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(kept(), "{}");
    release();
    play(0.5);
    EXPECT_EQ(kept(), twoTablesKept);
}

TEST_F(TypeDataLoaderTest, LargeTablesAreKeptOverSeveralFrames) {
    ValueMap hashes, tables;
    ValueList instructions;
    for (const char *name : {"levels", "texts", "events"}) {
        const ValueMap rows{{"1", ValueMap{{"id", 1}, {"text", std::string(1'500'000, 'x')}}}};
        hashes.set(name, "h");
        instructions.add(ValueMap{{"0", "TypeSet"}, {"table", name}, {"data", rows}});
        tables.set(name, ValueMap{{"hash", "h"}, {"data", rows}});
    }
    serve(json::encode(ValueMap{{"code", 1}, {"hashes", hashes}, {"ins", instructions}}));
    load();
    // A plain comparison, since EXPECT_EQ would print both texts, millions of characters long,
    // when it fails.
    EXPECT_TRUE(kept() == json::encode(ValueMap{{"type", tables}, {"defs", ValueMap()}, {"deviceDefs", ValueMap()}}));
}

// Such as a level that has just been made: it may be played before the answer comes.
TEST_F(TypeDataLoaderTest, AnotherLoadKeepsWhatTheServerHasSentSinceTheFirst) {
    serve(twoTables);
    load();
    // Row 2 arrives after the file was written. The forced load must not put the older table in
    // its place, and the hash it sends is still "l1".
    TypeSelect::append("levels", {{"2", ValueMap{{"name", "Ridge"}}}});
    TypeDataLoader(nullptr, true);
    ASSERT_TRUE(TypeSelect::Select("levels", 2));
    play(0.5);
    EXPECT_EQ(asked, "levels_hash=l1 texts_hash=t1 ");
}

TEST_F(TypeDataLoaderTest, TestGroupsDontReachTheKeptTables) {
    serve(twoTables);
    load();
    serve(R"({"code": 1, "hashes": {"levels": "l2", "texts": "t1"}})");
    TypeDataLoader(nullptr, true);
    // The overrides arrive between the request and its answer. Reads give "Ridge" from then on,
    // but the file must hold the server's "Canyon".
    TypeSelect::SetOverrides(json::decode(R"({"levels": {"1": {"name": "Ridge"}}})"));
    play(0.5);
    EXPECT_EQ(TypeSelect::Select("levels", 1)->getString("name"), "Ridge");
    EXPECT_NE(kept().find("Canyon"), std::string::npos);
}
