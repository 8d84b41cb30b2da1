#include "gameserver/store/Rescue.h"

#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "engine/net/WebAddress.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace gameserver::rescue {

namespace fs = std::filesystem;

namespace {

bool exists(const std::string &path) {
    std::error_code ignored;
    return fs::exists(path, ignored);
}

int run(sqlite3 *file, const std::string &statement) {
    return sqlite3_exec(file, statement.c_str(), nullptr, nullptr, nullptr) & 0xff;
}

// SQLITE_ABORT when it finds something.
int check(sqlite3 *file, const std::string &pragma) {
    const auto differs = [](void *, int, char **words, char **) { return int(std::string_view(words[0]) != "ok"); };
    return sqlite3_exec(file, pragma.c_str(), differs, nullptr, nullptr) & 0xff;
}

bool isDamage(int result) {
    return result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

enum class Way { Shared, Alone, Unlocked };

// Null when the file can't be read in that way; one that is damaged can.
Database::File open(const std::string &path, Way way, int timeout = 0) {
    const std::string address = "file:" + engine::urlEncode(path) + (way == Way::Unlocked ? "?immutable=1" : "");
    sqlite3 *opened = nullptr;
    int result = sqlite3_open_v2(address.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI, nullptr);
    Database::File file(opened);
    // What stands in the log would be missing, and somebody may be writing there.
    if (result != SQLITE_OK ||
        (way == Way::Unlocked && exists(sqlite3_filename_wal(sqlite3_db_filename(opened, "main")))))
        return {};
    sqlite3_db_config(opened, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    sqlite3_busy_timeout(opened, timeout);
    if (way == Way::Alone)
        run(opened, "PRAGMA locking_mode = EXCLUSIVE");
    result = run(opened, "SELECT 1 FROM sqlite_schema LIMIT 1");
    return (result == SQLITE_OK || isDamage(result)) && !isReplaced(opened) ? std::move(file) : Database::File();
}

struct Finalize {
    void operator()(sqlite3_stmt *statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalize>;

Statement compile(sqlite3 *file, const std::string &text) {
    sqlite3_stmt *compiled = nullptr;
    sqlite3_prepare_v2(file, text.c_str(), -1, &compiled, nullptr);
    return Statement(compiled);
}

std::string text(const Statement &row, int column) {
    const auto *characters = reinterpret_cast<const char *>(sqlite3_column_text(row.get(), column));
    return characters ? characters : "";
}

// A page that has come to a wrong place brings rows of another table.
bool isOfTable(const Statement &row) {
    for (int column = 0; column < sqlite3_column_count(row.get()); ++column) {
        const int type = sqlite3_column_type(row.get(), column);
        const char *const declared = sqlite3_column_decltype(row.get(), column);
        if (type != SQLITE_NULL && declared && (type == SQLITE_TEXT) != (std::string_view(declared) == "TEXT"))
            return false;
    }
    return true;
}

void copyTable(sqlite3 *damaged, sqlite3 *copy, const std::string &name) {
    const Statement row = compile(damaged, "SELECT * FROM " + name);
    const int columns = sqlite3_column_count(row.get());
    std::string values = "?";
    for (int column = 1; column < columns; ++column)
        values += ", ?";
    const Statement adding = compile(copy, "INSERT OR IGNORE INTO " + name + " VALUES (" + values + ")");
    // So many rows one after the other that bring nothing new were read from the other end, or a link leads in circles.
    constexpr int mostKnown = 1000;
    for (int known = 0; known < mostKnown && sqlite3_step(row.get()) == SQLITE_ROW; ++known) {
        if (!isOfTable(row))
            continue;
        for (int column = 0; column < columns; ++column)
            sqlite3_bind_value(adding.get(), column + 1, sqlite3_column_value(row.get(), column));
        if (sqlite3_step(adding.get()) == SQLITE_DONE && sqlite3_changes(copy) > 0)
            known = -1;
        sqlite3_reset(adding.get());
    }
}

// False when the disk has no room for it.
bool write(const engine::Folder &folder, const std::string &name, sqlite3 *copy) {
    sqlite3_int64 size = 0;
    const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> pages(sqlite3_serialize(copy, "main", &size, 0),
                                                                        &sqlite3_free);
    folder.write(name, {reinterpret_cast<const char *>(pages.get()), std::size_t(size)});
    return folder.exists(name); // by then it is known
}

// For one window at a time: two that start at the same moment both find the damage.
class Turn {
public:
    explicit Turn(const fs::path &folder) : _folder(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        constexpr int pause = 20;
        for (int waited = 0; !(_isMine = take()) && waited < Database::patience; waited += pause)
            sqlite3_sleep(pause);
    }
    Turn(const Turn &) = delete;
    ~Turn() { ::close(_folder); }

    explicit operator bool() const { return _isMine; }

private:
    bool take() const { return ::flock(_folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

    int _folder;
    bool _isMine = false;
};

// The log goes last: without it, less could be read of the damaged file. False when one of them has to stay.
bool setAside(const std::string &path) {
    std::string aside = path + ".damaged";
    for (int number = 2; exists(aside) || exists(aside + "-wal"); ++number)
        aside = path + ".damaged" + std::to_string(number);
    std::error_code ignored;
    fs::rename(path, aside, ignored);
    if (exists(path))
        return false;
    for (const char *part : {"-shm", "-wal"})
        fs::rename(path + part, aside + part, ignored);
    if (exists(aside))
        engine::log::error("the players' file is damaged; it is kept as " + aside +
                           ", and what could be read of it goes on in a new one");
    return !exists(path + "-wal"); // which the new file would take for its own
}

} // namespace

bool isReplaced(sqlite3 *file) {
    int hasMoved = 0;
    sqlite3_file_control(file, nullptr, SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved != 0;
}

Database::File openToRead(const std::string &path) {
    // What readers share needs room on the disk, unless one has the file alone.
    for (const Way way : {Way::Shared, Way::Alone, Way::Unlocked})
        if (Database::File file = open(path, way))
            return file;
    return {};
}

bool isDamaged(const std::string &path) {
    constexpr int moment = 500;
    const auto isWrong = [&] {
        const Database::File file = openToRead(path);
        const int result = file ? check(file.get(), "PRAGMA quick_check(1)") : SQLITE_OK;
        return result == SQLITE_ABORT || isDamage(result);
    };
    if (!isWrong())
        return false;
    sqlite3_sleep(moment);
    return isWrong();
}

Database::File copyOf(sqlite3 *damaged) {
    sqlite3 *copy = nullptr;
    sqlite3_open(":memory:", &copy);
    Database::File result(copy);
    // Then what can't be read of the schema hides nothing else: only the first statement still fails by it.
    run(damaged, "PRAGMA writable_schema = ON");
    run(damaged, "SELECT 1 FROM sqlite_schema");
    std::vector<std::string> tables, others; // triggers would add rows of their own
    {
        const Statement made = compile(damaged, "SELECT type, sql, printf('\"%w\"', name) FROM sqlite_schema "
                                                "WHERE name NOT LIKE 'sqlite_%'");
        while (sqlite3_step(made.get()) == SQLITE_ROW)
            if (text(made, 0) != "table")
                others.push_back(text(made, 1));
            else if (run(copy, text(made, 1)) == SQLITE_OK)
                tables.push_back(text(made, 2));
    }
    run(copy, "BEGIN");
    for (const char *end : {"OFF", "ON"}) {
        run(damaged, "PRAGMA reverse_unordered_selects = " + std::string(end));
        for (const std::string &table : tables)
            copyTable(damaged, copy, table);
    }
    for (const std::string &statement : others)
        run(copy, statement);
    const auto isSound = [&](const std::string &table) {
        return check(damaged, "PRAGMA quick_check(" + table + ")") == SQLITE_OK;
    };
    // Where no table is to blame, pages belong to none any more: they may have been theirs.
    if (!isSound("rows") || std::ranges::all_of(tables, isSound))
        run(copy, "CREATE TABLE lost_rows (player)");
    run(copy, "COMMIT");
    return result;
}

Database::File replaceDamaged(const std::string &path) {
    const std::string rescued = path + ".rescued"; // whole, and only until it has the damaged one's place
    if (exists(path) ? !isDamaged(path) : !exists(rescued))
        return {};
    const engine::Folder folder(fs::absolute(path).parent_path());
    const Turn turn(folder.path());
    if (!turn)
        return {};
    Database::File damaged, copy;
    std::error_code error;
    if (exists(path)) {
        if (isDamaged(path))
            damaged = open(path, Way::Alone, Database::patience);
        if (!damaged)
            return {};
        copy = copyOf(damaged.get());
        fs::remove(rescued, error); // may be left over from long ago
        const std::string name = fs::path(rescued).filename();
        if (!write(folder, name, copy.get()))
            return copy;
    }
    if (setAside(path))
        fs::rename(rescued, path, error);
    return exists(rescued) ? std::move(copy) : Database::File();
}

} // namespace gameserver::rescue
