/*
 * Carries questions and answers between two processes over a stream socket. A message goes out as
 * one block: its size, a kind character, then its parts, each with its own size before it. ask()
 * sends a question and then serves the other side's questions until its own answer comes, so
 * nested calls unwind in order; serve() does the same with no answer to wait for.
 */
#include "tools/stage/town/Intercom.h"

#include "tools/stage/Words.h"

#include <cstdio>
#include <cstring>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace stage {

namespace {

constexpr char asks = '?', answers = '=', fails = '!';

void appendSized(std::string &bytes, const std::string &part) {
    const std::size_t size = part.size();
    bytes.append(reinterpret_cast<const char *>(&size), sizeof size).append(part);
}

// MSG_WAITALL gathers a block that arrives in pieces; a short count means that the other side has
// gone or the read failed.
bool receive(int descriptor, void *bytes, std::size_t count) {
    return ::recv(descriptor, bytes, count, MSG_WAITALL) == ssize_t(count);
}

} // namespace

Intercom::Message Intercom::ask(const Message &question) {
    write(asks, question);
    for (Message message; const auto kind = read(message);) {
        if (kind == answers)
            return message;
        if (kind == fails)
            throw Failure(message.at(0));
        answer(message);
    }
    throw Failure("the other process of the stage has ended");
}

void Intercom::serve() {
    for (Message question; read(question);)
        answer(question);
}

void Intercom::hangUp() {
    // The exchange keeps the destructor from closing it a second time.
    if (_descriptor >= 0)
        ::close(std::exchange(_descriptor, -1));
}

// Hexadecimal digits keep every bit: 0.5 becomes 0x1p-1.
std::string Intercom::exactly(double number) {
    char text[32];
    std::snprintf(text, sizeof text, "%a", number);
    return text;
}

void Intercom::answer(const Message &question) {
    try {
        write(answers, _handler(question));
    } catch (const std::exception &failure) {
        write(fails, {failure.what()});
    }
}

// Whether it arrived is told by the next read.
void Intercom::write(char kind, const Message &message) const {
    std::string body(1, kind), bytes;
    for (const std::string &part : message)
        appendSized(body, part);
    appendSized(bytes, body);
    std::fflush(stdout); // both sides print to the same place
    ::send(_descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

std::optional<char> Intercom::read(Message &message) const {
    std::size_t size = 0;
    if (!receive(_descriptor, &size, sizeof size))
        return std::nullopt;
    std::string body(size, '\0');
    if (!receive(_descriptor, body.data(), size))
        return std::nullopt;
    message.clear();
    // Starts behind the kind character. For {"time"} and an eight-byte size the body has 13 bytes:
    // the part begins at 9, and the next position, 13, ends the loop.
    for (std::size_t at = 1; at < body.size(); at += sizeof size + size) {
        std::memcpy(&size, &body[at], sizeof size);
        message.push_back(body.substr(at + sizeof size, size));
    }
    return body[0];
}

} // namespace stage
