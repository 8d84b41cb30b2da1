/*
 * The tests connect WebSocket clients to a server in the same process and compare, in order, what
 * the clients reported. connect() makes each socket append its reports to events, and waitFor()
 * runs frames until enough of them have come. The last test needs no network: a LocalSocket is the
 * other end, so a little played time is enough.
 */
#include "engine/net/WebSocket.h"
#include "engine/net/LocalSocket.h"
#include "tests/engine/net/WebServer.h"
#include "tests/support/EngineTest.h"

#include <thread>

using namespace engine;

namespace {

class WebSocketTest : public EngineTest {
protected:
    std::unique_ptr<WebSocket> connect(const std::string &address) {
        auto socket = std::make_unique<WebSocket>(address);
        socket->onOpen.listen(nobody, [this] { events.push_back("open"); });
        socket->onMessage.listen(nobody, [this](const std::string &text) { events.push_back(text); });
        socket->onError.listen(nobody, [this](const std::string &) { events.push_back("error"); });
        socket->onClose.listen(nobody, [this] { events.push_back("close"); });
        socket->connect();
        EXPECT_TRUE(events.empty());
        return socket;
    }
    // Real connections take real time: frames go on until that much has happened, for ten seconds at most.
    void waitFor(std::size_t count) {
        // The count is the total since events was last cleared, not a number of new ones. On
        // timeout it just returns, and the comparison after it shows what is missing.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (events.size() < count && std::chrono::steady_clock::now() < end) {
            frame();
            std::this_thread::yield();
        }
    }

    std::vector<std::string> events;
};
using Events = std::vector<std::string>;

} // namespace

TEST_F(WebSocketTest, SendsBytesAndReceivesTexts) {
    for (const auto &[security, host] : {std::pair{WebServer::Security::None, "localhost"},
                                         {WebServer::Security::Certified, "localhost"},
                                         {WebServer::Security::Certified, "[::1]"}}) {
        events.clear();
        Network::trust(WebServer::authority());
        WebServer server({}, security, host);
        const auto socket = connect(server.address("/chat", security == WebServer::Security::None ? "ws" : "wss"));
        // No frame has run since connect(), so the socket is not open yet: the text is dropped,
        // not queued, and its echo is missing below.
        socket->send("lost");
        waitFor(1);
        socket->send("one");
        socket->send("two");
        waitFor(3);
        socket->close();
        socket->send("lost too");
        waitFor(4);
        EXPECT_EQ(events, (Events{"open", "binary one", "binary two", "close"}));
        EXPECT_TRUE(server.heardGoodbye());
    }
}

TEST_F(WebSocketTest, ReportsFailuresAndTheirClose) {
    connect("ws://localhost:1/"); // gone before it could fail
    const auto refused = connect("ws://localhost:1/");
    waitFor(2);
    EXPECT_EQ(events, (Events{"error", "close"}));

    events.clear();
    WebServer server({}, WebServer::Security::Certified);
    // This test does not call Network::trust(), so the connection to a certified server fails.
    const auto stranger = connect(server.address("/", "wss"));
    waitFor(2);
    EXPECT_EQ(events, (Events{"error", "close"}));

    events.clear();
    WebServer rude;
    const auto dropped = connect(rude.address("/", "ws"));
    waitFor(1);
    dropped->send("DROP");
    waitFor(3);
    EXPECT_EQ(events, (Events{"open", "error", "close"}));

    EXPECT_THROW(WebSocket("http://localhost/"), std::invalid_argument);
}

TEST_F(WebSocketTest, SaysGoodbyeWhenTheProcessEnds) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto chatAndQuit = [this] {
        // Static, as the handler below has no captures and std::exit() leaves without unwinding
        // this function. The handler is registered after the server is built, so it runs before
        // the server is destroyed. Status 2 would show only if the handler had not run.
        static WebServer server;
        std::atexit([] { std::_Exit(server.heardGoodbye() ? 0 : 1); }); // runs after the sockets have ended
        const auto socket = connect(server.address("/", "ws"));
        waitFor(1);
        std::exit(2);
    };
    EXPECT_EXIT(chatAndQuit(), testing::ExitedWithCode(0), "");
}

TEST_F(WebSocketTest, ChatsWithAServerInTheProcess) {
    std::shared_ptr<LocalSocket> server;
    std::string heard;
    Network::greet("chat.example", [&](const std::shared_ptr<LocalSocket> &client) {
        server = client;
        // Uses server, which outlives this call; client is only a reference to the caller's
        // pointer.
        client->onMessage = [&](const std::string &bytes) {
            heard += bytes;
            server->send("hello " + bytes);
        };
        client->onClose = [&] { heard += " gone"; };
    });
    auto socket = connect("wss://chat.example/");
    play(0.1);
    socket->send("Ann");
    play(0.1);
    server->close();
    socket->send("lost");
    play(0.1);
    EXPECT_EQ(events, (Events{"open", "hello Ann", "close"}));

    events.clear();
    socket = connect("wss://chat.example/");
    play(0.1);
    socket.reset();
    play(0.1);
    // One "gone" for two connections: the server's own close() does not call its onClose, the
    // client's end does.
    EXPECT_EQ(heard, "Ann gone");
    EXPECT_EQ(events, Events{"open"});
}
