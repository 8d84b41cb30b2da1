/*
 * Feeds server answers, written as JSON, to the fixture's apply and checks the row sets of user 5
 * and the events they send. The instructions in "ins" run in order; then the row sets listed in
 * "rowSets" lose the rows that the answer didn't bring, so a set is replaced without being emptied
 * first. A broken instruction throws, which keeps the changes made before it and skips that
 * removal. Object definitions arrive as instructions too, but objects that exist already keep
 * their old sets.
 */
#include "tests/data/DataTest.h"

#include "data/tables/TypeSelect.h"

using namespace engine;

TEST_F(DataTest, AnswersReplaceWholeRowSets) {
    for (const char *key : {"6", "7", "8"})
        update("friends", key, R"({"user_id": 1})");
    watch(*rowSet("friends"));
    apply(R"({
        "ins": [
            {"0": "delete", "meta": {"object": "user", "object_id": "5", "row_set": "friends", "key": "6"}},
            {"0": "update", "meta": {"object": "user", "object_id": 5, "row_set": "friends", "key": "7"}, "data": {}},
            {"0": "update", "meta": {"object": "user", "object_id": 5, "row_set": "friends", "key": "9"}, "data": {}}
        ],
        "rowSets": [["user", "5", "friends"], ["user", 5, "unheard of"]]
    })");
    // In order: row 6 is deleted, 7 is updated, 9 is new, and then 8 goes because the answer
    // didn't mention it.
    EXPECT_EQ(takeEvents(), "set.beforeDelete set.delete set.beforeUpdate set.update set.beforeUpdate- set.beforeAdd "
                            "set.add set.update set.beforeDelete set.delete ")
        << "a row that was deleted goes once";
    ASSERT_EQ(rowSet("friends")->count(), 2u);
    EXPECT_TRUE(rowSet("friends")->get({7}) && rowSet("friends")->get({9}));
}

TEST_F(DataTest, KeepsTheCoinsFoundInTheGameThatIsPlayed) {
    rowSet("currencies")->getOrCreate({0})->set("amount", 40);
    update("currencies", "2", R"({"type": 2})");
    // No instruction brings a row, so row 2 goes; row 0, which holds the coins, stays all the
    // same.
    apply(R"({"rowSets": [["user", "5", "currencies"]]})");
    ASSERT_EQ(rowSet("currencies")->count(), 1u);
    EXPECT_EQ(rowSet("currencies")->first()->getInt("amount"), 40);
}

TEST_F(DataTest, ADamagedAnswerEndsWhereItIsDamaged) {
    const std::string good = R"({"0": "update", "meta": {"object": "user", "object_id": "5", "row_set": "users",
                                 "key": ""}, "data": {"level": 3}})";
    const char *damaged[] = {
        R"({"0": "update", "meta": {"object": "user", "object_id": "5", "row_set": "users"}})",
        R"({"0": "delete", "meta": {"object": "user", "object_id": "5", "row_set": "nowhere", "key": "1"}})",
        R"({"0": "ObjDef", "object": "user", "rowSets": 7})",
        R"({"0": "ObjDef", "rowSets": {}})",
        R"({"0": "TypeSet", "data": {}})",
        R"({"0": "TypeSet", "table": {}})",
        "5",
    };
    for (const char *instruction : damaged) {
        // Without this, the level of 3 could be left over from the round before.
        rowSet("users")->reset();
        rowSet("friends")->getOrCreate({1});
        EXPECT_ANY_THROW(apply(R"({"rowSets": [["user", "5", "friends"]], "ins": [)" + good + "," + instruction + "]}"))
            << instruction;
        EXPECT_EQ(player()->getInt("level"), 3);
        // The list of row sets is worked off after the last instruction, so the throw leaves row 1
        // alone.
        EXPECT_EQ(rowSet("friends")->count(), 1u);
    }
    // This list entry lacks the set's name. The list is read before the first instruction runs, so
    // not even the table is made.
    EXPECT_ANY_THROW(apply(R"({"rowSets": [["user", "5"]], "ins": [{"0": "TypeSet", "table": "late"}]})"));
    EXPECT_FALSE(TypeSelect::Exists("late"));

    apply(R"({"ins": [{"0": "Update"}, {"0": "TypeSet", "table": "late"}]})");
    EXPECT_TRUE(TypeSelect::Exists("late")) << "an unknown instruction stops nothing";
}

TEST_F(DataTest, ObjectsKeepTheRowSetsThatTheyWereMadeWith) {
    const auto old = player();
    apply(R"({"ins": [{"0": "ObjDef", "object": "user", "rowSets": {"users": [], "hats": ["type", "size"]}}]})");
    EXPECT_FALSE(old->getRowSet("hats"));
    EXPECT_TRUE(old->getRowSet("friends"));
    EXPECT_TRUE(MarrowenAuthorityServer::Singleton().get("6", "user")->getRowSet("hats"));
    EXPECT_EQ(MarrowenAuthorityServer::Singleton().getKeys("user", "hats").size(), 2u);
    EXPECT_EQ(json::encode(MarrowenAuthorityServer::Singleton().rowSetDefs()),
              R"({"user":{"users":[],"hats":["type","size"]}})");
}
