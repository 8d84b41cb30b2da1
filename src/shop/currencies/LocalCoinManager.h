#pragma once

#include "engine/object/Component.h"

#include <memory>
#include <vector>

class MarrowenML;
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
    // Found less spent, for the report; may be below 0. What the server pays after `removeListener` doesn't change it.
    int getFinalCoinCount() const;
    // From now on the server's balance no longer moves the counter, which shows the game's pay already; and from now on
    // it does again.
    void removeListener();
    void addListener();
    // The counter is the server's balance again: from the start, and once a game's pay was shown.
    void followServer();
    // The currency whose row tells the player's coins now: `CoinsFound` at the table, else `Coins`.
    static int ShownCoins();
    // Whether the coins that the running game has spent leave enough for that price: the server still has them.
    static bool CanSpare(const std::shared_ptr<MarrowenML> &price);

    // For what flies, and counts as coins or points only when it lands: the game's report waits until the callback that
    // comes back was called or dropped. A null callback stays null. The find is what the landing will count: a game
    // that is killed before brings it too.
    using Callback = std::function<void()>;
    struct Find {
        int coins = 0;
        int points = 0;
    };
    static Callback Awaited(Callback landing, Find find = {0, 0});
    bool allLanded() const;
    Find inFlight() const;

    void started() override;

private:
    void serverRowUpdated();

    int _coinCount = 0;
    int _maxCoins = 0;
    std::vector<std::weak_ptr<const Find>> _flights; // each lives as long as its callback
    int serverCount = 0;                             // the balance as last seen
    std::shared_ptr<MarrowenRow> serverRow;
    engine::Subscription _following;
};
