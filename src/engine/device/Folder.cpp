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
#include <sys/resource.h>
#include <sys/stat.h>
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
std::string draft(const std::string &path) {
    return path + ".new";
}

// A file that was just written may still be on its way.
const std::string &settled(const std::string &path) {
    if (::access(draft(path).c_str(), F_OK) == 0)
        disk().settle();
    return path;
}

bool writeAll(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = ::write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR)
            return false;
        content.remove_prefix(std::size_t(std::max<ssize_t>(written, 0)));
    }
    return true;
}

void complain(const std::string &path, int error) {
    log::error("can't write " + path + ": " + std::strerror(error));
}

// Says -1 and why in `errno` when the file can't be written.
int openDraft(const std::string &path) {
    std::error_code error;
    if (path.empty() || fs::is_directory(path, error)) {
        errno = EACCES;
        return -1;
    }
    fs::create_directories(fs::path(path).parent_path(), error); // opening the file tells
    // For this player's eyes only: some of it signs in.
    return ::open(draft(path).c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
}

// Ages of files are measured with the game's clock.
void stamp(int file, double now) {
    const timespec time{std::time_t(now), long((now - std::floor(now)) * 1e9)};
    const timespec times[] = {time, time};
    ::futimens(file, times);
}

// The last step of a write, on the disk's thread.
void replace(int file, const std::string &path, bool isWritten = true) {
    const bool isOnDisk = isWritten && ::fdatasync(file) == 0;
    ::close(file);
    if (isOnDisk && ::rename(draft(path).c_str(), path.c_str()) == 0)
        return;
    const int error = errno;
    ::unlink(draft(path).c_str());
    nextFrame([path, error] { complain(path, error); });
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

std::uintmax_t Folder::room() const {
    std::error_code error;
    rlimit largestFile{.rlim_cur = RLIM_INFINITY, .rlim_max = RLIM_INFINITY};
    ::getrlimit(RLIMIT_FSIZE, &largestFile);
    // As much as can be when nobody knows.
    return std::min<std::uintmax_t>(fs::space(_path, error).available, largestFile.rlim_cur);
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
    const std::string whole = settled(path(file));
    std::error_code error;
    const auto size = fs::file_size(whole, error); // fails for a folder
    std::ifstream stream(whole, std::ios::binary);
    if (error || !stream)
        return std::nullopt;
    std::string content(size, '\0');
    stream.read(content.data(), std::streamsize(size));
    content.resize(std::size_t(stream.gcount()));
    return content;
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
    const int descriptor = openDraft(whole);
    if (descriptor < 0 || !writeAll(descriptor, content)) {
        complain(whole.empty() ? std::string(file) : whole, errno);
        if (descriptor >= 0) {
            ::close(descriptor);
            ::unlink(draft(whole).c_str());
        }
        return false;
    }
    stamp(descriptor, Time::utc());
    disk().run([descriptor, whole] { replace(descriptor, whole); });
    return true;
}

void Folder::writeLarge(std::string_view file, std::string content) const {
    const std::string whole = settled(path(file));
    const int descriptor = openDraft(whole);
    if (descriptor < 0)
        return complain(whole.empty() ? std::string(file) : whole, errno);
    disk().run([descriptor, whole, content = std::move(content), now = Time::utc()] {
        const bool isWritten = writeAll(descriptor, content);
        if (isWritten)
            stamp(descriptor, now);
        replace(descriptor, whole, isWritten);
    });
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
