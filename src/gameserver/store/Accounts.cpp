#include "gameserver/store/Accounts.h"

#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Database.h"
#include "gameserver/store/Rows.h"

#include <algorithm>
#include <random>
#include <utility>

namespace gameserver {

using engine::Value;
using engine::ValueMap;
using engine::digest::sha256;

// The file holds only digests: a device's id is as good as its proof.
struct Accounts::Account {
    std::string kind;
    std::string id;
    std::string proof;
};

Accounts::Accounts(Database &database, const Tables &tables, bool isInsideGame)
    : _database(database), _tables(tables), _isInsideGame(isInsideGame) {
    database.create("CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, created INTEGER)");
    database.create("CREATE TABLE IF NOT EXISTS credentials (kind TEXT, id TEXT, proof TEXT, player INTEGER, "
                    "PRIMARY KEY (kind, id)) WITHOUT ROWID");
    database.create("CREATE TABLE IF NOT EXISTS keys (digest TEXT PRIMARY KEY, player INTEGER, created INTEGER) "
                    "WITHOUT ROWID");
    database.create("CREATE INDEX IF NOT EXISTS keys_by_age ON keys (created)");
    database.create("CREATE INDEX IF NOT EXISTS keys_by_player ON keys (player, created)");
}

ValueMap Accounts::signIn(const ValueMap &credentials, std::string_view address) {
    std::vector<Account> accounts;
    for (const auto [kind, found] : credentials)
        if (const std::string id = engine::convert::toText(found["userId"]);
            !id.empty() && found["isLoggedIn"].integer() == 1 && (kind == "DeviceID" || _trustsOtherServices))
            accounts.push_back({std::string(kind), id, engine::convert::toText(found["authKey"])});
    if (accounts.empty() || !std::ranges::all_of(accounts, [&](const Account &one) { return isProven(one); }))
        return {};

    std::int64_t player = 0;
    for (const Account &account : accounts)
        if (!player)
            player = owner(account);
    // The device has forgotten its name, not its player.
    if (!player && _isInsideGame)
        player = newestPlayer();
    if (!player && !admitsStranger("sign in", address, limits::newPlayersOfHouseholdAndHour))
        return {};
    if (!player)
        player = makePlayer();

    ValueMap platforms;
    for (const Account &account : accounts) {
        _database.run("INSERT OR IGNORE INTO credentials VALUES (?, ?, ?, ?)", account.kind, sha256(account.id),
                      sha256(account.proof), player);
        if (owner(account) == player)
            platforms.set(account.kind, ValueMap{{"state", "connected"}, {"foreignId", account.id}});
    }
    return {{"userId", std::to_string(player)}, {"auth", makeKey(player)}, {"platforms", platforms}};
}

// The proofs of other services change, and only those could check them.
bool Accounts::isProven(const Account &account) const {
    if (account.kind != "DeviceID")
        return true;
    auto first =
        _database.select("SELECT proof FROM credentials WHERE kind = ? AND id = ?", account.kind, sha256(account.id));
    return !account.proof.empty() && (!first.next() || first.text(0) == sha256(account.proof));
}

std::string Accounts::makeKey(std::int64_t player) {
    const std::string key = makeSecret();
    const auto now = std::int64_t(engine::Time::utc());
    _database.run("DELETE FROM keys WHERE created < ?", now - limits::keyLife);
    _database.run("DELETE FROM keys WHERE digest IN "
                  "(SELECT digest FROM keys WHERE player = ? ORDER BY created DESC LIMIT -1 OFFSET ?)",
                  player, limits::keysOfPlayer - 1);
    _database.run("INSERT INTO keys VALUES (?, ?, ?)", sha256(key), player, now);
    if (_isInsideGame)
        _ownKeys.emplace(sha256(key), player);
    return key;
}

std::int64_t Accounts::player(std::string_view key) {
    constexpr std::int64_t day = 24 * 60 * 60;
    const std::string digest = sha256(key);
    const auto now = std::int64_t(engine::Time::utc());
    std::int64_t player = 0, used = now;
    if (auto found = _database.select("SELECT player, created FROM keys WHERE digest = ?", digest); found.next()) {
        player = found.integer(0);
        used = found.integer(1);
    }
    // A game that is never closed keeps its key.
    if (std::abs(now - used) >= day)
        _database.run("UPDATE keys SET created = ? WHERE digest = ?", now, digest);
    // The copy in memory that had this key may have made way for what another window has written.
    if (const auto own = _ownKeys.find(digest); !player && own != _ownKeys.end() && own->second == ownPlayer())
        return own->second;
    return player;
}

std::int64_t Accounts::owner(const Account &account) const {
    auto found =
        _database.select("SELECT player FROM credentials WHERE kind = ? AND id = ?", account.kind, sha256(account.id));
    return found.next() ? found.integer(0) : 0;
}

// What was saved of a damaged file may have lost the list of players, and still hold what they own.
std::int64_t Accounts::newestPlayer() const {
    auto found = _database.select("SELECT max(id) FROM (SELECT max(id) AS id FROM players "
                                  "UNION ALL SELECT max(id) FROM rows WHERE object = 'user' "
                                  "UNION ALL SELECT max(player) FROM credentials "
                                  "UNION ALL SELECT max(player) FROM keys)");
    const std::int64_t newest = found.next() ? found.integer(0) : 0;
    return newest > neighbours::highestId ? newest : 0;
}

bool Accounts::admitsStranger(const std::string &deed, std::string_view address, int mostInHour) {
    if (address.empty())
        return true;
    if (const std::int64_t hour = std::int64_t(engine::Time::utc()) / 3600; std::exchange(_hour, hour) != hour)
        _deedsOfStrangers.clear();
    return ++_deedsOfStrangers[{deed, std::string(address)}] <= mostInHour;
}

std::int64_t Accounts::makePlayer() {
    const auto now = std::int64_t(engine::Time::utc());
    const std::int64_t player = std::max(newestPlayer(), neighbours::highestId) + 1;
    _database.run("INSERT INTO players VALUES (?, ?)", player, now);
    giveFirstRows(player);
    return player;
}

void Accounts::giveFirstRows(std::int64_t player) {
    const auto now = std::int64_t(engine::Time::utc());
    Rows rows(_database, _tables);
    for (const auto [rowSet, keys] : _tables.newPlayer())
        for (const auto [key, columns] : keys.map()) {
            Row &row = rows.at({"user", player, std::string(rowSet), std::string(key)});
            if (row.exists())
                continue;
            for (const auto [column, value] : columns.map())
                row.set(column, value.text() == "now" ? Value(now) : value);
        }
    if (Row &personal = rows.at({"user", player, "personal", ""}); personal.text("chat_key").empty())
        personal.set("chat_key", makeSecret());
    rows.save();
}

void Accounts::replaceLostRows() {
    if (!_database.select("SELECT 1 FROM sqlite_schema WHERE name = 'lost_rows'").next())
        return;
    _database.transaction([&] {
        _database.run("DELETE FROM rows WHERE NOT json_valid(columns)");
        if (const std::int64_t player = newestPlayer())
            giveFirstRows(player);
        _database.run("DROP TABLE lost_rows");
    });
}

std::string Accounts::makeSecret() {
    std::random_device chance; // the system's own source
    std::string bytes(16, '\0');
    for (char &byte : bytes)
        byte = char(chance());
    return engine::digest::md5(bytes);
}

} // namespace gameserver
