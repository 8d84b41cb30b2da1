#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A folder that the game may use, with all that lies below it. Paths are relative to it, with "/" between the names;
// one that would lead out of the folder is refused, as if nothing were there.
class Folder {
public:
    // Where the game keeps what belongs to this player on this device. Until the program names one, it is a new folder
    // that goes with the process: for tests.
    static const Folder &persistent();
    static void setPersistent(const std::string &path);
    // Where the system wants a program of this name to keep such files.
    static std::string ofUser(std::string_view program);

    static const Folder &installation(); // where the program itself lies
    static const Folder &resources();    // the assets that came with it

    explicit Folder(std::string path) : _path(std::move(path)) {}

    // The whole path, for libraries that open files themselves; empty when it would lead out.
    std::string path(std::string_view file = {}) const;

    bool exists(std::string_view file) const; // a file or a folder
    bool create(std::string_view folder) const;
    // By the game's own clock; nothing when there is no such file.
    std::optional<double> lastWriteTime(std::string_view file) const;
    std::optional<std::string> read(std::string_view file) const; // text or bytes
    std::optional<std::string> firstLine(std::string_view file) const;
    // Replaces the file as a whole: whatever happens, either the old content or the new one is there. Makes the folders
    // on the way. False when the disk doesn't take it. Returns before the disk has written everything.
    bool write(std::string_view file, std::string_view content) const;
    // The same for a file that another window of the game may change too: `edit` makes the new content of the present
    // one (none when there is no file), and no other window comes between. The file stays when it returns none. By then
    // it is known what became of the update before.
    using Edit = std::function<std::optional<std::string>(const std::optional<std::string> &content)>;
    class Writing;
    Writing update(std::string_view file, const Edit &edit) const;
    // The same without holding up the frame for many megabytes. What goes wrong is only logged.
    void writeLarge(std::string_view file, std::string content) const;
    // A file, or a folder with all that is in it; never this folder itself.
    void remove(std::string_view file) const;

private:
    std::string _path;
};

// What became of an update. True until the disk refuses it: at once or, as over a network or with a quota, only when
// everything was sent there. Whoever must not lose the content keeps this, and tries again.
class Folder::Writing {
public:
    Writing() = default; // of nothing
    explicit Writing(std::shared_ptr<const std::atomic<bool>> isRefused) : _isRefused(std::move(isRefused)) {}

    explicit operator bool() const { return !_isRefused || !*_isRefused; }

private:
    std::shared_ptr<const std::atomic<bool>> _isRefused;
};

} // namespace engine
