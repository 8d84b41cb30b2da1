/*
 * Drives the chat client over a local socket whose far end is held by the test. The fixture's
 * constructor supplies the address, room types and key that a connection needs, so it runs before
 * SocketManager::StartSingleton. From then on say() pushes a frame to the client, takeFrame()
 * takes the oldest one the client sent, and events land as words in notes, read by takeNotes().
 * Time moves only through play(), so effects of the network show after it.
 */
#include "server/chat/SocketManager.h"

#include "core/time/ServerTime.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/net/LocalSocket.h"
#include "engine/value/ValueList.h"
#include "server/chat/ChatRoom.h"
#include "server/chat/P2PMessage.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "tests/support/ServerTest.h"

using namespace engine;
using State = SocketManager::ConnectionStateType;

namespace {

// A chat server in this process, beside the game server.
class SocketManagerTest : public ServerTest {
protected:
    // The key gets the present time because an old one is first exchanged by a ChatKeyReset. Room
    // type 1 leaves out auto_close, which SpeaksInRooms expects as 0 on the wire.
    SocketManagerTest() {
        apply(R"({"ins": [
            {"0": "TypeSet", "table": "settings", "data": {"1": {"id": 1, "name": "chat_server",
                "value": "wss://chat.example/"}}},
            {"0": "TypeSet", "table": "chat_rooms", "data": {
                "1": {"id": 1, "channel": "global", "max_size": 50, "lingual": 1},
                "2": {"id": 2, "channel": "club", "auto_close": 9}}}
        ]})");
        user("7")->personal()->set("chat_key", "key");
        user("7")->personal()->set("chat_key_time", ServerTime::Now());
        row()->set("name", "Ann");
        // Runs for each connection the client opens, so after a reconnect say() reaches the new
        // socket, while frames still gather in one list.
        Network::greet("chat.example", [this](const std::shared_ptr<LocalSocket> &client) {
            ++connections;
            server = client;
            client->onMessage = [this](const std::string &frame) { frames.push_back(frame); };
        });
        SocketManager::OnConnectionStateChanged().listen(
            nobody, [this](State state) { notes += std::string(enumName(state)) + " "; });
    }

    // Lets the connection come up, then drops the auth frame and the Connected note, so that a
    // test begins with both empty. Tests about connecting call StartSingleton themselves.
    void start() {
        SocketManager::StartSingleton();
        play(0.2);
        frames.clear();
        notes.clear();
    }
    // Needs a connection first, since server is null until then. The short play lets the client
    // handle the frame before the caller checks its effect.
    void say(const std::string &frame) {
        server->send(frame);
        play(0.06);
    }
    // An empty text means that no frame is left, so comparing with it proves that the client kept
    // silent.
    std::string takeFrame() {
        play(0.06);
        if (frames.empty())
            return "";
        std::string frame = frames.front();
        frames.erase(frames.begin());
        return frame;
    }

    std::shared_ptr<LocalSocket> server;
    std::vector<std::string> frames;
    int connections = 0;
};

TEST_F(SocketManagerTest, HasNoConnectionBeforeTheStartAndAfterTheEnd) {
    // Without a started singleton both calls must leave no trace, not even a change of state.
    SocketManager::Connect();
    SocketManager::Close();
    EXPECT_EQ(takeNotes(), "");
    start();
    Loop::quit();
    play(0.2);
    EXPECT_EQ(takeNotes(), "NotConnected ");
}

} // namespace

TEST_F(SocketManagerTest, SaysWhoIsThereAndComesBack) {
    SocketManager::StartSingleton();
    SocketManager::StartSingleton();
    EXPECT_EQ(SocketManager::ConnectionState(), State::Connecting);
    play(0.2);
    EXPECT_EQ(takeFrame(), R"({"userId":"7","key":"key","namespace":")" + std::string(Config::AppPackage) +
                               R"(","host_name":")" + Config::HostName + R"(","c":"auth"})");
    EXPECT_EQ(takeNotes(), "Connected ");
    say(R"({"c": "roomJoined", "room": {"full_name": "global-1", "id": 1}})");
    server->close();
    // The reconnect has to wait: 0.9 seconds after the loss there is still one connection, at 1.3
    // there are two. The joined room is gone meanwhile.
    play(0.9);
    EXPECT_EQ(takeNotes(), "NotConnected ");
    EXPECT_TRUE(SocketManager::ChatRooms().empty());
    EXPECT_EQ(connections, 1);
    play(0.4);
    EXPECT_EQ(connections, 2);
    EXPECT_EQ(takeNotes(), "Connected ");
}

