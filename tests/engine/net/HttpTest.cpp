/*
 * Sends requests to a WebServer on this machine, and to handlers registered within the process,
 * and checks status, answer, error and callbacks. Requests get on only while frames run, so
 * finish() runs frames until one is done, whereas play() lets a chosen span of game time pass. The
 * echo from behave() shows what reached the server. Network's reachability and trusted authorities
 * are set for the whole process, so the order of steps within a test matters.
 */
#include "engine/net/HttpRequest.h"
#include "engine/net/Network.h"
#include "tests/engine/net/WebServer.h"
#include "tests/support/EngineTest.h"

#include <semaphore>
#include <thread>

using namespace engine;

namespace {

// Echoes what it got, or does what the path says.
WebServer::Response behave(const WebServer::Request &request) {
    const std::string &target = request.target;
    if (target == "/missing")
        return {404, "nothing here", ""};
    // "HANG" and "BREAK" are orders to WebServer: the first keeps it silent, the second makes it
    // promise more bytes than it sends.
    if (target == "/hang")
        return {200, "HANG", ""};
    if (target == "/break")
        return {200, "BREAK", ""};
    if (target == "/long")
        return {200, std::string(100'000, 'x'), ""};
    if (target == "/moved")
        return {302, "", "/echo"};
    if (target == "/leak")
        return {302, "", "file:///etc/hostname"};
    // The id stays empty without the header, so a plain GET of /echo gives "GET /echo [] " with a
    // space at the end.
    return {200, request.method + " " + target + " [" + request.id + "] " + request.body, ""};
}

class HttpTest : public EngineTest {
protected:
    // Real transfers take real time: frames go on until it's done, for ten seconds at most.
    void finish(const HttpRequest &request) {
        // This limit is real time, independent of the game time that the frames add up.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!request.isDone() && std::chrono::steady_clock::now() < end) {
            frame();
            std::this_thread::yield();
        }
        frame();
        // A failed ASSERT leaves only this function; the test that called it goes on.
        ASSERT_TRUE(request.isDone());
    }
};

} // namespace

TEST_F(HttpTest, SendsFormsAndQueriesInOrder) {
    WebServer server(behave);
    const auto form = HttpRequest::post(server.address("/index.php"))
                          .field("b", "1&2=ü")
                          .field("a", "")
                          .header("X-Request-Id", "seven\r\nEvil: yes")
                          .send();
    finish(form);
    EXPECT_EQ(form.error(), "");
    // Fields keep the order they were added in, b before a. Within a value "&" becomes %26, "="
    // becomes %3D and "ü" its two UTF-8 bytes, and an empty value keeps its "=".
    EXPECT_EQ(form.answer(), "POST /index.php [seven] b=1%262%3D%C3%BC&a=");

    const auto query = HttpRequest::get(server.address("/list?x=1")).field("name", "a b").send();
    finish(query);
    // A GET carries its fields in the address, joined with "&" as there is a query already.
    EXPECT_EQ(query.answer(), "GET /list?x=1&name=a%20b [] ");
    EXPECT_EQ(server.connections(), 1) << "the connection is kept";

    // A file turns the form into multipart, where the plain field is a part of its own with its
    // text after a blank line.
    const auto upload = HttpRequest::post(server.address("/")).field("c", "Avatar").file("avatar", "\x89PNG").send();
    finish(upload);
    EXPECT_NE(upload.answer().find("name=\"c\"\r\n\r\nAvatar"), std::string::npos) << upload.answer();
    EXPECT_NE(upload.answer().find("name=\"avatar\"; filename="), std::string::npos) << upload.answer();
}

TEST_F(HttpTest, TellsWhatWentWrong) {
    WebServer server(behave);
    const struct {
        std::string address;
        int status;
        // Status 0 means that no HTTP answer came. An error doesn't empty the rest: /missing keeps
        // its text, and /break the five bytes that arrived of the 1000 announced. The redirect to
        // a file isn't followed, so its 302 stays.
        std::string answer;
    } cases[] = {
        {server.address("/missing"), 404, "nothing here"},
        {server.address("/break"), 200, "BREAK"},
        {server.address("/leak"), 302, ""},
        {"http://localhost:1/", 0, ""},
        {"file:///etc/hostname", 0, ""},
        {"no address", 0, ""},
    };
    for (const auto &[address, status, answer] : cases) {
        const auto request = HttpRequest::get(address).send();
        finish(request);
        EXPECT_NE(request.error(), "") << address;
        EXPECT_EQ(request.status(), status) << address;
        EXPECT_EQ(request.answer(), answer) << address;
    }
    const auto moved = HttpRequest::get(server.address("/moved")).send();
    finish(moved);
    // Joined like this, one comparison also shows that the error is empty.
    EXPECT_EQ(moved.error() + moved.answer(), "GET /echo [] ");
    // The answer has 100,000 bytes, one more than allowed.
    const auto tooLong = HttpRequest::get(server.address("/long")).limit(99'999).send();
    finish(tooLong);
    EXPECT_EQ(tooLong.error(), "the answer is longer than allowed");
    // Holds for every later request too, so it comes last.
    Network::setReachable(false);
    const auto offline = HttpRequest::get(server.address("/echo")).send();
    finish(offline);
    EXPECT_EQ(offline.error(), "there is no network");
}

TEST_F(HttpTest, GivesUpASilentLineAndNoSlowOne) {
    // Declared before the server, whose destructor joins the threads that wait on it, so it
    // outlives them.
    std::counting_semaphore parts{0};
    WebServer server([&](const WebServer::Request &request) {
        if (request.target == "/hang")
            return behave(request);
        // One release lets out the head and the first half, a second one the rest after the pause.
        parts.acquire();
        return WebServer::Response{200, "slowly but surely", "", [&] { parts.acquire(); }};
    });
    const auto awaitProgress = [&](const HttpRequest &request, float part) {
        while (request.progress() < part) {
            // Frames of no length let real data arrive without adding to the silence.
            frame(0);
            std::this_thread::yield();
        }
    };
    const auto slow = HttpRequest::get(server.address("/slow")).silenceLimit(10).send();
    // Two silences of 9 seconds make 18 in all, beyond the limit of 10, so the count has to start
    // again with the bytes in between. The first part is 9 of 17 characters, about 0.53, which
    // satisfies 0.5.
    for (const float part : {0.5f, 1.0f}) {
        play(9);
        parts.release();
        awaitProgress(slow, part);
    }
    EXPECT_EQ(slow.error() + slow.answer(), "slowly but surely");

    const auto silent = HttpRequest::get(server.address("/hang")).silenceLimit(10).send();
    play(9);
    EXPECT_FALSE(silent.isDone());
    // 9 + 1.2 seconds pass the limit of 10.
    play(1.2);
    EXPECT_EQ(silent.error(), "the line has gone silent");
}

TEST_F(HttpTest, SeveralGoOnAtOnceAndOneCanBeGivenUp) {
    WebServer server(behave);
    int calls = 0;
    auto slow = HttpRequest::get(server.address("/hang")).send().then(nobody, [&](const HttpRequest &) { ++calls; });
    auto quick = HttpRequest::get(server.address("/quick")).send().then(nobody, [&](const HttpRequest &done) {
        ++calls;
        EXPECT_EQ(done.answer(), "GET /quick [] ");
    });
    finish(quick);
    EXPECT_FALSE(slow.isDone());
    slow.abort();
    EXPECT_NE(slow.error(), "");
    play(0.1);
    // Only the quick request has called back; giving one up sets its error but doesn't tell its
    // callback.
    EXPECT_EQ(calls, 1);
    // Asked late, told later.
    quick.then(nobody, [&](const HttpRequest &) { ++calls; });
    EXPECT_EQ(calls, 1);
    frame();
    EXPECT_EQ(calls, 2);
}

TEST_F(HttpTest, TrustsOnlyKnownAuthorities) {
    WebServer server(behave, WebServer::Security::Certified);
    // Has to come before trust(), which would make this server known.
    const auto stranger = HttpRequest::get(server.address("/", "https")).send();
    finish(stranger);
    EXPECT_EQ(stranger.status(), 0);
    EXPECT_NE(stranger.error(), "");
    EXPECT_FALSE(stranger.isTrusted());

    Network::trust(WebServer::authority());
    const auto known = HttpRequest::get(server.address("/", "https")).send();
    finish(known);
    EXPECT_EQ(known.error(), "");
    EXPECT_TRUE(known.isTrusted());

    std::string address = server.address("/", "https");
    // It is the same server with the same certificate, but asked for under another name, and that
    // is enough to lose the trust.
    address.replace(address.find("localhost"), 9, "127.0.0.1");
    const auto otherName = HttpRequest::get(address).send();
    finish(otherName);
    EXPECT_FALSE(otherName.isTrusted());
}

TEST_F(HttpTest, ServersInTheProcessAnswerAfterAMoment) {
    // Stands in for the host without any socket. The third value of an answer is its delay, and an
    // infinite one never comes.
    Network::serve("game.example", [](const HttpMessage &message) -> HttpAnswer {
        if (message.path == "/never")
            return {200, "", std::numeric_limits<float>::infinity()};
        if (message.path == "/broken")
            return {0, ""};
        if (message.path == "/throws")
            throw std::runtime_error("the server stumbles");
        // For the first request this gives "a b" from the query, where "+" is a space, then "!"
        // from the last field and "7" from the header, whose name is found whatever its case. The
        // host's case doesn't matter either.
        return {200,
                std::string(message.field("q")) + message.fields.back().content + std::string(message.header("x-id"))};
    });
    std::vector<std::string> answers;
    const auto note = [&](const HttpRequest &request) { answers.push_back(request.answer() + request.error()); };
    HttpRequest::post("https://Game.example/index.php?q=a+b")
        .field("c", "!")
        .header("X-Id", "7")
        .send()
        .then(nobody, note);
    HttpRequest::post("https://game.example/broken").send().then(nobody, note);
    HttpRequest::post("https://game.example/throws").send().then(nobody, note);
    HttpRequest::post("https://game.example/never").send().then(nobody, note);
    play(0.08);
    // Even an answer from within the process takes its moment: none after 0.08 seconds, but three
    // after 0.14.
    EXPECT_TRUE(answers.empty());
    play(0.06);
    EXPECT_EQ(answers,
              (std::vector<std::string>{"a b!7", "the connection broke", "the server answered with status 500"}));
    play(20);
    EXPECT_EQ(answers.size(), 3u);
}
