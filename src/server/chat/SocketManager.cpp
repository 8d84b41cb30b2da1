/*
 * Holds the game's one connection to the chat server and what came over it: rooms, messages of
 * other players and callbacks that wait for a reply. StartSingleton() makes the socket and listens
 * to it; opened() leads to authenticate(), perhaps after a new key, and only then is the state
 * Connected. Frames go through received() to one handler for each type, which changes the shared
 * record and raises events. When the player, their name or alliance, or the language changes, the
 * socket is closed, and closed() connects again with the new details.
 */
#include "server/chat/SocketManager.h"

#include "contract/Addresses.h"
#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/PlayerPicture.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeDataLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Waiting.h"
#include "engine/text/Markup.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "platform/analytics/BucketTesting.h"
#include "server/chat/ChatRoom.h"
#include "server/chat/P2PMessage.h"
#include "server/chat/WebSocketWrapper.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/requests/Secrets.h"

#include <map>
#include <stdexcept>

using namespace engine;

namespace {

using Room = std::shared_ptr<SocketManager::ChatRoom>;
using Message = std::shared_ptr<SocketManager::P2PMessage>;
using State = SocketManager::ConnectionStateType;

struct Connection {
    Event<State> onStateChanged;
    Event<Room> onRoomJoined;
    Event<Room> onRoomDeparted;
    Event<Message> onMessage;

    std::unique_ptr<WebSocketWrapper> socket; // none until the start
    State state = State::NotConnected;
    std::vector<Room> rooms;
    std::vector<Message> history; // the oldest first
    int messages = 0;             // sent so far
    // By the number that went out as "seq"; an entry leaves when its reply comes.
    std::map<int, SocketManager::SendCallback> sendCallbacks;

