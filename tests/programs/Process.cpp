#include "tests/programs/Process.h"

#include "engine/device/Folder.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <poll.h>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

Process::Process(const std::vector<std::string> &words, const Environment &environment) {
    std::vector<std::string> copies = words;
    if (const engine::Folder &programs = engine::Folder::installation(); programs.exists(copies[0]))
        copies[0] = programs.path(copies[0]);
    std::vector<char *> arguments;
    for (std::string &word : copies)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    int ends[2];
    if (::pipe2(ends, O_CLOEXEC) != 0)
        throw std::runtime_error("there is no pipe");
    _output = ends[0];
    _id = ::fork();
    if (_id == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL); // nothing is left when the test is killed
        ::dup2(ends[1], STDOUT_FILENO);
        ::dup2(ends[1], STDERR_FILENO);
        for (const auto &[name, value] : environment)
            value.empty() ? ::unsetenv(name.c_str()) : ::setenv(name.c_str(), value.c_str(), 1);
        ::execvp(arguments[0], arguments.data());
        ::_exit(127);
    }
    ::close(ends[1]);
}

Process::~Process() {
    if (isRunning()) {
        ::kill(_id, SIGKILL);
        ::waitpid(_id, nullptr, 0);
    }
    ::close(_output);
}

bool Process::readMore(Moment end) {
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
    pollfd output{.fd = _output, .events = POLLIN, .revents = 0};
    if (left.count() <= 0 || ::poll(&output, 1, int(left.count())) <= 0)
        return false;
    char bytes[4096];
    const ssize_t count = ::read(_output, bytes, sizeof bytes);
    _printed.append(bytes, std::size_t(std::max<ssize_t>(count, 0)));
    _isSilent = count <= 0;
    return !_isSilent;
}

bool Process::prints(std::string_view text) {
    const Moment end = std::chrono::steady_clock::now() + patience;
    while (_printed.find(text) == std::string::npos)
        if (!readMore(end))
            return false;
    return true;
}

std::optional<std::string> Process::nextLine() {
    const Moment end = std::chrono::steady_clock::now() + patience;
    const std::size_t start = _lines;
    while ((_lines = _printed.find('\n', start)) == std::string::npos)
        if (!readMore(end)) {
            _lines = start;
            return {};
        }
    return _printed.substr(start, _lines++ - start);
}

int Process::end() {
    for (const Moment end = std::chrono::steady_clock::now() + patience; readMore(end);)
        ;
    int status = -1;
    if (!_isSilent || _id < 0 || ::waitpid(_id, &status, 0) != _id)
        return -1;
    _id = -1;
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

std::string Process::printed() {
    for (const Moment end = std::chrono::steady_clock::now() + std::chrono::milliseconds(100); readMore(end);)
        ;
    return _printed;
}

void Process::send(int signal) {
    if (_id > 0)
        ::kill(_id, signal);
}

bool Process::isRunning() {
    if (_id > 0 && ::waitpid(_id, nullptr, WNOHANG) != 0)
        _id = -1;
    return _id > 0;
}
