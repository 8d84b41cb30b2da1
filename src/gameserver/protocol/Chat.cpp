#include "gameserver/protocol/Chat.h"

#include "contract/ChatRooms.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/SmallTalk.h"
#include "gameserver/rules/PlainText.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Database.h"
#include "gameserver/store/Rows.h"

#include <algorithm>
#include <set>
#include <utility>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

std::int64_t number(const Value &value) {
    return engine::convert::parseInteger(engine::convert::toText(value)).value_or(0);
}

// Only the languages of the game have rooms.
std::string language(const Tables &tables, const Row &user) {
    for (const auto [id, language] : tables.rows("languages"))
        if (language["code"].text() == user.text("lang"))
            return user.text("lang");
    return tables.cell("languages", 1, "code").text();
}

ValueMap lineOf(const std::string &room, std::int64_t speaker, const std::string &name, const std::string &text,
                std::int64_t time) {
    return {{"room", room}, {"from", name}, {"message", text}, {"user_id", std::to_string(speaker)}, {"time", time}};
}

Row &knownTables(Rows &rows, std::int64_t player) {
    return rows.at({"server", player, "known_tables", ""});
}

bool isIn(const Chat::Guest &guest, const std::string &room) {
    return std::ranges::any_of(guest.rooms, [&](const auto &joined) { return joined.second == room; });
}

} // namespace

bool Chat::Pace::allows(std::size_t more, std::size_t most) {
    if (const double now = engine::Time::sinceStart(); now >= since + limits::chatPeriod)
        *this = {now, 0};
    const bool fits = sum + more <= most;
    sum += fits ? more : 0;
    return fits;
}

std::shared_ptr<Chat::Guest> Chat::enter(std::function<void(const std::string &)> send, std::function<void()> close) {
    const auto guest = std::make_shared<Guest>();
    guest->send = std::move(send);
    guest->close = std::move(close);
    std::erase_if(_guests, [](const auto &one) { return one.expired(); });
    _guests.push_back(guest);
    return guest;
}

void Chat::hear(Guest &guest, std::string_view text) {
    if (!(guest.player ? _paces[guest.player] : guest.pace).allows(1, limits::chatMessagesOfPeriod))
        return guest.close();
    const ValueMap message = engine::json::decode(text).map();
    const std::string kind = message["c"].text();
    if (kind == "auth")
        return admit(guest, message);
    if (!guest.player)
        return;
    if (kind == "speak")
        speak(guest, message);
    else if (kind == "p2p")
        carry(guest, message);
    else if (kind == "chatJoin")
        join(guest, number(message["id"]));
    else if (kind == "chatDepart")
        depart(guest, number(message["id"]));
}

// Most seconds bring nothing, and cost the game in whose process the server runs neither a query nor memory.
void Chat::passTime() {
    const auto now = std::int64_t(engine::Time::utc());
    for (std::size_t i = 0; i < _guests.size(); ++i) {
        const auto guest = _guests[i].lock();
        if (!guest || !guest->player)
            continue;
        if (guest->changesSeen != _database.changes() || now >= guest->quietUntil || now < guest->heardUntil)
            catchUp(*guest, now);
        guest->heardUntil = now;
    }
}

void Chat::catchUp(Guest &guest, std::int64_t now) {
    followClub(guest);
    for (const auto &[type, room] : guest.rooms)
        for (const Value &line : smallTalk(guest, type, guest.heardUntil, now))
            tell(guest, "said", line.map());
    Rows rows(_database, _tables);
    for (const friends::News &news : friends::newsBetween(rows, guest.player, guest.heardUntil, now)) {
        const Row &neighbour = rows.at({"user", news.neighbour, "users", ""});
        tell(guest, "p2p",
             {{"cmd", news.cmd},
              {"from", std::to_string(news.neighbour)},
              {"from_domain", ""},
              {"_n", neighbour.text("name")},
              {"_p", neighbour.text("image")}});
    }
    guest.changesSeen = _database.changes();
    guest.quietUntil = std::min({SmallTalk::nextAfter(0, now), SmallTalk::nextAfter(guest.club, now),
                                 friends::nextNewsAfter(rows, guest.player, now)});
}

void Chat::admit(Guest &guest, const ValueMap &message) {
    Rows rows(_database, _tables);
    const std::int64_t player = number(message["userId"]);
    const std::string key = rows.at({"user", player, "personal", ""}).text("chat_key");
    if (guest.player || key.empty() || key != engine::convert::toText(message["key"]))
        return guest.close();
    const Row &user = rows.at({"user", player, "users", ""});
    guest.player = player;
    guest.name = plainText(user.text("name"));
    guest.isDeveloper = user.number("dev") == 1;
    guest.language = language(_tables, user);
    guest.heardUntil = std::int64_t(engine::Time::utc());
    tellOfNewTables(guest);
    join(guest, ChatRoomId::Town);
    followClub(guest);
}

void Chat::noteTables(std::int64_t player) {
    Rows rows(_database, _tables);
    knownTables(rows, player).set("hash", _tables.hashOfAll());
    rows.save();
}

void Chat::noteVersion(std::int64_t player, std::int64_t version) {
    Rows rows(_database, _tables);
    knownTables(rows, player).set("version", version);
    rows.save();
}

void Chat::tellOfNewTables(const Guest &guest) const {
    Rows rows(_database, _tables);
    const Row &known = knownTables(rows, guest.player);
    if (known.text("hash") != _tables.hashOfAll() && known.number("version") >= _tables.version())
        tell(guest, "system", {{"sc", "updateType"}});
}

