#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace gameserver {

class Database;

// The newest answers to each player, by the id of their request. A request that comes again, because its answer got
// lost or its first attempt was slow, gets the same answer and does nothing; a long one comes with the rows as they are
// by then. That holds for refusals too: the command might succeed now, and nobody would be waiting for it.
class Answers {
public:
    explicit Answers(Database &database);

    std::optional<std::string> find(std::int64_t player, std::string_view request) const;
    void keep(std::int64_t player, std::string_view request, std::string_view answer);

private:
    Database &_database;
};

} // namespace gameserver
