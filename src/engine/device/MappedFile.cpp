#include "engine/device/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

// To place a file in memory and to take it away again costs more than to copy so much.
static constexpr std::size_t longestCopy = 256 * 1024;

static std::string_view copied(int file, std::size_t size) {
    auto *const memory = new char[size];
    std::size_t length = 0;
    for (ssize_t more = 0; length < size && (more = ::read(file, memory + length, size - length)) > 0;)
        length += std::size_t(more);
    return {memory, length};
}

static std::string_view mapped(int file, std::size_t size) {
    void *const memory = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE | MAP_POPULATE, file, 0);
    return memory == MAP_FAILED ? std::string_view() : std::string_view(static_cast<const char *>(memory), size);
}

MappedFile::MappedFile(const std::string &path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return;
    struct stat status = {};
    if (::fstat(file, &status) == 0 && S_ISREG(status.st_mode) && status.st_size > 0) {
        const auto size = std::size_t(status.st_size);
        _content = size > longestCopy ? mapped(file, size) : copied(file, size);
    }
    ::close(file);
}

MappedFile::~MappedFile() {
    if (_content.size() > longestCopy)
        ::munmap(const_cast<char *>(_content.data()), _content.size());
    else
        delete[] _content.data();
}

} // namespace engine
