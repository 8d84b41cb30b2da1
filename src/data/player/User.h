#pragma once

#include "data/rows/MarrowenObject.h"

#include <functional>

class Alliance;
class ServerRequest;

// A player: the one who plays, the player of this device, or anybody whom the game shows.
class User : public MarrowenObject {
public:
    using MarrowenObject::MarrowenObject;
    using GotData = std::function<void(const std::shared_ptr<ServerRequest> &)>;

    bool isDev() const { return getInt("dev") == 1; }
    std::shared_ptr<Alliance> alliance() const; // none without a club
    std::string name() const;
    int level() const { return std::max(1, getInt("level")); }
    std::shared_ptr<TypeRow> cardBack() const;
    // The level of the tournament that runs; 1 without one. Called back at once.
    void dailyLevel(const std::function<void(int)> &callback) const;

    // Of the player who plays, whoever is asked.
    static int streakTimeLeft();
    static int streakLength();
    static bool streaking() { return streakLength() > 0; }

    // The tiers of the tournament, at most a minute old.
    void tierInfo(GotData gotData);
    void forgetTierInfo() { _tierInfo = nullptr; } // for whoever sends a command that changes the score
    // How many things wait for the player in the lobby.
    int pendingLobbyActions();
    // How the lobby looks, a row of "lobby_variants".
    std::shared_ptr<TypeRow> getLobby();
    std::shared_ptr<MarrowenMLNode> convertPowerupsToGeneric(std::shared_ptr<MarrowenMLNode> payout) const;

private:
    std::shared_ptr<ServerRequest> _tierInfo;
    int _tierInfoTime = 0;
    std::shared_ptr<TypeRow> _lastSetLobbyStyle;
};
