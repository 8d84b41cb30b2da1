// What a weak disk may cost the player of a game: nothing that can still be read, and never the way into the game.
#include "contract/Requests.h"
#include "gameserver/store/Database.h"
#include "tests/gameserver/Client.h"
#include "tests/support/EngineTest.h"
#include "tests/support/FullDisk.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sqlite3.h>
#include <thread>

using engine::Folder;
using gameserver::GameServer;

namespace {

// Takes the place of one thing that SQLite asks of the system.
class SystemCall {
public:
    // The new function must have exactly the signature that SQLite calls, since the cast hides any
    // difference. The name is kept as a pointer and must outlive the object, as a literal does.
    // The former call is read before the body replaces it.
    template <class Function> SystemCall(const char *name, Function *instead)
        : _name(name), _before(_system->xGetSystemCall(_system, name)) {
        _system->xSetSystemCall(_system, _name, reinterpret_cast<sqlite3_syscall_ptr>(instead));
    }
    // A copy would put the former call back while the other object still counts on its own.
    SystemCall(const SystemCall &) = delete;
    ~SystemCall() { _system->xSetSystemCall(_system, _name, _before); }

private:
    // Must stay the first member, since _before is read through it. The change holds for every
    // connection of the process that uses the default file system.
    sqlite3_vfs *const _system = sqlite3_vfs_find(nullptr);
    const char *const _name;
    const sqlite3_syscall_ptr _before;
};

// Global, because SQLite takes a bare function that can't carry any state. Set to n, it makes the
// nth read from then on fail.
int readsUntilFailure = 0;

// Only the read that brings the counter to 0 fails. Afterwards it is negative and reads work
// again, as after a passing fault.
ssize_t readOrFail(int file, void *bytes, size_t size, off64_t place) {
    if (--readsUntilFailure != 0)
        return ::pread64(file, bytes, size, place);
    errno = EIO;
    return -1;
}

// The mode is left out, since it only matters where a file is created.
int openToRead(const char *path, int flags, int) {
    if ((flags & O_ACCMODE) == O_RDONLY)
        return ::open(path, flags);
    errno = EACCES;
    return -1;
}

// As for everybody but root.
int openAsAllowed(const char *path, int flags, int mode) {
    // For a file that doesn't exist yet the permissions are perms::unknown, which has all the bits
    // set. So new files can still be created.
    const auto allowed = std::filesystem::status(path).permissions();
    if ((flags & O_ACCMODE) == O_RDONLY ||
        (allowed & std::filesystem::perms::owner_write) != std::filesystem::perms::none)
        return ::open(path, flags, mode);
    errno = EACCES;
    return -1;
}

int openNothing(const char *, int, int) {
    errno = EACCES;
    return -1;
}

// Begins each test with a players file that has been closed properly: player 1001 has won 45 coins
// on top of the first 200, so 245 is what a full rescue must show.
class RescueTest : public EngineTest {
protected:
    RescueTest() {
        home.create("");
        {
            // The inner block ends the session, so that the file is closed before the row is
            // deleted from it below.
            const Session session(*this);
            session.win(45);
            for (int i = 0; i < 100; ++i) // the answers fill most of the file
                session.player->ask("LogSession", {{"distro", "GooglePlay"}});
        }
        // This player came before there was such a power.
        gameserver::Database(home.path(file)).run("DELETE FROM rows WHERE row_set = 'power_ups' AND key = '19'");
    }

    // The game from its start to its end.
    struct Session {
        explicit Session(const RescueTest &test)
            : server(std::make_unique<GameServer>(test.setup())), player(std::make_unique<Client>(*server)) {
            player->start();
        }
        // Needs both answers to have the code 1. If the game can't begin, no win is reported.
        bool win(int coins) const {
            return player->ask("GameBefore")["code"].integer() == 1 &&
                   player->report("GameAfterWin", {{"coinsFound", std::to_string(coins)}})["code"].integer() == 1;
        }

        // The client refers to the server, so it is declared after it and goes first.
        std::unique_ptr<GameServer> server;
        std::unique_ptr<Client> player;
    };

    GameServer::Setup setup(bool isInsideGame = true) const {
        return {.assets = Folder::resources().path("gameserver"),
                .players = home.path(file),
                .signature = Client::signature,
                .chat = "",
                .isInsideGame = isInsideGame};
    }
    // Starts a whole game on the file and ends it again, so each call is also a chance for a
    // rescue to take place.
    std::int64_t coins() const { return Session(*this).player->coins(); }

