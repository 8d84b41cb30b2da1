/*
 * Checks the whole way of a server command: its form and signature, its place in the queue,
 * repeats after failures, and what its answer does to the clock, the rows and the callbacks. The
 * tests script answers and failures first, and these are used up in the order in which posts go
 * out, repeats included. A command with nothing scripted is answered with code 1. Sending starts
 * nothing by itself; play() or frame() lets the requests travel. Results are read from the posts,
 * from the callbacks' notes such as "Buy=1 ", or "Buy? " when the answer couldn't be read, and
 * from the player's rows.
 */
#include "core/reporting/BigData.h"
#include "core/time/ServerTime.h"
#include "engine/net/Signature.h"
#include "engine/value/Digest.h"
#include "server/requests/HeldAnswers.h"
#include "tests/support/ServerTest.h"

using namespace engine;
using SendBehaviour = ServerRequest::SendBehaviour;
using Batchability = ServerRequest::Batchability;

namespace {

class ServerRequestTest : public ServerTest {
protected:
    void send(const std::string &method, SendBehaviour behaviour = SendBehaviour::InQueue,
              Batchability batchability = Batchability::AutoDetect) {
        ServerRequest::Options options;
        options.sendBehaviour = behaviour;
        options.batchability = batchability;
        ServerRequest::Send(method, note(method), {}, options);
    }
    // A command that may not be batched has the queue to itself, so the next one leaves after its
    // answer. Tests use this to know which answer belongs to which command.
    void sendAlone(const std::string &method) { send(method, SendBehaviour::InQueue, Batchability::DoNotBatch); }

    // Rows of the player's currencies, as the server writes them and as the game has them.
    static std::string meta(const std::string &key) {
        return R"({"object": "user", "object_id": "7", "row_set": "currencies", "key": ")" + key + "\"}";
    }
    // The key is written twice, as the number "type" in the data and as text in the meta, so it
    // has to be a numeral.
    static std::string money(const std::string &key, int amount) {
        return R"({"0": "update", "data": {"type": )" + key + R"(, "amount": )" + std::to_string(amount) +
               R"(}, "meta": )" + meta(key) + "}";
    }
    // Naming the row set declares the answer complete: rows of the set that aren't among these
    // have to disappear.
    static std::string allOf(const std::string &rows) {
        return R"("rowSets": [["user", "7", "currencies"]], "ins": [)" + rows + "]";
    }
    static void set(const std::string &key, int amount) {
        user("7")->getRowSet("currencies")->getOrCreate({key})->set("amount", amount);
    }
    // The map sorts by key, so the text doesn't depend on the order in which the row set keeps its
    // rows.
    static std::string currencies() {
        std::map<std::string, std::string> amounts;
        for (const auto &each : user("7")->getRowSet("currencies")->rows())
            amounts[each->rowKey()] = each->getString("amount");
        std::string all;
        for (const auto &[key, amount] : amounts)
            all += key + "=" + amount + " ";
        return all;
    }

    // Keeps the order of the posted fields, which matters both for the comparison and for
    // computing the signature again.
    static ServerData fieldsOf(const HttpMessage &post) {
        ServerData fields;
        for (const HttpField &field : post.fields)
            fields.emplace_back(field.name, field.content);
        return fields;
    }
};

} // namespace

TEST_F(ServerRequestTest, AnAnswerThatTookLongNeverSetsTheClockBack) {
    constexpr int asked = 1'700'000'000, hour = 3600;
    // In all cases the result is the believed time plus the time passed, kept between the server's
    // time and that time plus the wait. A clock 9 hours slow reaches asked - 8 hours after an
    // hour's wait and is raised to asked. One 9 hours fast reaches asked + 10 hours and is lowered
    // to asked + 1 hour.
    const struct {
        int believed;
        double passed;
        int expected;
    } cases[] = {
        {asked, 0, asked},
        {asked + 1, 0, asked},
        {asked, hour, asked + hour}, // the device slept
        {asked - 9 * hour, hour, asked},
        {asked + 9 * hour, hour, asked + hour},
    };
    for (const auto &[believed, passed, expected] : cases) {
        ServerTime::set(believed);
        answer(R"({"code": 1, "time": 1700000000})");
        sendAlone("GetMe");
        // The step comes after sending and before the answer is taken in, so it counts as time
        // spent waiting.
        clock.step(passed);
        play(0.2);
        EXPECT_EQ(ServerTime::Now(), expected) << believed - asked << " " << passed;
    }
}

