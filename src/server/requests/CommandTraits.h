#pragma once

#include <string_view>

// What is special about a command on its way to the server and back, whoever sends it. The table in the source names
// the few that have any of it.
struct CommandTraits {
    bool beginsOrEndsGame = false; // never travels side by side with others, which could overtake it
    bool needsAnswer = false;      // sent again when somebody else's page comes in place of an answer
    bool reportsErrors = false;    // nothing that goes wrong with it is reported in turn
    bool retriesQuietly = false;   // never asks the player for another try; for what is sent immediately
    bool pays = false;             // its answer waits while a `PayoutHold` shows the player what it brings

    static CommandTraits of(std::string_view command);
};