void Chat::followClub(Guest &guest) {
    Rows rows(_database, _tables);
    const std::int64_t present = rows.at({"user", guest.player, "users", ""}).number("alliance");
    if (std::exchange(guest.club, present) == present)
        return;
    depart(guest, ChatRoomId::Club);
    join(guest, ChatRoomId::Club);
}

std::string Chat::roomName(const Guest &guest, std::int64_t type) const {
    const std::string channel = engine::convert::toText(_tables.cell("chat_rooms", type, "channel"));
    if (type == ChatRoomId::Town)
        return channel + "_" + guest.language;
    return type == ChatRoomId::Club && guest.club > 0 ? channel + "_" + std::to_string(guest.club) : "";
}

std::vector<Value> Chat::smallTalk(const Guest &guest, std::int64_t type, std::int64_t after,
                                   std::int64_t until) const {
    Rows rows(_database, _tables);
    std::vector<Value> lines;
    for (const SmallTalk &said :
         SmallTalk::between(_tables, rows, type == ChatRoomId::Club ? guest.club : 0, guest.language, after, until))
        lines.push_back(lineOf(guest.rooms.at(type), said.speaker, said.name, said.text, said.time));
    return lines;
}

void Chat::join(Guest &guest, std::int64_t type) {
    const std::string room = roomName(guest, type);
    if (room.empty())
        return;
    guest.rooms[type] = room;
    std::vector<Value> said = smallTalk(guest, type, 0, guest.heardUntil);
    said.insert(said.end(), _lines[room].begin(), _lines[room].end());
    std::ranges::stable_sort(said, {}, [](const Value &line) { return line["time"].integer(); });
    ValueList lines;
    for (const Value &line : said)
        lines.add(line);
    tell(guest, "roomJoined", {{"room", ValueMap{{"full_name", room}, {"id", type}, {"buffer", lines}}}});
}

void Chat::depart(Guest &guest, std::int64_t type) {
    if (const auto left = guest.rooms.extract(type))
        tell(guest, "roomDeparted", {{"room", left.mapped()}});
}

void Chat::speak(Guest &guest, const ValueMap &message) {
    const std::string room = engine::convert::toText(message["room"]);
    const std::string body = plainText(engine::convert::toText(message["body"]));
    // Whoever has been sent away neither says nor hears another word, even before the next `passTime`.
    if (room == roomName(guest, ChatRoomId::Club))
        for (const auto &listener : guests())
            if (isIn(*listener, room))
                followClub(*listener);
    // A notice stands there without a name. Games post such lines to their clubs alone.
    const bool isNotice = message["send_type"].text() == "System";
    const bool isToClub = room == roomName(guest, ChatRoomId::Club);
    if (!isIn(guest, room) || engine::unicode::trimmed(body).empty() || (isNotice && !isToClub))
        return;
    // Clubs also hear what the games themselves have to say.
    if (!isToClub && !_townPaces[guest.player].allows(1, limits::townLinesOfPeriod))
        return;
    const std::int64_t flags = number(message["flags"]) & (guest.isDeveloper ? ~0 : ~ChatLines::logoFlag);
    ValueMap line = lineOf(room, guest.player, guest.name, body, std::int64_t(engine::Time::utc()));
    line.set("send_type", isNotice ? "System" : "User");
    line.set("flags", flags);
    std::deque<Value> &lines = _lines[room];
    lines.push_back(line);
    if (lines.size() > ChatLines::kept)
        lines.pop_front();
    for (const auto &listener : guests())
        if (isIn(*listener, room))
            tell(*listener, "said", line);
    if (!isNotice && isToClub) // last: it writes, and a full disk must not silence anybody
        onClubLine(guest.player, body);
}

// From one player to one or several others. Who sent it, with that one's name and picture, is the server's word.
void Chat::carry(Guest &guest, const ValueMap &message) {
    const std::string to = engine::convert::toText(message["to"]);
    const Value several = engine::json::decode(to);
    std::set<std::int64_t> recipients;
    for (const Value &one : several.isList() ? several.list() : ValueList{to})
        recipients.insert(number(one));
    recipients.erase(0); // whoever hasn't signed in yet

    ValueMap letter = message.deepCopy();
    for (const char *mine : {"c", "seq", "to"})
        letter.remove(mine);
    letter.set("from", std::to_string(guest.player));
    letter.set("from_domain", "");
    if (letter.has("_n"))
        letter.set("_n", guest.name);
    if (letter.has("_p"))
        letter.set("_p", Rows(_database, _tables).at({"user", guest.player, "users", ""}).text("image"));
    const std::size_t size = engine::json::encode(letter).size();
    if (size > limits::peerMessageSize)
        recipients.clear();
    std::set<std::int64_t> reached;
    for (const auto &recipient : guests())
        if (recipients.contains(recipient->player) && !isBlocked(guest.player, recipient->player) &&
            _peerPaces[guest.player].allows(size, limits::peerSizeOfPeriod)) {
            tell(*recipient, "p2p", letter);
            reached.insert(recipient->player);
        }
    tell(guest, "reply", {{"seq", message["seq"]}, {"sent", reached.size()}});
}

bool Chat::isBlocked(std::int64_t sender, std::int64_t recipient) const {
    Rows rows(_database, _tables);
    return rows.at({"user", recipient, "friends", std::to_string(sender)}).text("state") == "Blocked";
}

void Chat::tell(const Guest &guest, std::string_view kind, ValueMap message) const {
    ValueMap frame = message.deepCopy();
    frame.set("c", kind);
    guest.send(engine::json::encode(frame));
}

std::vector<std::shared_ptr<Chat::Guest>> Chat::guests() const {
    std::vector<std::shared_ptr<Guest>> present;
    for (const auto &guest : _guests)
        if (auto one = guest.lock())
            present.push_back(std::move(one));
    return present;
}

} // namespace gameserver