TEST_F(ServerRequestTest, SendsACommandAsOneForm) {
    answer(R"({"code": 1, "time": 1234567890, "gift": "hat"})");
    ServerRequest::Send("AdventPayout",
                        [this](const ServerRequest::Ref &request) {
                            EXPECT_EQ(ServerTime::Now(), 1234567890)
                                << "the clock is set before anybody hears of the answer";
                            EXPECT_EQ(request->parsed()["gift"].text(), "hat");
                            note("paid")(request);
                        },
                        {{"groupId", "7"}});
    play(0.2);
    EXPECT_EQ(takeNotes(), "paid=1 ");
    ASSERT_EQ(posts.size(), 1u);
    EXPECT_EQ(posts[0].path, "/index.php");
    ServerData fields = {{"groupId", "7"}, {"c", "AdventPayout"}, {"auth", "abc"}, {"v", "1.7"},
                         {"b", "1"},       {"_t", "1800000000"}};
    // The signature covers the fields before it and is added last.
    fields.emplace_back("sig", Signature().of(fields));
    EXPECT_EQ(fieldsOf(posts[0]), fields);
}

TEST_F(ServerRequestTest, RepeatsAFailedCommandUnderTheSameId) {
    int asked = 0;
    std::function<void()> again;
    ServerRequest::OnSocketError().listen(nobody, [&](const std::function<void()> &retry) {
        ++asked;
        again = retry;
    });
    // The script for "Buy": three failures, one silence, one more failure, and then the sixth
    // attempt succeeds. "Next" waits in the queue all this time.
    fail(3);
    neverAnswer();
    fail();
    sendAlone("Buy");
    sendAlone("Next");
    play(0.3);
    EXPECT_EQ(posts.size(), 2u) << "the first repeat follows at once";
    play(1.2);
    EXPECT_EQ(posts.size(), 3u) << "the second after a second";
    play(4.2);
    EXPECT_EQ(posts.size(), 4u) << "the third after four";
    EXPECT_EQ(asked, 0);
    play(15.2);
    EXPECT_EQ(asked, 1) << "then the player is asked, also when no answer came at all";
    // The retry from the player gives one attempt. It fails, and the player is asked again at
    // once, without a new round of automatic repeats.
    again();
    play(0.2);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(takeNotes(), "");
    again();
    play(0.4);
    EXPECT_EQ(takeNotes(), "Buy=1 Next=1 ");
    EXPECT_EQ(commands(), "Buy Buy Buy Buy Buy Buy Next");

    EXPECT_EQ(posts[0].header("X-Request-Id").size(), 32u);
    for (std::size_t i = 1; i < 6; ++i)
        EXPECT_EQ(posts[i].header("X-Request-Id"), posts[0].header("X-Request-Id"));
    EXPECT_NE(posts[6].header("X-Request-Id"), posts[0].header("X-Request-Id"));
    // The time of sending is part of the form, so it differs between attempts, and the signature
    // has to follow it while the id stays.
    EXPECT_NE(posts[5].field("_t"), posts[0].field("_t"));
    EXPECT_EQ(posts[5].field("sig"), Signature().of(fieldsOf(posts[5]))) << "every attempt is signed anew";
}

TEST_F(ServerRequestTest, TheStepOfATutorialIsRepeatedWithoutAskingThePlayer) {
    ServerRequest::OnSocketError().listen(nobody, [](const auto &) { ADD_FAILURE(); });
    // Six failures are more than "Buy" above gets before the player is asked; here the seventh
    // post must follow without that.
    fail(6);
    send("TutorialStep", SendBehaviour::Immediate);
    play(18);
    EXPECT_EQ(takeNotes(), "TutorialStep=1 ");
    EXPECT_EQ(posts.size(), 7u);
}

