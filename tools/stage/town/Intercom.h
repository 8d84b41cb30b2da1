#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace stage {

// A line between two processes of the stage, of which only one works at a time. Either side may ask, and answers the
// other's questions while it waits: so a call across the line behaves like a function call, callbacks included.
class Intercom {
public:
    using Message = std::vector<std::string>; // a question begins with its kind
    using Handler = std::function<Message(const Message &question)>;

    // Owns the descriptor, which is one end of a socket pair.
    Intercom(int descriptor, Handler handler) : _descriptor(descriptor), _handler(std::move(handler)) {}
    Intercom(const Intercom &) = delete;
    ~Intercom() { hangUp(); }

    // Throws a Failure when the other side's handler threw, or the other side has gone.
    Message ask(const Message &question);
    // Answers questions until the other side hangs up.
    void serve();
    void hangUp();

    // A number as a text from which `std::stod` reads the very same.
    static std::string exactly(double number);

private:
    void answer(const Message &question);
    void write(char kind, const Message &message) const;
    std::optional<char> read(Message &message) const; // its kind; empty when the other side has gone

    int _descriptor;
    Handler _handler;
};

} // namespace stage
