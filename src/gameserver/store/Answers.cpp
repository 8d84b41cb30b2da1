#include "gameserver/store/Answers.h"

#include "gameserver/Limits.h"
#include "gameserver/store/Database.h"

namespace gameserver {

// An answer's position is the size of all answers that the player got so far, itself included.
Answers::Answers(Database &database) : _database(database) {
    database.create(
        "CREATE TABLE IF NOT EXISTS kept_answers (player INTEGER, position INTEGER, request TEXT, answer TEXT, "
        "PRIMARY KEY (player, position), UNIQUE (player, request)) WITHOUT ROWID");
}

std::optional<std::string> Answers::find(std::int64_t player, std::string_view request) const {
    auto found = _database.select("SELECT answer FROM kept_answers WHERE player = ? AND request = ?", player, request);
    return found.next() ? std::optional<std::string>(found.text(0)) : std::nullopt;
}

void Answers::keep(std::int64_t player, std::string_view request, std::string_view answer) {
    std::int64_t end = 0;
    if (auto newest = _database.select("SELECT max(position) FROM kept_answers WHERE player = ?", player);
        newest.next())
        end = newest.integer(0);
    _database.run("DELETE FROM kept_answers WHERE player = ? AND position < ?", player, end - limits::answersSize);
    _database.run("INSERT INTO kept_answers VALUES (?, ?, ?, ?)", player,
                  end + std::ssize(request) + std::ssize(answer), request, answer);
}

} // namespace gameserver