TEST_F(ServerRequestTest, WaitsForANetwork) {
    Network::setReachable(false);
    send("Buy");
    play(0.5);
    // With no network the command is held back instead of being posted and failing, so no attempt
    // is used up.
    EXPECT_TRUE(posts.empty());
    Network::setReachable(true);
    play(1);
    EXPECT_EQ(takeNotes(), "Buy=1 ");
}

TEST_F(ServerRequestTest, DevelopersCanHaveABadConnection) {
    // The slow setting has no effect until the row also marks the player as a developer.
    row()->set("connection_speed", "Slow");
    send("everybody");
    play(0.2);
    EXPECT_EQ(takeNotes(), "everybody=1 ");
    row()->set("dev", 1);
    send("developer");
    play(1.9);
    // The one post is still that of "everybody": the delay of about two seconds comes before
    // sending, not after the answer.
    EXPECT_EQ(posts.size(), 1u);
    play(0.4);
    EXPECT_EQ(takeNotes(), "developer=1 ");
}

TEST_F(ServerRequestTest, TakesAnalyticsAlongAndLosesNoneWhenItFails) {
    // The first post carries "Open" and fails. "Close" is logged meanwhile, and the next post must
    // bring both, in order.
    fail();
    BigData::Log("Open", ValueMap{{"a", 1}});
    frame();
    BigData::Log("Close");
    play(0.5);
    ASSERT_EQ(commands(), "EmptyRequest EmptyRequest EmptyRequest");
    EXPECT_EQ(digest::base64Decode(posts[1].field("_bd")),
              R"([{"_type":"Open","data":"{\"a\":1}"},{"_type":"Close","data":"{}"}])");
    // Events that have been delivered must not be sent a second time.
    EXPECT_EQ(posts[2].field("_bd"), "");
}

TEST_F(ServerRequestTest, TheQueueKeepsItsOrder) {
    // "one" blocks the queue until it is answered, but an immediate command doesn't stand in the
    // queue and leaves in the same frame. "four" in turn waits until both "two" and "three" are
    // answered.
    sendAlone("one");
    send("two");
    send("three");
    sendAlone("four");
    send("passing", SendBehaviour::Immediate);
    frame();
    EXPECT_EQ(commands(), "one passing");
    play(0.14);
    EXPECT_EQ(commands(), "one passing two three") << "neighbours that may be batched go side by side";
    play(0.3);
    EXPECT_EQ(commands(), "one passing two three four");
    EXPECT_EQ(takeNotes(), "one=1 passing=1 two=1 three=1 four=1 ");
}

TEST_F(ServerRequestTest, CountsWhatIsUnderWay) {
    std::string counts;
    ServerRequest::OnActiveRequestCountChanged().listen(nobody, [&](int count) { counts += std::to_string(count); });
    fail();
    sendAlone("one");
    sendAlone("two");
    play(1);
    // The count rises to 2 although "two" is still queued, so waiting commands are included. The
    // failure and repeat of "one" leave no trace in it.
    EXPECT_EQ(counts, "1210");
}

TEST_F(ServerRequestTest, SomeAnswersStopTheGame) {
    int old = 0;
    std::string banned;
    ServerRequest::OnOldVersion().listen(nobody, [&] { ++old; });
    ServerRequest::OnUserBanned().listen(
        nobody, [&](const std::string &reason, int time) { banned = reason + std::to_string(time); });
    // It is the presence of the field that counts, not its value: 0 stops the game too.
    answer(R"({"code": 1, "old_version": 0})");
    // This answer goes to "passing", which overtakes "two". After it "two" is never posted, and no
    // callback runs for the two commands that were.
    answer(R"({"code": 1, "user_banned": "-1", "ban_reason": "rude"})");
    sendAlone("one");
    sendAlone("two");
    send("passing", SendBehaviour::Immediate);
    play(5);
    EXPECT_EQ(commands(), "one passing");
    EXPECT_EQ(old, 1);
    EXPECT_EQ(banned, "rude-1");
    EXPECT_EQ(takeNotes(), "");
}

