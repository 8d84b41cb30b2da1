#pragma once

#include "engine/value/ValueMap.h"

#include <string>

// A player who has signed in, as the authority's answer says it.
class PublishingSession {
public:
    explicit PublishingSession(engine::ValueMap answer);

    std::string userId;
    std::string auth;
    engine::ValueMap data;      // the whole answer
    engine::ValueMap platforms; // what the player is connected with, by name

    bool isSignedIn() const { return !userId.empty() && !auth.empty(); }
    // For letters to the staff: the answer without anything that signs in.
    std::string supportInfo() const;
};
