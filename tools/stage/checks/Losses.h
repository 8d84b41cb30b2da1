#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"

#include <functional>
#include <optional>

class PlayState;

namespace stage {

class Stage;

// What no tap may cost a player, as complaints: a counter falls below 0, a running game ends though its player never
// said so, a won game isn't counted, or `audit` fails at rest.
class Losses {
public:
    explicit Losses(Stage &stage);

    // After each frame, or nearly each.
    void look();
    // Leaves the game that runs, if one does, on behalf of its player.
    void leaveGame(const std::function<void()> &way);
    // No command is under way, and the last answer has been dealt with some time ago.
    bool isAtRest() const;
    // Only at rest. Does nothing while the server is out of reach or says no to everything.
    void audit();

private:
    bool isBusy() const;
    void lookAtCounters();
    void lookAtGame();
    void onSceneReload();
    int winsCounted() const; // by the server

    Stage &_stage;
    engine::Subscription _commands;
    int _commandsUnderWay = 0;
    double _lastBusy = 0;

    engine::Subscription _reloads;
    bool _mayLeave = false;
    engine::Ref<PlayState> _game;
    bool _isWon = false;
    std::optional<int> _winsDue; // once the won game has been left
};

} // namespace stage