TEST_F(ServerRequestTest, GoesOnAfterBrokenAnswers) {
    // The first four are no JSON objects and count as unreadable. In the last two just one part is
    // damaged, so their codes, 1 and 3, still reach the callers.
    for (const char *text : {"", "<html>", "[1]", "7", R"({"code": 1, "time": "soon"})", R"({"code": 3, "ins": 5})"})
        answer(text);
    for (const char *method : {"a", "b", "c", "d", "e", "f"})
        sendAlone(method);
    // An exception from a callback must not keep the queue from reaching "last".
    ServerRequest::Send("throws", [](const ServerRequest::Ref &) { throw std::runtime_error("careless"); }, {});
    send("last");
    play(3);
    EXPECT_EQ(takeNotes(), "a? b? c? d? e=1 f=3 last=1 ");
    // Events have to be switched on still, even after damaged rows and a callback that threw.
    EXPECT_TRUE(MarrowenAuthority::SEND_EVENTS());
}

TEST_F(ServerRequestTest, ReportsBrokenAnswersWithoutTheirSecrets) {
    answer(R"(<html> "auth": "s1")");
    // This one answers the report, not the command.
    answer("<html>");
    send("GetMe");
    play(1);
    ASSERT_EQ(commands(), "GetMe ErrorLog") << "a broken answer to the report isn't reported";
    EXPECT_EQ(posts[1].field("command"), "Error parsing server response");
    EXPECT_EQ(posts[1].field("value"), "-1");
    const Value details = json::decode(posts[1].field("details"));
    EXPECT_EQ(details["command"].text(), "GetMe");
    EXPECT_EQ(details["data"].text(), Config::ApiEndpoint());
    // The text is no JSON, so the value of "auth" has to be found and blanked in the raw text.
    EXPECT_EQ(details["response"].text(), "<html> \"auth\": \"…\"");
}

TEST_F(ServerRequestTest, HoldsRowsBackDuringAnimations) {
    const auto coins = [](int amount) {
        return R"({"code": 1, "ins": [{"0": "update", "meta": {"object": "user", "object_id": "7",
                  "row_set": "users", "key": ""}, "data": {"coins": )" +
               std::to_string(amount) + "}}]}";
    };
    std::string seen;
    user("7")->getRowSet("users")->onUpdate.listen(
        nobody, [&](const auto &changed) { seen += std::to_string(changed->getInt("coins")) + " "; });
    // Two holds overlap, and rows wait until both are gone. The second ends by itself after 2
    // seconds, which the 1 and 1.1 seconds played below exceed.
    const auto first = ServerRequest::ProcessResponsesPause();
    const auto second = ServerRequest::ProcessResponsesPause(2);
    answer(coins(1));
    answer(R"({"code": 1, "ins": 5})");
    answer(coins(2));
    for (const char *method : {"one", "damaged", "two"})
        sendAlone(method);
    play(1);
    EXPECT_EQ(takeNotes(), "one=1 damaged=1 two=1 ") << "callers hear of their answers at once";
    first();
    // Releasing the same hold twice must count once, or it would also lift the second one.
    first();
    EXPECT_TRUE(ServerRequest::ProcessResponsesPaused());
    EXPECT_EQ(seen, "");
    play(1.1);
    // The rows are applied answer by answer, so the listener sees 1 and then 2, and the damaged
    // answer between them stops neither.
    EXPECT_EQ(seen, "1 2 ") << "the second hold ended by itself";
    // Releasing a hold that has already run out does nothing.
    second();
    EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());

    seen.clear();
    answer(coins(3));
    ServerRequest::Options silent;
    // The row still changes, but its listeners aren't told.
    silent.sendMarrowenEvents = false;
    ServerRequest::Send("silent", nullptr, {}, silent);
    play(0.2);
    EXPECT_EQ(seen, "");
    EXPECT_EQ(row()->getInt("coins"), 3);
    EXPECT_TRUE(MarrowenAuthority::SEND_EVENTS());
}

