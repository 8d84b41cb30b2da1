#pragma once

#include "engine/device/Worker.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace gameserver {

// One SQLite file. What was committed survives the end of the process at any moment.
class Database {
public:
    // The rows that a statement answers, read one after the other; the texts are good until the next one.
    class Result {
    public:
        explicit Result(sqlite3_stmt *statement) : _statement(statement) {}
        Result(const Result &) = delete;
        Result &operator=(const Result &) = delete;
        ~Result();

        bool next();
        std::int64_t integer(int column) const;
        std::string_view text(int column) const;

    private:
        sqlite3_stmt *_statement;
    };

    // Opens the file or makes it, for its owner's eyes only; an empty path keeps everything in memory. A damaged one
    // throws std::runtime_error, which tells how to save what is in it, and stays as it is. With `mustOpen` nothing
    // stops the server: what can be read of such a file goes on in a new one, and one that can't be written is copied
    // into memory for the time being.
    explicit Database(const std::string &path, bool mustOpen = false);
    Database(const Database &) = delete;
    Database &operator=(const Database &) = delete;
    ~Database() { close(); }
    // When nothing else will be asked. Everything then stands in the file itself, unless another process has it open.
    void close() { use({}, {}); }

    // False while the copy in memory stands in for the file: what is committed then may end with the process.
    bool isKept() const { return _isKept; }
    // Goes on with such a copy after the disk has refused a change, and puts it back into the file as soon as there is
    // room. If another process has written there meanwhile, the copy is dropped for what the file holds, and the answer
    // is true: whatever was read before may be old. Not within a transaction.
    bool followDisk();

    // The statement must be a literal: it is compiled once. Each "?" takes one argument, a whole number or a text.
    template <class... Arguments> Result select(const char *statement, const Arguments &...arguments) {
        sqlite3_stmt *const compiled = compile(statement);
        int position = 0;
        (bind(compiled, ++position, arguments), ...);
        return Result(compiled);
    }
    template <class... Arguments> void run(const char *statement, const Arguments &...arguments) {
        select(statement, arguments...).next();
    }

    // For "CREATE … IF NOT EXISTS": with `mustOpen` also on a disk that has no room for it. Not within a transaction.
    void create(const char *statement);

    // Everything that the function does is kept, or nothing when it throws.
    template <class Function> void transaction(Function &&function) {
        enclose("BEGIN IMMEDIATE", "COMMIT", "ROLLBACK", function);
    }
    // The same for a part of a transaction.
    template <class Function> void step(Function &&function) {
        enclose("SAVEPOINT step", "RELEASE step", "ROLLBACK TO step; RELEASE step", function);
    }

    // While this number stays the same, nothing was written.
    std::int64_t changes() const;

    struct Close {
        void operator()(sqlite3 *file) const;
    };
    using File = std::unique_ptr<sqlite3, Close>; // a connection to one
    static constexpr int patience = 2000;         // milliseconds that another window may take

private:
    static File connect(const std::string &path, int timeout = patience);
    void open(const std::string &path);
    void openInMemory(const std::string &path);
    void openAnyhow(const std::string &path);
    void use(File file, File folding);

    sqlite3_stmt *compile(const char *statement);
    void bind(sqlite3_stmt *statement, int position, std::int64_t number);
    void bind(sqlite3_stmt *statement, int position, std::string_view text);
    void undo(const char *statements);
    void leaveDisk();
    bool returnToDisk();
    template <class Function> void enclose(const char *begin, const char *keep, const char *drop, Function &&function) {
        run(begin);
        try {
            function();
            run(keep);
        } catch (...) {
            undo(drop);
            throw;
        }
    }

    // SQLite tells after every transaction how long its log of changes has become.
    static int wrote(void *self, sqlite3 *, const char *, int pages);

    const bool _mustOpen;
    File _file;
    bool _isKept = true;
    bool _wasRefused = false;         // a change, by the disk
    std::string _home;                // the file that the copy may replace; none when it is damaged
    std::optional<std::size_t> _left; // a digest of what that file held when it was copied; none if it couldn't be
    std::vector<const char *> _created;
    std::unordered_map<const char *, sqlite3_stmt *> _statements;

    // Folds the log of changes into the file, which waits for the disk, on a thread and a connection of its own.
    File _folding;
    std::atomic<bool> _isFolding = false;
    engine::Worker _worker;
};

} // namespace gameserver