    // Who is connected. The server is told anew when one of them changes.
    std::string meId;
    std::string name;
    int allianceId = 0;
    Subscription myRow;
};
Static<Connection> connection;

constexpr std::size_t longestName = 40;
constexpr std::size_t keptMessages = 100; // of other players, who may send them without end
constexpr int chatKeyLasts = 21600;       // seconds

// Stored before the event, so that listeners who ask ConnectionState() get the new one.
void setState(State state) {
    connection->state = state;
    connection->onStateChanged.raise(state);
}

// Closing is enough, as closed() connects again. In other states nothing is needed: authenticate()
// reads the player's details when the socket opens.
void reconnect() {
    if (connection->state == State::Connected)
        SocketManager::Close();
}

void myRowChanged() {
    const auto me = Game::Me();
    // Compared before the remembered values are replaced. The row also changes for other reasons,
    // and those mustn't cost a connection.
    const bool isSame = me->getInt("alliance") == connection->allianceId && me->name() == connection->name;
    connection->allianceId = me->getInt("alliance");
    connection->name = me->name();
    if (!isSame)
        reconnect();
}

// Remembers the present values along with the subscription, so that the first update is compared
// with them and not with empty ones.
void watchMe() {
    const auto me = Game::Me();
    connection->meId = me->id();
    connection->allianceId = me->getInt("alliance");
    connection->name = me->name();
    connection->myRow = (*me)["users"]->getOrCreate({""})->onUpdate.add(nobody, [](const auto &) { myRowChanged(); });
}

void afterGetMe() {
    // The same player fetched again changes nothing here; myRowChanged() takes care of their name
    // and alliance.
    if (!Game::Me() || Game::Me()->id() == connection->meId)
        return;
    watchMe();
    reconnect();
}

void authenticate() {
    if (!connection->socket->isOpen())
        return; // closed while the key was renewed
    connection->socket->send("auth",
                             {{"userId", Game::Me()->id()},
                              {"key", Game::Me()->personal()->getString("chat_key")},
                              {"namespace", Config::AppPackage},
                              {"host_name", (Helpers::DevMode() ? "dev-" : "") + std::string(Config::HostName)}});
    // Connected means that the key has been sent, not that the server has answered.
    setState(State::Connected);
}

void opened() {
    // A key from time 1000 is used up to 22600, which is 21600 seconds later; from 22601 on a new
    // one is fetched first, and authenticate() waits for it.
    if (ServerTime::get() - Game::Me()->personal()->getInt("chat_key_time") <= chatKeyLasts)
        authenticate();
    else
        ServerBase::ChatKeyReset([](const ServerRequest::Ref &) { authenticate(); });
}

void closed() {
    Helpers::Log("Received close signal 1");
    Helpers::Log("Received close signal 2");
    setState(State::NotConnected);
    // The rooms go without onRoomDeparted, and after the event of the state, whose listeners can
    // still see them.
    connection->rooms.clear();
    // An attempt that ends in another close comes back here, so this goes on without a limit.
    after(1, nobody, [] { connection->socket->connect(); });
}

// Gives nullptr for a room that the player isn't in; the handlers then drop the frame.
Room findRoom(const Value &name) {
    const auto found = std::ranges::find(connection->rooms, convert::toText(name), &SocketManager::ChatRoom::name);
    return found == connection->rooms.end() ? nullptr : *found;
}

// A player's name and picture, as their own game tells them: shown to others, so nothing but a name and a picture.
void learnAbout(const SocketManager::P2PMessage &message) {
    const Value name = message.msg()["_n"];
    const Value picture = message.msg()["_p"];
    const auto sender = message.from();
    // Name and picture count only together. The player's own messages are left out, so that they
    // can't overwrite the player's own row.
    if (name.isNone() || picture.isNone() || !sender || message.fromId() == Game::Me()->id())
        return;
    const auto row = (*sender)["users"]->getOrCreate({""});
    // Cut before literal() gets it, so the limit counts the sender's text and not what literal()
    // may add.
    row->set("name", Markup::literal(unicode::cut(convert::toText(name), longestName)));
    const std::string address = convert::toText(picture);
    // With any other kind of address the picture stays as it was, though the name has been set.
    if (address.starts_with("https://") || address.starts_with("http://") || Addresses::isServersPicture(address))
        row->set("image", address);
}

void peerSpoke(const ValueMap &frame) {
    const auto message = std::make_shared<SocketManager::P2PMessage>(frame);
    // Before the event, so that its listeners already find the sender's new name.
    learnAbout(*message);
    connection->history.push_back(message);
    // One is added at a time, so removing one is enough: the 101st pushes out the first.
    if (connection->history.size() > keptMessages)
        connection->history.erase(connection->history.begin());
    connection->onMessage.raise(message);
}

void roomJoined(const ValueMap &frame) {
    ValueMap info = frame["room"].map();
    // Taken out before the key is removed, so that the room's info doesn't hold the old lines a
    // second time.
    const ValueList lines = info["buffer"].list();
    info.remove("buffer");
    const auto room = std::make_shared<SocketManager::ChatRoom>();
    room->setInfo(convert::toText(info["full_name"]), info);
    for (const Value &line : lines)
        room->addToBuffer(std::make_shared<SocketManager::Quote>(room, line.map()), false);

    // A room joined again takes the place of the old one: there is one for each name, and the
    // order stays. Whoever still holds the old pointer keeps a room that gets no more lines.
    const auto old = std::ranges::find(connection->rooms, room->name(), &SocketManager::ChatRoom::name);
    if (old == connection->rooms.end())
        connection->rooms.push_back(room);
    else
        *old = room;
    connection->onRoomJoined.raise(room);
}

void roomDeparted(const ValueMap &frame) {
    if (const Room room = findRoom(frame["room"])) {
        // Raised while the room is still in the list. `room` is a pointer of its own, so the room
        // lives until the listeners are done and the entry is erased.
        connection->onRoomDeparted.raise(room);
        std::erase(connection->rooms, room);
    }
}

void said(const ValueMap &frame) {
    if (const Room room = findRoom(frame["room"]))
        room->addToBuffer(std::make_shared<SocketManager::Quote>(room, frame), true);
}

void replied(const ValueMap &frame) {
    // Numbers begin at 0, so a frame without one is refused before it is turned into an int.
    if (frame["seq"].isNone())
        return;
    // Taken out before the call, so a second reply with the same number finds nobody.
    if (const auto waiting = connection->sendCallbacks.extract(convert::toInt32(frame["seq"])))
        waiting.mapped()(SocketManager::P2PResponse(frame));
}

// The two tests are independent: one frame can both renew the tables and end the session.
void serverSpoke(const ValueMap &frame) {
    if (frame["sc"].text() == "updateType")
        TypeDataLoader(BucketTesting::AfterNewTables, true);
    if (frame["cmd"].text() == "sessionExpired")
        Game::setSessionExpired();
}

void received(const std::string &type, const ValueMap &frame) {
    static const std::map<std::string, void (*)(const ValueMap &)> handlers = {
        {"p2p", peerSpoke}, {"roomJoined", roomJoined}, {"roomDeparted", roomDeparted},
        {"said", said},     {"reply", replied},         {"system", serverSpoke},
    };
    // A type that isn't in the map is only logged, after Secrets::blank() has gone over the text.
    if (const auto handler = handlers.find(type); handler != handlers.end())
        handler->second(frame);
    else
        Helpers::Log("Unknown Socket Message " + type + " " + Secrets::blank(json::encode(frame)));
}

// Throws for an unknown kind, so what it returns is never null.
std::shared_ptr<TypeRow> kindOfRoom(int typeId) {
    const auto kind = TypeSelect::Select("chat_rooms", typeId);
    if (!kind)
        throw std::invalid_argument("there are no chat rooms of kind " + std::to_string(typeId));
    return kind;
}

// With an override the table isn't asked, so this doesn't throw for an unknown kind then.
std::string channelOf(int typeId, std::string_view channelNameOverride) {
    return channelNameOverride.empty() ? kindOfRoom(typeId)->getString("channel") : std::string(channelNameOverride);
}

} // namespace

