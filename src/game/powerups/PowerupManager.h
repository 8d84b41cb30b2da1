#pragma once

#include "core/states/MonoStateMachine.h"
#include "events/schedule/EventSync.h"

#include <map>
#include <memory>
#include <vector>

class MarrowenML;
class MarrowenRow;
class PlayCard;
class PlayPile;
class PlayState;
class Powerup;
class SharedObjectManager;
class SharedPowerupUI;

// The power-ups of one game; a component of the play context. It takes the taps of the panel and the deck, spends a
// unit of the player's stock or buys one, carries the power-up out and reports it to the server. Views, table and undo
// history follow its events. It also runs the power-up bar (PowerupManagerBar.cpp): played cards fill it, a full bar
// grants a random power-up, and using that within three seconds is a quick draw.
class PowerupManager : public engine::Component {
    REGISTERED;

public:
    using ML = std::shared_ptr<MarrowenML>;
    using PowerupRef = std::shared_ptr<Powerup>;

    engine::Event<> onWildUsed;
    engine::Event<int> onPocketUsed; // the rank
    engine::Event<> onUndoUsed;
    engine::Event<int, engine::Ref<engine::SceneObject>> onExtraCardsUsed; // how many, and where they fly from
    engine::Event<int> onGunShotUsed;                                      // the shots
    engine::Event<> onDoubleXpUsed;
    engine::Event<> onRevealUsed;

    // The price of the next one has risen. That of wild cards rises with owned ones too.
    engine::Event<> onWildPurchased;
    engine::Event<> onUndoPurchased;
    engine::Event<> onExtraCardPurchased;

    engine::Event<int> onPocketShake; // the rank
    engine::Event<> onWildShake;

    engine::Event<float> onPowerupProgressUpdated; // 0 to 1
    // The callback starts the quick draw: call it once the power-up is shown.
    engine::Event<PowerupRef, std::function<void()>> onPowerupChosen;

    // --- The game's course ---

    void started() override;
    void update() override;
    void lateUpdate() override;
    void addListeners();
    void removeListeners();
    void playStateUpdated(const MonoStateMachine::StateRef &newState, const MonoStateMachine::StateRef &oldState);
    void resetPowerups();
    void disablePowerups() { _active = false; }
    // For staff only: nothing is spent, charged or reported in this game.
    void setUnlimitedPowerups();

    // --- The player's taps. What isn't allowed now changes nothing ---

    void useWild();
    void usePocket(int card);
    void useUndo();
    void useExtraCard();
    void afterUseExtra(); // they couldn't be afforded
    void useAvailablePowerup();

    // --- Effects, for which nothing is spent ---

    void playWild();
    void playPocket(int card);
    void playExtraCards(int extraCards);
    void playGunShot(int shots);
    void playPhaseOneGunshotReward();
    void playDoubleXp();
    void playReveal() { onRevealUsed.raise(); }
    void playUndo() { onUndoUsed.raise(); }
    void playRewardPowerup(int rewardID); // a herd with the rewards of that setting
    void boughtWild() { onWildPurchased.raise(); }
    void shakePocket(int pocket) { onPocketShake.raise(pocket); }
    void shakeWild() { onWildShake.raise(); }

    // --- Stock and prices ---

    // The lowest owned rank that the pile takes and on which a table card then fits; -1 when there is none.
    int checkPlayablePocket();
    static ML getTotalPocketCost(); // of all empty pockets
    static ML getPocketCost(int pocket);
    // A price in coins alone as one in the coins of this game, which include those found. Any other stays as it is.
    ML localCoinsML(const ML &ml) const;
    void usedPowerup(int powerup); // takes one from the stock
    bool canPurchaseExtraCards() const;

    // --- What the game's report counts ---