TEST_F(ServerRequestTest, APayoutHoldsBackOnlyItsOwnRows) {
    for (const char *key : {"1", "2", "3"})
        set(key, 1);
    // Rows brought by ShopBuy wait for release(), while other commands' rows go through unless
    // they touch something that waits.
    const auto release = HeldAnswers::holdPayouts(0);
    const auto change = [&](const std::string &method, const std::string &content) {
        answer(R"({"code": 1, )" + content + "}");
        sendAlone(method);
        play(0.2);
        return currencies();
    };
    EXPECT_EQ(change("ShopBuy", R"("ins": [)" + money("1", 5) + "," + money("5", 5) + "]"), "1=1 2=1 3=1 ");
    // Row 1 already has a waiting change, so the 6 must queue behind it, or the release would put
    // the older 5 over it. Row 2 is free and changes now.
    EXPECT_EQ(change("EventLeaders", R"("ins": [)" + money("1", 6) + "," + money("2", 6) + "]"), "1=1 2=6 3=1 ");
    // Row 3 isn't in the complete answer and goes at once; row 1 still waits, now with 5, 6 and 7
    // in line.
    EXPECT_EQ(change("CurrencySync", allOf(money("1", 7) + "," + money("2", 7) + "," + money("4", 7))), "1=1 2=7 4=7 ")
        << "the answer brings the whole row set";
    EXPECT_EQ(takeNotes(), "ShopBuy=1 EventLeaders=1 CurrencySync=1 ");

    std::string seen;
    user("7")->getRowSet("currencies")->onUpdate.listen(nobody, [&](const auto &changed) {
        seen += changed->rowKey() + "=" + changed->getString("amount") + " ";
    });
    release();
    EXPECT_EQ(seen, "1=5 5=5 1=6 1=7 ") << "in their order";
    // Row 5 was brought by the payout, but the later complete answer doesn't know it, so it
    // doesn't last.
    EXPECT_EQ(currencies(), "1=7 2=7 4=7 ");

    const auto again = HeldAnswers::holdPayouts(0);
    // Here the waiting answer replaces the whole set, so every row of it is spoken for. The 9 for
    // row 2 has to wait as well, or the release would delete it.
    change("ShopBuy", allOf(money("1", 8)));
    EXPECT_EQ(change("EventLeaders", R"("ins": [)" + money("2", 9) + "]"), "1=7 2=7 4=7 ");
    again();
    EXPECT_EQ(currencies(), "1=8 2=9 ");
}

TEST_F(ServerRequestTest, ThePlayersOwnRowWaitsForNoPayout) {
    // ShopBuy brings language 1 and a currency. The language is applied at once, so the release
    // can't put it back over the 2 that LangSet brings afterwards.
    const auto release = HeldAnswers::holdPayouts(0);
    const auto language = [](int id) {
        return R"({"0": "update", "meta": {"object": "user", "object_id": "7", "row_set": "users", "key": ""}, "data": )" +
               ("{\"language\": " + std::to_string(id)) + "}}";
    };
    set("1", 1);
    for (const auto &[command, rows] :
         {std::pair{"ShopBuy", language(1) + "," + money("1", 5)}, {"LangSet", language(2)}}) {
        answer(R"({"code": 1, "ins": [)" + rows + "]}");
        sendAlone(command);
        play(0.2);
    }
    EXPECT_EQ(row()->getInt("language"), 2);
    EXPECT_EQ(currencies(), "1=1 ");
    release();
    EXPECT_EQ(row()->getInt("language"), 2);
    EXPECT_EQ(currencies(), "1=5 ");
}

