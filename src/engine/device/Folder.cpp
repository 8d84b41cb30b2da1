#include "engine/device/Folder.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Worker.h"
#include "engine/object/Waiting.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace engine {

namespace fs = std::filesystem;

namespace {

// Waits for the disk in place of the game.
Worker &disk() {
    static Worker worker;
    return worker;
}

struct Places {
    std::optional<Folder> persistent;
    std::string temporary; // goes with this state

    ~Places() {
        if (temporary.empty())
            return;
        disk().settle();
        std::error_code ignored;
        fs::remove_all(temporary, ignored);
    }
};
Static<Places> places;

// The new content of a file stands here until the disk has it.
std::string draftOf(const std::string &path) {
    return path + ".new";
}

// A file that was just written may still be on its way.
const std::string &settled(const std::string &path) {
    Worker &worker = disk(); // made by the first who reads, so that it outlives whoever writes at the process's end
    if (::access(draftOf(path).c_str(), F_OK) == 0)
        worker.settle();
    return path;
}

std::optional<std::string> readWhole(const std::string &path) {
    std::error_code error;
    const auto size = fs::file_size(path, error); // fails for a folder
    std::ifstream stream(path, std::ios::binary);
    if (error || !stream)
        return std::nullopt;
    std::string content(size, '\0');
    stream.read(content.data(), std::streamsize(size));
    content.resize(std::size_t(stream.gcount()));
    return content;
}

void complain(std::string_view path, int error) {
    log::error("can't write " + std::string(path) + ": " + std::strerror(error));
}

// The new content of a file on its way to the disk. Two windows of the game may write the same file: the draft belongs
// to one process at a time, and goes with it.
class Draft {
public:
    // Takes the draft, or waits a moment for the process that has it. What goes wrong is told by `write`.
    explicit Draft(const std::string &path);
    Draft(const Draft &) = delete;
    Draft &operator=(const Draft &) = delete;
    ~Draft();

    bool isOpen() const { return _file >= 0; }
    // With the age that it has by the game's clock. False, with the reason in `errno`, when the disk doesn't take it.
    bool write(std::string_view content, double now) const;
    // The last step, on the disk's thread.
    void replaceFile(bool isWritten = true);

    // Set as soon as the disk has refused the content, at whichever step.
    const std::shared_ptr<std::atomic<bool>> isRefused = std::make_shared<std::atomic<bool>>(false);

private:
    bool take();

