#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/input/PointerEvent.h"
#include "engine/motion/Sequence.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/canvas/ScreenPosition.h"

namespace engine {
class AnimationController;
class HitArea;
} // namespace engine

class MarrowenMLNode;
class MLDisplay;
class NumSuit;
class PlayCard;
class SharedCard;
class SharedXp;
enum class Suit;

// One card of the table as the player sees it. Its `PlayCard` makes it, puts it under the `SharedPlayArea` and drives
// it; the view only tells of taps and never changes the model. Its own states are the two sides; two more machines show
// its coins and its trap:
//
//     view->trapState()->toState<SharedPlayCard::StateKey>();
//
// Every callback may be empty. One that is given comes exactly once, also when the view has gone by then, unless the
// scene has gone too.
class SharedPlayCard : public MonoStateMachine, public engine::IPointerDown, public engine::IPointerClick {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    struct StateBack : MonoState {};
    struct StateFront : MonoState {};

    struct StateCoinNone : MonoState {};
    struct StateCoinSmall : MonoState {};
    struct StateCoinLarge : MonoState {};

    class ParentStateChild;
    struct StateNoTrap : MonoState {};
    class StateIncrementable;
    class StateIncrementUp;
    class StateIncrementDown;
    struct StateKey : MonoState {};
    class StateLock;
    struct StateDoublePlay : MonoState {};

    // The card shows no trap until the model sets `trapState`.
    static engine::Ref<SharedPlayCard> Make(int cardNum, Suit suit, glm::vec3 position, bool faceDown,
                                            const engine::Ref<PlayCard> &playCard, int trap = 0);

    // --- On the table ---

    // For its way onto the table: it begins as large as that rectangle looks, and reaches its own size in that time.
    void growFrom(const Object &origin, float seconds);
    // It is drawn in front of the piles and bars for so long.
    void stayInFront(float seconds);

    void updateCard(const NumSuit &info);
    // Turns it over, unless it shows that side or is on its way there.
    void flip(bool faceFront);
    void playShakeAnimation();
    void rotateBack();
    void playPocketPowerAnimation();

    void tapCard() { onCardTapped.raise(); }
    void pointerDown(engine::PointerEvent &event) override;
    void pointerClick(engine::PointerEvent &event) override;
    bool belongsToOneFinger() const override { return false; }
    engine::Event<> onCardTapped;

    // --- What lies on it; a face-down card hides coins, chest and double points ---

    void addCoin();
    void addChest();
    void setStampedeMode();
    void setDoubleXpCard(const engine::Ref<SharedXp> &marker) { _animatedXp = marker; }
    void doubleXpReachedCard();
    void animateDoubleXpLand();
    void setReward(std::shared_ptr<MarrowenMLNode> playReward) { _playReward = std::move(playReward); }

    // --- Traps ---

    // The key turns, `playCallback` runs, a fuse flies to each lock, and then `fuseCallback` runs. A card that
    // shows no key runs only the first.
    void playKeyAnimation(const std::vector<Object> &locks, Callback playCallback, Callback fuseCallback);
    void animateUnlock();
    // The horse leaps off, in front of everything. Once it has left it can be put away; until then it can be called
    // back.
    void animateDoublePlay();
    void destroyHorse();
    void resetHorse();
    Object doublePlayTransform() const;

    // --- Leaving the table ---

    // Flies to that place on the screen, calls back and is gone. `coinCallback` comes when its coins have landed.
    void playPlayAnimation(const ScreenPosition &targetPosition, Callback callback, Callback coinCallback);
    void playShotAnimation(Callback callback, Callback coinCallback);
    // Falls off the table.
    void playClearAnimation(Callback callback);

    const engine::Ref<MonoStateMachine> &trapState() const { return _trapState; }
    const Object &rewardReceiver() const { return _rewardReceiver; }
    Object rectTransform() const { return &object(); }
    glm::vec3 position() const { return _position; } // as given to `Make`

private:
    void make(int cardNum, Suit suit, bool faceDown);
    void onDestruction() override;
    void showSide(bool front);
    void setCoin();
    void setStampedeCard();
    void lift(const Object &piece, CanvasManager::Layer layer = CanvasManager::Layer::TopMost);

    void returnHorse();

    void leaveTable();
    void animateStreak();
    void animateRewards(Callback coinCallback);
    void animateCoins(Callback coinCallback);
    void animateChest();
    void animateDoubleXp();
    void animateFireModeRewards();
    void animateRewardCells();
    static void playCoinSound();
    static void triggerChestOverAnimation();
    static void triggerStreakUpdateAnimation(float progress, float progressTwo);

    Object _cardContainer; // holds the picture and all that lies on it; this is what turns over and shakes
    engine::Ref<engine::HitArea> _playCardGraphic;
    engine::Ref<MonoStateMachine> _coinState;
    engine::Ref<MonoStateMachine> _trapState;
    Object _chestObject;
    Object _doubleXpObject;
    Object _doubleXpOverlay;
    engine::Ref<engine::AnimationController> _doubleXpAnimator;
    Object _streakObject;
    Object _stampedeModeImage;
    Object _stampedeModeAnimation;
    engine::Ref<MLDisplay> _firemodeDisplay;
    Object _rewardReceiver;
    Object _upBalloonContainer;
    Object _downBalloonContainer;
    Object _keyTransform;
    Object _fuse;
    engine::Ref<engine::AnimationController> _lockAnimator;
    engine::Ref<engine::AnimationController> _doublePlayAnimator;
    Object _horseObj;
    Object _bulletHole;
    engine::Ref<engine::AnimationController> _bulletSmokeController;

    engine::Ref<SharedCard> _card;
    engine::Ref<PlayCard> _playCard;
    glm::vec3 _position{0};
    bool _cardInteractable = true;
    bool _faceFront = false; // the side that it shows or is turning to
    bool _coin = false;
    bool _chest = false;
    bool _double = false;
    bool _streaking = false;
    Object _stable; // where the horse belongs, while it is away
    engine::Sequence _turn;
    engine::Sequence _shake;
    engine::Ref<SharedXp> _animatedXp;
    std::shared_ptr<MarrowenMLNode> _playReward;
};

// A state of the machine `trapState` that knows its card.
class SharedPlayCard::ParentStateChild : public MonoState {
public:
    void enter(const engine::ValueMap &parameters) override;

protected:
    engine::Ref<SharedPlayCard> _m;
};

// Entering it again closes a lock that has begun to open.
class SharedPlayCard::StateLock : public ParentStateChild {
public:
    void enter(const engine::ValueMap &parameters) override;
};

// A balloon on the card.
class SharedPlayCard::StateIncrementable : public ParentStateChild {
public:
    // The balloon whirls off the screen.
    void wasPlayed();
    // The card's rank has drifted; the balloon itself shows nothing of it.
    void incrementedOccured() {}

private:
    virtual bool rises() const = 0;
};

class SharedPlayCard::StateIncrementUp : public StateIncrementable {
    bool rises() const override { return true; }
};

class SharedPlayCard::StateIncrementDown : public StateIncrementable {
    bool rises() const override { return false; }
};