TEST_F(SocketManagerTest, RenewsAnOldKeyFirst) {
    // The age moves from 21600 seconds to 21601 one frame later. By the end exactly one
    // ChatKeyReset has gone out, and the first frame on the socket carries the key from its
    // answer, not the fixture's.
    user("7")->personal()->set("chat_key_time", ServerTime::Now() - 21600);
    SocketManager::StartSingleton();
    frame();
    user("7")->personal()->set("chat_key_time", ServerTime::Now() - 21601);
    answer(R"({"code": 1, "ins": [{"0": "update", "meta": {"object": "user", "object_id": "7", "row_set": "personal",
               "key": ""}, "data": {"chat_key": "new"}}]})");
    play(0.3);
    EXPECT_EQ(commands(), "ChatKeyReset");
    EXPECT_EQ(json::decode(takeFrame())["key"].text(), "new");
}

TEST_F(SocketManagerTest, ConnectsAnewWhenThePlayerIsAnother) {
    start();
    // Plays 1.4 seconds, longer than the wait before a reconnect, and counts the connections made
    // in that time.
    const auto reconnects = [this] {
        const int before = connections;
        play(1.4);
        return connections - before;
    };
    row()->set("coins", 3);
    EXPECT_EQ(reconnects(), 0);
    // Alliance, name and language each bring a new connection, coins don't. Here the old one
    // closes within set() itself, as no time is played before the note is read.
    row()->set("alliance", 4);
    EXPECT_EQ(takeNotes(), "NotConnected ");
    EXPECT_EQ(reconnects(), 1);
    row()->set("name", "Anna");
    EXPECT_EQ(reconnects(), 1);
    LocalizationLoader::OnLanguageChanged().raise(2);
    EXPECT_EQ(reconnects(), 1);
    ServerBase::GetMe(nullptr);
    EXPECT_EQ(reconnects(), 0);
    Game::setMe(user("8"));
    row("8")->set("name", "Bob");
    ServerBase::GetMe(nullptr);
    EXPECT_EQ(reconnects(), 1);
    row("7")->set("name", "Ann");
    EXPECT_EQ(reconnects(), 0) << "the former player doesn't count";
}

TEST_F(SocketManagerTest, KeepsTheNewestLinesOfItsRooms) {
    start();
    std::string lines;
    // Thirty lines for a room that keeps 25: 1 to 5 fall out, so the front is 6.
    for (int i = 1; i <= 30; ++i)
        lines += (i > 1 ? "," : "") + (R"({"message": ")" + std::to_string(i) + R"("})");
    // The room is already filled when this is raised, hence the 25, and the buffered lines cause
    // no onQuote afterwards.
    SocketManager::OnChatRoomJoined().listen(nobody, [this](const auto &room) {
        notes += "joined with " + std::to_string(room->buffer().size()) + " ";
        room->onQuote.listen(nobody,
                             [this](const auto &quote) { notes += quote->from() + ":" + quote->message() + " "; });
    });
    // Raised while the room is still listed, so the count is 1 here and ChatRooms() is empty
    // afterwards.
    SocketManager::OnChatRoomDeparted().listen(nobody, [this](const auto &room) {
        notes += "left " + room->name() + " " + std::to_string(SocketManager::ChatRooms().size());
    });
    say(R"({"c": "roomJoined", "room": {"full_name": "my club", "id": 2, "buffer": [)" + lines + "]}}");
    EXPECT_EQ(takeNotes(), "joined with 25 ");
    const auto room = SocketManager::ChatRooms().at(0);
    EXPECT_EQ(room->buffer().front()->message(), "6");
    EXPECT_EQ(room->type()->getString("channel"), "club");
    EXPECT_FALSE(room->info().has("buffer"));
    say(R"({"c": "said", "room": "my club", "from": "Bo", "message": "hi", "user_id": 5, "send_type": "System"})");
    say(R"({"c": "said", "room": "elsewhere", "message": "lost"})");
    EXPECT_EQ(takeNotes(), "Bo:hi ");
    EXPECT_EQ(room->buffer().back()->messageType(), SocketManager::MessageType::System);
    say(R"({"c": "roomDeparted", "room": "elsewhere"})");
    say(R"({"c": "roomDeparted", "room": "my club"})");
    EXPECT_EQ(takeNotes(), "left my club 1");
    EXPECT_TRUE(SocketManager::ChatRooms().empty());
}