    const std::string _path;
    int _file = -1;
    bool _isInPlace = false;
};

Draft::Draft(const std::string &path) : _path(path) {
    std::error_code error;
    if (path.empty() || fs::is_directory(path, error)) {
        errno = EACCES;
        return;
    }
    fs::create_directories(fs::path(path).parent_path(), error); // opening the file tells
    constexpr int patience = 50;                                 // milliseconds
    for (int waited = 0; !take() && errno == EWOULDBLOCK && waited < patience; ++waited)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

bool Draft::take() {
    const std::string draft = draftOf(_path);
    // For this player's eyes only: some of it signs in.
    _file = ::open(draft.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (_file < 0)
        return false;
    const bool isFree = ::flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    struct stat mine = {}, there = {};
    // Whoever had it may have put it in the file's place meanwhile.
    if (isFree && ::fstat(_file, &mine) == 0 && ::stat(draft.c_str(), &there) == 0 && mine.st_ino == there.st_ino &&
        ::ftruncate(_file, 0) == 0)
        return true;
    ::close(std::exchange(_file, -1));
    errno = EWOULDBLOCK;
    return false;
}

Draft::~Draft() {
    if (!isOpen())
        return;
    if (!_isInPlace)
        ::unlink(draftOf(_path).c_str());
    ::close(_file);
}

bool Draft::write(std::string_view content, double now) const {
    if (!isOpen())
        return false;
    while (!content.empty()) {
        const ssize_t written = ::write(_file, content.data(), content.size());
        if (written < 0 && errno != EINTR)
            return false;
        content.remove_prefix(std::size_t(std::max<ssize_t>(written, 0)));
    }
    const timespec time{std::time_t(now), long((now - std::floor(now)) * 1e9)};
    const timespec times[] = {time, time};
    ::futimens(_file, times);
    return true;
}

void Draft::replaceFile(bool isWritten) {
    _isInPlace = isWritten && ::fdatasync(_file) == 0 && ::rename(draftOf(_path).c_str(), _path.c_str()) == 0;
    if (_isInPlace)
        return;
    nextFrame([path = _path, error = errno] { complain(path, error); });
    *isRefused = true;
}

// False when the disk doesn't take the content.
bool send(const std::shared_ptr<Draft> &draft, std::string_view content, std::string_view name) {
    if (!draft->write(content, Time::utc())) {
        complain(name, errno);
        *draft->isRefused = true;
        return false;
    }
    disk().run([draft] { draft->replaceFile(); });
    return true;
}

} // namespace

const Folder &Folder::persistent() {
    if (!places->persistent) {
        std::string name = fs::temp_directory_path() / "game-XXXXXX";
        if (!::mkdtemp(name.data()))
            log::error("can't make a folder for the game's files");
        places->temporary = name;
        places->persistent.emplace(name);
    }
    return *places->persistent;
}

void Folder::setPersistent(const std::string &path) {
    std::error_code error;
    fs::create_directories(path, error);
    if (error)
        complain(path, error.value());
    places->persistent.emplace(path);
}

std::string Folder::ofUser(std::string_view program) {
    const char *data = std::getenv("XDG_DATA_HOME");
    const char *home = std::getenv("HOME");
    const fs::path base = data && *data == '/' ? fs::path(data) : fs::path(home ? home : "/") / ".local/share";
    return base / program;
}

const Folder &Folder::installation() {
    static const Folder folder(fs::read_symlink("/proc/self/exe").parent_path());
    return folder;
}

const Folder &Folder::resources() {
    static const Folder folder(installation().path("assets"));
    return folder;
}

std::string Folder::path(std::string_view file) const {
    fs::path relative = fs::path(file).relative_path().lexically_normal();
    if (!relative.has_filename()) // "pictures/"
        relative = relative.parent_path();
    if (file.find('\0') != std::string_view::npos || (relative.begin() != relative.end() && *relative.begin() == ".."))
        return {};
    return relative.empty() || relative == "." ? _path : (fs::path(_path) / relative).string();
}

bool Folder::exists(std::string_view file) const {
    return ::access(settled(path(file)).c_str(), F_OK) == 0;
}

bool Folder::create(std::string_view folder) const {
    std::error_code error;
    const std::string whole = path(folder);
    if (whole.empty())
        return false;
    fs::create_directories(whole, error);
    return !error;
}

std::optional<double> Folder::lastWriteTime(std::string_view file) const {
    struct stat status = {};
    if (::stat(settled(path(file)).c_str(), &status) != 0)
        return std::nullopt;
    return double(status.st_mtim.tv_sec) + double(status.st_mtim.tv_nsec) * 1e-9;
}

std::optional<std::string> Folder::read(std::string_view file) const {
    return readWhole(settled(path(file)));
}

std::optional<std::string> Folder::firstLine(std::string_view file) const {
    std::ifstream stream(settled(path(file)), std::ios::binary);
    std::string line;
    if (!stream || !(std::getline(stream, line) || stream.eof()))
        return std::nullopt;
    if (line.ends_with('\r'))
        line.pop_back();
    return line;
}

bool Folder::write(std::string_view file, std::string_view content) const {
    const std::string whole = settled(path(file));
    return send(std::make_shared<Draft>(whole), content, whole.empty() ? file : whole);
}

Folder::Writing Folder::update(std::string_view file, const Edit &edit) const {
    const std::string whole = settled(path(file));
    const auto draft = std::make_shared<Draft>(whole);
    if (const auto content = draft->isOpen() ? edit(readWhole(whole)) : "")
        send(draft, *content, whole.empty() ? file : whole);
    return Writing(draft->isRefused);
}

void Folder::writeLarge(std::string_view file, std::string content) const {
    const std::string whole = settled(path(file));
    const auto draft = std::make_shared<Draft>(whole);
    if (!draft->isOpen())
        return complain(whole.empty() ? file : whole, errno);
    disk().run(
        [draft, content = std::move(content), now = Time::utc()] { draft->replaceFile(draft->write(content, now)); });
}

void Folder::remove(std::string_view file) const {
    disk().settle();
    const std::string whole = path(file);
    std::error_code error;
    if (!whole.empty() && whole != _path) // an empty name must not cost the player everything
        fs::remove_all(whole, error);
    if (error)
        complain(whole, error.value());
}

} // namespace engine
