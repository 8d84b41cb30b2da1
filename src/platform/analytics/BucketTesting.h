#pragma once

// A/B tests. The server puts a player into one bucket of each test, and lists them in the personal row's
// "bucket_joins" as pairs of test and bucket. A row of "bucket_test_buckets" replaces cells of game tables and fields
// of templates for its players. A bucket, once joined, holds for the rest of the process; its templates only until the
// scene is loaded anew. `BucketTestingSync` reports how the players fare.
class BucketTesting {
public:
    struct Join {
        int test;
        int bucket;

        bool operator==(const Join &) const = default;
    };

    // The player's buckets may have changed.
    static void AfterGetMe();
    // The game tables were loaded anew.
    static void AfterNewTables();
    // The first pair that the player's row lists; zeros without one.
    static Join FirstJoin();

private:
    static void AddNewOverrides();
};
