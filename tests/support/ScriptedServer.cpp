/*
 * Answers the game's requests from maps of prepared texts and delays, by the command in their
 * field "c". The constructor fills in a sign-in, the types and the player's data, then registers
 * the handler. Each request is first kept in `asked`, which the counting and searching methods
 * read afterwards. The maps and the status are read anew for each request, so a test can change
 * them in the middle of a game.
 */
#include "tests/support/ScriptedServer.h"

#include "core/config/Config.h"
#include "engine/net/Network.h"

#include <algorithm>

using namespace engine;

ScriptedServer::ScriptedServer() {
    answers[""] = R"({"code": 1, "userId": "7", "auth": "key"})";
    answers["TypesGetCachable"] = R"({"code": 1, "hashes": {"settings": "1"}, "ins": [
        {"0": "ObjDef", "object": "user", "rowSets":
            {"users": [], "personal": [], "currencies": ["type"], "stats": ["stat"]}},
        {"0": "TypeSet", "table": "settings", "data": {"1": {"id": 1, "name": "cache_clear_time", "value": 100},
            "94": {"id": 94, "name": "frame_rate_of_phones", "value": 60},
            "95": {"id": 95, "name": "vertical_sync", "value": 1}}}]})";
    answers["GetMe"] = R"({"code": 1, "ins": [
        {"0": "update", "meta": {"object": "user", "object_id": "7", "row_set": "users", "key": ""},
         "data": {"name": "Rosie", "level": 3}},
        {"0": "update", "meta": {"object": "user", "object_id": "7", "row_set": "personal", "key": ""},
         "data": {"version": "1.7.1", "last_cleared_cache": 100, "attribution": 1}},
        {"0": "update", "meta": {"object": "user", "object_id": "7", "row_set": "currencies", "key": "2"},
         "data": {"type": 2, "amount": 1500}}]})";
    // The handler holds this object's address, so the object must stay where it is for as long as
    // requests can come.
    Network::serve(Config::HostName, [this](const HttpMessage &request) { return answer(request); });
}

HttpAnswer ScriptedServer::answer(const HttpMessage &request) {
    // Kept before the answer is looked up, so commands without a prepared answer are counted too.
    asked.push_back(request);
    const std::string command(request.field("c"));
    const auto found = answers.find(command);
    const auto delay = delays.find(command);
    // The status is one for all commands, while text and delay are chosen singly: a command may
    // have a delay of its own and still get the plain success. Without one, the answer takes a
    // tenth of a second.
    return {.status = status,
            .content = found == answers.end() ? R"({"code": 1})" : found->second,
            .delay = delay == delays.end() ? 0.1f : delay->second};
}

std::string ScriptedServer::commands() const {
    std::string names;
    for (const HttpMessage &request : asked) {
        const std::string_view command = request.field("c");
        names += (names.empty() ? "" : " ") + std::string(command.empty() ? "sign-in" : command);
    }
    return names;
}

std::string ScriptedServer::parameter(std::string_view command, std::string_view name) const {
    // Searched from the back, so the newest request of that command decides; older ones aren't
    // asked, even if the newest lacks the parameter.
    const auto found = std::find_if(asked.rbegin(), asked.rend(),
                                    [&](const HttpMessage &request) { return request.field("c") == command; });
    return found == asked.rend() ? "" : std::string(found->field(name));
}

int ScriptedServer::count(std::string_view command) const {
    return int(std::ranges::count_if(asked, [&](const HttpMessage &request) { return request.field("c") == command; }));
}
