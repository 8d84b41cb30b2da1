#include "platform/signin/Authenication.h"

#include "engine/value/Enum.h"

using namespace engine;

std::string_view PublishingEngine::Authenication::platformName() const {
    return enumName(_platform);
}

void PublishingEngine::Authenication::connect(std::string userId, std::string authKey) {
    _userId = std::move(userId);
    _authKey = std::move(authKey);
    _connectedState = ConnectedState::Connected;
}

ValueMap PublishingEngine::Authenication::asDictionary() const {
    if (_connectedState == ConnectedState::NotConnected)
        return {{"isLoggedIn", 0}};
    return {{"isLoggedIn", 1}, {"userId", _userId}, {"authKey", _authKey}};
}