    // Makes the pages unreadable that hold the text, or only the middle one. Gives what the file holds then.
    std::string damage(std::string_view text, bool isWhole = true) const {
        // The search begins at the second page, so the first one, with the file's header, is never
        // damaged.
        constexpr std::size_t page = 4096;
        std::string content = home.read(file).value();
        std::vector<std::size_t> pages;
        for (std::size_t start = page; start < content.size(); start += page)
            if (std::string_view(content).substr(start, page).find(text) != std::string_view::npos)
                pages.push_back(start);
        EXPECT_FALSE(pages.empty()) << text;
        // Of three pages, for example, only the one at index 1 is taken.
        if (!isWhole)
            pages = {pages.at(pages.size() / 2)};
        // Overwrites the first 512 bytes of the page, where its header is. The file keeps its
        // length.
        for (const std::size_t start : pages)
            content.replace(start, 512, 512, '\xa5');
        // Opened for reading as well, the stream doesn't empty the file but writes over it in
        // place, so whoever has it open meets the damage too.
        std::fstream(home.path(file), std::ios::binary | std::ios::in | std::ios::out) << content;
        return content;
    }

    const Folder home{Folder::persistent().path("home")};
    static constexpr const char *file = "players.db";
};

} // namespace

TEST_F(RescueTest, AReadThatFailsIsNoDamage) {
    const SystemCall reading("pread64", readOrFail);
    for (const bool isInsideGame : {true, false})
        for (const int reads : {1, 5, 40}) {
            SCOPED_TRACE(reads);
            readsUntilFailure = reads;
            try {
                // The server may start or give up here, but must not take a failed read for a
                // damaged file.
                GameServer{setup(isInsideGame)};
            } catch (const std::runtime_error &failure) {
                EXPECT_EQ(std::string(failure.what()).find("damaged"), std::string::npos) << failure.what();
            }
            // Below 0 means that reads went on after the one that failed, so the failure has
            // really happened.
            EXPECT_LT(readsUntilFailure, 0);
            EXPECT_EQ(coins(), 245);
            EXPECT_FALSE(home.exists("players.db.damaged"));
        }
}

TEST_F(RescueTest, SavesWhatCanBeReadAndKeepsTheRest) {
    struct Case {
        const char *damaged; // what the unreadable pages hold
        int coins, power;
        const char *aside;
    };
    // The cases build on each other, since each damages the file that the rescue before has left.
    // Losing only answers costs no coins, and power 19 stays away as the fixture left it. Once
    // rows of the player are lost, the missing ones are filled in as for a new player: 200 coins
    // and 5 of the power. Each damaged file is put aside under a name of its own.
    for (const Case &one :
         {Case{"\"revision\"", 245, 0, "players.db.damaged"}, Case{"currencies", 200, 5, "players.db.damaged2"},
          Case{"DeviceID", 200, 5, "players.db.damaged3"}}) {
        SCOPED_TRACE(one.damaged);
        const std::string damaged = damage(one.damaged);
        {
            // Without room for a new file the game still shows what can be read, and leaves the
            // damaged file untouched.
            const FullDisk full;
            EXPECT_EQ(coins(), one.coins) << "until there is room for a new file";
            EXPECT_TRUE(home.read(file) == damaged);
        }
        // The second start finds the new file and must neither lose anything more nor put another
        // file aside.
        for (int starts = 0; starts < 2; ++starts) {
            const Session session(*this);
            EXPECT_EQ(session.player->id(), "1001");
            EXPECT_EQ(session.player->coins(), one.coins);
            EXPECT_EQ(session.player->number("power_ups", "19", "amount"), one.power);
            EXPECT_TRUE(home.read(one.aside) == damaged);
        }
    }
}

TEST_F(RescueTest, GoesOnAfterItsOwnDeath) {
    // The state after a rescue that was cut short: the new file is complete and the damaged one
    // moved away, but the new one hasn't got its name yet.
    std::filesystem::rename(home.path(file), home.path("players.db.rescued"));
    home.write("players.db.damaged", "");
    // This log belongs to the file that was moved away and must not be applied to the new one.
    home.write("players.db-wal", "the damaged file's");
    EXPECT_EQ(coins(), 245);
    EXPECT_FALSE(home.exists("players.db.rescued"));
}

