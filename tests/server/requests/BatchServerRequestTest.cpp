/*
 * Checks how commands sent in one frame are packed into a single Batch request and how its answer
 * is shared out again. The fixture switches batching on; the tests then script answers, send
 * commands and let time pass. The outcome is read from the posts and from the notes the callbacks
 * leave.
 */
#include "core/time/ServerTime.h"
#include "tests/support/ServerTest.h"

using namespace engine;

namespace {

class BatchServerRequestTest : public ServerTest {
protected:
    BatchServerRequestTest() { Config::setBatchServerRequests(true); }

    void send(const std::string &method, ServerData data = {}) { ServerRequest::Send(method, note(method), data); }
    void sendAlone(const std::string &method) {
        ServerRequest::Options options;
        options.batchability = ServerRequest::Batchability::DoNotBatch;
        ServerRequest::Send(method, note(method), {}, options);
    }
};

} // namespace

TEST_F(BatchServerRequestTest, CommandsOfOneFrameTravelTogether) {
    // The first post fails and the scripted answer goes to its repeat. Its batches are matched to
    // the commands by position: code 1 for "one", 0 for "two", and the bare 7 leaves "three"
    // without a readable answer. The time and the rows stand beside the batches and are applied
    // once for all.
    fail();
    answer(R"({"time": 1234567890, "ins": [{"0": "update", "meta": {"object": "user", "object_id": "7",
               "row_set": "users", "key": ""}, "data": {"coins": 5}}], "batches": [{"code": 1}, {"code": 0}, 7]})");
    send("one", {{"b", "x"}, {"a", "\"ü"}});
    send("two");
    send("three");
    sendAlone("four");
    EXPECT_TRUE(posts.empty());
    play(0.3);
    EXPECT_EQ(commands(), "Batch Batch four");
    // Fields keep the order in which they were given, b before a, and the command name "c" comes
    // last.
    EXPECT_EQ(posts[0].field("batches"), R"([{"b":"x","a":"\"ü","c":"one"},{"c":"two"},{"c":"three"}])");
    EXPECT_EQ(takeNotes(), "one=1 two=0 three? ");
    EXPECT_EQ(ServerTime::Now(), 1234567890);
    EXPECT_EQ(row()->getInt("coins"), 5);

    ASSERT_EQ(posts[0].fields.size(), 7u);
    for (std::size_t i = 0; i < 7; ++i)
        EXPECT_EQ(posts[0].fields[i].content, posts[1].fields[i].content) << "the repeat is the same, byte for byte";
    EXPECT_EQ(posts[0].header("X-Request-Id"), posts[1].header("X-Request-Id"));
    play(0.2);
    EXPECT_EQ(takeNotes(), "four=1 ");
}

TEST_F(BatchServerRequestTest, OneCommandTravelsAlone) {
    send("one");
    sendAlone("two");
    play(0.4);
    EXPECT_EQ(commands(), "one two");
}

TEST_F(BatchServerRequestTest, EveryMemberHearsOfABrokenAnswer) {
    // This answer can be read by neither command, so both are told, and the queue must go on to
    // "three".
    answer("<html>");
    send("one");
    send("two");
    play(0.2);
    send("three");
    play(0.2);
    EXPECT_EQ(takeNotes(), "one? two? three=1 ");

    // An old version stops everything: no callback runs, and the later "three" is never posted.
    answer(R"({"old_version": 1, "batches": [{"code": 1}, {"code": 1}]})");
    send("one");
    send("two");
    play(0.2);
    send("three");
    play(1);
    EXPECT_EQ(takeNotes(), "");
    EXPECT_EQ(commands(), "Batch three Batch");
}

TEST_F(BatchServerRequestTest, TheReportOfAGameWaitsForAnAnswerThatCanBeRead) {
    // With GameAfterWin in the batch an unreadable answer counts as a failure and is repeated
    // under the same id, where the batch above passed it on to its callers.
    answer("<html>");
    answer(R"({"batches": [{"code": 1}, {"code": 1}]})");
    send("one");
    send("GameAfterWin");
    play(1);
    ASSERT_EQ(commands(), "Batch Batch");
    EXPECT_EQ(posts[0].header("X-Request-Id"), posts[1].header("X-Request-Id"));
    EXPECT_EQ(takeNotes(), "one=1 GameAfterWin=1 ");
}