// Sits on a lasting object to hear of the game's end. It uses the socket without a test, so it may
// be added only after `connection->socket` is set. It goes past Close(), so no change of state is
// raised.
class SocketManager::SocketDisconnector : public Component {
    REGISTERED;

public:
    void applicationQuits() override { connection->socket->close(); }
};

REGISTER(SocketManager::SocketDisconnector, Component) {}
REGISTER(SocketManager, Component) {}

void SocketManager::created() {
    StartSingleton();
}

void SocketManager::StartSingleton() {
    // Does nothing a second time, or before there is a player; in the latter case it must be
    // called again later.
    if (connection->socket || !Game::Me())
        return;
    auto socket = std::make_unique<WebSocketWrapper>(Helpers::DevChat() ? Config::DevChatServer
                                                                        : Helpers::settingString("chat_server"));
    // The listeners are attached before Connect(), so that no event of the socket is missed.
    socket->onOpen.listen(nobody, opened);
    socket->onClose.listen(nobody, closed);
    socket->onError.listen(nobody, [](const std::string &message) { Helpers::Log("Socket Error: " + message); });
    socket->onMessage.listen(nobody, received);
    connection->socket = std::move(socket);
    const Ref<SceneObject> disconnector = SceneObject::make("SocketDisconnector");
    disconnector->setPersistent();
    disconnector->add<SocketDisconnector>();
    // Before afterGetMe() listens: it compares with the id noted here, and would otherwise take
    // the same player for a new one.
    watchMe();
    ServerBase::OnAfterGetMe().listen(nobody, afterGetMe);
    LocalizationLoader::OnLanguageChanged().listen(nobody, [](int) { reconnect(); });
    Connect();
}

SocketManager::ConnectionStateType SocketManager::ConnectionState() {
    return connection->state;
}