    int powerUpsUsed() const { return _powerupsUsed; }   // of the bar
    int undoThisLevel() const { return _undoThisLevel; } // only bought ones
    int undoPurchasedThisLevel() const { return _undoPurchasedThisLevel; }
    int wildsUsedThisLevel() const { return _wildThisLevel; }
    int wildCardsPurchasedThisLevel() const { return _wildCardsPurchasedThisLevel; }
    int pocketThisLevel() const { return _pocketThisLevel; }
    int extraCardsPurchasedThisLevel() const { return _extraCardsPurchasedThisLevel; }
    int quickDrawsUsed() const { return _quickDrawsUsed; }
    bool quickDrawBonus() const { return _quickDrawsUsed >= _quickdrawUnlockCount; } // the mini-game is earned
    int quickDrawRewardCount() const { return _quickDrawRewardCount; }
    void setQuickDrawRewardCount(int count) { _quickDrawRewardCount = count; }

    // --- Whether a shooting mode has ended since `listenForGunshot` ---

    void listenForGunshot();
    void gunShotOver();
    bool isGunShotUsed() const { return _gunShotUsed; }

    // --- The bar ---

    void setPowerupsForEvent(const std::shared_ptr<EventSync::Event> &puzzleEvent);
    void cardPlayed(const PlayCard &card);
    void updateProgress();
    bool isPowerupReady() const;
    PowerupRef chooseRandomPowerup() const;  // null when all are used up to their limits
    PowerupRef getPowerupById(int id) const; // null unless it is available
    void forcePowerupGunshot();
    void updatePowerup() { updatedChosenPowerup(chooseRandomPowerup()); }
    void updatedChosenPowerup(const PowerupRef &powerup);
    void powerupsUpdated(const std::shared_ptr<MarrowenRow> &row);
    void checkPowerupStatus();
    void promptBuyPopwerups();

    void afterPowerupAnimation();
    void rewardQuickDrawBonus();
    void quickDrawOver() { _listeningForQuickDraw = false; }
    void pauseQuickDraw();
    void unpauseQuickDraw();

private:
    using Step = void (PowerupManager::*)();
    // What this device has last written into a row, and for how many uses the server's answer is still to come.
    struct Spending {
        engine::Value amount;
        int uses = 0;
        bool isAnswered = false; // one of them was, in this frame
    };

    bool has(int powerup) const;
    bool hasCardsToPlay() const;
    bool mustPlayTableCard() const;
    bool isPlayRunning() const;
    void resolve(const ML &asked, const ML &charged, Step retry, Step fail = nullptr);
    void report(int powerup, int uses, const ML &price = nullptr); // without a price it came from the stock
    void useAnswered(const std::shared_ptr<MarrowenRow> &row);

    engine::Ref<PlayState> _playState;
    engine::Ref<SharedObjectManager> _sharedObjectManager;
    engine::Ref<SharedPowerupUI> _powerupUI;
    std::shared_ptr<PlayPile> _playPile;
    std::vector<engine::Subscription> _listeners; // from `addListeners` to `removeListeners`
    engine::Subscription _unpause;
    engine::Subscription _gunShotWatch;

    bool _playable = false; // the round controller is in its round state
    bool _active = false;   // from a round's begin to its end
    bool _unlimitedPowerups = false;
    bool _gunShotUsed = false;

    ML _wildCardML; // the last prices
    ML _undoML;
    ML _extraCardML;
    std::map<std::shared_ptr<MarrowenRow>, Spending> _unanswered;

    int _powerupsUsed = 0;
    int _undoThisLevel = 0;
    int _undoPurchasedThisLevel = 0;
    int _wildThisLevel = 0;
    int _wildCardsPurchasedThisLevel = 0;
    int _pocketThisLevel = 0;
    int _extraCardsPurchasedThisLevel = 0;

    std::vector<PowerupRef> _powerups;
    PowerupRef _availablePowerup; // granted, and not yet used
    bool _outOfInventory = false; // the full bar waits for stock
    int _forced = -1;             // the id that the bar must grant
    float _powerupCardCount = 0;
    float _powerupReady = 0; // cards that fill the bar; with 0 there is no bar
    float _powerupProgress = 0;
    float _powerupTimer = 0; // seconds of play since the power-up appeared

    bool _listeningForQuickDraw = false;
    int _quickDrawsUsed = 0;
    int _quickdrawUnlockCount = 0;
    int _quickDrawRewardCount = 0;
};
