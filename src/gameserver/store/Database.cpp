#include "gameserver/store/Database.h"

#include "engine/base/Log.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Rescue.h"

#include <fcntl.h>
#include <filesystem>
#include <sqlite3.h>
#include <stdexcept>
#include <unistd.h>
#include <utility>

namespace gameserver {

namespace {

class Failure : public std::runtime_error {
public:
    explicit Failure(sqlite3 *file) : std::runtime_error(std::string("the players' file: ") + sqlite3_errmsg(file)) {}
};

void check(int result, sqlite3 *file) {
    if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
        throw Failure(file);
}

constexpr int longLog = 1000; // pages

// The end of the process loses nothing: the log of changes is with the system by then. That the disk has it too is
// awaited only when the log is folded into the file.
constexpr const char *setUp = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = NORMAL;
    PRAGMA cache_size = -65536;
)";

// Players sign in with what is in the file. SQLite makes the files beside it with the rights that it has by then: those
// of a protected copy would keep every later start from writing.
void makePrivate(const std::string &path) {
    const int made = ::open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (made >= 0)
        ::close(made);
    using std::filesystem::perms;
    std::error_code ignored; // opening the file tells
    for (const char *part : {"", "-shm", "-wal"})
        std::filesystem::permissions(path + part, perms::owner_read | perms::owner_write, ignored);
}

// Half of the players might still get on. It is only read, so that nothing is lost that could be saved.
void refuseDamaged(const std::string &path) {
    if (rescue::isDamaged(path))
        throw std::runtime_error("the players' file " + path +
                                 " is damaged. This saves what can still be read of it:\n" + "    sqlite3 '" + path +
                                 "' .dump | sed 's/^ROLLBACK.*/COMMIT;/' | sqlite3 '" + path +
                                 ".saved'\nThen start the server with --players '" + path + ".saved'");
}

// Puts one database in the place of another. Nothing has changed there if it ends before all is copied.
class Copying {
public:
    Copying(sqlite3 *from, sqlite3 *to) : _backup(sqlite3_backup_init(to, "main", from, "main")) {}
    Copying(const Copying &) = delete;
    ~Copying() { sqlite3_backup_finish(_backup); }

    // From then on nobody else writes there.
    bool begin() { return _backup && sqlite3_backup_step(_backup, 0) == SQLITE_OK; }
    bool finish() { return _backup && sqlite3_backup_step(_backup, -1) == SQLITE_DONE; }

private:
    sqlite3_backup *_backup;
};

// A digest of all that the file holds, 0 without any tables; none when it can't be read. The header isn't in it: that
// changes when somebody only opens the file.
std::optional<std::size_t> contentOf(sqlite3 *file) {
    constexpr std::size_t header = 100;
    bool isEmpty = true;
    const auto noteTable = [](void *noted, int, char **, char **) {
        *static_cast<bool *>(noted) = false;
        return 0;
    };
    if (sqlite3_exec(file, "SELECT 1 FROM sqlite_schema LIMIT 1", noteTable, &isEmpty, nullptr) != SQLITE_OK)
        return std::nullopt;
    if (isEmpty)
        return 0;
    sqlite3_int64 size = 0;
    const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> pages(sqlite3_serialize(file, "main", &size, 0),
                                                                        &sqlite3_free);
    if (!pages)
        return std::nullopt;
    const std::string_view bytes(reinterpret_cast<const char *>(pages.get()), std::size_t(size));
    return std::hash<std::string_view>()(bytes.substr(header));
}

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

void Database::Close::operator()(sqlite3 *file) const {
    sqlite3_close(file);
}

Database::Database(const std::string &path, bool mustOpen) : _mustOpen(mustOpen) {
    if (!mustOpen && !path.empty())
        refuseDamaged(path);
    mustOpen ? openAnyhow(path) : open(path);
}

// In place of the connections so far, and of all that was compiled for them.
void Database::use(File file, File folding) {
    _worker.settle();
    for (const auto &[text, statement] : std::exchange(_statements, {}))
        sqlite3_finalize(statement);
    _folding = std::move(folding);
    _file = std::move(file);
    if (_folding)
        sqlite3_wal_hook(_file.get(), &wrote, this);
}

Database::File Database::connect(const std::string &path, int timeout) {
    sqlite3 *opened = nullptr;
    const int result = sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &opened);
    File file(opened);
    check(result, opened);
    sqlite3_busy_timeout(opened, timeout);
    check(sqlite3_exec(opened, setUp, nullptr, nullptr, nullptr), opened);
    return file;
}

