#pragma once

#include <optional>
#include <string>
#include <string_view>

// Files from the web that this device keeps, by their address, in a folder of their own.
class DownloadCache {
public:
    explicit DownloadCache(std::string folder) : _folder(std::move(folder)) {}

    // In seconds; nothing when there is no such file.
    std::optional<double> age(std::string_view address) const;
    std::optional<std::string> read(std::string_view address) const;
    void write(std::string_view address, std::string_view content) const;

private:
    std::string file(std::string_view address) const;

    std::string _folder;
};
