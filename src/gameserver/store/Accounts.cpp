#include "gameserver/store/Accounts.h"

#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/ValueList.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Database.h"
#include "gameserver/store/Rows.h"

#include <random>

namespace gameserver {

using engine::Value;
using engine::ValueMap;

static constexpr std::int64_t keysLast = 30 * 24 * 60 * 60; // seconds; every start of the game gets a new one

Accounts::Accounts(Database &database, const Tables &tables, bool isInsideGame)
    : _database(database), _tables(tables), _isInsideGame(isInsideGame) {
    database.run("CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, created INTEGER)");
    database.run("CREATE TABLE IF NOT EXISTS accounts (kind TEXT, id TEXT, player INTEGER, PRIMARY KEY (kind, id)) "
                 "WITHOUT ROWID");
    database.run("CREATE TABLE IF NOT EXISTS keys (digest TEXT PRIMARY KEY, player INTEGER, created INTEGER) "
                 "WITHOUT ROWID");
}

ValueMap Accounts::signIn(const ValueMap &credentials) {
    std::vector<std::pair<std::string, std::string>> accounts;
    for (const auto [kind, found] : credentials)
        if (const std::string id = engine::convert::toText(found["userId"]);
            !id.empty() && found["isLoggedIn"].integer() == 1 && (kind == "DeviceID" || _isInsideGame))
            accounts.emplace_back(kind, id);
    if (accounts.empty())
        return {};

    std::int64_t player = 0;
    for (const auto &[kind, id] : accounts)
        if (!player)
            player = owner(kind, id);
    // The device has forgotten its name, not its player.
    if (!player && _isInsideGame)
        player = newestPlayer();
    if (!player)
        player = makePlayer();

    ValueMap platforms;
    for (const auto &[kind, id] : accounts) {
        _database.run("INSERT OR IGNORE INTO accounts VALUES (?, ?, ?)", kind, id, player);
        if (owner(kind, id) == player)
            platforms.set(kind, ValueMap{{"state", "connected"}, {"foreignId", id}});
    }
    const std::string key = makeSecret();
    const auto now = std::int64_t(engine::Time::utc());
    _database.run("DELETE FROM keys WHERE created < ?", now - keysLast);
    _database.run("INSERT INTO keys VALUES (?, ?, ?)", engine::digest::sha256(key), player, now);
    return {{"userId", std::to_string(player)}, {"auth", key}, {"platforms", platforms}};
}

std::int64_t Accounts::player(std::string_view key) const {
    auto found = _database.select("SELECT player FROM keys WHERE digest = ?", engine::digest::sha256(key));
    return found.next() ? found.integer(0) : 0;
}

std::int64_t Accounts::owner(std::string_view kind, std::string_view id) const {
    auto found = _database.select("SELECT player FROM accounts WHERE kind = ? AND id = ?", kind, id);
    return found.next() ? found.integer(0) : 0;
}

std::int64_t Accounts::newestPlayer() const {
    auto found = _database.select("SELECT ifnull(max(id), 0) FROM players");
    return found.next() ? found.integer(0) : 0;
}

std::int64_t Accounts::makePlayer() {
    const auto now = std::int64_t(engine::Time::utc());
    _database.run("INSERT INTO players SELECT ifnull(max(id), 1000) + 1, ? FROM players", now);
    const std::int64_t player = _database.newestId();
    Rows rows(_database, _tables.objects());
    for (const auto [rowSet, keys] : _tables.newPlayer())
        for (const auto [key, columns] : keys.map()) {
            Row &row = rows.at({"user", player, std::string(rowSet), std::string(key)});
            for (const auto [column, value] : columns.map())
                row.set(column, value.text() == "now" ? Value(now) : value);
        }
    rows.at({"user", player, "personal", ""}).set("chat_key", makeSecret());
    rows.save();
    return player;
}

std::string Accounts::makeSecret() {
    std::random_device chance; // the system's own source
    std::string bytes(16, '\0');
    for (char &byte : bytes)
        byte = char(chance());
    return engine::digest::md5(bytes);
}

} // namespace gameserver
