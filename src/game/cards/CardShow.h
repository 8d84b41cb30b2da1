#pragma once

#include "contract/Trap.h"
#include "engine/object/Ref.h"

#include <functional>

namespace engine {
class SceneObject;
}

class SharedXp;

// What the player sees and hears of one table card, which owns it. This base shows nothing, and calls back at once.
// Callbacks may be empty; they don't come once the card has gone.
class CardShow {
public:
    using Callback = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;
    enum class Shake { Blocked, WrongRank, Missed };

    virtual ~CardShow() = default;

    virtual Object object() const { return nullptr; }

    // --- On the table ---

    virtual void deal(Callback landed) { run(landed); }
    virtual void tossFromPocket(int /*slot*/, float /*delay*/, Callback landed) { run(landed); }
    virtual void pulse() {}
    virtual void flip(bool /*faceFront*/) {}
    virtual void shake(Shake /*reason*/) {}
    // From 0 at the left edge of the screen to 1 at the right, for what sweeps over the table.
    virtual float placeAcrossScreen() const { return 0; }

    // --- Leaving it, and coming back ---

    virtual void flyToPile(Callback coinsLanded) { run(coinsLanded); }
    virtual void shootDown(Callback coinsLanded) { run(coinsLanded); }
    virtual void fallOff(Callback fallen) { run(fallen); }
    // As a bare card: its trap and rewards are shown anew.
    virtual void returnFromPile() {}

    // --- Traps ---

    virtual void showTrap(Trap /*trap*/) {}
    virtual void balloonDrifts() {}
    virtual void balloonPops() {}
    virtual void turnKey(Callback turned, Callback locksReached) { run(turned), run(locksReached); }
    virtual void lockBurns() {}
    virtual void lockBursts() {}
    virtual void copyFliesToPile() {}
    virtual void copyReturnsFromPile() {}
    virtual void horseJumps() {}

    // --- Rewards ---

    virtual void showCoins() {}
    virtual void showChest() {}
    virtual void showGift() {}
    virtual void showFire() {}
    virtual void catchPowerupReward(const Object & /*cell*/) {}
    virtual void catchCollectionPiece(const Object & /*cell*/, float /*delay*/, Callback caught) { run(caught); }
    virtual void awaitDoubleXp(const engine::Ref<SharedXp> & /*token*/) {}
    virtual void catchDoubleXp() {}

protected:
    static void run(const Callback &callback) {
        if (callback)
            callback();
    }
};
