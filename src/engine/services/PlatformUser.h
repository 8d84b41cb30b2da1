#pragma once

#include "engine/services/Service.h"

#include <cstdint>
#include <map>
#include <string>

namespace engine {

// The player as the phone's own games service knows them, with its leaderboards and achievements.
class PlatformUser {
public:
    virtual ~PlatformUser() = default;

    virtual bool isAvailable() const { return available; }
    // The answer tells whether the player is signed in.
    virtual void signIn(Owner owner, std::function<void(bool)> answer) {
        answerLater(std::move(owner), std::move(answer), available);
    }
    virtual std::string userId() const { return available ? id : ""; }
    virtual std::string name() const { return available ? userName : ""; }
    virtual void reportScore(const std::string &leaderboard, std::int64_t score) { scores[leaderboard] = score; }
    virtual void reportProgress(const std::string &achievement, double percent) { progress[achievement] = percent; }

    // The stand-in's answers, and what it was told.
    bool available = false;
    std::string id = "1";
    std::string userName = "Player";
    std::map<std::string, std::int64_t> scores;
    std::map<std::string, double> progress; // of achievements, in percent
};

} // namespace engine
