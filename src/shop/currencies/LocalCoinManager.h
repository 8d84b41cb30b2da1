#pragma once

#include "engine/object/SceneObject.h"

#include <memory>
#include <vector>

class MarrowenRow;

// Keeps the coin counter moving during a game, although the server pays only at its end: the player's row
// `Currency::CoinsFound` is the server's balance plus what was found, less what was spent. A component of the play
// context.
class LocalCoinManager : public engine::Component {
    REGISTERED;

public:
    // Counts nothing once "max_game_coins" were found in this game.
    void foundCoins(int coins);
    int coinCount() const { return _coinCount; }
    // Found less spent, for the report; may be below 0.
    int getFinalCoinCount() const;
    // From now on the server's balance no longer moves the counter.
    void removeListener();

    // Something flies that will count as coins or points when it lands. The game's report waits until the function that
    // comes back was called, or the object has gone.
    std::function<void()> awaitLanding(engine::SceneObject &flying);
    bool allLanded() const { return _flying == 0; }

    void started() override;

private:
    void serverRowUpdated();

    int _coinCount = 0;
    int _maxCoins = 0;
    int _flying = 0;
    int serverCount = 0; // the balance as last seen
    std::shared_ptr<MarrowenRow> serverRow;
    engine::Subscription _following;
};
