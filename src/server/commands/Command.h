#pragma once

#include "engine/value/ValueMap.h"
#include "server/commands/Encoding.h"
#include "server/commands/ServerCommand.h"

#include <algorithm>

// The words in which the catalogue of commands is written. A command that only sends its arguments is one line:
//
//     using EventJoin = Standard<"EventJoin", Int<"eventId">>;
//
// and `ServerBase::EventJoin(7, callback)` sends it. The arguments of such a command come in the order in which they
// are sent, and then the callback, which may be none. All others are classes of their own.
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
template <Name key> using Map = Parameter<key, engine::ValueMap>;

// "a,b"
template <Name key> struct CommaList {
    using Type = std::vector<std::string>;
    static ServerData::value_type of(const Type &texts) { return {key, joined(texts)}; }
};
// ["a","b"]
template <Name key> struct JsonList {
    using Type = std::vector<std::string>;
    static ServerData::value_type of(const Type &texts) { return {key, jsonList(texts)}; }
};

template <ServerCommand::Sending sending, Name name, class... Parameters> class Command : public ServerCommand {
    REGISTERED { constructor<Command, typename Parameters::Type..., Callback>(); }

public:
    explicit Command(typename Parameters::Type... values, Callback callback) {
        send(sending, name, std::move(callback), {Parameters::of(values)...});
    }
};
template <Name name, class... Parameters> using Standard =
    Command<ServerCommand::Sending::Standard, name, Parameters...>;
template <Name name, class... Parameters> using Batchable =
    Command<ServerCommand::Sending::Batchable, name, Parameters...>;
template <Name name, class... Parameters> using Alone = Command<ServerCommand::Sending::Alone, name, Parameters...>;
template <Name name, class... Parameters> using Immediate =
    Command<ServerCommand::Sending::Immediate, name, Parameters...>;

// One number, after whatever parameters the caller adds.
template <Name name, Name key> class Extended : public ServerCommand {
public:
    Extended(int value, Callback callback, ServerData additionalParameters = {}) {
        send(Sending::Standard, name, std::move(callback),
             extended(std::move(additionalParameters), {{key, encode(value)}}));
    }
};

// A picture.
template <Name name> class Upload : public ServerCommand {
public:
    Upload(std::string data, Callback callback) { upload(name, std::move(callback), std::move(data)); }
};

} // namespace command
