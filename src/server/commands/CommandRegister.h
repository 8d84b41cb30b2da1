#pragma once

#include "engine/object/Register.h"
#include "server/commands/ServerCommand.h"

// Authored actions find commands by their full name, such as "ServerBase.EventSync", and construct them with what shall
// happen after the answer.
#define REGISTER_COMMAND(Class)                                                                                        \
    static const ::engine::Registration<Class, ServerCommand> ENGINE_REGISTRATION(__LINE__)(#Class)

namespace engine {

// The action gets the request as a value.
template <> struct FieldType<ServerRequest::Callback> {
    static constexpr const char *name = "Callback";
    static bool read(const Value &value, FieldContext &, ServerRequest::Callback &out) {
        if (value.kind() == Value::Kind::Callback)
            out = [action = value.callback()](const ServerRequest::Ref &request) { action(Value::of(request)); };
        return value.isNone() || value.kind() == Value::Kind::Callback;
    }
};

} // namespace engine