TEST_F(SocketManagerTest, SpeaksInRooms) {
    start();
    say(R"({"c": "roomJoined", "room": {"full_name": "my club", "id": 2}})");
    const auto room = SocketManager::ChatRooms().at(0);
    // Three sends yield one frame: blank text is dropped, and so is a line that follows the last
    // too quickly.
    room->send(" \n");
    room->send("hi", {{"flags", 1}});
    room->send("too soon");
    EXPECT_EQ(takeFrame(), R"({"flags":1,"room":"my club","body":"hi","c":"speak"})");
    EXPECT_EQ(takeFrame(), "");
    // The number is a room type. No room of type 1 is joined, so this line is lost, while type 2
    // finds "my club".
    SocketManager::InjectChatMessage(SocketManager::MessageType::System, 1, "nobody hears it");
    SocketManager::InjectChatMessage(SocketManager::MessageType::System, 2, "joined");
    EXPECT_EQ(takeFrame(), R"({"room":"my club","send_type":"System","body":"joined","c":"speak"})");
    SocketManager::ChatRoomJoin(1);
    // The given channel replaces the type's own "club", and unlike a join, just id and channel are
    // sent.
    SocketManager::ChatRoomDepart(2, "other");
    EXPECT_EQ(takeFrame(), R"({"id":1,"channel":"global","max_size":50,"lingual":1,"auto_close":0,"c":"chatJoin"})");
    EXPECT_EQ(takeFrame(), R"({"id":2,"channel":"other","c":"chatDepart"})");
}

