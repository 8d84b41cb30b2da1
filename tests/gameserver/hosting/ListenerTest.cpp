// The server behind real sockets, with clients that don't behave.
#include "gameserver/hosting/Listener.h"
#include "engine/value/Digest.h"
#include "gameserver/Limits.h"
#include "gameserver/hosting/Wire.h"
#include "tests/gameserver/TablesFixture.h"
#include "tests/support/Certificate.h"

#include <arpa/inet.h>
#include <list>
#include <openssl/ssl.h>
#include <unistd.h>

using gameserver::Listener;
namespace limits = gameserver::limits;

namespace {

// A small request that needs no player and no signature, used to see whether a line still gets
// answers.
const std::string picture = "GET /clients/art/avatar.png HTTP/1.1\r\n\r\n";

// A client's socket. The server works while it waits.
class Line {
public:
    // Binds to a loopback address of the test's choice before connecting, so that the server sees
    // clients of different addresses. Port 0 lets the system pick one. The system completes the
    // connection by itself, so this doesn't wait for the server to accept.
    explicit Line(Listener &listener, const char *from = "127.0.0.1") : _listener(listener) {
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {::inet_addr(from)}, .sin_zero = {}};
        EXPECT_EQ(::bind(_socket, reinterpret_cast<sockaddr *>(&address), sizeof address), 0);
        address.sin_port = htons(listener.port());
        address.sin_addr = {::inet_addr("127.0.0.1")};
        EXPECT_EQ(::connect(_socket, reinterpret_cast<sockaddr *>(&address), sizeof address), 0);
    }
    // The destructor closes the socket, so a copy would close it a second time.
    Line(const Line &) = delete;
    ~Line() { ::close(_socket); }

    void send(std::string_view bytes) {
        while (!bytes.empty()) {
            // Must not block: the server runs in this same thread and would never get to empty a
            // full buffer. MSG_NOSIGNAL turns writing to a closed line into an error, where a
            // signal would end the whole test.
            const ssize_t sent = ::send(_socket, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
            // Any other error means that the server has hung up, which many tests wait for, so
            // it's left to getsClosed() to tell.
            if (sent < 0 && errno != EAGAIN)
                return;
            sent < 0 ? serve() : bytes.remove_prefix(std::size_t(sent));
        }
    }
    // As one masked frame of a web socket.
    void say(const std::string &text) {
        // 0x82 is a final binary frame, and 128 is the mask bit on top of the length. From 126
        // bytes on, 126 stands there and two bytes follow, high one first: 4000 becomes 0x0f 0xa0.
        // That holds up to 65535 bytes. A mask of four zeros leaves the text as it is.
        const auto size = text.size();
        send((size < 126 ? std::string{'\x82', char(128 + size)}
                         : std::string{'\x82', '\xfe', char(size >> 8), char(size)}) +
             std::string(4, '\0') + text);
    }

    // Reads up to that text, or to the end of the connection.
    bool hears(std::string_view text) {
        // At most 2000 rounds, each waiting up to a millisecond, so that a missing answer fails
        // the test and doesn't hang it.
        for (int tries = 0; tries < 2000 && !_isClosed && _heard.find(text) == _heard.npos; ++tries) {
            serve();
            receive();
        }
        const std::size_t place = _heard.find(text);
        // Drops everything up to and including the text, so rest() begins right behind it. If the
        // text wasn't found, the length is npos and all that was heard is gone.
        _heard.erase(0, place == _heard.npos ? place : place + text.size());
        return place != _heard.npos;
    }
    const std::string &rest() const { return _heard; }
    // Without any more work of the server.
    bool hasHeard() {
        receive();
        return !_heard.empty();
    }
    // Looks for a text that doesn't occur, which reads until the connection ends. On a line that
    // stays open this goes through all the tries before it returns false.
    bool getsClosed() { return !hears("what never comes") && _isClosed; }

private:
    void serve() { _listener.serve(std::chrono::milliseconds(1)); }
    void receive() {
        char bytes[65536];
        ssize_t count;
        while ((count = ::recv(_socket, bytes, sizeof bytes, MSG_DONTWAIT)) > 0)
            _heard.append(bytes, std::size_t(count));
        // 0 is an orderly end. With -1, EAGAIN only says that there's nothing to read yet, while
        // another error, such as a reset, counts as closed.
        _isClosed = count == 0 || errno != EAGAIN;
    }

    Listener &_listener;
    int _socket = ::socket(AF_INET, SOCK_STREAM, 0);
    std::string _heard;
    bool _isClosed = false;
};

class ListenerTest : public TablesFixture {
protected:
    // The listener serves the fixture's server, so start() has to create that first.
    ListenerTest() {
        start();
        listener.emplace(*server, Listener::Setup{});
    }

