#include "engine/device/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

MappedFile::MappedFile(const std::string &path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return;
    struct stat status = {};
    if (::fstat(file, &status) == 0 && S_ISREG(status.st_mode) && status.st_size > 0) {
        const auto size = std::size_t(status.st_size);
        void *const memory = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE | MAP_POPULATE, file, 0);
        if (memory != MAP_FAILED)
            _content = {static_cast<const char *>(memory), size};
    }
    ::close(file);
}

MappedFile::~MappedFile() {
    if (!_content.empty())
        ::munmap(const_cast<char *>(_content.data()), _content.size());
}

} // namespace engine
