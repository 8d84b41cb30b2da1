#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>

// Analytics events of this game that wait for the next command to take them to the server.
class BigData {
public:
    enum class Log_type { QA, Metrics, Client, Spins, Modals };

    static void Log(std::string_view eventType, const engine::Value &data = nullptr); // a map or none
    static bool HasPendingEvents();
    static std::string PopEvents(); // the JSON list of all that wait
};

namespace Helpers {

// Notes an event, if the server wants events of that kind and name.
void BigDataLog(BigData::Log_type kind, std::string_view eventType, std::string_view suffix,
                engine::ValueMap data = {});

} // namespace Helpers