    Line &connect(const char *from = "127.0.0.1") { return lines.emplace_back(*listener, from); }
    // Changes to a web socket but doesn't say who is there; chatAs() adds that.
    Line &openChat() {
        Line &line = connect();
        line.send("GET / HTTP/1.1\r\nHost: host\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                  "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Version: 13\r\n\r\n");
        EXPECT_TRUE(line.hears("101 Switching"));
        return line;
    }
    Line &chatAs(Client &player) {
        Line &line = openChat();
        // The key comes from the player's own rows, and roomJoined is the sign that the server has
        // accepted it.
        const std::string key = player.rows("personal").at("")["chat_key"].text();
        line.say(R"({"c":"auth","userId":")" + player.id() + R"(","key":")" + key + "\"}");
        EXPECT_TRUE(line.hears("roomJoined"));
        return line;
    }
    // Joins the fields of a command as a plain form. Nothing is escaped, so the contents must be
    // free of signs such as & and %.
    static std::string formOf(const Client &player, const std::string &command, const Client::Fields &fields) {
        std::string form;
        for (const auto &[name, content, isFile] : player.make(command, fields).fields)
            form += (form.empty() ? "" : "&") + name + "=" + content;
        return form;
    }
    Line &askAs(Client &player, const char *from, const std::string &command, const Client::Fields &fields) {
        const std::string form = formOf(player, command, fields);
        Line &line = connect(from);
        line.send("POST /index.php HTTP/1.1\r\nContent-Length: " + std::to_string(form.size()) + "\r\n\r\n" + form);
        // Stops right behind the name of the field, so the caller finds the code itself at the
        // beginning of rest().
        EXPECT_TRUE(line.hears(R"("code":)"));
        return line;
    }
    // A command that is accepted with code 1 makes this a player's connection, which the tests on
    // crowding set against silent ones.
    Line &playAs(Client &player, const char *from) {
        Line &line = askAs(player, from, "Null", {});
        EXPECT_TRUE(line.rest().starts_with("1"));
        return line;
    }
    // Static, so that it can be handed to all_of as a plain function.
    static bool isServed(Line &line) {
        line.send(picture);
        return line.hears("200 OK");
    }

    // Optional because it can be built only after start(), and because SecureListenerTest replaces
    // it. It's declared before the lines, which refer to it and so are destroyed first.
    std::optional<Listener> listener;
    // A list, since tests hold references to lines while more are added, and a Line can be neither
    // copied nor moved.
    std::list<Line> lines;
};

class SecureListenerTest : public ListenerTest {
protected:
    // The base class has already made a listener without a certificate; emplace() ends that one
    // before it builds the new one.
    SecureListenerTest() {
        const Certificate certificate;
        const std::string town = assets + "/town.pem", key = assets + "/key.pem";
        // The stream is a temporary that closes at the end of the statement, so the whole text is
        // on disk before the listener reads it.
        std::ofstream(town) << certificate.text;
        std::ofstream(key) << certificate.key;
        listener.emplace(*server, Listener::Setup{.certificate = town, .key = key});
    }

    // The first words of a client that offers to exchange keys in that way.
    static std::string greeting(const char *group) {
        const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
        SSL_CTX_set_min_proto_version(context.get(), TLS1_3_VERSION);
        // With a single group on offer, the greeting already carries a key share of that kind, and
        // the server can't choose another.
        SSL_CTX_set1_groups_list(context.get(), group);
        const std::unique_ptr<SSL, decltype(&SSL_free)> client(SSL_new(context.get()), SSL_free);
        SSL_set_connect_state(client.get());
        return Certificate::write([&](BIO *out) {
            // SSL_set_bio takes over one reference and SSL_free gives it up; this extra one keeps
            // the buffer alive for Certificate::write.
            BIO_up_ref(out);
            // The input is empty, so the handshake writes its greeting and stops there, waiting
            // for an answer.
            SSL_set_bio(client.get(), BIO_new(BIO_s_mem()), out);
            SSL_do_handshake(client.get());
        });
    }
};

} // namespace

