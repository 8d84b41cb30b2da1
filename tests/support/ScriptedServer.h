#pragma once

#include "engine/net/HttpMessage.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

// A game server that answers what the test wants, and keeps what it was asked. At first it signs in the player "7", who
// has level 3 and 1,500 coins.
class ScriptedServer {
public:
    ScriptedServer();

    // By command; "" is the sign-in. What isn't named is answered with success. An answer that is no HTTP status but a
    // text travels with status 200.
    std::map<std::string, std::string> answers;
    std::map<std::string, float> delays; // seconds; infinity never answers
    int status = 200;

    std::vector<engine::HttpMessage> asked;
    std::string commands() const; // in their order, the sign-in as "sign-in"
    // The newest parameter of that name; empty when the command didn't come.
    std::string parameter(std::string_view command, std::string_view name) const;
    int count(std::string_view command) const;

private:
    engine::HttpAnswer answer(const engine::HttpMessage &request);
};
