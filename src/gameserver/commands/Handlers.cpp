#include "gameserver/commands/Handlers.h"

namespace gameserver {

// The tables are made before the program starts, in any order.
static std::map<std::string_view, Handler> &table() {
    static std::map<std::string_view, Handler> handlers;
    return handlers;
}

Handlers::Handlers(std::initializer_list<Handler> handlers) {
    for (const Handler &handler : handlers)
        table().emplace(handler.command, handler); // the asset checker names a second one for the same command
}

const std::map<std::string_view, Handler> &Handlers::all() {
    return table();
}

const Handler *Handlers::find(std::string_view command) {
    const auto found = all().find(command);
    return found == all().end() ? nullptr : &found->second;
}

} // namespace gameserver