TEST_F(ListenerTest, AnswersRequestsHoweverTheyAreCut) {
    Line &line = connect();
    // A whole request and half of the next in one piece. The body comes in chunks of two bytes and
    // one, "c=" and "x", and the last chunk arrives together with a third request.
    line.send(picture + "POST /index.php HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n2\r\nc=\r\n");
    EXPECT_TRUE(line.hears("PNG"));
    line.send("1\r\nx\r\n0\r\n\r\nGET /clients/../items.tsv HTTP/1.1\r\nConnection: close\r\n\r\n");
    EXPECT_TRUE(line.hears("wrong signature"));
    // The path would climb out of the clients' folder, and it's answered as not found.
    EXPECT_TRUE(line.hears("404 Not Found"));
    EXPECT_TRUE(line.getsClosed());
}

TEST_F(ListenerTest, PacksTheTablesForASlowLine) {
    const std::string form = formOf(*client, "TypesGetCachable", {});
    const auto size = [&](const std::string &header) {
        Line &line = connect();
        line.send("POST /index.php HTTP/1.1\r\n" + header + "Content-Length: " + std::to_string(form.size()) +
                  "\r\n\r\n" + form);
        EXPECT_TRUE(line.hears("Content-Length: "));
        // The number stands right behind the text just heard, and stoul stops at the end of its
        // line.
        return std::stoul(line.rest());
    };
    const std::size_t plain = size(""), packed = size("Accept-Encoding: deflate, gzip\r\n");
    EXPECT_GT(plain, 500'000u);
    EXPECT_LT(packed, plain / 5);
}

TEST_F(ListenerTest, EndsWhatIsTooLarge) {
    const std::string endless(2 * limits::headerSize, '1'), post = "POST /index.php HTTP/1.1\r\n";
    // A header that doesn't end, a chunk size whose extension doesn't end, and a body that is
    // merely announced as too large: two bytes of it are enough to be cut off.
    for (const std::string &request :
         {post + "Name: " + endless, post + "Transfer-Encoding: chunked\r\n\r\n1;" + endless,
          post + "Content-Length: 99999999\r\n\r\nxx"}) {
        Line &line = connect();
        line.send(request);
        EXPECT_TRUE(line.getsClosed()) << request.substr(0, 60);
    }
    Line &chat = chatAs(*client);
    chat.say(std::string(limits::chatMessageSize + 1, ' '));
    EXPECT_TRUE(chat.getsClosed());
}

TEST_F(ListenerTest, DropsALineThatBreaksOffHalfWay) {
    Line &reader = chatAs(*client), &writer = chatAs(*client);
    const std::string words = R"({"c":"speak","room":"town_en","body":"half"})";
    // The frame announces ten bytes more than follow, so the server is left with an unfinished
    // message.
    writer.send(std::string{'\x82', char(128 + words.size() + 10)} + std::string(4, '\0') + words);
    // Destroys the writer, which is the last line added, and so closes its socket. The reference
    // must not be used from here on.
    lines.pop_back();
    chatAs(*client).say(R"({"c":"speak","room":"town_en","body":"whole"})");
    EXPECT_TRUE(reader.hears(R"("message":")"));
    // The first message to reach the reader has to be "whole"; a trace of "half" would come before
    // it.
    EXPECT_TRUE(reader.rest().starts_with("whole")) << reader.rest();
}

TEST_F(ListenerTest, EndsWhatKeepsItWaiting) {
    Line &silent = connect(), &dripping = connect(), &busy = connect();
    Line &stranger = openChat(), &player = chatAs(*client);
    // One second before the end of the patience, one line sends a piece of a request and another a
    // complete one.
    clock.step(limits::patience - 1);
    dripping.send("POST /");
    EXPECT_TRUE(isServed(busy));
    clock.step(2);
    // Now patience + 1 seconds have passed. A piece of a request gains no time, nor does a chat
    // that hasn't said who it is. The full request of the busy line does, and the player's chat
    // may stay quiet.
    EXPECT_TRUE(silent.getsClosed() && dripping.getsClosed() && stranger.getsClosed());
    EXPECT_TRUE(isServed(busy));
    player.say(R"({"c":"speak","room":"town_en","body":"still here"})");
    EXPECT_TRUE(player.hears("still here"));
}

TEST_F(ListenerTest, WaitsLongerForWhatIsLong) {
    constexpr std::size_t part = 20'000;
    Line &slow = connect();
    slow.send("POST /index.php HTTP/1.1\r\nContent-Length: " + std::to_string(6 * part) + "\r\n\r\n");
    for (int i = 0; i < 6; ++i) {
        slow.send(std::string(part, 'x'));
        // The server has to take in each part before the clock moves on, as it's the arriving
        // bytes that earn more time. The pauses together last far longer than the patience.
        listener->serve(std::chrono::milliseconds(20));
        clock.step(limits::patience - 10);
    }
    EXPECT_TRUE(slow.hears("wrong signature"));
}

TEST_F(ListenerTest, ServesACrowdThatComesAtOnce) {
    // No work of the server happens between these, so all 250 wait to be accepted at the same
    // time. There are 25 from each of ten addresses, which keeps the household limit out of it.
    for (int i = 0; i < 250; ++i)
        connect(("127.0.1." + std::to_string(i % 10)).c_str());
    EXPECT_TRUE(std::ranges::all_of(lines, isServed));
}

TEST_F(ListenerTest, LeavesRoomForOtherAddresses) {
    Line &longestSilent = connect("127.0.0.2"), &player = playAs(*client, "127.0.0.2");
    // Begins at 2 for the two lines above, so the address is exactly at its limit afterwards.
    for (std::size_t i = 2; i < limits::connectionsOfHousehold; ++i)
        connect("127.0.0.2");
    EXPECT_TRUE(isServed(connect()));
    // One more from the full address is let in at the cost of its longest silent line, while the
    // line that has played stays.
    EXPECT_TRUE(isServed(connect("127.0.0.2")));
    EXPECT_TRUE(longestSilent.getsClosed());
    EXPECT_TRUE(isServed(player));
}

TEST_F(ListenerTest, SilentConnectionsOfManyAddressesLockNobodyOut) {
    Line &player = playAs(*client, "127.0.0.1");
    // With the player's line, this is one more than the server holds in all.
    for (std::size_t i = 0; i < limits::connections; ++i)
        connect(("127.0.1." + std::to_string(i % 10)).c_str());
    EXPECT_TRUE(isServed(connect("127.0.0.3")));
    EXPECT_TRUE(isServed(player));
}

TEST_F(ListenerTest, ConnectionsOfPlayersLockNobodyOutEither) {
    Line &player = playAs(*client, "127.0.0.1");
    for (std::size_t i = 1; i < limits::connections; ++i)
        playAs(*client, ("127.0.1." + std::to_string(i % 10)).c_str());
    EXPECT_TRUE(isServed(connect("127.0.0.3")));
    EXPECT_TRUE(isServed(player));
}

TEST_F(ListenerTest, RequestsMakeRoomBeforeChats) {
    Line &chat = chatAs(*client);
    // One request line more than the address may have, even without the chat. The chat is older
    // than all of them and still must not be the one to go.
    for (std::size_t i = 0; i <= limits::connectionsOfHousehold; ++i)
        playAs(*client, "127.0.0.1");
    chat.say(R"({"c":"p2p","to":"1","seq":"last"})");
    EXPECT_TRUE(chat.hears("last"));
}

TEST(Wire, CountsAHouseholdOnce) {
    struct Case {
        const char *address, *household, *district;
    };
    // An IPv4 address stands for itself, also when written as IPv6. Of an IPv6 address the first
    // 56 bits make the household and 48 the district, so 2345 and 23ff both come to 2300.
    for (const auto &[address, household, district] : {Case{"10.1.2.3", "10.1.2.3", "10.1.2.3"},
                                                       {"::ffff:10.1.2.3", "10.1.2.3", "10.1.2.3"},
                                                       {"2001:db8:1:2345:6:7:8:9", "2001:db8:1:2300::", "2001:db8:1::"},
                                                       {"2001:db8:1:23ff::1", "2001:db8:1:2300::", "2001:db8:1::"}}) {
        const auto whole = boost::asio::ip::make_address(address);
        EXPECT_EQ(gameserver::householdOf(whole).to_string(), household);
        EXPECT_EQ(gameserver::districtOf(whole).to_string(), district);
    }
}

TEST_F(SecureListenerTest, ExchangesKeysOnlyInWaysThatCostLittle) {
    const auto isGreeted = [&](const char *group) {
        Line &line = connect();
        // The server's first bytes tell enough, so the handshake is never finished.
        line.send(greeting(group));
        return line.hears("\x16\x03\x03"); // the server's own greeting, where a refusal begins with 0x15
    };
    EXPECT_TRUE(isGreeted("X25519"));
    EXPECT_TRUE(isGreeted("P-256"));
    EXPECT_FALSE(isGreeted("ffdhe2048"));
}

TEST_F(SecureListenerTest, AnswersTheGreetingsOfOneDistrictOneByOne) {
    const std::string hello = greeting("X25519");
    // Twenty greetings of one address wait before the player's comes in last.
    for (int i = 0; i < 20; ++i)
        connect("127.0.0.2").send(hello);
    Line &player = connect("127.0.0.3");
    player.send(hello);
    // Goes on in the smallest turns and stops as soon as the player has an answer. hasHeard() does
    // no work for the server, so looking doesn't change the count below.
    for (int turn = 0; turn < 100 && !player.hasHeard(); ++turn)
        listener->serve(std::chrono::milliseconds(0));
    EXPECT_TRUE(player.hasHeard());
    // The player is one of these three at most, so hardly any of the twenty was answered before
    // it.
    EXPECT_LE(std::ranges::count_if(lines, &Line::hasHeard), 3);
}

TEST_F(ListenerTest, SendsAwayWhoNeverStopsTalking) {
    Line &line = chatAs(*client);
    // One message more than a period allows, all within the same moment of the test's clock.
    for (int i = 0; i <= limits::chatMessagesOfPeriod; ++i)
        line.say("{}");
    EXPECT_TRUE(line.getsClosed());
}

TEST_F(ListenerTest, SendsAwayWhoSendsEndlessEmptyFrames) {
    // Six bytes: the kind, the mask bit with length 0, and the four bytes of the mask.
    const auto emptyFrame = [](char kind) { return std::string{kind, '\x80', 0, 0, 0, 0}; };
    for (const char pongOrFragment : {'\x8a', '\x00'}) {
        Line &line = chatAs(*client);
        std::string frames = emptyFrame('\x02'); // begins a message
        // Neither pongs nor empty fragments ever complete a message, so a count of messages
        // wouldn't notice them; what has to end this is the total size of the frames.
        while (frames.size() <= limits::chatFramesSize)
            frames += emptyFrame(pongOrFragment);
        line.send(frames);
        EXPECT_TRUE(line.getsClosed());
    }
}

TEST_F(ListenerTest, HoldsOnlySoMuchForOthers) {
    const auto upload = [this](const char *from) -> Line & {
        Line &line = connect(from);
        // All but the last byte of the largest request allowed, so the server must hold on to it
        // and can't answer yet.
        line.send("POST /index.php HTTP/1.1\r\nContent-Length: " + std::to_string(limits::requestSize) + "\r\n\r\n" +
                  std::string(limits::requestSize - 1, 'x'));
        return line;
    };
    Line &honest = upload("127.0.0.1"), &first = upload("127.0.0.2");
    // Together with the first upload this is more than heldSize from one address. That address has
    // to pay with its own oldest upload, while the honest one can still be completed.
    for (std::size_t held = 0; held < limits::heldSize; held += limits::requestSize)
        upload("127.0.0.2");
    EXPECT_TRUE(first.getsClosed());
    honest.send("x");
    EXPECT_TRUE(honest.hears("wrong signature"));
}

TEST_F(ListenerTest, WhoKeepsTheServerBusyWaitsForTheOthers) {
    engine::log::listen([this](const auto &...) { clock.step(1); }); // a report of an error takes a second
    const auto ask = [&](const char *from, const std::string &form) {
        connect(from).send("POST /index.php HTTP/1.1\r\nContent-Length: " + std::to_string(form.size()) + "\r\n\r\n" +
                           form);
    };
    const std::string slow = formOf(*client, "ErrorLog", {{"command", "x"}, {"value", "1"}, {"details", ""}});
    // One slow request beforehand, so that the address has already cost the server a second when
    // the others queue up.
    ask("127.0.0.2", slow);
    EXPECT_TRUE(lines.back().hears("200 OK"));
    for (int i = 0; i < 5; ++i)
        ask("127.0.0.2", slow);
    // Sent after five slow requests, it would take five seconds if the server went by arrival.
    ask("127.0.0.3", formOf(*client, "Null", {}));
    const double before = clock.seconds();
    EXPECT_TRUE(lines.back().hears("200 OK"));
    EXPECT_LE(clock.seconds() - before, 2); // of five; its line may be accepted one report later
}

TEST_F(ListenerTest, AdmitsFewNewPlayersOfOneAddressInAnHour) {
    const auto signsIn = [&](int device, const char *from) {
        const std::string form =
            "--x\r\nContent-Disposition: form-data; name=\"payload\"\r\n\r\n" +
            engine::digest::base64Encode(R"({"DeviceID":{"isLoggedIn":1,"authKey":"proof","userId":"phone)" +
                                         std::to_string(device) + "\"}}") +
            "\r\n--x--\r\n";
        // Every sign-in uses a connection of its own, so only the address can tie them together.
        Line &line = connect(from);
        line.send("POST /authPE.php HTTP/1.1\r\nContent-Type: multipart/form-data; boundary=x\r\nContent-Length: " +
                  std::to_string(form.size()) + "\r\n\r\n" + form);
        EXPECT_TRUE(line.hears("\"code\":"));
        return line.rest().starts_with("1");
    };
    for (int device = 0; device < limits::newPlayersOfHouseholdAndHour; ++device)
        EXPECT_TRUE(signsIn(device, "127.0.0.2"));
    EXPECT_FALSE(signsIn(100, "127.0.0.2"));
    // Device 0 was admitted above and isn't a new player any more, so the used-up limit doesn't
    // touch it.
    EXPECT_TRUE(signsIn(0, "127.0.0.2")) << "is known";
    EXPECT_TRUE(signsIn(101, "127.0.0.1"));
    clock.step(3600);
    EXPECT_TRUE(signsIn(100, "127.0.0.2"));
}

TEST_F(ListenerTest, TakesFewLettersToSupportFromOneAddressInAnHour) {
    // This client is never started, so the letters come from somebody without a game, and the
    // limit has to go by the address.
    Client guest(*server);
    const auto writes = [&](const char *from) {
        Client::Fields letter{{"supportCategoryTypeId", "1"}, {"reportedId", "-1"}};
        for (const char *text :
             {"subject", "message", "replyEmail", "platform", "device", "version", "operatingSystem"})
            letter.emplace_back(text, "x");
        return askAs(guest, from, "SupportTicketCreate", letter).rest().starts_with("1");
    };
    for (int i = 0; i < limits::ticketsOfHouseholdAndHour; ++i)
        EXPECT_TRUE(writes("127.0.0.2"));
    EXPECT_FALSE(writes("127.0.0.2"));
    EXPECT_TRUE(writes("127.0.0.1"));
    clock.step(3600);
    EXPECT_TRUE(writes("127.0.0.2"));
}

TEST_F(ListenerTest, SendsAwayWhoNeverReads) {
    Client other(*server, "other");
    other.start();
    // Nothing reads from this line after it has joined, so whatever is sent to it piles up.
    chatAs(other);
    Line &talker = chatAs(*client);
    const std::string message = R"({"c":"p2p","to":"1002","text":")" + std::string(4000, 'x') + "\"}";
    // The system's own buffers fill up first.
    bool isReached = true;
    for (int round = 0; isReached && round < 200; ++round) {
        // A new period for each round, or the talker itself would be sent away for too many
        // messages.
        clock.step(limits::chatPeriod);
        for (int i = 0; i < 50; ++i)
            talker.say(message);
        talker.say(R"({"c":"p2p","to":"1002","seq":"last"})");
        // The answer to the last message says behind "sent" whether it reached the other player.
        // It turns from 1 once the server has given up the line that doesn't read.
        ASSERT_TRUE(talker.hears(R"("last","sent":)"));
        isReached = talker.rest().starts_with("1");
    }
    EXPECT_FALSE(isReached);
}
