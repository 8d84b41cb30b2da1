// A request that comes again, because its answer got lost or because it was slow, gets its answer and does nothing.
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Database.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/TablesFixture.h"

using engine::Value;
using engine::ValueList;
using engine::ValueMap;
namespace limits = gameserver::limits;

namespace {

// A player with so many friends that an answer with all rows is long.
class AnswersTest : public TablesFixture {
protected:
    // The 600 friends make an answer with all rows longer than limits::keptAnswerSize, which is
    // what most of these tests are about.
    AnswersTest() {
        start(players);
        change([](gameserver::Rows &rows, std::int64_t player) {
            for (std::int64_t other = player + 1; other <= player + 600; ++other) {
                rows.at({"user", other, "users", ""}).set("name", "Rider " + std::to_string(other));
                rows.at({"user", player, "friends", std::to_string(other)}).set("state", "Friend");
            }
        });
    }

    // Goes past the client, whose own rows stay as they were until an answer brings the change.
    void change(const std::function<void(gameserver::Rows &, std::int64_t)> &work) {
        server->withPlayer(std::stoll(client->id()), work);
    }
    void setGems(int amount) {
        change([&](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "currencies", "1"}).set("amount", amount);
        });
    }
    static std::string batchOf(const std::string &members) { return "[" + members + "]"; }

    // Built before the constructor's body runs, which already needs it for start(players).
    const std::string players = engine::Folder::persistent().path("players.db");
};

// As encoded texts in a set, the instructions can be compared whatever their order. The set is
// also sorted, as std::ranges::includes demands.
std::set<std::string> instructionsOf(const Value &answer) {
    std::set<std::string> instructions;
    for (const Value &instruction : answer["ins"].list())
        instructions.insert(engine::json::encode(instruction));
    return instructions;
}

} // namespace

TEST_F(AnswersTest, ARefusedPurchaseStaysRefusedWhenItsFirstAttemptArrivesLate) {
    // The same purchase twice: alone its answer is short enough to be kept as it is, and after
    // FriendListSync it is too long for that.
    for (const std::string before : {"", R"({"c":"FriendListSync"},)"}) {
        SCOPED_TRACE(before);
        setGems(0);
        const std::string batch = batchOf(before + R"({"c":"CurrencyTopUp","map":"{\"10\":1}"})");
        // The purchase is the batch's last command, so its place depends on whether another one
        // stands before it.
        const std::size_t last = before.empty() ? 0 : 1;
        const Value answer = client->ask("Batch", {{"batches", batch}});
        EXPECT_EQ(engine::json::encode(answer).size() > limits::keptAnswerSize, last == 1);
        EXPECT_EQ(answer["batches"][last]["refused"].text(), "not affordable");
        // Now the purchase could be paid for. If the repeat were carried out and not answered from
        // what was kept, the gems would be gone.
        setGems(100);
        EXPECT_EQ(client->askAgain()["batches"][last]["refused"].text(), "not affordable");
        // Brings the current rows, so that the numbers below are the server's and not what the
        // client still had.
        client->ask("GetMe");
        EXPECT_EQ(client->number("currencies", "1", "amount"), 100);
        EXPECT_EQ(client->number("currencies", "10", "amount"), 0);
    }
    const Value claim = client->ask("PeriodicTimeCollect"); // its refusal brings all rows
    EXPECT_GT(engine::json::encode(claim).size(), limits::keptAnswerSize);
    EXPECT_EQ(claim["refused"].text(), "too early");
    // A week later the reward would no longer be too early, yet the repeat must say what the first
    // attempt was told.
    clock.step(7 * 86400);
    EXPECT_EQ(client->askAgain()["refused"].text(), "too early");
}

