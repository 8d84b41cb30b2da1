#pragma once

#include "engine/services/Service.h"

#include <string>

namespace engine {

// Signing in with an Apple account.
class AppleSignIn {
public:
    enum class State { Revoked, Authorized, NotFound };
    struct Credential {
        State state = State::NotFound;
        std::string userId;
        std::string identityToken;
    };

    virtual ~AppleSignIn() = default;

    // Shows the system's dialog.
    virtual void logIn(Owner owner, std::function<void(Credential)> answer) {
        answerLater(std::move(owner), std::move(answer), credential);
    }
    // Of a user who signed in earlier.
    virtual void state(const std::string &userId, Owner owner, std::function<void(State)> answer) {
        answerLater(std::move(owner), std::move(answer),
                    userId == credential.userId ? credential.state : State::NotFound);
    }

    // The stand-in's answer.
    Credential credential;
};

} // namespace engine
