#pragma once

#include <string>
#include <string_view>

namespace engine {

// The content of a file. A large one is read where the system keeps it, without a copy. It must not be written in place
// meanwhile; `Folder::write` never does.
class MappedFile {
public:
    explicit MappedFile(const std::string &path);
    ~MappedFile();
    MappedFile(const MappedFile &) = delete;
    MappedFile &operator=(const MappedFile &) = delete;

    // Empty when the file can't be read.
    std::string_view content() const { return _content; }

private:
    std::string_view _content;
};

} // namespace engine