void SocketManager::Connect() {
    if (!connection->socket || connection->state != State::NotConnected)
        return;
    // Written directly, so listeners of the state aren't told of Connecting. It also keeps a
    // second call from connecting twice.
    connection->state = State::Connecting;
    connection->socket->connect();
}

void SocketManager::Close() {
    if (!connection->socket)
        return;
    // The state leaves Connected before the socket is closed, so another reconnect() in the
    // meantime does nothing.
    setState(State::NotConnected);
    connection->socket->close();
}

void SocketManager::send(std::string_view type, const ValueMap &frame) {
    // Before the start, frames are dropped without a word. The state isn't looked at here.
    if (connection->socket)
        connection->socket->send(type, frame);
}

std::vector<Room> SocketManager::ChatRooms() {
    return connection->rooms;
}

void SocketManager::ChatRoomJoin(int typeId, std::string_view channelNameOverride) {
    // Throws before anything is sent if the kind is unknown. The room enters the list later, when
    // the server's "roomJoined" comes.
    const auto kind = kindOfRoom(typeId);
    send("chatJoin", {{"id", typeId},
                      {"channel", channelOf(typeId, channelNameOverride)},
                      {"max_size", kind->getInt("max_size")},
                      {"lingual", kind->getInt("lingual")},
                      {"auto_close", kind->getInt("auto_close")}});
}

void SocketManager::ChatRoomDepart(int typeId, std::string_view channelNameOverride) {
    // Needs the same override as the join, or it names another channel. The room stays in the list
    // until "roomDeparted" comes.
    send("chatDepart", {{"id", typeId}, {"channel", channelOf(typeId, channelNameOverride)}});
}

void SocketManager::InjectChatMessage(MessageType messageType, int chatRoomType, std::string_view body) {
    const std::string channel = kindOfRoom(chatRoomType)->getString("channel");
    // Goes from the end of the list, so the room added last wins. The channel need only be part of
    // the name: "trade" finds "trade_2". Without a match nothing is sent.
    for (auto room = connection->rooms.rbegin(); room != connection->rooms.rend(); ++room)
        if ((*room)->name().find(channel) != std::string::npos)
            return send("speak", {{"room", (*room)->name()}, {"send_type", enumName(messageType)}, {"body", body}});
}

std::vector<Message> SocketManager::P2PHistory() {
    // Turned round: the newest comes first here, while the record has the oldest first.
    return {connection->history.rbegin(), connection->history.rend()};
}

void SocketManager::P2PSendMessage(std::string_view recipientId, std::string_view cmd, ValueMap msg,
                                   bool includeSenderDetails, SendCallback sendCallback) {
    const int number = connection->messages++;
    // Set after the caller's fields, so they replace any of the same name.
    msg.set("cmd", cmd);
    msg.set("seq", number);
    msg.set("to", recipientId);
    if (includeSenderDetails) {
        msg.set("_n", Game::Me()->name());
        msg.set("_p", Helpers::imageURL(Game::Me()));
    }
    // Kept before the message goes out, so that the reply finds it however soon it comes.
    if (sendCallback)
        connection->sendCallbacks[number] = std::move(sendCallback);
    send("p2p", msg);
}

void SocketManager::P2PSendMessage(const std::vector<std::string> &recipientIds, std::string_view cmd, ValueMap msg,
                                   bool includeSenderDetails, SendCallback sendCallback) {
    // All recipients share one message with one number, so the callback runs once for the whole
    // list.
    P2PSendMessage(command::jsonList(recipientIds), cmd, std::move(msg), includeSenderDetails, std::move(sendCallback));
}

Event<State> &SocketManager::OnConnectionStateChanged() {
    return connection->onStateChanged;
}
Event<Room> &SocketManager::OnChatRoomJoined() {
    return connection->onRoomJoined;
}
Event<Room> &SocketManager::OnChatRoomDeparted() {
    return connection->onRoomDeparted;
}
Event<Message> &SocketManager::OnP2PMessage() {
    return connection->onMessage;
}
