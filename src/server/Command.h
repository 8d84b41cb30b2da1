#pragma once

#include "server/Encoding.h"
#include "server/ServerCommand.h"

#include <algorithm>

// The words in which the catalogue of commands is written. A command that only sends its arguments is one line:
//
//     using EventJoin = Standard<"EventJoin", Int<"eventId">>;
//
// and is sent by `ServerBase::EventJoin(7, callback)`.
namespace command {

template <std::size_t size> struct Name {
    consteval Name(const char (&text)[size]) { std::copy_n(text, size, characters); }
    operator std::string() const { return characters; }

    char characters[size];
};

template <Name key, class T> struct Parameter {
    using Type = T;
    static ServerData::value_type of(const T &value) { return {key, encode(value)}; }
};
template <Name key> using Int = Parameter<key, int>;
template <Name key> using Flag = Parameter<key, bool>;
template <Name key> using Float = Parameter<key, float>;
template <Name key> using Double = Parameter<key, double>;
template <Name key> using Text = Parameter<key, std::string_view>;

// How a command leaves the device.
enum class Sending {
    Standard,           // queued, batched when possible, answered from the cache when a setting allows it
    Batchable,          // queued
    Alone,              // queued, never batched
    Immediate,          // passes the queue
    ImmediateBatchable, // passes the queue, although it says that it could be batched
    Editor,             // passes the queue, on behalf of the staff
};

template <Sending sending, Name name, class... Parameters> class Command : public ServerCommand {
public:
    // The arguments in the order in which they are sent, then the callback.
    explicit Command(typename Parameters::Type... values, Callback callback) {
        send(sending, name, std::move(callback), {Parameters::of(values)...});
    }

private:
    template <class, class> friend class engine::Registration;
    static void registerMembers() { constructor<Command, typename Parameters::Type..., Callback>(); }
};

template <Name name, class... Parameters> using Standard = Command<Sending::Standard, name, Parameters...>;
template <Name name, class... Parameters> using Batchable = Command<Sending::Batchable, name, Parameters...>;
template <Name name, class... Parameters> using Alone = Command<Sending::Alone, name, Parameters...>;
template <Name name, class... Parameters> using Immediate = Command<Sending::Immediate, name, Parameters...>;

} // namespace command