void Database::open(const std::string &path) {
    if (!path.empty())
        makePrivate(path);
    File file = connect(path);
    if (rescue::isReplaced(file.get()))
        file = connect(path);
    use(std::move(file), connect(path));
    // Writes a page: a disk that takes none shows it now, not in the middle of a game.
    check(sqlite3_exec(_file.get(), "PRAGMA user_version = 1", nullptr, nullptr, nullptr), _file.get());
    _home = path;
}

void Database::openAnyhow(const std::string &path) {
    if (File rescued = path.empty() ? File() : rescue::replaceDamaged(path)) {
        _isKept = false;
        return use(std::move(rescued), {});
    }
    try {
        open(path);
    } catch (const Failure &failure) {
        engine::log::error(failure.what());
        openInMemory(path);
    }
}

// With everything that the file holds, when it can be read.
void Database::openInMemory(const std::string &path) {
    _isKept = false;
    use(connect({}), {});
    const bool isDamaged = rescue::isDamaged(path);
    const File file = rescue::openToRead(path);
    if (file && isDamaged)
        return use(rescue::copyOf(file.get()), {});
    _home = path;
    std::error_code error;
    if (file)
        _left = contentOf(file.get());
    else if (!std::filesystem::exists(path, error) && !error)
        _left = 0;
    if (file && _left && !Copying(file.get(), _file.get()).finish())
        _left.reset();
}

void Database::create(const char *statement) {
    _created.push_back(statement);
    try {
        run(statement);
    } catch (const Failure &failure) {
        if (!_mustOpen || !_isKept)
            throw;
        engine::log::error(failure.what());
        leaveDisk();
        run(statement);
    }
}

bool Database::followDisk() {
    const bool wasRefused = std::exchange(_wasRefused, false);
    if (_home.empty())
        return false;
    try {
        if (!_isKept)
            return returnToDisk();
        if (wasRefused)
            leaveDisk();
    } catch (const Failure &) {
        // Still no room, which the log knows already.
    }
    return false;
}

void Database::leaveDisk() {
    _left = contentOf(_file.get()); // before it is copied: what comes between counts as written since
    File memory = connect({});
    if (!_left || !Copying(_file.get(), memory.get()).finish())
        return;
    _isKept = false;
    use(std::move(memory), {});
}

// True when the file holds what others have written since.
bool Database::returnToDisk() {
    makePrivate(_home);
    File file = connect(_home, 0), folding = connect(_home, 0); // each request tries
    bool isAsLeft = false;
    {
        Copying copying(_file.get(), file.get());
        if (!copying.begin())
            return false;
        const auto content = contentOf(folding.get());
        isAsLeft = content == _left;
        if (!content || (isAsLeft && !copying.finish()))
            return false;
    }
    for (const char *statement : _created) // others may have come no further than to the first tables
        check(sqlite3_exec(file.get(), statement, nullptr, nullptr, nullptr), file.get());
    sqlite3_busy_timeout(file.get(), patience);
    sqlite3_busy_timeout(folding.get(), patience);
    use(std::move(file), std::move(folding));
    _isKept = true;
    return !isAsLeft;
}

int Database::wrote(void *self, sqlite3 *, const char *, int pages) {
    auto &database = *static_cast<Database *>(self);
    if (pages >= longLog && !database._isFolding.exchange(true))
        database._worker.run([&database] {
            sqlite3_wal_checkpoint_v2(database._folding.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
            database._isFolding = false;
        });
    // The log begins anew only when all of it is folded. The worker never catches up unless the commands wait for it.
    if (pages >= limits::writeAheadPages)
        database._worker.settle();
    return SQLITE_OK;
}

std::int64_t Database::changes() const {
    return sqlite3_total_changes64(_file.get());
}

sqlite3_stmt *Database::compile(const char *statement) {
    sqlite3_stmt *&compiled = _statements[statement];
    if (!compiled)
        check(sqlite3_prepare_v3(_file.get(), statement, -1, SQLITE_PREPARE_PERSISTENT, &compiled, nullptr),
              _file.get());
    return compiled;
}

void Database::bind(sqlite3_stmt *statement, int position, std::int64_t number) {
    check(sqlite3_bind_int64(statement, position, number), _file.get());
}

void Database::bind(sqlite3_stmt *statement, int position, std::string_view text) {
    // A view of nothing would become NULL.
    const char *const characters = text.data() ? text.data() : "";
    check(sqlite3_bind_text(statement, position, characters, int(text.size()), SQLITE_TRANSIENT), _file.get());
}

// On the way out of a failure, and some failures have undone everything already.
void Database::undo(const char *statements) {
    const int reason = sqlite3_errcode(_file.get());
    _wasRefused |= reason == SQLITE_FULL || reason == SQLITE_IOERR || reason == SQLITE_READONLY;
    sqlite3_exec(_file.get(), statements, nullptr, nullptr, nullptr);
}

} // namespace gameserver