TEST_F(SocketManagerTest, TalksToOtherPlayers) {
    start();
    // With true the sender's name and picture travel along as _n and _p. The seq counts up from 0
    // and ties a reply to its callback.
    SocketManager::P2PSendMessage("12", "FREQ", {{"x", 1}}, true,
                                  [this](const auto &report) { notes += "sent " + std::to_string(report.sent()); });
    SocketManager::P2PSendMessage(std::vector<std::string>{"12", "34"}, "ONLINE", {}, false);
    EXPECT_EQ(takeFrame(), R"({"x":1,"cmd":"FREQ","seq":0,"to":"12","_n":"Ann","_p":"https://)" +
                               std::string(Config::HostName) + R"(/clients/art/avatar.png","c":"p2p"})");
    EXPECT_EQ(takeFrame(), R"({"cmd":"ONLINE","seq":1,"to":"[\"12\",\"34\"]","c":"p2p"})");
    // Four replies, one call: the first has no seq, seq 1 has no callback, and the second seq 0
    // finds its callback used up.
    for (const char *reply : {R"({"c": "reply", "sent": 3})", R"({"c": "reply", "seq": 1, "sent": 2})",
                              R"({"c": "reply", "seq": 0, "sent": 1})", R"({"c": "reply", "seq": 0, "sent": 1})"})
        say(reply);
    EXPECT_EQ(takeNotes(), "sent 1");

    SocketManager::OnP2PMessage().listen(nobody, [this](const auto &message) {
        notes += message->cmd() + " of " + message->from()->name() + json::encode(message->msg());
    });
    say(R"({"c": "p2p", "cmd": "MSG", "from": 12, "from_domain": "d", "_n": "Zoe", "_p": "https://pictures/z", "y": 2})");
    EXPECT_EQ(takeNotes(), R"(MSG of Zoe{"_n":"Zoe","_p":"https://pictures/z","y":2})");
    EXPECT_EQ(row("12")->getString("image"), "https://pictures/z");
    say(R"({"c": "p2p", "cmd": "MSG", "from": 13, "_n": "Yan", "_p": "avatars/13-1.png"})"); // one of the server's own
    EXPECT_EQ(row("13")->getString("image"), "avatars/13-1.png");
    play(1);
    // Index 0 is the newest, from 13, about 1.06 seconds old. The one before it would be about
    // 1.12 and miss the tolerance.
    EXPECT_NEAR(SocketManager::P2PHistory().at(0)->age(), 1, 0.1);
}

TEST_F(SocketManagerTest, KeepsTheNewestHundredMessagesOfOtherPlayers) {
    start();
    // Sent without say(), whose 0.06 seconds a frame would add up to 7.2. The first 20 of 120 drop
    // out, and the newest stands in front.
    for (int i = 1; i <= 120; ++i)
        server->send(R"({"c": "p2p", "cmd": "HI", "from": "12", "number": )" + std::to_string(i) + "}");
    play(0.1);
    const auto history = SocketManager::P2PHistory();
    ASSERT_EQ(history.size(), 100u);
    EXPECT_EQ(history.front()->msg()["number"].integer(), 120);
}

TEST_F(SocketManagerTest, BelievesPeersLittle) {
    start();
    say(R"({"c": "p2p", "cmd": "MSG", "from": "7", "_n": "Eve", "_p": "https://evil/"})");
    EXPECT_EQ(row()->getString("name"), "Ann") << "nobody renames me";
    // For another player the name is accepted, but cut below 50 characters and without its size
    // tag, and a picture with the file scheme isn't stored.
    say(R"({"c": "p2p", "cmd": "MSG", "from": "12", "_n": "<size=900>)" + std::string(500, 'x') +
        R"(", "_p": "file:///etc/hostname"})");
    EXPECT_LT(row("12")->getString("name").size(), 50u);
    EXPECT_EQ(row("12")->getString("name").find("<size"), std::string::npos);
    EXPECT_FALSE(row("12")->nativeData().has("image"));
    // Empty text, values that aren't objects, unknown kinds and known kinds lacking their fields
    // must all leave the connection up.
    for (const char *broken : {"", "7", "[]", R"({"d": 1})", R"({"c": "news"})", R"({"c": "said"})", R"({"c": "p2p"})",
                               R"({"c": "reply", "seq": "x"})", R"({"c": "roomJoined"})"})
        say(broken);
    EXPECT_EQ(SocketManager::ConnectionState(), State::Connected);
}

TEST_F(SocketManagerTest, HearsTheServersOwnWords) {
    start();
    std::string logged;
    Game::onSessionExpired().listen(nobody, [this] { notes += "expired"; });
    say(R"({"c": "system", "sc": "updateType", "cmd": "sessionExpired"})");
    EXPECT_EQ(takeNotes(), "expired");
}

TEST_F(SocketManagerTest, StartsOnlyWithAnAddress) {
    apply(R"({"ins": [{"0": "TypeSet", "table": "settings", "data": {"1": {"id": 1, "name": "chat_server",
              "value": "http://chat.example/"}}}]})");
    // The http scheme is refused with an exception, ws is accepted beside the fixture's wss, and
    // the failed start doesn't block the next one.
    EXPECT_THROW(SocketManager::StartSingleton(), std::invalid_argument);
    apply(R"({"ins": [{"0": "TypeSet", "table": "settings", "data": {"1": {"id": 1, "name": "chat_server",
              "value": "ws://chat.example/"}}}]})");
    SocketManager::StartSingleton();
    play(0.2);
    EXPECT_EQ(connections, 1);
}