TEST_F(AnswersTest, ALongAnswerIsKeptWithoutItsRowsAndARepeatTellsThemAll) {
    // The editor's command below is meant for staff.
    server->setStaff(std::stoll(client->id()), true);
    const std::string level = std::to_string(client->ask("GameBefore")["level_type"].integer());
    ASSERT_EQ(refusal("EditorUpdateFacedownStack", {{"levelsType", level}, {"faceDownStack", "33"}}), "");
    const std::pair<const char *, Client::Fields> requests[] = {
        {"GetMe", {}},
        {"FriendListSync", {}},
        {"TypesGetCachable", {}},
        {"Batch",
         {{"batches", batchOf(R"({"c":"GameBefore"},{"c":"GetPlayerCard","userId":3,"isFacebook":0},)"
                              R"({"c":"TypesGetCachable"},{"c":"FetchObject","type":"user","id":1002})")}}},
        {"Batch", {{"batches", batchOf(R"({"c":"GetMe"},{"c":"GameBefore"},{"c":"StatsLog"})")}}},
    };
    for (const auto &[command, fields] : requests) {
        SCOPED_TRACE(command);
        clock.step(61); // the visit is noted, so that also what only reads is kept
        const Value first = client->ask(command, fields), again = client->askAgain();
        ASSERT_GT(engine::json::encode(first).size(), limits::keptAnswerSize);
        // The revision has risen, so the repeat was put together anew and isn't the kept text.
        EXPECT_GT(again["revision"].integer(), first["revision"].integer());
        // The repeat may bring more instructions than the first answer, but none of those may be
        // missing.
        EXPECT_TRUE(std::ranges::includes(instructionsOf(again), instructionsOf(first)));
        // What the single commands of the batch answered must come back exactly, since it can't be
        // worked out again without carrying them out.
        EXPECT_EQ(engine::json::encode(again["batches"]), engine::json::encode(first["batches"]));
        // Only rowSets and ins may be added, because the rows are told in full where the first
        // answer had only some.
        for (const auto [key, value] : again.map())
            EXPECT_TRUE(key == "rowSets" || key == "ins" || first.map().has(key)) << key;
        EXPECT_EQ(engine::json::encode(again["rowSets"]).find("currencies"), std::string::npos);
    }
    // Closes the players file before it is opened here.
    server.reset();
    gameserver::Database file(players);
    // The longest answer in the table is within the limit, so all the others are too.
    auto longest = file.select("SELECT max(length(answer)) FROM kept_answers");
    ASSERT_TRUE(longest.next());
    EXPECT_LE(longest.integer(0), std::int64_t(limits::keptAnswerSize));
}

TEST_F(AnswersTest, ARepeatTellsWhatHasChangedSince) {
    const Value answer = client->ask("Batch", {{"batches", batchOf(R"({"c":"GetMe"},{"c":"TermsAccept"})")}});
    ASSERT_GT(engine::json::encode(answer).size(), limits::keptAnswerSize);
    // Both changes happen between the answer and its repeat. The client applies what the repeat
    // brings, so it must end with 77 gems and 600 - 1 = 599 friends. The friend's row has to be
    // told as removed, or it would stay with the client.
    setGems(77);
    change([](gameserver::Rows &rows, std::int64_t player) {
        rows.remove(rows.at({"user", player, "friends", std::to_string(player + 1)}));
    });
    client->askAgain();
    EXPECT_EQ(client->number("currencies", "1", "amount"), 77);
    EXPECT_EQ(client->rows("friends").size(), 599u);
}

TEST_F(AnswersTest, WhatAnEarlierVersionHasKeptIsStillAnswered) {
    const std::string row = R"({"0":"update","meta":{"object":"user","object_id":")" + client->id() +
                            R"(","row_set":"stats","key":"old"},"data":{"stat":"old","c":5}})";
    std::string rows = row;
    // Repeats one and the same update until the answer is longer than what is kept today. Applying
    // it many times gives the same row.
    while (rows.size() <= limits::keptAnswerSize)
        rows += "," + row;
    server.reset();
    // Puts in the whole answer with its rows, under the request id "old". The server has to be
    // closed for this and starts on the same file afterwards.
    gameserver::Database(players).run("INSERT INTO kept_answers VALUES (?, ?, ?, ?)", std::stoll(client->id()), 1 << 30,
                                      "old", R"({"code":1,"time":5,"revision":7,"ins":[)" + rows + "]}");
    start(players);
    engine::HttpMessage request = client->make("StatsLog", {{"stat", "old"}, {"statAmount", "1"}});
    request.headers.emplace_back("X-Request-Id", "old");
    // Revision 7 exists only in the stored text, so the answer came from there. The count of 5
    // does too: carrying out the request would have added 1 to the player's stats instead.
    EXPECT_EQ(client->send(request)["revision"].integer(), 7);
    EXPECT_EQ(client->number("stats", "old", "c"), 5);
}