TEST_F(ServerRequestTest, TheNewestAnswerWins) {
    // The answers carry a revision and arrive in reverse: 3 after 0.1 seconds, 2 after 0.5 and 1
    // after 0.7.
    const auto late = [this](int revision, const std::string &content, float delay) {
        answers.push_back(
            {200, R"({"code": 1, "revision": )" + std::to_string(revision) + ", " + content + "}", delay});
    };
    for (const char *key : {"1", "2", "3"})
        set(key, 1);
    late(1, R"("ins": [)" + money("1", 2) + "," + money("3", 2) + "," + money("5", 2) + "]", 0.7f);
    late(2, allOf(money("1", 3) + "," + money("2", 3) + "," + money("6", 3)), 0.5f);
    late(3, R"("ins": [)" + money("2", 4) + "," + money("4", 4) + R"(, {"0": "delete", "meta": )" + meta("6") + "}]",
         0.1f);
    // Immediate commands don't wait for one another, which lets the three be under way together.
    for (const char *method : {"a", "b", "c"})
        send(method, SendBehaviour::Immediate);
    play(0.3);
    // Just revision 3 has arrived. It deletes row 6, which doesn't exist yet, and that has to be
    // remembered.
    EXPECT_EQ(currencies(), "1=1 2=4 3=1 4=4 ");
    play(0.3);
    // Revision 2 is complete and removes row 3, but must leave alone what revision 3 settled: row
    // 2 stays 4, row 4 stays, and row 6 doesn't come back.
    EXPECT_EQ(currencies(), "1=3 2=4 4=4 ");
    play(0.3);
    // Revision 1 is older than the complete answer, so it can neither set row 1 back to 2 nor
    // bring back row 3 or add row 5.
    EXPECT_EQ(currencies(), "1=3 2=4 4=4 ");
    EXPECT_EQ(takeNotes(), "c=1 b=1 a=1 ");
}

TEST_F(ServerRequestTest, ACallbackGoesWithItsOwner) {
    const auto open = SceneObject::make("open"), closed = SceneObject::make("closed");
    for (const int amount : {2, 3})
        answer(R"({"code": 1, "ins": [)" + money("1", amount) + "]}");
    // The handle ties the callback to its object. Once that is destroyed the callback is dropped,
    // while the command is still sent and its rows are applied.
    ServerRequest::Send("one", {open.handle(), note("one")}, {});
    ServerRequest::Send("two", {closed.handle(), note("two")}, {});
    closed->destroy();
    play(0.5);
    EXPECT_EQ(commands(), "one two");
    EXPECT_EQ(takeNotes(), "one=1 ");
    EXPECT_EQ(currencies(), "1=3 ") << "the command does what it does";
}

TEST_F(ServerRequestTest, TellsNoSecretsInTheLog) {
    std::string logged;
    log::listen([&](const std::string &text, const std::string &, LogLevel) { logged += text; });
    row()->set("verbose", 1);
    row()->set("verbose_all", 1);
    // Secrets appear here as text with an escaped quote, as a bare number and inside JSON that is
    // itself a string. "word" comes after them all and must survive, so blanking has to stop at
    // the end of a value.
    answer(R"({"code": 1, "name": "Ann", "auth": "s1", "row": {"chat_key":"s\"2", "passcode" : 53},
               "cell": "{\"foreignAuth\": \"s4\"}", "last": "word"})");
    send("GetMe");
    answer(R"({"userId": "7", "auth": "s6", "x": "s7"})");
    ServerRequest::Options signIn;
    // For this endpoint even the value of a plain field such as "x" must stay out of the log.
    signIn.endpointOverride = Config::AuthEndpoint();
    ServerRequest::Send("", nullptr, {{"payload", "…"}}, signIn);
    play(0.5);
    EXPECT_NE(logged.find("Ann"), std::string::npos);
    EXPECT_NE(logged.find("word"), std::string::npos);
    for (const char *secret : {"s1", "s\\\"2", "53", "s4", "s6", "s7"})
        EXPECT_EQ(logged.find(secret), std::string::npos) << secret << " in " << logged;
}
