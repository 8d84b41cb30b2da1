/*
 * Keeps the buckets joined in this process and applies their overrides. `AfterGetMe` reads the
 * pairs from the player's row, adds tests not yet joined, and applies the buckets to tables and
 * templates. `AfterNewTables` applies the table part again from the kept list, without reading the
 * row.
 */
#include "platform/analytics/BucketTesting.h"

#include "core/contexts/Game.h"
#include "core/creation/TemplateOverrides.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/value/Json.h"

#include <algorithm>

using namespace engine;
using Join = BucketTesting::Join;

namespace {

Static<std::vector<Join>> BucketJoins; // in the order of joining; the last was applied last

// A broken pair reads as zeros.
std::vector<Join> listedJoins() {
    std::vector<Join> joins;
    // The cell can hold the list itself or its JSON text, so both forms are accepted.
    const Value cell = Game::Me() ? Game::Me()->personal()->getObject("bucket_joins") : Value();
    const Value pairs = cell.isText() ? json::decode(cell.text()) : cell;
    for (const Value &pair : pairs.list()) {
        const ValueList ids = pair.list();
        joins.push_back(ids.size() < 2 ? Join{} : Join{reading::integer(ids[0]), reading::integer(ids[1])});
    }
    return joins;
}

std::vector<std::shared_ptr<TypeRow>> joinedBuckets() {
    std::vector<std::shared_ptr<TypeRow>> buckets;
    // A bucket without a row is left out here but stays in `BucketJoins`, so it is looked up again
    // next time.
    for (const Join &join : *BucketJoins)
        if (const auto bucket = join.bucket != 0 ? TypeSelect::Select("bucket_test_buckets", join.bucket) : nullptr)
            buckets.push_back(bucket);
    return buckets;
}

void changeTables(const TypeRow &bucket) {
    TypeSelect::SetMultiOverrides({bucket.getJsonDictionary("type_overrides")});
}

} // namespace

void BucketTesting::AfterGetMe() {
    const std::vector<Join> joins = listedJoins();
    if (!joins.empty() && (BucketJoins->empty() || joins.front() != BucketJoins->back()))
        AddNewOverrides();
}

Join BucketTesting::FirstJoin() {
    const std::vector<Join> joins = listedJoins();
    return joins.empty() ? Join{} : joins.front();
}

void BucketTesting::AddNewOverrides() {
    // The first bucket joined for a test stays: after test 5 with bucket 50, a listed pair of 5
    // and 51 is ignored. Test 0, which a broken pair gives, is never joined.
    for (const Join &join : listedJoins())
        if (join.test != 0 && std::ranges::count(*BucketJoins, join.test, &Join::test) == 0)
            BucketJoins->push_back(join);
    for (const auto &bucket : joinedBuckets()) {
        changeTables(*bucket);
        Helpers::SetTemplateOverrides(bucket->getJsonDictionary("prefab_overrides"));
    }
}

void BucketTesting::AfterNewTables() {
    for (const auto &bucket : joinedBuckets())
        changeTables(*bucket);
}
