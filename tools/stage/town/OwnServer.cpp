/*
 * Reads and changes what the game server holds for one player, directly in its rows instead of
 * through requests. Access to the rows goes through withPlayer(), which hands a callback the
 * server's Rows and the player's number. prepare() fills rows from a JSON file, in which a few
 * words are replaced by values of the moment; cell() and setCell() check the row set and key
 * against the tables' description before they touch a row.
 */
#include "tools/stage/town/OwnServer.h"

#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/GameServer.h"
#include "gameserver/hosting/LocalPlay.h"
#include "gameserver/store/Rows.h"
#include "tools/stage/Words.h"

#include <algorithm>

using namespace engine;
using gameserver::Rows;

namespace stage {

namespace {

Value readPlayer(const std::string &name) {
    const auto text = Folder::installation().read("players/" + name + ".json");
    if (!text)
        throw Failure("there is no player " + name + " in tests/players");
    std::string error;
    const Value player = json::decode(*text, &error);
    if (!error.empty())
        throw Failure("tests/players/" + name + ".json: " + error);
    return player;
}

// Some words stand for what depends on the moment or the tables.
Value meaningOf(const Value &cell, const gameserver::GameServer &server) {
    const auto now = std::int64_t(Time::utc());
    // Any cell with exactly this text is replaced, whatever its column, by the number of approved
    // levels.
    if (cell.text() == "levels") {
        int approved = 0;
        for (const auto [id, level] : server.tables().rows("levels"))
            approved += level["status"].text() == "Approved";
        return approved;
    }
    // With no tournament running this gives the id of a default-made Run.
    if (cell.text() == "tournament")
        return server.calendar().running(gameserver::EventType::SoloTournament, now).value_or(gameserver::Run()).id;
    return cell.text() == "now" ? Value(now) : cell;
}

void give(const std::string &name, const gameserver::GameServer &server, Rows &rows, std::int64_t player) {
    const Value prepared = readPlayer(name);
    // The file named by "like" goes first, so that this file's columns overwrite the ones they
    // share.
    if (prepared["like"].isText())
        give(std::string(prepared["like"].text()), server, rows, player);
    for (const auto [rowSet, keys] : prepared.map())
        for (const auto [key, columns] : keys.map()) {
            gameserver::RowPlace place{"user", player, std::string(rowSet), std::string(key)};
            // Membership is kept with the alliance: for player 5, the key "7" under "member of"
            // becomes alliance 7, row set "members", key "5".
            if (rowSet == "member of")
                place = {"alliance", std::stoll(place.key), "members", std::to_string(player)};
            for (const auto [column, value] : columns.map())
                rows.at(place).set(column, meaningOf(value, server));
        }
}

} // namespace

OwnServer::OwnServer(std::string_view host) : _server(gameserver::servePlayersOfThisDevice(host)) {
    if (!_server)
        throw Failure("the game server doesn't start");
}

void OwnServer::prepare(const std::string &name) {
    withPlayer([&](Rows &rows, std::int64_t player) { give(name, *_server, rows, player); });
}

void OwnServer::skipTutorials() {
    withPlayer([&](Rows &rows, std::int64_t player) {
        // Each tutorial is marked under both its id and its key name, so a look-up by either finds
        // it seen.
        for (const auto [id, tutorial] : _server->tables().rows("tutorials"))
            for (const std::string &key : {std::string(id), tutorial["key_name"].text()})
                rows.at({"user", player, "tutorials", key}).set("seen", 1);
    });
}

void OwnServer::chooseLevel(int id) {
    if (_server->tables().cell("levels", id, "id").isNone())
        throw Failure("there is no level " + std::to_string(id));
    withPlayer([&](Rows &rows, std::int64_t player) {
        rows.at({"server", player, "chosen_level", ""}).set("level", id);
    });
}

std::string OwnServer::cell(const std::string &rowSet, const std::string &key, const std::string &column) {
    const Value keyColumns = _server->tables().objects()["user"][rowSet];
    if (!keyColumns.isList())
        throw Failure("a player has no row set " + rowSet);
    // An empty key stands for no key columns; otherwise bars separate them, so "3|12" has two.
    if (keyColumns.list().size() != (key.empty() ? 0 : std::size_t(std::ranges::count(key, '|')) + 1))
        throw Failure("the key of " + rowSet + " has the columns " + json::encode(keyColumns));
    std::string text = "none";
    withPlayer([&](Rows &rows, std::int64_t player) {
        // A row that doesn't exist and a column without a value both leave the text at "none".
        const gameserver::Row &row = rows.at({"user", player, rowSet, key});
        if (row.exists() && !row.value(column).isNone())
            text = row.text(column);
    });
    return text;
}

void OwnServer::setAmount(const std::string &rowSet, const std::string &key, int amount) {
    setCell(rowSet, key, "amount", amount);
}

void OwnServer::setCell(const std::string &rowSet, const std::string &key, const std::string &column,
                        const engine::Value &value) {
    cell(rowSet, key, column); // fails for a row that can't be
    withPlayer([&](Rows &rows, std::int64_t player) { rows.at({"user", player, rowSet, key}).set(column, value); });
}

ValueMap OwnServer::rows(std::string_view object) {
    std::map<std::string_view, ValueMap> held;
    // Makes an entry for each row set of the tables, so that one without rows still appears, as an
    // empty map.
    for (const auto [rowSet, keyColumns] : _server->tables().objects()[object].map())
        held[rowSet];
    ValueMap rowSets;
    withPlayer([&](Rows &rows, std::int64_t player) {
        for (const gameserver::Row *row : rows.all(object, player))
            held[row->place().rowSet].set(row->place().key, row->columns());
        // Done inside the callback, since a key of held may be a view into a row.
        for (const auto &[rowSet, keys] : held)
            rowSets.set(rowSet, keys);
    });
    return rowSets;
}

ValueList OwnServer::keyColumns(std::string_view rowSet) {
    return _server->tables().objects()["user"][rowSet].list();
}

int OwnServer::countPayments() {
    int count = 0;
    // Looked up under player 0, not under the one that withPlayer() hands over.
    withPlayer([&](Rows &rows, std::int64_t) { count = int(rows.countStored({"server", 0, "payments", ""})); });
    return count;
}

void OwnServer::withPlayer(const std::function<void(Rows &, std::int64_t)> &work) {
    _player ? _server->withPlayer(_player, work) : _server->withOwnPlayer(work);
}

} // namespace stage
