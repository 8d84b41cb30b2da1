#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"

#include <memory>
#include <vector>

class ChickletQuickDrawTarget;
class FeatureUnlocker;
class MarrowenML;
class MonoTray;
class NumSuit;
class PlayCard;
class PlayState;
class Powerup;
class PowerupCounterController;
class PowerupManager;
class SharedPlayPile;
enum class CardAnimation;

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Text;
} // namespace engine

// The panel at the foot of the table: the pocket cards left of the piles, and on their right wild card, undo and the
// power-up bar with its quick-draw targets (SharedPowerupUIBar.cpp). It decides nothing: its events go to the
// `PowerupManager`, and it shows what that reports. `SharedObjectManager` makes one for each game.
class SharedPowerupUI : public engine::Component {
    REGISTERED;

public:
    using Object = engine::Ref<engine::SceneObject>;
    using Callback = std::function<void()>;
    using PocketCardDelegate = engine::Event<int>; // the rank
    using Target = engine::Ref<ChickletQuickDrawTarget>;

    static engine::Ref<SharedPowerupUI> Make();

    engine::Event<> onWildCard;
    engine::Event<> onUndo;
    PocketCardDelegate onPocketCard;
    engine::Event<> onAvailablePowerupUse;

    // --- The game's course ---

    void started() override;
    void destroyed() override;
    void addPreGameListeners();
    void removePostGameListeners();
    // Slides in, and offers to refill empty pockets. The callback always comes.
    void animateIn(Callback callback);
    void disableInteractables();

    void tapWild() { onWildCard.raise(); }
    void tapUndo() { onUndo.raise(); }
    void tapPocket(int card) { onPocketCard.raise(card); }
    void tapAvailablePowerup() { onAvailablePowerupUse.raise(); }

    // --- Pocket cards ---

    const std::vector<Object> &pocketCards() const { return _pocketCards; } // the slots, from rank 2 up
    void updatePocketCard(int pocket);                                      // by rank, from the player's stock
    void updatePocketCards();
    bool showsPocketCards() const;   // not while their feature is locked or switched off
    void activatePocketCards();      // they are unseen until then
    void holdPocketCards(bool held); // a held one takes no taps
    void pocketCardUsed(int card);
    void pocketCardShake(int index); // by rank
    void onCardPlayed(const NumSuit &cardNum);

    // The lights that count towards the pocket boost.
    void createPocketToggles(int count);
    void setPocketUsedToggles(int count);
    glm::vec3 togglePosition(int i, bool turnToggleOff); // on the screen

    // --- The other power-ups ---

    const Object &wildAndUndo() const { return _wildAndUndo; }
    const engine::Ref<engine::Button> &undoButton() const { return _undoButton; }
    void wildCardUsed();
    void wildCardShake();
    void updateWildCounter();
    void updatePlayPile(const NumSuit &card);
    void undoUsed();
    void setUndoButton(bool enabled);
    void playUndoJumpAnimation();
    void doubleXpUsed();
    void revealAllUsed();
    Object extraCardTransform() const;
    void spawnCollectionItem(int itemID, const std::shared_ptr<PlayCard> &card);

    // --- The bar ---

    const Object &powerupIconArea() const { return _powerupIconArea; }
    void updatePowerupProgress(float progress);
    // Runs through the icons and stops at that one. No callback when the bar is locked or shows it already.
    void powerupCycleAnimation(const std::shared_ptr<Powerup> &final, Callback cycleCallback);
    void showNextImage();
    void setPowerUpImage(int id);
    void setUpActivePowerup();
    void disablePowerupIcon(); // its endless pulse
    void clearPowerupIcon();

    // --- Quick draw ---

    // Moves the countdown's fill. With a start of -1 it goes on from where it is.
    void setQuickDrawProgress(float end, float duration, float start, Callback callback);
    void pauseQuickDraw(bool pause);
    void createQuickDrawPopup(bool unlocked, int points);
    const std::vector<Target> &targetChicklets() const { return _targetChicklets; }
    Target getNextTargetChicklet();
    void animateQuickDrawLoss(Callback callback);
    void hideQuickDrawTargets();

private:
    void make();
    void createPocketCards();
    void mlProgress();
    void slideUpUI(Callback callback);
    void checkPocket(Callback callback);
    void animatePocketBuy(Callback callback);
    void animateShrinkPocketCards();
    void fireEmber(const Object &location);
    void flyToPile(const NumSuit &card, const Object &from, CardAnimation animation);
    void makeBar();
    void showCardBack();
    Target addTarget();

    Object _pocketCardArea;
    engine::Ref<engine::CanvasGroup> _pocketCardGroup;
    std::vector<Object> _pocketCards; // the third child of a slot's parent marks it as empty
    engine::Ref<FeatureUnlocker> _pocketFeatureUnlocker;
    engine::Ref<MonoTray> _pocketTogglesTray;

    Object _wildCard; // its first child is the picture
    engine::Ref<engine::Button> _wildCardButton;
    engine::Ref<PowerupCounterController> _wildCardController;
    engine::Ref<engine::Button> _undoButton;
    engine::Ref<PowerupCounterController> _undoController;
    Object _wildAndUndo;
    Object _ember;

    engine::Ref<engine::Button> _powerupButton;
    engine::Ref<engine::Image> _powerupProgess;
    engine::Ref<engine::Image> _powerupUnselected; // flashes with each card
    Object _powerupIconArea;
    engine::Ref<engine::Image> _powerupIcon;
    engine::Ref<engine::Image> _powerupBurstIcon;
    Object _noInventoryArea;
    Object _extraCardArea;
    engine::Ref<engine::Image> _extraCardImage;
    engine::Ref<engine::Text> _extraCardCountText;
    engine::Ref<MonoTray> _quickDrawTray;
    engine::Ref<engine::Image> _quickDrawProgress;

    engine::Ref<PowerupManager> _powerupManager;
    engine::Ref<PlayState> _playState;
    engine::Ref<SharedPlayPile> _sharedPlayPile;
    std::vector<engine::Subscription> _listeners; // those that end with the game

    bool _canBuyPocket = true;
    std::shared_ptr<MarrowenML> _buyPocketMl; // the condition for it, while that is watched
    bool _undoJumping = false;

    bool _powerupsUnlocked = false;
    std::shared_ptr<Powerup> _shownPowerup;
    engine::Sequence _cycle; // the run through the icons
    int _imageId = 0;
    std::vector<Target> _targetChicklets;
    bool _paused = false;
    bool _unlockMessageShown = false;
};