TEST_F(RescueTest, ReplacesNoSoundFile) {
    const std::string before = home.read(file).value();
    EXPECT_TRUE(Session(*this).win(10));
    home.write("players.db.rescued", before); // left over, and another version of the game has played since
    // The sound file has 255 coins and the one left over 245, so 255 shows that the sound one was
    // kept.
    EXPECT_EQ(coins(), 255);
    // Now a rescue is due. It must start from the current file and not take up the old copy, which
    // would bring back 245.
    damage("\"revision\"", false);
    EXPECT_EQ(coins(), 255);
}

TEST_F(RescueTest, WaitsForTheNewFileOfAnotherWindow) {
    const std::string path = home.path(file), rescued = home.path("new");
    std::filesystem::copy_file(path, rescued);
    // Makes the two files differ: the one at path is now empty, and the one to take its place
    // still has its rows.
    gameserver::Database(path).run("DELETE FROM rows");
    sqlite3 *other = nullptr;
    sqlite3_open(path.c_str(), &other);
    // In this locking mode the lock that the SELECT takes is held until the connection is closed.
    sqlite3_exec(other, "PRAGMA locking_mode = EXCLUSIVE; SELECT * FROM rows", nullptr, nullptr, nullptr);
    std::thread replacing([&] {
        // Half a second for the main thread to run into the lock. The log is moved before its
        // file, and the lock is released only when the new file is in place.
        sqlite3_sleep(500);
        for (const char *part : {"-wal", ""})
            std::filesystem::rename(path + part, path + ".damaged" + part);
        std::filesystem::rename(rescued, path);
        sqlite3_close(other);
    });
    const std::string evening(5'000'000, 'x'); // so much that it is folded into the file meanwhile
    {
        // Was begun on the old file and must end up on the new one. The join makes sure that the
        // replacing is over before anything is written.
        gameserver::Database mine(path, true);
        replacing.join();
        mine.run("INSERT INTO rows VALUES ('', 0, '', '', ?)", evening);
    }
    // Opens the path afresh. Had the text been written to the file that was moved away, it would
    // be missing here.
    gameserver::Database after(path);
    auto row = after.select("SELECT columns FROM rows WHERE object = ''");
    EXPECT_TRUE(row.next() && row.text(0) == evening);
}

TEST_F(RescueTest, TakesNoFileFromAnotherWindow) {
    {
        const Session first(*this);
        damage("\"revision\"", false);
        // This second window can read around the damage, but must not replace a file that the
        // first still has open: the 10 coins won next would go to the file put aside.
        EXPECT_EQ(coins(), 245);
        EXPECT_TRUE(first.win(10));
        EXPECT_FALSE(home.exists("players.db.damaged"));
    }
    // The first window is closed, so now the rescue takes place, with 200 + 45 + 10 coins.
    EXPECT_EQ(coins(), 255);
    EXPECT_TRUE(home.exists("players.db.damaged"));
}

TEST_F(RescueTest, ShowsThePlayerWhereNothingCanBeWritten) {
    // If the file can be read, the player's own coins are shown. If it can't even be opened, the
    // game begins with the 200 of a new player.
    for (const auto &[open, coins] : {std::pair(&openToRead, 245), {&openNothing, 200}}) {
        // In an optional, so that the real open can be put back while the session goes on.
        std::optional<SystemCall> opening(std::in_place, "open", open);
        const Session session(*this);
        EXPECT_EQ(session.player->coins(), coins);
        // A command that would change something is refused with a status of its own, since its
        // result couldn't be kept.
        EXPECT_EQ(session.server->answer(session.player->make("GameBefore", {})).status, Requests::cantKeep);
        opening.reset();
        // The next request finds the file again. The new player shown meanwhile must not have
        // replaced the saved one.
        session.player->ask("GetMe");
        EXPECT_EQ(session.player->coins(), 245);
        EXPECT_TRUE(session.win(0));
    }
}

TEST_F(RescueTest, AProtectedCopyIsPlayedOnAndSaved) {
    // Tests may run as root, who can write to protected files. This call refuses that as it would
    // for other users.
    const SystemCall opening("open", openAsAllowed);
    const std::string path = home.path(file), shared = path + "-shm";
    for (const bool isInsideGame : {true, false}) {
        // Set anew in each round, so that both start from a file that its owner may only read.
        std::filesystem::permissions(path, std::filesystem::perms::owner_read);
        EXPECT_TRUE(gameserver::Database(path, isInsideGame).isKept());
        // Earlier versions have left such a file.
        ::close(::open(shared.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0400));
        // The shared memory file is now there and can't be written either, which must not keep the
        // database from saving.
        EXPECT_TRUE(gameserver::Database(path, isInsideGame).isKept());
    }
}
