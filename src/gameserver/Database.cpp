#include "gameserver/Database.h"

#include <sqlite3.h>
#include <stdexcept>

namespace gameserver {

namespace {

void check(int result, sqlite3 *file) {
    if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
        throw std::runtime_error(std::string("the players' file: ") + sqlite3_errmsg(file));
}

constexpr int longLog = 1000; // pages

// The end of the process loses nothing: the log of changes is with the system by then. That the disk has it too is
// awaited only when the log is folded into the file.
constexpr const char *setUp = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = NORMAL;
    PRAGMA busy_timeout = 2000;
    PRAGMA cache_size = -65536;
)";

} // namespace

Database::Result::~Result() {
    sqlite3_reset(_statement);
    sqlite3_clear_bindings(_statement);
}

bool Database::Result::next() {
    const int result = sqlite3_step(_statement);
    check(result, sqlite3_db_handle(_statement));
    return result == SQLITE_ROW;
}

std::int64_t Database::Result::integer(int column) const {
    return sqlite3_column_int64(_statement, column);
}

std::string_view Database::Result::text(int column) const {
    const auto *characters = reinterpret_cast<const char *>(sqlite3_column_text(_statement, column));
    return {characters ? characters : "", std::size_t(sqlite3_column_bytes(_statement, column))};
}

Database::Database(const std::string &path) {
    try {
        open(path, _file);
        open(path, _folding);
        sqlite3_wal_hook(_file, &wrote, this);
    } catch (...) {
        close();
        throw;
    }
}

Database::~Database() {
    _worker.settle();
    close();
}

void Database::open(const std::string &path, sqlite3 *&file) {
    const int result = sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &file);
    check(result, file);
    check(sqlite3_exec(file, setUp, nullptr, nullptr, nullptr), file);
}

void Database::close() {
    for (const auto &[text, statement] : _statements)
        sqlite3_finalize(statement);
    sqlite3_close(_folding);
    sqlite3_close(_file);
}

int Database::wrote(void *self, sqlite3 *, const char *, int pages) {
    auto &database = *static_cast<Database *>(self);
    if (pages >= longLog && !database._isFolding.exchange(true))
        database._worker.run([&database] {
            sqlite3_wal_checkpoint_v2(database._folding, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
            database._isFolding = false;
        });
    return SQLITE_OK;
}

std::int64_t Database::newestId() const {
    return sqlite3_last_insert_rowid(_file);
}

sqlite3_stmt *Database::compile(const char *statement) {
    sqlite3_stmt *&compiled = _statements[statement];
    if (!compiled)
        check(sqlite3_prepare_v3(_file, statement, -1, SQLITE_PREPARE_PERSISTENT, &compiled, nullptr), _file);
    return compiled;
}

void Database::bind(sqlite3_stmt *statement, int position, std::int64_t number) {
    check(sqlite3_bind_int64(statement, position, number), _file);
}

void Database::bind(sqlite3_stmt *statement, int position, std::string_view text) {
    // A view of nothing would become NULL.
    const char *const characters = text.data() ? text.data() : "";
    check(sqlite3_bind_text(statement, position, characters, int(text.size()), SQLITE_TRANSIENT), _file);
}

// On the way out of a failure, and some failures have undone everything already.
void Database::undo(const char *statements) {
    sqlite3_exec(_file, statements, nullptr, nullptr, nullptr);
}

} // namespace gameserver
