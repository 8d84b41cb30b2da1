/*
 * Holds the path of the game's folder and keeps in it, as a small text file, the time at which the
 * last game there stopped.
 */
#include "tools/stage/DeviceFolder.h"

#include "tools/stage/Words.h"

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace stage {

namespace fs = std::filesystem;

static constexpr const char *timeFile = "/stageTime";

DeviceFolder::DeviceFolder(const std::string &path) : _path(path), _isTemporary(path.empty()) {
    if (!_isTemporary)
        return;
    _path = fs::temp_directory_path() / "stage-XXXXXX";
    // mkdtemp writes the real name over the six X's in _path itself.
    if (!::mkdtemp(_path.data()))
        throw Failure("can't make a folder for the game's files");
}

DeviceFolder::~DeviceFolder() {
    std::error_code ignored;
    if (_isTemporary)
        fs::remove_all(_path, ignored);
}

std::optional<double> DeviceFolder::lastTime() const {
    double utc = 0;
    // A missing file and an unreadable number both give an empty result.
    return std::ifstream(_path + timeFile) >> utc ? std::optional(utc) : std::nullopt;
}

void DeviceFolder::setLastTime(double utc) const {
    // A game that is killed meanwhile leaves the earlier time.
    const std::string draft = _path + timeFile + ".new";
    // Rounded up, so the next start is never earlier: 12.3 becomes 13. The stream closes with this
    // statement, before the rename.
    std::ofstream(draft) << std::int64_t(std::ceil(utc)) << '\n';
    std::error_code ignored;
    fs::rename(draft, _path + timeFile, ignored);
}

} // namespace stage
