/*
 * Assigns buckets by a hash of player and test, so a draw repeats as long as the bucket table
 * stays as it is. The result is kept as JSON pairs of test and bucket, and a test that has a pair
 * is skipped, so later changes of weights move nobody who has joined.
 */
#include "gameserver/town/Buckets.h"

#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/commands/Command.h"
#include "gameserver/rules/Condition.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::ValueList;

// The id of a bucket; none for a test without any.
static Value drawBucket(const Command &command, std::int64_t test) {
    // Weights 1 and 3 give the lots A, B, B, B; a hash value of 10 then picks index 10 % 4 = 2,
    // which is B.
    std::vector<Value> lots;
    for (const auto [id, bucket] : command.tables.rows("bucket_test_buckets"))
        if (bucket["bucket_test"].integer() == test && bucket["weight"].integer() > 0)
            lots.insert(lots.end(), std::size_t(bucket["weight"].integer()), bucket["id"]);
    const std::string digest = engine::digest::md5(std::to_string(command.player) + "/" + std::to_string(test));
    return lots.empty() ? Value() : lots[std::stoul(digest.substr(0, 7), nullptr, 16) % lots.size()];
}

void joinBucketTests(const Command &command) {
    ValueList joins = engine::json::decode(command.personal().text("bucket_joins")).list();
    for (const auto [key, test] : command.tables.rows("bucket_tests")) {
        const std::int64_t id = test["id"].integer();
        const bool joined = std::ranges::any_of(joins, [id](const Value &pair) { return pair[0].integer() == id; });
        if (joined || test["active"].integer() != 1 || !Condition(test["req_ml"]).isMet(command))
            continue;
        // Without a bucket nothing is noted, so the next call tries that test again.
        if (const Value bucket = drawBucket(command, id); !bucket.isNone()) {
            joins.add(ValueList{id, bucket});
            command.personal().set("bucket_joins", engine::json::encode(joins));
        }
    }
}

} // namespace gameserver
