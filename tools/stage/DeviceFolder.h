#pragma once

#include <optional>
#include <string>

namespace stage {

// Where the game keeps its files from one start to the next. It remembers how late it was on that device.
class DeviceFolder {
public:
    // With an empty path it is a new folder, which goes with this object.
    explicit DeviceFolder(const std::string &path);
    DeviceFolder(const DeviceFolder &) = delete;
    ~DeviceFolder();

    const std::string &path() const { return _path; }

    // In seconds since 1970; empty if no game has run here.
    std::optional<double> lastTime() const;
    void setLastTime(double utc) const;

private:
    std::string _path;
    bool _isTemporary;
};

} // namespace stage
